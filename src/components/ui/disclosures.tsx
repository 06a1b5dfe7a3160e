/*
 * Shows longer content on demand: a centred card that scrolls, a small note, and a settings row
 * whose content opens in a bottom sheet. The card leaves its open state wholly to its owner, while
 * the settings row keeps a state of its own that the owner may overrule. All three take their
 * looks from one themed style sheet at the end, which is why each of them calls `useAppTheme`,
 * even where no colour is read from it.
 */
import { type ReactNode, useState } from 'react';
import {
  type LayoutChangeEvent,
  Pressable,
  ScrollView,
  type StyleProp,
  Text,
  type TextStyle,
  View,
} from 'react-native';
import { Icon } from './Icon';
import { ModalLayer } from './layers';
import { AppBottomSheet } from './sheets';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from './theme';

/**
 * `visible` is only read here. The cross and the layer's own request to close both just call
 * `onClose`, so the card stays until the owner passes `visible` as false.
 */
type ScrollableModalCardProps = {
  visible: boolean;
  title: string;
  subtitle?: string;
  onClose(): void;
  children?: ReactNode;
  footer?: ReactNode;
};

/** A card in the middle of the screen, for what is too long for a dialog. */
export function ScrollableModalCard({ visible, title, subtitle, onClose, children, footer }: ScrollableModalCardProps) {
  const { colors } = useAppTheme();
  // The footer stands outside the `ScrollView`, so its buttons stay in sight while the children
  // scroll. `end` leaves a little room below the last child.
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      animation="fade"
      label={title}
      backdropLabel="关闭弹层"
      style={styles.place}
    >
      <View style={styles.card}>
        <View style={styles.header}>
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={styles.title}>
              {title}
            </Text>
            {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="关闭"
            hitSlop={8}
            onPress={onClose}
            style={styles.close}
          >
            <Icon name="close-circle" size={26} color={colors.faint} />
          </Pressable>
        </View>
        <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.body}>
          {children}
          <View style={styles.end} />
        </ScrollView>
        {footer ? <View style={styles.footer}>{footer}</View> : null}
      </View>
    </ModalLayer>
  );
}

type DisclosureNoteProps = {
  children: ReactNode;
  align?: 'left' | 'center';
  /** Sets it apart from what stands above. */
  separated?: boolean;
  /**
   * Applied last, so it wins over the alignment and the `separated` look.
   */
  style?: StyleProp<TextStyle>;
};

export function DisclosureNote({ children, align = 'left', separated = false, style }: DisclosureNoteProps) {
  // Called only so that the note is drawn again when the theme switches; without it the text could
  // keep the old colours.
  useAppTheme();
  return <Text style={[styles.note, { textAlign: align }, separated && styles.separated, style]}>{children}</Text>;
}

type SettingsDisclosureProps = {
  title: string;
  summary?: string;
  children?: ReactNode;
  /** Given, it decides; the owner changes it in `onExpandedChange`. */
  expanded?: boolean;
  /**
   * Gets the state that is asked for, not one already reached: while `expanded` is given, nothing
   * opens or closes until the owner changes it.
   */
  onExpandedChange?(expanded: boolean): void;
  onLayout?(event: LayoutChangeEvent): void;
};

/** One row of a settings page; what belongs to it opens in a sheet. */
export function SettingsDisclosure({
  title,
  summary,
  children,
  expanded,
  onExpandedChange,
  onLayout,
}: SettingsDisclosureProps) {
  const { colors } = useAppTheme();
  const [own, setOwn] = useState(false);
  // `??` lets a given `false` count: with `expanded` false and `own` true the sheet stays closed.
  // Only when `expanded` is left out does `own` decide.
  const open = expanded ?? own;
  // Both ways of changing, the press on the row and the closing of the sheet, come through here.
  // `own` is set even while the owner decides, so if `expanded` is later left out, the row goes on
  // from the last state asked for.
  function change(next: boolean) {
    setOwn(next);
    onExpandedChange?.(next);
  }
  return (
    <View onLayout={onLayout} style={styles.disclosure}>
      <Pressable
        accessibilityRole="button"
        accessibilityState={{ expanded: open }}
        aria-expanded={open}
        onPress={() => change(!open)}
        style={({ pressed }) => [styles.disclosureRow, pressed && styles.disclosurePressed]}
      >
        <View style={styles.fill}>
          <Text style={styles.disclosureTitle}>{title}</Text>
          {summary ? <Text style={styles.summary}>{summary}</Text> : null}
        </View>
        <Icon name="chevron-forward" size={18} color={colors.muted} />
      </Pressable>
      <AppBottomSheet visible={open} title={title} onClose={() => change(false)}>
        {children}
      </AppBottomSheet>
    </View>
  );
}

/**
 * The card grows with its content from 220 up to 82% of the height; beyond that `body` gives way
 * through `flexShrink` and scrolls, and header and footer keep their size. The cross is 26 wide in
 * a box of 34, which leaves 4 on each side; the margins of -4 take that back, so the icon itself
 * lines up with the card's padding. `fill` serves both the card's header and the settings row.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: 16 },
  card: {
    width: '100%',
    maxWidth: 520,
    minHeight: 220,
    maxHeight: '82%',
    padding: 16,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.sm },
  fill: { flex: 1 },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  subtitle: { marginTop: 4, fontSize: font.tiny, lineHeight: 18, color: colors.muted },
  close: { width: 34, height: 34, marginTop: -4, marginRight: -4, alignItems: 'center', justifyContent: 'center' },
  body: { flexShrink: 1, marginTop: spacing.sm },
  end: { height: 12 },
  footer: { paddingTop: spacing.sm, borderTopWidth: 1, borderTopColor: colors.line },
  note: { alignSelf: 'stretch', fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  separated: { paddingTop: spacing.sm, borderTopWidth: 1, borderTopColor: colors.line },
  disclosure: { paddingVertical: 6 },
  disclosureRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  disclosurePressed: { backgroundColor: colors.cardTint },
  disclosureTitle: { fontSize: 16, lineHeight: 22, fontWeight: '600', color: colors.ink },
  summary: { marginTop: 4, fontSize: 12, lineHeight: 18, color: colors.muted },
}));
