/*
 * Holds the table of colour themes and answers lookups by id, for the colours as well as for the
 * system bars. Every lookup passes through `knownThemeId`, which cleans the spelling and falls
 * back to the default, so callers may hand in ids that are absent or unknown. The bar styles are
 * computed once from the same table when the module loads, and therefore have exactly its ids.
 * Rows and tables are frozen because all callers share the same objects.
 */
import { ownEntry } from '@/core/text';

/**
 * Each row of the table names one of these; a new motif has to be added here before a row can use
 * it.
 */
export type SkinMotif = 'leaf' | 'bloom' | 'wyde' | 'paper' | 'star' | 'aurora' | 'ribbon' | 'snow';

/** The colours and the motif of one outfit of the pet, which is also one colour theme of the app. */
export type SkinVisualTheme = {
  readonly surface: string;
  readonly surfaceSoft: string;
  readonly accent: string;
  readonly border: string;
  readonly ink: string;
  readonly muted: string;
  readonly motif: SkinMotif;
};

/**
 * The bars are drawn over the page, so both colours repeat the page's ground. The icons are dark
 * for every theme, which calls for light grounds.
 */
export type SystemBarsStyle = {
  readonly barStyle: 'dark-content';
  readonly backgroundColor: string;
  readonly translucent: true;
  readonly pageScrimColor: string;
};

/**
 * Has to be a key of `SKIN_VISUAL_THEMES`: the fallback is not looked up again, and without its
 * row the lookups would return undefined.
 */
export const DEFAULT_THEME_ID = 'sprout';

/** The page ground of the app's own palette, which is not derived from the row of `sprout`. */
export const DEFAULT_PAGE_GROUND = '#E4EEE8';

/**
 * Six of the arguments are plain strings, so the compiler does not notice two colours that changed
 * places; keep to the order of the parameters.
 */
function skin(
  surface: string,
  surfaceSoft: string,
  accent: string,
  border: string,
  ink: string,
  muted: string,
  motif: SkinMotif,
): SkinVisualTheme {
  return Object.freeze({ surface, surfaceSoft, accent, border, ink, muted, motif });
}

/**
 * Keys have to be trimmed and in lower case, since ids are brought into that form before the
 * lookup and another spelling would never be found. The record's type accepts any string as a key,
 * so index it only with an id from `knownThemeId`.
 */
export const SKIN_VISUAL_THEMES: Readonly<Record<string, SkinVisualTheme>> = Object.freeze({
  'education-kindergarten': skin('#FFF9E9', '#FAEAB3', '#B4744D', '#DAB670', '#59441E', '#79694F', 'leaf'),
  'education-preschool': skin('#EFF9F0', '#D6F0D7', '#617937', '#8EB791', '#304E38', '#627566', 'bloom'),
  'education-elementary': skin('#EDF8FD', '#D4EBEB', '#32606D', '#87AFC8', '#2E4E68', '#5E7485', 'leaf'),
  'education-middle': skin('#EAF8F5', '#C8E9DF', '#277969', '#7EBBAA', '#265047', '#587970', 'wyde'),
  'education-high': skin('#FFF4E9', '#EBCFA8', '#97523A', '#CCA969', '#384764', '#746B59', 'paper'),
  'education-college': skin('#EDF2FF', '#CCD9EF', '#344F83', '#8AADD7', '#2D4369', '#62758B', 'star'),
  'education-master': skin('#F5F2FF', '#DFDBEA', '#62426F', '#B296CC', '#4D3B67', '#796C88', 'aurora'),
  'education-doctor': skin('#FFFAED', '#E9E1C7', '#725629', '#BC9C57', '#35445F', '#756C56', 'star'),
  'healer-lantern': skin('#F4F8F7', '#DCE9E6', '#9A6B21', '#7FA9A0', '#2C4B46', '#5F7772', 'leaf'),
  'homecoming-starlight': skin('#E1FBF5', '#BDEDE2', '#A66E12', '#2FA99B', '#124D48', '#4D746F', 'wyde'),
  'dawn-companion': skin('#FFF4E5', '#F3D9B8', '#2C7A70', '#65B5A3', '#31534C', '#6B756E', 'ribbon'),
  'everlight-court': skin('#F4EEFF', '#DED1F3', '#9A6510', '#8F70C2', '#493263', '#746184', 'star'),
  'time-scribe': skin('#F6F0E2', '#E4D5B9', '#80572B', '#8FA178', '#4E4934', '#756D5A', 'paper'),
  'gilded-ledger': skin('#FFF5D9', '#E8D29B', '#95600C', '#BF963A', '#594117', '#776A49', 'ribbon'),
  'azure-study': skin('#E9F5FF', '#C9E4FA', '#246FAF', '#74AED7', '#254F72', '#58758B', 'paper'),
  'knowledge-star-crown': skin('#EDEEFF', '#C9CDF2', '#41439F', '#777AC7', '#30335F', '#626587', 'star'),
  'verdant-lexicon': skin('#EAF8FA', '#D6E6F2', '#4961A8', '#69A6B2', '#314B69', '#617687', 'aurora'),
  'medical-english-graduate': skin('#ECF8F3', '#CFE9DE', '#B45449', '#64B39E', '#3E554E', '#657B73', 'ribbon'),
  'blossom-whisper': skin('#FFF0F7', '#F4CFE2', '#AF4E82', '#D58AB2', '#65334F', '#876277', 'bloom'),
  'starlit-dialogue': skin('#FBEFFF', '#ECCFEF', '#893F86', '#BA79B4', '#592F58', '#7D607C', 'aurora'),
  'together-wyde': skin('#E8F4EC', '#C7DFCF', '#876018', '#49886D', '#234B3A', '#5E7569', 'wyde'),
  sprout: skin('#EAF8F1', '#DDF3E8', '#2F8A68', '#82C9AE', '#1D4E3B', '#557367', 'leaf'),
  'dawn-scholar': skin('#FFFBE6', '#F7E7A9', '#A76B0D', '#D6B75A', '#604813', '#7D7048', 'paper'),
  'wyde-scholar': skin('#E7FBFC', '#C5ECEF', '#197D88', '#60B5BC', '#1E5258', '#52777A', 'wyde'),
  'night-focus': skin('#F1EBFF', '#D8C8F0', '#68439B', '#9272BE', '#46315E', '#706080', 'star'),
  guardian: skin('#F3F1E8', '#DDD9C6', '#5A633E', '#9CA181', '#414630', '#706F5D', 'leaf'),
  'bamboo-scribe': skin('#F4F9E4', '#DCEBB8', '#5A8124', '#A4C36C', '#3B5524', '#68785A', 'leaf'),
  'cloud-researcher': skin('#F0F3F6', '#D6DEE7', '#466984', '#8FA8BA', '#334A5C', '#647582', 'aurora'),
  'peach-cafe': skin('#FFF0EF', '#F5D0D0', '#B64F58', '#DC8C92', '#6A343A', '#855D61', 'bloom'),
  'autumn-runner': skin('#FFF0E2', '#F2CBAA', '#A94E23', '#D88750', '#65351F', '#815C49', 'leaf'),
  'snow-reader': skin('#F0FBFF', '#D4EFF5', '#477891', '#8FC7D4', '#315466', '#627B87', 'snow'),
});

/** An id as the tables spell it; an absent one is empty. */
export function normalizeThemeId(id: string | null | undefined): string {
  // Lower case without regard to the device's language, so an `I` becomes `i` under Turkish
  // settings too. ` Snow-Reader ` turns into `snow-reader`, null into an empty string.
  return (id ?? '').trim().toLowerCase();
}

export function isKnownAppThemeId(id: string | null | undefined): boolean {
  // Only the table's own entries count. With a plain index `constructor` would find what every
  // object inherits and pass for a theme.
  return ownEntry(SKIN_VISUAL_THEMES, normalizeThemeId(id)) !== undefined;
}

/** The id of the theme to show for an id from outside: its own when there is one, else the default. */
export function knownThemeId(id: string | null | undefined): string {
  return isKnownAppThemeId(id) ? normalizeThemeId(id) : DEFAULT_THEME_ID;
}

export function skinVisualTheme(id: string | null | undefined): SkinVisualTheme {
  // Gives the table's own frozen row and no copy, so equal ids yield the identical object.
  return SKIN_VISUAL_THEMES[knownThemeId(id)];
}

export const appThemeVisualTheme = skinVisualTheme;

export const APP_THEME_SYSTEM_BARS: Readonly<Record<string, SystemBarsStyle>> = Object.freeze(
  Object.fromEntries(
    Object.entries(SKIN_VISUAL_THEMES).map(([id, { surfaceSoft }]) => {
      // `sprout` gets `#E4EEE8` here and not the `#DDF3E8` of its row; `azure-study` keeps the
      // `#C9E4FA` of its own. A change of the default theme's page has to be made in the constant.
      const ground = id === DEFAULT_THEME_ID ? DEFAULT_PAGE_GROUND : surfaceSoft;
      return [
        id,
        Object.freeze({
          barStyle: 'dark-content',
          backgroundColor: ground,
          translucent: true,
          pageScrimColor: ground,
        } satisfies SystemBarsStyle),
      ];
    }),
  ),
);

/**
 * An unknown id gets the bars of the default theme, in step with `skinVisualTheme`, so page and
 * bars cannot fall apart.
 */
export function appThemeSystemBars(id: string | null | undefined): SystemBarsStyle {
  return APP_THEME_SYSTEM_BARS[knownThemeId(id)];
}
