import { type ReactNode, useState } from 'react';
import { FlatList, Keyboard, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { dragToHideKeyboard } from './dragToHideKeyboard';
import { Icon } from './Icon';
import { ModalLayer } from './ModalLayer';
import { filterPickerOptions, type PickerOption, pickerColumns } from './pickerOptions';
import { useResponsiveLayout } from './responsive';
import { SearchField } from './SearchField';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';

const SEARCH_FROM = 9;

const NO_MATCH = '没有匹配项，换个关键词试试';

type PickerModalProps = {
  visible: boolean;
  title: string;
  options: readonly PickerOption[];
  /** The key of the chosen option, or the empty text. */
  selected: string;
  onSelect(key: string): void;
  onClose(): void;
  /** "grid" shows second lines, "list" plain rows, "chips" short words side by side. */
  variant?: 'grid' | 'list' | 'chips';
};

export function PickerModal({ visible, onClose, title, ...picker }: PickerModalProps) {
  useAppTheme();
  function close() {
    Keyboard.dismiss();
    onClose();
  }
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={close}
      animation="slide"
      label={title}
      backdropLabel="关闭选择"
      style={styles.bottom}
    >
      {/* Each opening begins without a search. */}
      {visible ? <PickerPanel title={title} {...picker} onClose={close} /> : null}
    </ModalLayer>
  );
}

function PickerPanel({
  title,
  options,
  selected,
  onSelect,
  onClose,
  variant = 'grid',
}: Omit<PickerModalProps, 'visible'>) {
  const { colors } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { width, fontScale } = useResponsiveLayout();
  const [query, setQuery] = useState('');
  const shown = filterPickerOptions(options, query, selected);
  const columns = pickerColumns(width, fontScale);

  function choose(key: string) {
    onSelect(key);
    onClose();
  }
  const option = (item: PickerOption) => (
    <PickerChoice
      key={item.key}
      option={item}
      chosen={item.key === selected}
      variant={variant}
      wide={variant === 'grid' && columns === 1}
      onPress={() => choose(item.key)}
    />
  );

  return (
    <View
      style={[
        styles.panel,
        { maxHeight: variant === 'grid' ? '85%' : '72%', paddingBottom: Math.max(bottom, spacing.md) },
      ]}
    >
      <View style={styles.header}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Pressable accessibilityRole="button" accessibilityLabel="取消选择" onPress={onClose} style={styles.close}>
          <Icon name="close" size={22} color={colors.muted} />
        </Pressable>
      </View>
      {options.length >= SEARCH_FROM || query ? (
        <SearchField
          value={query}
          onChangeText={setQuery}
          accessibilityLabel={`搜索${title}`}
          placeholder={variant === 'chips' ? title.replace('选择', '搜索') : '搜索名称或分类路径'}
        />
      ) : null}
      {variant === 'grid' ? (
        <FlatList
          key={`${columns} ${query}`}
          data={shown}
          numColumns={columns}
          keyExtractor={({ key }) => key}
          {...dragToHideKeyboard}
          keyboardShouldPersistTaps="handled"
          columnWrapperStyle={columns === 2 ? styles.pair : undefined}
          renderItem={({ item }) => option(item)}
          ListEmptyComponent={<Nothing>{query ? NO_MATCH : '暂无可选项'}</Nothing>}
        />
      ) : (
        <ScrollView
          keyboardShouldPersistTaps="handled"
          style={styles.scroll}
          contentContainerStyle={variant === 'chips' ? styles.flow : undefined}
        >
          {shown.length > 0 ? shown.map(option) : <Nothing>{NO_MATCH}</Nothing>}
        </ScrollView>
      )}
    </View>
  );
}

function Nothing({ children }: { children: ReactNode }) {
  useAppTheme();
  return <Text style={styles.nothing}>{children}</Text>;
}

type PickerChoiceProps = {
  option: PickerOption;
  chosen: boolean;
  variant: 'grid' | 'list' | 'chips';
  wide: boolean;
  onPress(): void;
};

function PickerChoice({ option, chosen, variant, wide, onPress }: PickerChoiceProps) {
  const { colors } = useAppTheme();
  const { label, sub, disabled = false } = option;
  const second = variant === 'grid' ? sub : undefined;
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={second ? `${label}，${second}` : label}
      accessibilityState={{ checked: chosen, disabled }}
      aria-checked={chosen}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.choice,
        styles[variant],
        wide && styles.wide,
        chosen && styles.chosen,
        (pressed || disabled) && styles.faded,
      ]}
    >
      <View style={styles.choiceTexts}>
        <Text style={[styles.choiceLabel, chosen && styles.chosenLabel]}>{label}</Text>
        {second ? <Text style={styles.choiceSub}>{second}</Text> : null}
      </View>
      {chosen && variant !== 'chips' ? (
        <Icon
          name={variant === 'grid' ? 'checkmark-circle' : 'checkmark'}
          size={variant === 'grid' ? 19 : 18}
          color={colors.brand}
        />
      ) : null}
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  faded: { opacity: 0.55 },
  bottom: { justifyContent: 'flex-end', alignItems: 'center' },
  panel: {
    width: '100%',
    maxWidth: 720,
    gap: spacing.md,
    paddingHorizontal: 16,
    paddingTop: 16,
    borderTopLeftRadius: radius.xl,
    borderTopRightRadius: radius.xl,
    backgroundColor: colors.surface,
  },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  // The cross itself ends where the rows below end.
  close: { minWidth: 44, minHeight: 44, marginRight: -11, alignItems: 'center', justifyContent: 'center' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  flow: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  pair: { justifyContent: 'space-between' },
  nothing: { paddingVertical: spacing.xl, fontSize: font.small, textAlign: 'center', color: colors.muted },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 48,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  grid: {
    width: '49%',
    marginBottom: spacing.sm,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  list: { borderRadius: 12 },
  chips: { borderWidth: 1, borderColor: colors.line, borderRadius: radius.xl },
  wide: { width: '100%' },
  chosen: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  choiceTexts: { flexShrink: 1, flexGrow: 1, flexBasis: 'auto', gap: 2 },
  choiceLabel: { fontSize: font.small, fontWeight: font.w_medium, color: colors.ink },
  chosenLabel: { fontWeight: font.w_semibold, color: colors.brandDark },
  choiceSub: { fontSize: font.tiny, color: colors.muted },
}));
