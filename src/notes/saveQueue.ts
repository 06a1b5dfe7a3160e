export type NoteDraft = { title: string; body: string };

/** "saved" also when there was nothing to write. */
export type NoteSaveState = 'dirty' | 'saving' | 'saved' | 'failed';

export type NoteSaveQueue = {
  draft(): NoteDraft;
  /** Whether the draft differs from what was last written or loaded. */
  isDirty(): boolean;
  isActive(): boolean;
  replaceDraft(draft: NoteDraft): void;
  /** Takes over what was loaded, unless a save is running. */
  hydrate(draft: NoteDraft): void;
  /** True once everything is written. While a save runs, everybody gets the promise of that one. */
  flush(): Promise<boolean>;
  /** Ends the queue. A write under way goes on, but nobody hears of it. */
  dispose(): void;
};

export type NoteSaveQueueOptions = {
  initial?: NoteDraft;
  write(draft: NoteDraft): Promise<void>;
  onState(state: NoteSaveState, error?: unknown): void;
};

export const sameDraft = (a: NoteDraft, b: NoteDraft) => a.title === b.title && a.body === b.body;
const copy = ({ title, body }: NoteDraft): NoteDraft => ({ title, body });

/**
 * Writes one text again and again while it is being edited: one write at a time, each with the newest draft. What was
 * typed in between is never sent. It has no clock: whoever edits says when to save, also after a failure.
 */
export function createNoteSaveQueue({
  initial = { title: '', body: '' },
  write,
  onState,
}: NoteSaveQueueOptions): NoteSaveQueue {
  let active = true;
  let current = copy(initial);
  let written = copy(initial);
  let running: Promise<boolean> | null = null;
  const isDirty = () => !sameDraft(current, written);

  async function drain(): Promise<boolean> {
    while (active && isDirty()) {
      const draft = copy(current);
      onState('saving');
      try {
        await write(draft);
      } catch (error) {
        if (active) onState('failed', error);
        return false;
      }
      if (active) written = draft;
    }
    if (active) onState('saved');
    return active;
  }

  return {
    draft: () => copy(current),
    isDirty,
    isActive: () => active,
    replaceDraft(draft) {
      if (!active || sameDraft(draft, current)) return;
      current = copy(draft);
      onState(running ? 'saving' : 'dirty');
    },
    hydrate(draft) {
      if (!active || running) return;
      current = copy(draft);
      written = copy(draft);
    },
    flush() {
      if (!active) return Promise.resolve(false);
      running ??= Promise.resolve()
        .then(drain)
        .finally(() => {
          running = null;
        });
      return running;
    },
    dispose() {
      active = false;
    },
  };
}
