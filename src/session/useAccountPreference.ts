/*
 * Reads one stored choice of the signed-in account, holds it in state and writes changes back. A
 * new account, or new rules, makes a new reload, which the effect runs at once; save is open only
 * after that read has succeeded. Both take a fresh check from generation.next() and ask it after
 * waiting, so a result that has been overtaken changes nothing on screen.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useGeneration } from '@/core/generation';
import type { KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';
import { useAuth } from './authContext';

export type AccountPreference<T> = {
  userId: string | null;
  value: T;
  /** The stored value of this account has been read. */
  ready: boolean;
  saving: boolean;
  error: string | null;
  save(value: T): Promise<void>;
  reload(): void;
};

export type AccountPreferenceRules<T extends string> = {
  /**
   * Like decode, this should be the same function from one render to the next: a new one makes a
   * new reload, and the effect then empties the state and reads again.
   */
  key(userId: string): string;
  /** Also gives the value of an account that has stored nothing. */
  decode(stored: string | null): T;
  readError: string;
  saveError: string;
  store?: KeyValueStore;
};

type State<T> = Omit<AccountPreference<T>, 'save' | 'reload'>;

/** One choice that each account keeps on this device. A result for another account, or an older one, is never applied. */
export function useAccountPreference<T extends string>({
  key,
  decode,
  readError,
  saveError,
  store = keyValue,
}: AccountPreferenceRules<T>): AccountPreference<T> {
  const { token, accountId } = useAuth();
  const userId = token ? accountId : null;
  const empty = useCallback(
    (account: string | null): State<T> => ({
      userId: account,
      value: decode(null),
      ready: false,
      saving: false,
      error: null,
    }),
    [decode],
  );
  const [state, setState] = useState(() => empty(userId));
  const generation = useGeneration(userId);
  // Stands beside state.saving because two calls before the next render see the same canSave; the
  // ref turns the second away.
  const saving = useRef(false);

  const reload = useCallback(async () => {
    const isCurrent = generation.next();
    // The overtaken save no longer passes its own check and so would not release this itself.
    saving.current = false;
    setState(empty(userId));
    if (userId === null) return;
    try {
      const value = decode(await store.get(key(userId)));
      if (isCurrent()) setState({ ...empty(userId), value, ready: true });
    } catch {
      if (isCurrent()) setState({ ...empty(userId), error: readError });
    }
  }, [decode, empty, generation, key, readError, store, userId]);

  useEffect(() => {
    void reload();
  }, [reload]);

  // In the first render after a switch the state still belongs to the previous account, so an
  // empty one is shown instead.
  const usable = state.userId === userId ? state : empty(userId);
  const canSave = userId !== null && usable.ready && !usable.saving;

  const save = useCallback(
    async (value: T) => {
      if (!canSave || userId === null || saving.current) return;
      const isCurrent = generation.next();
      saving.current = true;
      setState((held) => ({ ...held, saving: true, error: null }));
      try {
        await store.set(key(userId), value);
        if (isCurrent()) setState((held) => ({ ...held, value, saving: false }));
      } catch {
        // The held value was not touched, so the old choice stays. The promise resolves all the
        // same; callers learn of the failure from error.
        if (isCurrent()) setState((held) => ({ ...held, saving: false, error: saveError }));
      }
      if (isCurrent()) saving.current = false;
    },
    [canSave, generation, key, saveError, store, userId],
  );

  return useMemo(() => ({ ...usable, save, reload }), [usable, save, reload]);
}
