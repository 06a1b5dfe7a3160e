export type ClearingSteps = {
  /** Leaves a note in storage that this clearing has begun. */
  mark(): Promise<unknown>;
  /** Deletes the data. Runs again after a stop, so what is gone already is fine. */
  erase(): Promise<unknown>;
  /** Takes the note away. */
  unmark(): Promise<unknown>;
};

/**
 * Deletes data so that it is gone even if the app stops in the middle: the note stays until all is deleted, and the
 * next start calls `finishClearing` for each note it finds. Without a place for the note, deletion is still tried.
 */
export async function durableClear(steps: ClearingSteps): Promise<void> {
  let marked = true;
  try {
    await steps.mark();
  } catch {
    marked = false;
  }
  try {
    await steps.erase();
  } catch (error) {
    if (!marked) await steps.mark();
    throw error;
  }
  await steps.unmark();
}

/** Goes on with a clearing whose note was found. */
export async function finishClearing({ erase, unmark }: Omit<ClearingSteps, 'mark'>): Promise<void> {
  await erase();
  await unmark();
}
