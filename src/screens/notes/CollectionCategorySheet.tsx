/*
 * Offers the collection categories as a radio group in a bottom sheet and reports the key that was
 * pressed. The parent owns both the selection and the visibility: a press changes nothing here
 * until new props arrive, and the sheet does not ask to be closed after a choice.
 */
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';

export type CategoryOption = { key: string; label: string; icon: IconName };

type CollectionCategorySheetProps = {
  visible: boolean;
  categories: readonly CategoryOption[];
  /**
   * Compared with each option's key. If none matches, no option is marked.
   */
  selectedKey: string;
  onClose(): void;
  /**
   * Also called for the option that is chosen already.
   */
  onSelect(key: string): void;
};

const NARROW = 340;
const LARGE_TEXT = 1.35;

export function CollectionCategorySheet({
  visible,
  categories,
  selectedKey,
  onClose,
  onSelect,
}: CollectionCategorySheetProps) {
  const { colors } = useAppTheme();
  const { width, fontScale } = useResponsiveLayout();
  // Either condition is enough for one column. A width of 339 gives one and 340 gives two; a font
  // scale of 1.35 gives one even on a wide window.
  const columns = width < NARROW || fontScale >= LARGE_TEXT ? 1 : 2;
  return (
    <AppBottomSheet
      visible={visible}
      title="选择收藏分类"
      subtitle="选择后只显示这一类；随时可以切回全部。"
      onClose={onClose}
      footer={<Button full label="取消" variant="ghost" onPress={onClose} />}
    >
      <View role="radiogroup" aria-label="收藏分类" style={styles.options}>
        {categories.map(({ key, label, icon }) => {
          const chosen = key === selectedKey;
          // The choice shows in the border, the weight of the label and a checkmark, so it does
          // not depend on colour alone.
          return (
            <Pressable
              key={key}
              accessibilityRole="radio"
              accessibilityLabel={label}
              accessibilityState={{ checked: chosen }}
              aria-checked={chosen}
              onPress={() => onSelect(key)}
              style={({ pressed }) => [
                styles.option,
                { width: columns === 1 ? '100%' : '48.5%' },
                chosen && styles.chosen,
                pressed && styles.pressed,
              ]}
            >
              <Icon name={icon} size={iconSize.lg} color={chosen ? colors.brandDark : colors.muted} />
              <Text style={[styles.label, chosen && styles.chosenLabel]}>{label}</Text>
              {chosen ? <Icon name="checkmark-circle" size={iconSize.md} color={colors.brand} /> : null}
            </Pressable>
          );
        })}
      </View>
    </AppBottomSheet>
  );
}

/**
 * Two options of 48.5% fill 97% of a row, and `space-between` turns the other 3% into the gap. A
 * wider option or a `columnGap` above that would wrap the second one.
 */
const styles = createThemedStyles((colors) => ({
  options: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: spacing.sm },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 52,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand, backgroundColor: accentWash(colors) },
  label: { flex: 1, fontSize: font.body, fontWeight: font.w_medium, color: colors.ink },
  chosenLabel: { fontWeight: font.w_semibold, color: colors.brandDark },
  pressed: { opacity: 0.6 },
}));
