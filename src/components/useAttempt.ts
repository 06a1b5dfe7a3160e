import { ApiError, NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { useBusyAction } from '@/core/react';

/** What was typed cannot be sent; the message tells the user why. */
export class InputProblem extends Error {
  override name = 'InputProblem';
}

/** Lets on only what can be sent. What it was asked about is proved to the compiler too. */
export function demand(ok: unknown, problem: string): asserts ok {
  if (!ok) throw new InputProblem(problem);
}

/** What to tell of an attempt that failed. Only checks, the server and the network speak in words meant for people. */
export function requestErrorText(error: unknown, fallback = '连接失败，请稍后重试'): string {
  const told = error instanceof InputProblem || error instanceof ApiError || error instanceof NetworkError;
  return told ? userFacingErrorMessage(error, fallback) : fallback;
}

/**
 * A form's way to the server, one at a time: `check` gives back what it has proved or throws an `InputProblem`, and
 * only then is it sent. `tell` gets the one line that says what is wrong, and null for each new start.
 */
export function useAttempt(tell: (error: string | null) => void) {
  const { busy, run } = useBusyAction();

  /** Checks without sending: null once the problem was told. */
  function prove<T>(check: () => T): { proved: T } | null {
    try {
      const proved = check();
      tell(null);
      return { proved };
    } catch (error) {
      if (!(error instanceof InputProblem)) throw error;
      tell(error.message);
      return null;
    }
  }

  function attempt<T>(check: () => T, send: (proved: T) => Promise<void>, refused?: (error: unknown) => void) {
    const checked = busy ? null : prove(check);
    if (!checked) return;
    void run(() =>
      send(checked.proved).catch((error) => {
        tell(requestErrorText(error));
        refused?.(error);
      }),
    );
  }
  return { busy, prove, attempt };
}
