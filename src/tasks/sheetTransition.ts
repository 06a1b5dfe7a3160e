type Phase = 'hidden' | 'entering' | 'open' | 'closing';

/**
 * Guards a sheet that moves: each movement has a token, and its end counts only while nothing newer has begun. A second
 * wish to close, while the sheet is closing or gone, gets none.
 */
export function createTaskSheetTransition() {
  let phase: Phase = 'hidden';
  let generation = 0;

  function begin(next: Phase): number {
    phase = next;
    generation += 1;
    return generation;
  }
  function finish(from: Phase, to: Phase, token: number, done: () => void) {
    if (phase !== from || token !== generation) return;
    phase = to;
    done();
  }
  return {
    enter: () => begin('entering'),
    finishEnter: (token: number, done: () => void) => finish('entering', 'open', token, done),
    close: () => (phase === 'entering' || phase === 'open' ? begin('closing') : null),
    finishClose: (token: number, done: () => void) => finish('closing', 'hidden', token, done),
    cancel: () => void begin('hidden'),
  };
}
