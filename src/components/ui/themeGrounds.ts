import type { AppThemeColors } from './theme';
import { ensureHexContrast, hexRgba, mixHex } from './themeColors';

/**
 * The palette measures its texts against cards, while a page is darker, and its `brandTint` cannot be told from a card
 * in most skins. What is drawn with these holds on both.
 */

/** Text that is lighter than `ink`. A little more than readable, so that it is so on a tinted card, too. */
export const pageText = (color: string, { bg, ink }: AppThemeColors) => ensureHexContrast(color, bg, ink, 4.7);

const WASH = 0.15;

/** A veil of the accent, for tinted buttons, bubbles and chosen options that may stand on a page as well as on a card. */
export const accentWash = ({ brand }: AppThemeColors) => hexRgba(brand, WASH);

/** The edge of what would not be found without it: a field to type into, a switch that is off. */
export const controlEdge = ({ faint, surface, ink }: AppThemeColors) => ensureHexContrast(faint, surface, ink, 3.2);

/** The pet's bubble: its own colour is that of the page in some skins, from which a bubble has to stand out. */
export const assistantGround = ({ assistantSurface, surface }: AppThemeColors) =>
  mixHex(assistantSurface, surface, 0.65);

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

type Swap = ReadonlyMap<unknown, string>;

/** What becomes of the palette's colours in a style sheet, by the member that they are given to. */
export type DrawnColors = { color: Swap; backgroundColor: Swap };

export const drawnColors = (colors: AppThemeColors): DrawnColors => ({
  color: new Map(LIGHTER_ROLES.map((role) => [colors[role], pageText(colors[role], colors)])),
  backgroundColor: new Map([[colors.brandTint, mixHex(colors.surface, colors.brand, WASH)]]),
});

/** A style sheet whose texts can be read and whose tints can be seen. */
export function asDrawn<T extends object>(sheet: T, drawn: DrawnColors): T {
  const styles = Object.entries(sheet).map(
    ([name, style]: [string, { color?: unknown; backgroundColor?: unknown }]) => {
      const color = drawn.color.get(style?.color);
      const backgroundColor = drawn.backgroundColor.get(style?.backgroundColor);
      return [name, { ...style, ...(color && { color }), ...(backgroundColor && { backgroundColor }) }];
    },
  );
  return Object.fromEntries(styles);
}
