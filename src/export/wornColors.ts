/** The roles of the app's palette that exported pages use. */
type Role = 'bg' | 'ink' | 'inkSoft' | 'muted' | 'line' | 'white' | 'brand' | 'brandDark' | 'brandTint' | 'gold';
export type ExportColors = { readonly [Key in Role]: string };

let worn: () => ExportColors;

/** The theme tells as it loads where its colours of the moment are to be had. */
export function exportInColors(current: () => ExportColors) {
  worn = current;
}

/** What the app wears at this moment, so that what leaves it looks the same. */
export const wornColors = () => worn();
