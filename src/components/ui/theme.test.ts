import { StyleSheet } from 'react-native';
import { expect, test } from 'vitest';
import { appThemeSystemBars, isKnownAppThemeId, SKIN_VISUAL_THEMES, skinVisualTheme } from './skins';
import {
  type AppThemeColors,
  activateAppThemeStyles,
  colors,
  createThemedStyles,
  glassSurface,
  resolveAppTheme,
} from './theme';
import { contrastRatio, ensureHexContrast } from './themeColors';

const strangers = [undefined, null, '', '  ', 'azure', 'constructor', 'azure-study-2'];

test('an id that names no theme gives the default one everywhere', () => {
  const base = resolveAppTheme('sprout');
  for (const id of strangers) {
    expect(resolveAppTheme(id)).toEqual(base);
    expect(skinVisualTheme(id)).toBe(SKIN_VISUAL_THEMES.sprout);
    expect(isKnownAppThemeId(id)).toBe(false);
    expect(appThemeSystemBars(id).backgroundColor).toBe('#E4EEE8');
  }
  expect(isKnownAppThemeId('sprout')).toBe(true);
  expect(skinVisualTheme(' Snow-Reader ')).toBe(SKIN_VISUAL_THEMES['snow-reader']);
  expect(appThemeSystemBars('azure-study')).toMatchObject({ backgroundColor: '#C9E4FA', pageScrimColor: '#C9E4FA' });
});

test('a skin becomes a whole palette', () => {
  const { colors: palette, glassSurface: card } = resolveAppTheme('education-kindergarten');
  expect(palette).toMatchObject({
    surface: '#fffcf3',
    brand: '#9d6841',
    muted: '#79694F',
    inkSoft: '#746242',
    brandSoft: '#b3896b',
    brandTint: '#fffaed',
    faint: '#9b8f7b',
    line: '#ead5ac',
    hairline: 'rgba(89,68,30,0.07)',
    cardTint: '#fffbef',
    assistantSurface: '#fbedbf',
    assistantBorder: '#e7d0a3',
    glassLine: 'rgba(157,104,65,0.16)',
    overlay: 'rgba(89,68,30,0.44)',
    onBrand: '#ffffff',
    ink: '#59441E',
    bg: '#FAEAB3',
    bgSolid: '#FFF9E9',
    success: '#2f9e6f',
  });
  expect(card).toMatchObject({ backgroundColor: '#fffcf3', shadowColor: '#59441E', shadowOpacity: 0.1 });
  expect(resolveAppTheme('azure-study').colors.brand).toBe('#246FAF');
});

test.each(Object.keys(SKIN_VISUAL_THEMES))('text can be read in %s', (id) => {
  const { colors: palette } = resolveAppTheme(id);
  const pairs: [keyof AppThemeColors, keyof AppThemeColors][] = [
    ['ink', 'surface'],
    ['ink', 'bg'],
    ['inkSoft', 'surface'],
    ['muted', 'surface'],
    ['brand', 'surface'],
    ['brandDark', 'brandTintStrong'],
    ['onBrand', 'brand'],
  ];
  for (const [text, ground] of pairs) {
    expect(contrastRatio(palette[text], palette[ground]), `${text} on ${ground}`).toBeGreaterThanOrEqual(4.5);
  }
});

test('a colour that no step makes readable ends black or white', () => {
  expect(ensureHexContrast('#808080', '#777777', '#7f7f7f')).toBe('#000000');
  expect(ensureHexContrast('#333333', '#222222', '#444444')).toBe('#ffffff');
  expect(contrastRatio('#ffffff', '#000000')).toBeCloseTo(21);
  expect(contrastRatio('#fff', '#000000')).toBeNaN();
});

test('a style sheet follows the theme in place and stays made of classes', () => {
  let builds = 0;
  const styles = createThemedStyles((palette, card): Record<string, object> => {
    builds += 1;
    const title = { color: palette.ink, borderColor: colors.line };
    return palette.onBrand === palette.surface ? { title, onlyBase: { top: 1 } } : { title, card };
  });
  expect(styles).toHaveProperty('onlyBase');

  const theme = activateAppThemeStyles(' AZURE-study ');
  expect(styles).toEqual({
    title: { color: '#254F72', borderColor: theme.colors.line },
    card: theme.glassSurface,
  });
  expect([colors.brand, glassSurface.shadowColor]).toEqual(['#246FAF', '#254F72']);
  const [className, inline] = (StyleSheet as unknown as (style: object) => [string, object | null])(styles.title);
  expect(className).toContain('r-color-');
  expect(inline).toBeNull();

  expect(activateAppThemeStyles('azure-study')).toBe(theme);
  expect(builds).toBe(2);
  activateAppThemeStyles(null);
  expect(styles).toHaveProperty('onlyBase');
});
