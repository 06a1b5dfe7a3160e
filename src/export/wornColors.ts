/** The roles of the app's palette that exported pages use. */
export type ExportColors = { readonly [Role in 'ink' | 'line' | 'white' | 'brandDark' | 'muted']: string };

let worn: () => ExportColors;

/** The theme tells as it loads where its colours of the moment are to be had. */
export function exportInColors(current: () => ExportColors) {
  worn = current;
}

/** What the app wears at this moment, so that what leaves it looks the same. */
export const wornColors = () => worn();
