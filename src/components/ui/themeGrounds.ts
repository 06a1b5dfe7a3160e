import type { AppThemeColors } from './theme';
import { ensureHexContrast, hexRgba } from './themeColors';

/**
 * The palette measures its colours against cards. These hold on the darker ground of a page as well, so a piece need
 * not know what it stands on.
 */

/** Text that is lighter than `ink`. A little more than readable, so that it is so on a tinted card, too. */
export const pageText = (color: string, { bg, ink }: AppThemeColors) => ensureHexContrast(color, bg, ink, 4.7);

/** The ground of what is chosen, of tinted buttons and of icon bubbles: a veil of the accent. */
export const accentWash = ({ brand }: AppThemeColors) => hexRgba(brand, 0.15);

/** The edge of what would not be found without it: a field to type into, a switch that is off. */
export const controlEdge = ({ faint, surface, ink }: AppThemeColors) => ensureHexContrast(faint, surface, ink, 3.2);

/** Roles that texts are drawn in and that are not dark enough for every ground as they are. */
const LIGHTER_ROLES = [
  'inkSoft',
  'muted',
  'brand',
  'successText',
  'dangerText',
  'success',
  'warning',
  'danger',
  'info',
  'gold',
  'violet',
] as const;

/** For each colour that texts are given, the one that can be read wherever they stand. */
export const readableTexts = (colors: AppThemeColors): ReadonlyMap<unknown, string> =>
  new Map(LIGHTER_ROLES.map((role) => [colors[role], pageText(colors[role], colors)]));

/** A style sheet with such texts. */
export function withReadableTexts<T extends object>(sheet: T, readable: ReadonlyMap<unknown, string>): T {
  const fitted = Object.entries(sheet).map(([name, style]: [string, { color?: unknown }]) => {
    const color = readable.get(style?.color);
    return [name, color ? { ...style, color } : style];
  });
  return Object.fromEntries(fitted);
}
