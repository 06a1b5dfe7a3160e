/*
 * Tests where the app's theme comes from: the default, the record on the device or the pet's state
 * from the server. `Probe` prints what the context offers as one line of text, and the tests wait
 * for that line while they change the account. The last tests go to the cache directly, with
 * broken records and a failing store.
 */
import { act, render, screen, waitFor } from '@testing-library/react';
import { Text } from 'react-native';
import { beforeEach, expect, test } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';
import { AuthContext, type AuthContextValue } from '@/session/authContext';
import { type AppThemeContextValue, AppThemeProvider, useAppTheme } from './ThemeProvider';
import { colors } from './theme';
import { appThemeCacheKey, createThemeCache, readLastKnownAppTheme, saveLastKnownAppTheme } from './themeCache';

// The store outlives a single test, so a record left by one would give the next its theme.
beforeEach(async () => keyValue.removeMany(await keyValue.keys()));

/**
 * One entry for each draw, pairing the theme's id with the shared `colors` at that moment, to show
 * that the two change together.
 */
const drawn: string[] = [];
let seen: AppThemeContextValue;

function Probe() {
  seen = useAppTheme();
  drawn.push(`${seen.themeId} ${colors.brand}`);
  return <Text>{`${seen.themeId} ${seen.source} ${seen.hydrated} ${seen.readOnly}`}</Text>;
}

/**
 * Only `accountId` matters here; null stands for nobody signed in.
 */
function app(id: string | null) {
  const session = { accountId: id } as AuthContextValue;
  return (
    <AuthContext value={session}>
      <AppThemeProvider>
        <Probe />
      </AppThemeProvider>
    </AuthContext>
  );
}

const theme = (text: string) => waitFor(() => screen.getByText(text));

test('the theme comes from the device first and from the pet for good', async () => {
  await saveLastKnownAppTheme('a 1', 'azure-study');
  const { rerender } = render(app(null));
  await theme('sprout default true false');

  rerender(app('a 1'));
  // Looked up without waiting: until the device has answered, the new account gets the default and
  // `hydrated` is false.
  screen.getByText('sprout default false false');
  await theme('azure-study last_known true true');
  expect(seen.colors.brand).toBe('#246FAF');
  expect(seen.systemBars.backgroundColor).toBe('#C9E4FA');

  // Kept across the change of account below, to show that the same function then serves account b.
  const adopt = seen.adoptAuthoritativePetState;
  // Spaces and capitals in the id are tolerated: it becomes “peach-cafe”, on the screen and in the
  // record.
  act(() => adopt({ equippedAppThemeId: ' Peach-Cafe ' }));
  await theme('peach-cafe server true false');
  await waitFor(async () => expect(await readLastKnownAppTheme('a 1')).toBe('peach-cafe'));

  // Emptied so that the set below holds just the draws for b. A single one with the id or the
  // colours of the previous account would add a second entry.
  drawn.length = 0;
  rerender(app('b'));
  expect(new Set(drawn)).toEqual(new Set(['sprout #2f7d61']));
  await theme('sprout default true false');
  expect(seen.adoptAuthoritativePetState).toBe(adopt);
  // An unknown id falls back to “sprout”, yet still counts as the server's answer and is saved for
  // b.
  act(() => adopt({ equippedAppThemeId: 'no such theme' }));
  await theme('sprout server true false');
  await waitFor(async () => expect(await readLastKnownAppTheme('b')).toBe('sprout'));
});

test('a late answer of the device replaces neither the pet nor another account', async () => {
  await saveLastKnownAppTheme('a', 'azure-study');
  const { rerender } = render(app('a'));
  // Follows at once, while the reading for a may still be under way.
  rerender(app('b'));
  act(() => seen.adoptAuthoritativePetState({ equippedAppThemeId: 'night-focus' }));
  // Real time for the late answer to arrive; checking straight away could pass before it did any
  // harm.
  await new Promise((resolve) => setTimeout(resolve, 50));
  await theme('night-focus server true false');
});

test.each([
  ['another schema', { schema: 2, themeId: 'sprout', savedAt: 1 }],
  ['no time', { schema: 1, themeId: 'sprout' }],
  ['an unknown theme', { schema: 1, themeId: 'constructor', savedAt: 1 }],
])('a record with %s is no theme', async (_, record) => {
  // The record is stored for an id with spaces around it and read without them, so it is reached
  // only if both give the same key.
  const store = createMemoryStore({ [appThemeCacheKey(' a/1 ')]: JSON.stringify(record) });
  expect(await createThemeCache(store).readLastKnownAppTheme('a/1')).toBeNull();
});

test('a store that fails disturbs nobody', async () => {
  const fail = () => Promise.reject(new Error('disk full'));
  const cache = createThemeCache({ ...createMemoryStore(), get: fail, set: fail, remove: fail });
  // Saving and clearing have no `expect`: a rejection would fail the test at the `await`.
  await cache.saveLastKnownAppTheme('a', 'sprout');
  await cache.clearLastKnownAppTheme('a');
  expect(await cache.readLastKnownAppTheme('a')).toBeNull();
});
