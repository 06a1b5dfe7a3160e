import { StyleSheet } from 'react-native';
import { exportInColors } from '@/export/wornColors';
import { DEFAULT_THEME_ID, knownThemeId, type SkinVisualTheme, skinVisualTheme } from './skins';
import { contrastRatio, ensureHexContrast, hexRgba, isReadable, mixHex } from './themeColors';
import { asDrawn, drawnColors } from './themeGrounds';

export { contrastRatio, relativeLuminance } from './themeColors';

export const spacing = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, xxl: 28, xxxl: 40 } as const;

export const radius = { sm: 10, md: 14, lg: 18, xl: 24, pill: 999 } as const;

export const font = {
  display: 26,
  h1: 22,
  h2: 18,
  h3: 16,
  body: 14.5,
  small: 13,
  tiny: 11.5,
  w_bold: '800',
  w_semibold: '700',
  w_medium: '600',
  w_regular: '400',
} as const;

export const iconSize = { xs: 14, sm: 16, md: 18, lg: 20, xl: 24 } as const;

export const bubbleSize = { sm: 28, md: 34, lg: 40 } as const;

function dropShadow(shadowOpacity: number, shadowRadius: number, height: number, elevation: number) {
  return { shadowColor: '#20302a', shadowOpacity, shadowRadius, shadowOffset: { width: 0, height }, elevation };
}

export const shadow = {
  soft: dropShadow(0.06, 8, 3, 2),
  card: dropShadow(0.1, 18, 8, 5),
  float: dropShadow(0.16, 24, 12, 12),
};

const baseColors = {
  /** Filled main buttons, selected states, accent icons and links. */
  brand: '#2f7d61',
  /** Accent-coloured text and icons on light ground. */
  brandDark: '#255f4a',
  /** Accent borders, text selection, switch tracks, small spinners. */
  brandSoft: '#57a385',
  /** Light accent ground: icon bubbles, chips, info dialogs. */
  brandTint: '#e7f3ec',
  /** Stronger accent ground and the borders of accent tiles. */
  brandTintStrong: '#d6ebe0',
  /** Page ground while the focus timer fills the screen. */
  focusImmersive: '#3f725f',
  /** Primary text. */
  ink: '#1f2d27',
  /** Secondary text, dialog messages. */
  inkSoft: '#3d4f47',
  /** Captions, hints, inactive icons. */
  muted: '#64736f',
  /** Placeholders, inactive tab icons, chevrons. */
  faint: '#94a49d',
  /** Borders and separators. */
  line: '#e3ece8',
  /** The faintest borders. */
  hairline: 'rgba(31,45,39,0.06)',
  /** Page ground. */
  bg: '#e4eee8',
  /** Opaque ground of sheets and full-screen pages. */
  bgSolid: '#f4f8f6',
  /** Cards; text colours are made readable against it. */
  surface: '#ffffff',
  /** Tinted rows, inputs, secondary buttons. */
  cardTint: '#f6faf8',
  /** The pet's chat bubble and its border. */
  assistantSurface: '#e3eee8',
  assistantBorder: '#b6ddce',
  /** Translucent panels, dialog cards, their borders, and the accent hairline of glass cards. */
  glass: 'rgba(255,255,255,0.72)',
  glassStrong: 'rgba(255,255,255,0.9)',
  glassBorder: 'rgba(255,255,255,0.85)',
  glassLine: 'rgba(47,125,97,0.12)',
  success: '#2f9e6f',
  successText: '#21734f',
  successTint: '#e6f5ee',
  warning: '#c07f2e',
  warningTint: '#fbf1e0',
  danger: '#d0584a',
  /** Danger text, destructive labels. */
  dangerText: '#a33d33',
  /** Danger ground, destructive buttons. */
  dangerTint: '#fbece9',
  info: '#5a7d9e',
  infoTint: '#eaf1f6',
  /** Favourites, rewards, highlights. */
  gold: '#c1972f',
  goldTint: '#faf3df',
  /** Recommendations and special moments. */
  violet: '#7a5fbf',
  violetTint: '#f0ecfa',
  white: '#ffffff',
  /** Text and icons on `brand` fills. */
  onBrand: '#ffffff',
  /** Scrim behind dialogs and sheets. */
  overlay: 'rgba(24,38,32,0.42)',
};

export type AppThemeColors = { readonly [Role in keyof typeof baseColors]: string };

function glassSurfaceStyle(backgroundColor: string, borderColor: string, shadowColor: string) {
  return { backgroundColor, borderWidth: 1, borderColor, borderRadius: radius.lg, ...shadow.card, shadowColor };
}

/** The card style of a theme. */
export type GlassSurface = Readonly<ReturnType<typeof glassSurfaceStyle>>;

export type ResolvedAppTheme = { readonly colors: AppThemeColors; readonly glassSurface: GlassSurface };

function colorOn(fill: string, ink: string): string {
  if (isReadable('#ffffff', fill)) return '#ffffff';
  if (isReadable(ink, fill)) return ink;
  return contrastRatio('#000000', fill) > contrastRatio('#ffffff', fill) ? '#000000' : '#ffffff';
}

function skinTheme(skin: SkinVisualTheme): ResolvedAppTheme {
  const lighter = (color: string, share: number) => mixHex(color, '#ffffff', share);
  const surface = lighter(skin.surface, 0.46);
  const readable = (color: string) => ensureHexContrast(color, surface, skin.ink);
  const brand = readable(skin.accent);
  const muted = readable(skin.muted);
  const colors: AppThemeColors = {
    ...baseColors,
    brand,
    brandDark: skin.ink,
    brandSoft: lighter(brand, 0.22),
    brandTint: lighter(skin.surface, 0.2),
    brandTintStrong: skin.surfaceSoft,
    focusImmersive: skin.ink,
    ink: skin.ink,
    inkSoft: readable(lighter(skin.ink, 0.16)),
    muted,
    faint: lighter(muted, 0.25),
    line: lighter(skin.border, 0.42),
    hairline: hexRgba(skin.ink, 0.07),
    bg: skin.surfaceSoft,
    bgSolid: skin.surface,
    surface,
    cardTint: lighter(skin.surface, 0.25),
    assistantSurface: lighter(skin.surfaceSoft, 0.16),
    assistantBorder: lighter(skin.border, 0.36),
    glass: 'rgba(255,255,255,0.74)',
    glassStrong: 'rgba(255,255,255,0.91)',
    glassBorder: 'rgba(255,255,255,0.88)',
    glassLine: hexRgba(brand, 0.16),
    onBrand: colorOn(brand, skin.ink),
    overlay: hexRgba(skin.ink, 0.44),
  };
  return { colors, glassSurface: glassSurfaceStyle(surface, colors.glassLine, skin.ink) };
}

/** The whole palette of a theme. An id that names none gives the app's own palette. */
export function resolveAppTheme(themeId: string | null | undefined): ResolvedAppTheme {
  const id = knownThemeId(themeId);
  if (id !== DEFAULT_THEME_ID) return skinTheme(skinVisualTheme(id));
  return {
    colors: { ...baseColors },
    glassSurface: glassSurfaceStyle(baseColors.surface, baseColors.glassLine, shadow.card.shadowColor),
  };
}

let activeId = DEFAULT_THEME_ID;
let active = resolveAppTheme(activeId);
let drawn = drawnColors(active.colors);

/** A record whose members always read from the theme that is active now. */
function liveView<T extends object>(current: () => T): Readonly<T> {
  const view = {} as T;
  for (const key of Object.keys(current()) as (keyof T)[]) {
    Object.defineProperty(view, key, { enumerable: true, get: () => current()[key] });
  }
  return view;
}

/** The active theme's colours. Read them while drawing: a copy made when a module loads keeps the old theme. */
export const colors: AppThemeColors = liveView(() => active.colors);
exportInColors(() => active.colors);

export const glassSurface: GlassSurface = liveView(() => active.glassSurface);

export const theme = { colors, spacing, radius, font, shadow, glassSurface };

// biome-ignore lint/suspicious/noExplicitAny: the shape that StyleSheet.create asks for
type AnyStyles = StyleSheet.NamedStyles<any>;

type StyleFactory<T> = (colors: AppThemeColors, glassSurface: GlassSurface) => T & AnyStyles;

type ThemedSheet = { styles: Record<string, unknown>; factory: StyleFactory<unknown> };

const sheets: ThemedSheet[] = [];

function rebuildThemedStyles({ styles, factory }: ThemedSheet) {
  // Created anew each time: what the browser gets are classes, and a style object never changes once drawn.
  const next: Record<string, unknown> = StyleSheet.create(asDrawn(factory(active.colors, active.glassSurface), drawn));
  for (const name of Object.keys(styles)) {
    if (!Object.hasOwn(next, name)) delete styles[name];
  }
  Object.assign(styles, next);
}

/**
 * The style sheet of a module, made once when it loads:
 *
 *     const styles = createThemedStyles((colors) => ({ title: { color: colors.ink, fontSize: font.h2 } }));
 *
 * The record stays the same and changes in place when the theme switches, so every component that draws with it
 * calls `useAppTheme()`, which makes it draw again. Texts come out dark enough for
 * a page, and `brandTint` strong enough for a card.
 */
export function createThemedStyles<T extends StyleSheet.NamedStyles<T> | AnyStyles>(factory: StyleFactory<T>): T {
  const sheet: ThemedSheet = { styles: {}, factory };
  rebuildThemedStyles(sheet);
  sheets.push(sheet);
  return sheet.styles as T;
}

/** Makes a theme the one that the whole app draws with. Only the theme provider calls this. */
export function activateAppThemeStyles(themeId: string | null | undefined): ResolvedAppTheme {
  const id = knownThemeId(themeId);
  if (id === activeId) return active;
  activeId = id;
  active = resolveAppTheme(id);
  drawn = drawnColors(active.colors);
  sheets.forEach(rebuildThemedStyles);
  return active;
}
