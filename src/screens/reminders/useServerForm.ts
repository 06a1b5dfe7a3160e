import { useEffect, useState } from 'react';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';

export type ServerForm<T> = {
  /** What the user has changed, above what the server says, above the initial values. */
  value: T;
  /** Until the first answer, or the failure of asking for it. */
  loading: boolean;
  saving: boolean;
  unsaved: boolean;
  change(changes: Partial<T>): void;
  /** Sends the whole record, then does with the answer what has to follow. Nothing happens while a save runs. */
  save(send: (token: string, value: T) => Promise<T>, then: (saved: T, token: string) => Promise<void>): Promise<void>;
};

/** A record of the account that a page edits as a whole and saves with a button. */
export function useServerForm<T extends object>(
  initial: T,
  ask: (token: string) => Promise<T>,
  loaded?: (answer: T) => void,
): ServerForm<T> {
  const { token } = useAuth();
  const [known, setKnown] = useState<T | null>(null);
  const [changes, setChanges] = useState<Partial<T>>({});
  const [loading, setLoading] = useState(true);
  const { busy: saving, run } = useBusyAction();

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once for each session
  useEffect(() => {
    let current = true;
    async function load(asker: string) {
      const answer = await ask(asker).catch(() => null);
      if (!current) return;
      if (answer) {
        setKnown(answer);
        loaded?.(answer);
      }
      setLoading(false);
    }
    if (token) void load(token);
    else setLoading(false);
    return () => {
      current = false;
    };
  }, [token]);

  return {
    value: { ...initial, ...known, ...changes },
    loading,
    saving,
    unsaved: Object.keys(changes).length > 0,
    change: (more) => setChanges((held) => ({ ...held, ...more })),
    async save(send, then) {
      if (!token) return;
      await run(async () => {
        // Without having seen the record, saving would put the initial values over what is kept there.
        const saved = await send(token, { ...(known ?? (await ask(token))), ...changes });
        setKnown(saved);
        // What was changed meanwhile waits for the next save.
        setChanges((held) => (held === changes ? {} : held));
        await then(saved, token);
      });
    },
  };
}
