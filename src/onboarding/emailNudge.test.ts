/*
 * These tests follow the e-mail reminder through its pure functions: which account it is meant
 * for, how long each answer silences it, when it returns, and what is made of a damaged record. No
 * storage or clock is involved, since memory and time are passed in.
 */
import { expect, test } from 'vitest';
import {
  decideEmailVerificationNudge,
  EMPTY_EMAIL_VERIFICATION_NUDGE_MEMORY as EMPTY,
  emailVerificationNudgeAudience,
  parseEmailVerificationNudgeMemory,
  rememberEmailVerificationNudgeLater,
  rememberEmailVerificationNudgeOpened,
} from './emailNudge';

const DAY = 86_400_000;
/**
 * An account with nothing on it; each case overrides just the facts it is about.
 */
const account = {
  emailDeliveryAvailable: true,
  bindMissingEmailSupported: true,
  hasEmail: false,
  emailVerified: false,
  phoneVerified: false,
};

test.each([
  ['an address that nobody proved', { hasEmail: true, phoneVerified: true }, 'verify_existing'],
  ['a proved address', { hasEmail: true, emailVerified: true }, 'none'],
  ['no address and no phone', {}, 'bind_missing'],
  ['no address where none can be added', { bindMissingEmailSupported: false }, 'none'],
  ['a phone instead of an address', { phoneVerified: true }, 'none'],
  ['a server that sends no mail', { emailDeliveryAvailable: false, hasEmail: true }, 'none'],
])('%s', (_, facts, audience) => {
  expect(emailVerificationNudgeAudience({ ...account, ...facts })).toBe(audience);
});

test.each([
  ['put off', rememberEmailVerificationNudgeLater, [3, 14, 60, 60]],
  ['accepted', rememberEmailVerificationNudgeOpened, [2, 2, 2, 2, 60, 60]],
])('the reminder stays away for longer the more often it was %s', (_, remember, days) => {
  // Each answer builds on the memory of the one before. With the time at 0, `snoozeUntil` is the
  // length of the pause itself.
  let memory = EMPTY;
  const pauses = days.map(() => {
    memory = remember(memory, 0);
    return (memory.snoozeUntil ?? 0) / DAY;
  });
  expect(pauses).toEqual(days);
});

test('it comes back in the moment its pause ends', () => {
  const memory = { ...EMPTY, snoozeUntil: 1000 };
  const shown = (now: number) => decideEmailVerificationNudge({ account, memory, now }).show;
  expect([shown(999), shown(1000)]).toEqual([false, true]);
});

test('damaged memory counts as far as it can be read', () => {
  // A fraction is rounded down, a negative count becomes 0, and a number written as text is
  // dropped, not converted.
  const damaged = { laterCount: 2.7, openedCount: -3, snoozeUntil: '9', lastShownAt: 5 };
  expect(parseEmailVerificationNudgeMemory(JSON.stringify(damaged))).toEqual({
    ...EMPTY,
    laterCount: 2,
    lastShownAt: 5,
  });
  // Some of these fail to parse and others parse to something without fields; both end as the
  // empty memory.
  for (const text of [null, '', '{', '[]', 'null', '7']) expect(parseEmailVerificationNudgeMemory(text)).toEqual(EMPTY);
});
