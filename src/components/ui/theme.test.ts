/*
 * Guards the themes from the lookup of an id to the colours on the screen. The first tests fix the
 * fallback and one derived palette value by value. The middle block runs for every id of the table
 * and measures contrasts, partly on colours that went through `asDrawn`, as these may differ from
 * the palette. The last test switches the active theme, which is state shared by the whole module,
 * and goes back to the default at its end.
 */
import { StyleSheet } from 'react-native';
import { describe, expect, test } from 'vitest';
import { appThemeSystemBars, isKnownAppThemeId, SKIN_VISUAL_THEMES, skinVisualTheme } from './skins';
import { activateAppThemeStyles, colors, createThemedStyles, glassSurface, resolveAppTheme } from './theme';
import { contrastRatio, ensureHexContrast, mixHex } from './themeColors';
import { accentWash, asDrawn, controlEdge, drawnColors } from './themeGrounds';

/**
 * Near misses are included: the beginning of a real id, a real id with an addition, and
 * `constructor`, which every plain object inherits.
 */
const strangers = [undefined, null, '', '  ', 'azure', 'constructor', 'azure-study-2'];

test('an id that names no theme gives the default one everywhere', () => {
  const base = resolveAppTheme('sprout');
  for (const id of strangers) {
    expect(resolveAppTheme(id)).toEqual(base);
    expect(skinVisualTheme(id)).toBe(SKIN_VISUAL_THEMES.sprout);
    expect(isKnownAppThemeId(id)).toBe(false);
    // The default page ground, which differs from the `surfaceSoft` in the row of `sprout`.
    expect(appThemeSystemBars(id).backgroundColor).toBe('#E4EEE8');
  }
  expect(isKnownAppThemeId('sprout')).toBe(true);
  expect(skinVisualTheme(' Snow-Reader ')).toBe(SKIN_VISUAL_THEMES['snow-reader']);
  expect(appThemeSystemBars('azure-study')).toMatchObject({ backgroundColor: '#C9E4FA', pageScrimColor: '#C9E4FA' });
});

test('a skin becomes a whole palette', () => {
  // Values in capitals are taken from the row unchanged, such as `bg` from `surfaceSoft`; those in
  // small letters are computed. The accent `#B4744D` has become the darker brand `#9d6841`, and
  // `glassLine` repeats that brand as 157,104,65.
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
  // An accent that needs no correction stays as the table spells it.
  expect(resolveAppTheme('azure-study').colors.brand).toBe('#246FAF');
});

// A new row in the table is tested without any change here.
describe.each(Object.keys(SKIN_VISUAL_THEMES))('the kit in %s', (id) => {
  const { colors: palette } = resolveAppTheme(id);
  const { surface, bgSolid, bg, cardTint, brandTint, onBrand, white, inkSoft } = palette;
  /** Cards, sheets and pages: a piece may stand on any of them. */
  const grounds = { surface, bgSolid, bg };
  // What a translucent wash of the brand colour looks like on a solid ground. The strength is read
  // from the end of the `rgba(...)` text, so the test follows `accentWash` and repeats no number
  // of its own.
  const washed = (ground: string) => {
    const [, alpha] = /,([\d.]+)\)$/u.exec(accentWash(palette)) ?? [];
    return mixHex(ground, palette.brand, Number(alpha));
  };
  // The name becomes the message of a failure and tells which pair of colours is too close.
  const expectPair = (name: string, color: string, ground: string, least: number) =>
    expect(contrastRatio(color, ground), name).toBeGreaterThanOrEqual(least);

  // 4.5 is the WCAG minimum for text of normal size; the edges in the next test need only 3.
  test('has texts that can be read', () => {
    const roles = [
      ...(['ink', 'inkSoft', 'muted', 'brand', 'brandDark', 'successText', 'dangerText'] as const),
      ...(['success', 'warning', 'danger', 'info', 'gold', 'violet'] as const),
    ];
    // Each role becomes a small style, because `asDrawn` works on style sheets and not on single
    // colours.
    const sheet = Object.fromEntries(roles.map((role) => [role, { color: palette[role] }]));
    const drawn = asDrawn(sheet, drawnColors(palette));
    for (const [role, { color }] of Object.entries(drawn)) {
      for (const [name, ground] of Object.entries({ ...grounds, cardTint, brandTint })) {
        expectPair(`${role} on ${name}`, color, ground, 4.5);
      }
    }
    expectPair('a second line on a chosen option', drawn.muted.color, washed(surface), 4.5);
    expectPair('a main button', onBrand, palette.brand, 4.5);
    expectPair('a chosen neutral chip', white, inkSoft, 4.5);
    expectPair('a toast', surface, palette.ink, 4.5);
    // The name of the ground is built from the tone, so each of these needs a `Tint` partner in
    // the palette.
    for (const tone of ['success', 'warning', 'danger', 'info', 'gold', 'violet'] as const) {
      expectPair(`${tone} on its own tint`, drawn[tone].color, palette[`${tone}Tint`], 4.5);
    }
  });

  test('has chosen options, tinted buttons and bubbles that stand out', () => {
    for (const [name, ground] of Object.entries(grounds)) {
      expectPair(`the tint on ${name}`, washed(ground), ground, 1.16);
      expectPair(`a label on the tint on ${name}`, palette.brandDark, washed(ground), 4.5);
      expectPair(`the edge of what is chosen or focused on ${name}`, palette.brand, ground, 3);
    }
    // A tinted background has to end up as the same colour as the wash on a card, so both look
    // alike there.
    const { tinted } = asDrawn({ tinted: { backgroundColor: brandTint } }, drawnColors(palette));
    expect(tinted.backgroundColor).toBe(washed(surface));
    // `asDrawn` is handed colour values without the names of their roles; if both tints were
    // equal, it could not tell them apart.
    expect(brandTint).not.toBe(cardTint);
    for (const ground of [surface, cardTint]) expectPair('the edge of a field', controlEdge(palette), ground, 3);
  });
});

test('a colour that no step makes readable ends black or white', () => {
  // Against `#777777` black reaches a contrast of about 4.7 and white about 4.5, so the darker end
  // wins; among the dark greys of the next line it is white.
  expect(ensureHexContrast('#808080', '#777777', '#7f7f7f')).toBe('#000000');
  expect(ensureHexContrast('#333333', '#222222', '#444444')).toBe('#ffffff');
  expect(contrastRatio('#ffffff', '#000000')).toBeCloseTo(21);
  // Only the long form with six digits is understood; the short one gives NaN, which fails every
  // comparison with a minimum.
  expect(contrastRatio('#fff', '#000000')).toBeNaN();
});

test('a style sheet follows the theme in place and stays made of classes', () => {
  // Counts the runs of the builder: one on creation and one for each real change of theme.
  let builds = 0;
  const styles = createThemedStyles((palette, card): Record<string, object> => {
    builds += 1;
    // `colors` is the shared import and not the parameter. The expected `borderColor` below
    // therefore proves that the import is already switched when the builder runs.
    const title = { color: palette.ink, borderColor: colors.line };
    // The condition holds only for the default palette, so the two themes give sheets with
    // different keys. After a switch `onlyBase` must be gone and not merely be joined by `card`.
    return palette.onBrand === palette.surface ? { title, onlyBase: { top: 1 } } : { title, card };
  });
  expect(styles).toHaveProperty('onlyBase');

  const theme = activateAppThemeStyles(' AZURE-study ');
  expect(styles).toEqual({
    title: { color: '#254F72', borderColor: theme.colors.line },
    card: theme.glassSurface,
  });
  expect([colors.brand, glassSurface.shadowColor]).toEqual(['#246FAF', '#254F72']);
  // React Native for the web lets `StyleSheet` be called as a function and answers with class
  // names and inline styles. Null for the latter means that the refilled style was still
  // registered as classes.
  const [className, inline] = (StyleSheet as unknown as (style: object) => [string, object | null])(styles.title);
  expect(className).toContain('r-color-');
  expect(inline).toBeNull();

  // Another spelling of the active id changes nothing: the same theme object comes back and no
  // sheet is built again, so the count stays at 2.
  expect(activateAppThemeStyles('azure-study')).toBe(theme);
  expect(builds).toBe(2);
  // An absent id brings the default back, and with it the key that the other theme had removed.
  activateAppThemeStyles(null);
  expect(styles).toHaveProperty('onlyBase');
});
