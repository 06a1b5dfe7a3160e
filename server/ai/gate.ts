import { cnDayKey } from '@/core/days';
import { isRecord } from '@/core/text';
import { createAuth } from '../auth';
import { aiBudgetExceeded, consentRequired, insteadOfAnswer } from '../errors';
import type { Services } from '../family';
import { safetyAnswerTo } from './safety';

export const aiCallTable = `CREATE TABLE ai_calls (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    day TEXT NOT NULL,
    calls INTEGER NOT NULL,
    last_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, day)
  ) WITHOUT ROWID;`;

/** What each account may ask of the platform's model on one day. It starts anew at midnight in China. */
export const FREE_CALLS_A_DAY = 100;

/** Every text within a value, pictures left out. */
function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.startsWith('data:') ? [] : [value];
  if (Array.isArray(value)) return value.flatMap(textsIn);
  return isRecord(value) ? Object.values(value).flatMap(textsIn) : [];
}

/** What stands before every AI feature, whichever model answers. */
export function createGate(services: Services) {
  const { db, now } = services;
  const { accounts } = createAuth(services);
  const spend = db.prepare(
    `INSERT INTO ai_calls VALUES (@userId, @day, 1, @at)
     ON CONFLICT DO UPDATE SET calls = calls + 1, last_at = @at WHERE calls < @free`,
  );
  const giveBack = db.prepare('UPDATE ai_calls SET calls = calls - 1 WHERE user_id = ? AND day = ?');
  /** Answers in the feature's place when what was written calls for help, or must not be answered. */
  function careFor(written: unknown) {
    const answer = safetyAnswerTo(textsIn(written).join('\n'));
    if (answer) throw insteadOfAnswer(answer);
  }
  /** Nothing reaches a model of somebody else's without this. */
  function demandConsent(userId: string) {
    if (!accounts.hasConsent(userId, 'thirdPartyAi')) throw consentRequired();
  }
  return {
    careFor,
    demandConsent,
    /** Care comes first: nobody in danger is asked for a consent. */
    admit(userId: string, written: unknown) {
      careFor(written);
      demandConsent(userId);
    },
    /** Counts against the free share of the day, unless the work fails. */
    async onBudget<T>(userId: string, work: () => Promise<T>): Promise<T> {
      const at = now();
      const day = cnDayKey(at);
      if (spend.run({ userId, day, at, free: FREE_CALLS_A_DAY }).changes === 0) throw aiBudgetExceeded();
      return work().catch((error) => {
        giveBack.run(userId, day);
        throw error;
      });
    },
  };
}
