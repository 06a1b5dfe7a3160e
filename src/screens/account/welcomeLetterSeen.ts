import { DEFAULT_THEME_ID } from '@/components/ui/skins';
import { resolveAppTheme } from '@/components/ui/theme';

/** A new version is a new key, so that everybody sees the new letter once. */
export const WELCOME_LETTER_VERSION = '2026.08.08.v1';
export const WELCOME_LETTER_SEEN_KEY = `norvane.welcomeLetter:${WELCOME_LETTER_VERSION}`;
export const WELCOME_LETTER_SEEN_VALUE = 'seen';

/** The letter keeps its own ground, whatever theme the pet has brought home. */
export const WELCOME_LETTER_PAGE_COLOR = resolveAppTheme(DEFAULT_THEME_ID).colors.bg;
