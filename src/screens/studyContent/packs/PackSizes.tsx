/*
 * Draws one radio button for each entry of `PACK_SIZES`, with the question count above its price.
 * The choice is held by the owner: a press reports the size through `onChoose`, and the mark moves
 * when `chosen` comes back changed. The price line comes from `costCopy`, which also copes with
 * capabilities that are still null.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { PACK_SIZES, type PackSize, type PersonalStudyPackCapabilities } from '@/contracts/studyPacks';
import { costCopy } from './packTexts';

type PackSizesProps = {
  /**
   * Null still leaves the sizes selectable; the price then shows a dash instead of a number.
   */
  capabilities: PersonalStudyPackCapabilities | null;
  chosen: PackSize;
  onChoose(size: PackSize): void;
};

/** How many questions, and what they cost. */
export function PackSizes({ capabilities, chosen, onChoose }: PackSizesProps) {
  useAppTheme();
  return (
    <View role="radiogroup" aria-label="题量" style={styles.row}>
      {PACK_SIZES.map((size) => (
        <Pressable
          key={size}
          role="radio"
          aria-checked={size === chosen}
          onPress={() => onChoose(size)}
          style={({ pressed }) => [styles.size, size === chosen && styles.chosen, pressed && styles.pressed]}
        >
          <Text style={styles.count}>{size} 题</Text>
          <Text maxFontSizeMultiplier={1.2} style={styles.cost}>
            {costCopy(capabilities, size)}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * `chosen` recolours the border that `size` already has instead of adding one, so the layout does
 * not shift when the choice moves. It has to follow `size` in the style array to take effect.
 */
const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', gap: spacing.sm },
  size: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 58,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  pressed: { opacity: 0.75 },
  count: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  cost: { fontSize: 11, textAlign: 'center', color: colors.muted },
}));
