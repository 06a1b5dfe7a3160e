/*
 * Lets the reader pick a year and month of birth in a sheet and hands both to the caller together.
 * Opening the sheet copies the current value, or a default, into a draft; the two columns change
 * only that draft. Confirming passes the draft to onChange, while cancelling just closes the
 * sheet, and the next opening overwrites the draft. The field itself always shows the caller's
 * value.
 */
import { useRef, useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';

const TITLE = '选择出生年月';
const FIRST_YEAR = 1940;
/**
 * Drives both the row style and the scroll arithmetic in Column. A row of any other height, or
 * padding above the first row, would make the list open at the wrong place.
 */
const ROW_HEIGHT = 44;
/** Rows above the chosen one that stay in sight, so that it can be seen that the list goes on. */
const ROWS_ABOVE = 2;
const MONTHS = Array.from({ length: 12 }, (_, index) => index + 1);

/** The years of birth that may be offered, newest first. */
export function birthYears(minAge: number, thisYear = new Date().getFullYear()): number[] {
  // Both ends are included. With thisYear 2030 and minAge 18 the latest year is 2012, and 2012 -
  // 1940 + 1 gives 73 years, from 2012 down to 1940. If the latest year falls before 1940, the
  // list is empty.
  const latest = thisYear - minAge;
  return Array.from({ length: Math.max(0, latest - FIRST_YEAR + 1) }, (_, index) => latest - index);
}

export type YearMonthPickerProps = {
  year: number | null;
  month: number | null;
  onChange(year: number, month: number): void;
  minAge?: number;
  placeholder?: string;
};

/** A field that opens a sheet with a column of years and one of months. */
export function YearMonthPicker({ year, month, onChange, minAge = 18, placeholder = TITLE }: YearMonthPickerProps) {
  const { colors } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const [open, setOpen] = useState(false);
  // The zeros stand for nothing chosen and keep the confirm button disabled; start() replaces them
  // before the sheet opens.
  const [draft, setDraft] = useState({ year: 0, month: 0 });
  const years = birthYears(minAge);
  // Needs both parts: a year without a month still shows the placeholder.
  const chosen = year && month ? `${year}年${month}月` : null;
  const close = () => setOpen(false);

  function start() {
    // A missing part gets a default, the other is kept. The default year lies four below the
    // newest one offered, so in 2030 with minAge 18 it is 2008, which leaves newer years in sight
    // above it.
    setDraft({ year: year || new Date().getFullYear() - minAge - 4, month: month || 1 });
    setOpen(true);
  }

  function confirm() {
    // The only place where a choice leaves the picker, and always as a complete pair.
    onChange(draft.year, draft.month);
    close();
  }

  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={chosen ? `出生年月，${chosen}` : placeholder}
        onPress={start}
        style={({ pressed }) => [styles.field, pressed && styles.fieldPressed]}
      >
        <Text style={[styles.value, !chosen && styles.placeholder]}>{chosen ?? placeholder}</Text>
        <Icon name="chevron-down" size={iconSize.md} color={colors.muted} />
      </Pressable>
      <ModalLayer
        visible={open}
        onRequestClose={close}
        animation="slide"
        label={TITLE}
        backdropLabel="关闭出生年月选择"
        style={styles.place}
      >
        <View style={[styles.sheet, { paddingBottom: Math.max(bottom, spacing.lg) }]}>
          <Text accessibilityRole="header" style={styles.title}>
            {TITLE}
          </Text>
          <View style={styles.columns}>
            <Column
              values={years}
              unit="年"
              selected={draft.year}
              onSelect={(next) => setDraft({ ...draft, year: next })}
            />
            <Column
              values={MONTHS}
              unit="月"
              selected={draft.month}
              onSelect={(next) => setDraft({ ...draft, month: next })}
            />
          </View>
          <View style={styles.actions}>
            <Button label="取消" variant="ghost" onPress={close} style={styles.action} />
            <Button label="确定" onPress={confirm} disabled={!draft.year || !draft.month} style={styles.action} />
          </View>
        </View>
      </ModalLayer>
    </>
  );
}

function Column({
  values,
  unit,
  selected,
  onSelect,
}: {
  values: readonly number[];
  /**
   * Also decides the spoken name of the column: '年' makes it the years, anything else the months.
   */
  unit: string;
  selected: number;
  onSelect(value: number): void;
}) {
  useAppTheme();
  const list = useRef<ScrollView>(null);
  // A ref and not state, since changing it need not draw anything again.
  const placed = useRef(false);

  /** Every row has the same height, so the place of the chosen one is known before anything is drawn. */
  function showSelected() {
    // The content size can be reported more than once; without this check a later report would
    // pull the list back while the reader is scrolling.
    if (placed.current) return;
    placed.current = true;
    // For 2008 in a list starting at 2012 the index is 4, so row 2 goes to the top and the offset
    // is 88. January has index 0, and a value not in the list has -1; both would give a negative
    // row and are held at the top.
    const row = Math.max(0, values.indexOf(selected) - ROWS_ABOVE);
    list.current?.scrollTo({ y: row * ROW_HEIGHT, animated: false });
  }

  return (
    <ScrollView
      ref={list}
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      onContentSizeChange={showSelected}
      role="radiogroup"
      aria-label={unit === '年' ? '年份' : '月份'}
      style={styles.column}
      contentContainerStyle={styles.rows}
    >
      {values.map((value) => {
        // On the web only the selected row keeps its place in the tab order; the others get -1 but
        // can still be pressed.
        const isSelected = value === selected;
        return (
          <Pressable
            key={value}
            // Seventy years are too many to walk through: on a keyboard a column is one stop, and arrows choose.
            tabIndex={Platform.OS === 'web' && !isSelected ? -1 : undefined}
            role="radio"
            aria-checked={isSelected}
            onPress={() => onSelect(value)}
            style={({ pressed }) => [styles.row, (isSelected || pressed) && styles.rowSelected]}
          >
            <Text style={[styles.rowText, isSelected && styles.rowTextSelected]}>{`${value}${unit}`}</Text>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

/**
 * The column is 5.5 rows high, 242 in all, so a row is cut off at the lower edge and shows that
 * more follow. Tabular digits keep the numbers equally wide, so they line up from row to row.
 */
const styles = createThemedStyles((colors) => ({
  field: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  fieldPressed: { borderColor: colors.brand, backgroundColor: colors.surface },
  value: { flex: 1, color: colors.ink, fontSize: font.h3 },
  placeholder: { color: colors.muted },
  place: { justifyContent: 'flex-end', alignItems: 'center' },
  sheet: {
    width: '100%',
    maxWidth: 520,
    gap: spacing.lg,
    paddingTop: spacing.xl,
    paddingHorizontal: spacing.xl,
    borderTopLeftRadius: radius.xl,
    borderTopRightRadius: radius.xl,
    backgroundColor: colors.bgSolid,
    ...shadow.float,
  },
  title: { color: colors.ink, fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold, textAlign: 'center' },
  columns: { flexDirection: 'row', gap: spacing.md },
  column: {
    flex: 1,
    height: ROW_HEIGHT * 5.5,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  rows: { paddingHorizontal: spacing.xs },
  row: { height: ROW_HEIGHT, alignItems: 'center', justifyContent: 'center', borderRadius: radius.md },
  rowSelected: { backgroundColor: accentWash(colors) },
  rowText: { color: colors.inkSoft, fontSize: font.h3, fontVariant: ['tabular-nums'] },
  rowTextSelected: { color: colors.brandDark, fontWeight: font.w_semibold },
  actions: { flexDirection: 'row', gap: spacing.md },
  action: { flex: 1 },
}));
