import { createAccountEpoch } from '@/core/account';

export type FootprintShareLease = {
  /** Throws once the render must stop. Called between all its steps. */
  assertCurrent(): void;
  /** Says that the render writes no more, whether it succeeded or not. */
  finish(): void;
};

/**
 * Keeps share pictures and accounts apart. A render belongs to the account that was signed in when it began and must
 * stop when that changes; the account's folder is deleted at every sign-in and sign-out, and once more after the
 * renders that were still writing into it have ended.
 */
export function createFootprintShareLifecycle(deleteFolder: (userId: string) => Promise<void>) {
  const account = createAccountEpoch();
  const openRenders = new Map<string, Set<Promise<void>>>();
  const cleanUps = new Map<string, Promise<void>>();
  /** Accounts whose folder may still hold something. They render nothing until a clean-up has succeeded. */
  const pending = new Set<string>();

  function cleanUp(userId: string): Promise<void> {
    pending.add(userId);
    const running = cleanUps.get(userId);
    if (running) return running;
    const run = deleteAroundRenders(userId).then(
      () => {
        cleanUps.delete(userId);
        pending.delete(userId);
      },
      (error) => {
        cleanUps.delete(userId);
        throw error;
      },
    );
    cleanUps.set(userId, run);
    return run;
  }

  async function deleteAroundRenders(userId: string) {
    const renders = [...(openRenders.get(userId) ?? [])];
    // Best effort: what counts is the deletion after the last render has ended.
    await deleteFolder(userId).catch(() => {});
    await Promise.all(renders);
    await deleteFolder(userId);
  }

  return {
    async activate(userId: string | null): Promise<void> {
      const previous = account.current();
      const changed = account.activate(userId);
      const affected = changed ? [previous, userId] : [userId].filter((id) => id !== null && pending.has(id));
      const results = await Promise.allSettled(affected.filter((id) => id !== null).map(cleanUp));
      const failure = results.find((result) => result.status === 'rejected');
      if (failure) throw failure.reason;
    },

    /** Deletes the account's share pictures and ends its session. */
    clear(userId: string | null = account.current()): Promise<void> {
      if (!userId) return Promise.resolve();
      if (userId === account.current()) account.activate(null);
      return cleanUp(userId);
    },

    /** `check` is the caller's own test, run at the end of every `assertCurrent`. */
    begin(userId: string, check: () => void): FootprintShareLease {
      const binding = account.bindTo(userId);
      const assertCurrent = () => {
        if (!binding.isCurrent() || pending.has(userId)) throw new Error('这次分享已失效或正在清理，请重新打开。');
        check();
      };
      assertCurrent();

      const renders = openRenders.get(userId) ?? new Set();
      openRenders.set(userId, renders);
      let end = () => {};
      const ended = new Promise<void>((resolve) => {
        end = resolve;
      });
      renders.add(ended);
      return {
        assertCurrent,
        finish() {
          renders.delete(ended);
          end();
        },
      };
    },
  };
}
