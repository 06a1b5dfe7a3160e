/*
 * Draws the theme's background colours with the text colours used on them, then a sample line in
 * each font size. The colours are read from the current theme during render, so the same table of
 * role names serves whichever theme is active. A swatch lists its text roles from the top and puts
 * the name of its ground at the bottom.
 */
import { Text, View } from 'react-native';
import { type AppThemeColors, Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { KitSection } from './KitSection';

/**
 * Taken from the theme's own keys, so a colour that is renamed or removed there fails type
 * checking in the table below.
 */
type Role = keyof AppThemeColors;

/** Each ground with the text colours that are read on it. */
const PAIRS: [ground: Role, texts: Role[]][] = [
  ['bg', ['ink', 'brandDark']],
  ['bgSolid', ['ink', 'brandDark']],
  ['surface', ['ink', 'inkSoft', 'muted', 'brand']],
  ['cardTint', ['ink', 'muted']],
  ['brandTint', ['brandDark']],
  ['brandTintStrong', ['brandDark']],
  ['brand', ['onBrand']],
  ['focusImmersive', ['white']],
  ['assistantSurface', ['ink']],
  ['successTint', ['successText']],
  ['warningTint', ['ink']],
  ['dangerTint', ['dangerText']],
  ['infoTint', ['ink']],
  ['goldTint', ['ink']],
  ['violetTint', ['ink']],
];

/**
 * The literal types let font[size] be checked, and the order here is the order on the page.
 */
const SIZES = ['display', 'h1', 'h2', 'h3', 'body', 'small', 'tiny'] as const;

export function KitFoundations() {
  // The ground's name is drawn in the first text colour of its pair, successText on successTint
  // for example. Each list therefore needs at least one entry, and its first should be readable on
  // that ground.
  const { colors } = useAppTheme();
  return (
    <KitSection title="颜色与文字" note="底色和能放在上面的文字；31 套配色都由同一组角色推出。">
      <View style={styles.swatches}>
        {PAIRS.map(([ground, texts]) => (
          <View key={ground} style={[styles.swatch, { backgroundColor: colors[ground] }]}>
            {texts.map((text) => (
              <Text key={text} numberOfLines={1} style={[styles.role, { color: colors[text] }]}>
                {text}
              </Text>
            ))}
            <Text numberOfLines={1} style={[styles.ground, { color: colors[texts[0]] }]}>
              {ground}
            </Text>
          </View>
        ))}
      </View>
      <Card tone="solid">
        {SIZES.map((size) => (
          <Text key={size} numberOfLines={1} style={[styles.sample, { fontSize: font[size] }]}>
            {`${size} 慢慢来 Aa 12`}
          </Text>
        ))}
      </Card>
    </KitSection>
  );
}

/**
 * Swatches start at 104 wide, grow to fill their row and wrap when it is full. The automatic top
 * margin pushes the ground's name to the bottom, and the samples share a line height of 34, so
 * their rows are equally tall whatever the font size.
 */
const styles = createThemedStyles((colors) => ({
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  swatch: {
    flexGrow: 1,
    flexBasis: 104,
    minHeight: 112,
    padding: spacing.sm,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.sm,
  },
  role: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold },
  ground: { marginTop: 'auto', fontSize: font.tiny },
  sample: { color: colors.ink, lineHeight: 34 },
}));
