import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { AuthContext } from '@/session/authContext';
import { appThemeSystemBars, DEFAULT_THEME_ID, knownThemeId, type SystemBarsStyle } from './skins';
import { activateAppThemeStyles, type ResolvedAppTheme, resolveAppTheme } from './theme';
import { readLastKnownAppTheme, saveLastKnownAppTheme } from './themeCache';

/** Any record of the pet: it names the colour theme that the account has equipped. */
export type PetTheme = { equippedAppThemeId?: string | null };

type KnownTheme = {
  themeId: string;
  /** "default" while nothing is known yet, "last_known" from this device, "server" from a pet record. */
  source: 'default' | 'last_known' | 'server';
  /** False only while the device is asked for the theme of a newly signed-in account. */
  hydrated: boolean;
};

export type AppThemeContextValue = KnownTheme &
  ResolvedAppTheme & {
    systemBars: SystemBarsStyle;
    /** True while the theme comes from this device and not from the pet. */
    readOnly: boolean;
    /** Takes the theme from a pet record that the server has just sent. */
    adoptAuthoritativePetState(pet: PetTheme): void;
  };

const ThemeContext = createContext<AppThemeContextValue>({
  themeId: DEFAULT_THEME_ID,
  ...resolveAppTheme(DEFAULT_THEME_ID),
  systemBars: appThemeSystemBars(DEFAULT_THEME_ID),
  source: 'default',
  hydrated: true,
  readOnly: true,
  adoptAuthoritativePetState() {},
});

/**
 * The theme in use. Components that draw with `createThemedStyles` call it even when they need none of its members:
 * it makes them draw again when the theme switches.
 */
export function useAppTheme(): AppThemeContextValue {
  return useContext(ThemeContext);
}

function unknownTheme(accountId: string | null): KnownTheme & { accountId: string | null } {
  return { accountId, themeId: DEFAULT_THEME_ID, source: 'default', hydrated: accountId === null };
}

/** Gives the app the colours that the signed-in account has equipped for its pet. */
export function AppThemeProvider({ children }: { children: ReactNode }) {
  const accountId = useContext(AuthContext)?.accountId ?? null;
  const [stored, setKnown] = useState(() => unknownTheme(accountId));
  let known = stored;
  if (known.accountId !== accountId) {
    // Set while drawing, so that nobody sees one frame in the colours of the account before.
    known = unknownTheme(accountId);
    setKnown(known);
  }

  const cacheRead = useGeneration(accountId);
  useEffect(() => {
    if (accountId === null) return;
    const isCurrent = cacheRead.next();
    readLastKnownAppTheme(accountId).then((themeId) => {
      if (!isCurrent()) return;
      const remembered = { ...unknownTheme(accountId), ...(themeId && { themeId, source: 'last_known' as const }) };
      // What the server has said meanwhile is not to be replaced by what this device remembers.
      setKnown((held) => (held.source === 'server' ? held : { ...remembered, hydrated: true }));
    });
  }, [accountId, cacheRead]);

  const adoptAuthoritativePetState = useStableCallback((pet: PetTheme) => {
    if (accountId === null) return;
    const themeId = knownThemeId(pet.equippedAppThemeId);
    setKnown({ accountId, themeId, source: 'server', hydrated: true });
    void saveLastKnownAppTheme(accountId, themeId);
  });

  const { themeId, source, hydrated } = known;
  const value = useMemo(
    () => ({
      themeId,
      ...activateAppThemeStyles(themeId),
      systemBars: appThemeSystemBars(themeId),
      source,
      hydrated,
      readOnly: source === 'last_known',
      adoptAuthoritativePetState,
    }),
    [themeId, source, hydrated, adoptAuthoritativePetState],
  );
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

/** What is out of sight keeps its colours until it is shown again: a new theme then draws one page anew, not all of them. */
export function ThemeInSight({ shown, children }: { shown: boolean; children: ReactNode }) {
  const theme = useContext(ThemeContext);
  const seen = useRef(theme);
  if (shown) seen.current = theme;
  return <ThemeContext value={seen.current}>{children}</ThemeContext>;
}
