/*
 * Decides whether an account should be asked to verify or add an e-mail address, and how long to
 * stay quiet after each answer. The account's facts give the audience, and the remembered pause
 * then decides whether the reminder shows now. The `remember` functions return a new memory and
 * store nothing, so the caller has to save the result under the account's key. Reading it back
 * goes through the parser, which accepts damaged text.
 */
import type { AccountData } from '@/core/account';
import { isRecord } from '@/core/text';

export type EmailNudgeAccount = {
  /** The server can send codes by e-mail. */
  emailDeliveryAvailable: boolean;
  /** The server lets an account without an address add one. */
  bindMissingEmailSupported: boolean;
  hasEmail: boolean;
  emailVerified: boolean;
  phoneVerified: boolean;
};

export type EmailNudgeAudience = 'none' | 'verify_existing' | 'bind_missing';

/** What the device remembers of the reminder, for one account. Times are epoch milliseconds. */
export type EmailNudgeMemory = {
  /** The first showing; never rewritten. */
  lastShownAt: number | null;
  /**
   * Also the index into the list of pauses, so it has to be a whole number from 0 up.
   */
  laterCount: number;
  openedCount: number;
  snoozeUntil: number | null;
  /** When the account turned out not to need the reminder any more. */
  resolvedAt: number | null;
};

/**
 * Shared as the starting value and as the parser's fallback, so it must not be changed in place;
 * the functions below copy it.
 */
export const EMPTY_EMAIL_VERIFICATION_NUDGE_MEMORY: EmailNudgeMemory = {
  lastShownAt: null,
  laterCount: 0,
  openedCount: 0,
  snoozeUntil: null,
  resolvedAt: null,
};

const DAY_MS = 86_400_000;
/** After the first, second and third "later". */
export const NUDGE_LATER_BACKOFF_MS = [3 * DAY_MS, 14 * DAY_MS, 60 * DAY_MS] as const;
export const NUDGE_LATER_MAX_BACKOFF_MS = NUDGE_LATER_BACKOFF_MS[2];
export const NUDGE_OPENED_BACKOFF_MS = 2 * DAY_MS;
/** Who has gone to the settings this often without finishing is left alone for long. */
export const NUDGE_MAX_OPENED = 5;

/**
 * The account id is part of the key, so accounts on one device keep separate pauses and counts.
 */
export const emailVerificationNudgeStorageKey = (accountId: string) => `emailVerifyNudge:v1:${accountId}`;

export const emailNudgeData: AccountData = {
  name: 'e-mail reminder',
  keys: (accountId) => [emailVerificationNudgeStorageKey(accountId)],
};

/**
 * Without mail delivery neither request could be completed, so that is checked first. An unproved
 * address is asked about even if the phone is verified, while a missing one matters only without a
 * verified phone.
 */
export function emailVerificationNudgeAudience(account: EmailNudgeAccount): EmailNudgeAudience {
  if (!account.emailDeliveryAvailable) return 'none';
  if (account.hasEmail) return account.emailVerified ? 'none' : 'verify_existing';
  return !account.phoneVerified && account.bindMissingEmailSupported ? 'bind_missing' : 'none';
}

export type EmailNudgeDecision = {
  show: boolean;
  audience: EmailNudgeAudience;
  reason: 'not_applicable' | 'show' | 'snoozed';
};

export function decideEmailVerificationNudge({
  account,
  memory,
  now,
}: {
  account: EmailNudgeAccount;
  memory: EmailNudgeMemory;
  now: number;
}): EmailNudgeDecision {
  const audience = emailVerificationNudgeAudience(account);
  if (audience === 'none') return { show: false, audience, reason: 'not_applicable' };
  // The end of the pause already counts as over: with `snoozeUntil` at 1000, 999 is silent and
  // 1000 shows. The counts play no part here.
  const show = memory.snoozeUntil === null || now >= memory.snoozeUntil;
  return { show, audience, reason: show ? 'show' : 'snoozed' };
}

export const rememberEmailVerificationNudgeShown = (memory: EmailNudgeMemory, time: number): EmailNudgeMemory => ({
  ...memory,
  lastShownAt: time,
});

export function rememberEmailVerificationNudgeLater(memory: EmailNudgeMemory, time: number): EmailNudgeMemory {
  // The count before this answer picks the pause: 0 gives 3 days, 1 gives 14, 2 gives 60. From 3
  // on the list has no entry and the longest pause applies.
  const pause = NUDGE_LATER_BACKOFF_MS[memory.laterCount] ?? NUDGE_LATER_MAX_BACKOFF_MS;
  return { ...memory, laterCount: memory.laterCount + 1, snoozeUntil: time + pause };
}

export function rememberEmailVerificationNudgeOpened(memory: EmailNudgeMemory, time: number): EmailNudgeMemory {
  const openedCount = memory.openedCount + 1;
  // The count already includes this visit, so the first four give 2 days each and the fifth gives
  // 60.
  const pause = openedCount >= NUDGE_MAX_OPENED ? NUDGE_LATER_MAX_BACKOFF_MS : NUDGE_OPENED_BACKOFF_MS;
  return { ...memory, openedCount, snoozeUntil: time + pause };
}

/**
 * The long pause is set as well, so an account that comes to need the reminder again is not asked
 * for 60 days.
 */
export const rememberEmailVerificationNudgeResolved = (
  memory: EmailNudgeMemory,
  time = Date.now(),
): EmailNudgeMemory => ({ ...memory, resolvedAt: time, snoozeUntil: time + NUDGE_LATER_MAX_BACKOFF_MS });

/**
 * True only for an account that has seen the reminder and is not yet marked as resolved, so the
 * mark is due at most once.
 */
export const needsResolvedWriteback = (memory: EmailNudgeMemory) =>
  memory.lastShownAt !== null && memory.resolvedAt === null;

/**
 * `Number.isFinite` converts nothing, so text such as '9' becomes null, as do missing fields.
 */
const timeOrNull = (value: unknown) => (Number.isFinite(value) ? (value as number) : null);
const countOf = (value: unknown) => Math.floor(Math.max(0, timeOrNull(value) ?? 0));

export function parseEmailVerificationNudgeMemory(stored: string | null | undefined): EmailNudgeMemory {
  let held: unknown = null;
  try {
    // Missing text becomes an empty string, which `JSON.parse` rejects, so it takes the same path
    // as broken text.
    held = JSON.parse(stored ?? '');
  } catch {
    // Nothing readable counts as nothing remembered.
  }
  if (!isRecord(held)) return EMPTY_EMAIL_VERIFICATION_NUDGE_MEMORY;
  // Each field is read by itself, so one bad value does not cost the others.
  return {
    lastShownAt: timeOrNull(held.lastShownAt),
    laterCount: countOf(held.laterCount),
    openedCount: countOf(held.openedCount),
    snoozeUntil: timeOrNull(held.snoozeUntil),
    resolvedAt: timeOrNull(held.resolvedAt),
  };
}

export function emailVerificationNudgeCopy(audience: EmailNudgeAudience, email?: string | null) {
  if (audience === 'bind_missing') {
    return {
      title: '给账号留个邮箱？',
      message: [
        '你这个账号当初是用用户名注册的，没留邮箱。',
        '现在万一忘了密码，你自己没有任何办法重设，只能来找我们人工核对身份，会折腾你挺久。',
        '留个邮箱的话，以后忘了密码，你自己点两下就能重设 🌱',
      ].join('\n\n'),
      confirmLabel: '好，去填邮箱',
      laterLabel: '以后再说',
    };
  }
  // Every audience but 'bind_missing' ends here, 'none' included, so the audience should be
  // decided first. Without an address the first sentence speaks of it in general.
  return {
    title: '把邮箱认一下？',
    message: [
      `${email ? `你的账号上写着 ${email}，` : '你的账号上有邮箱，'}不过还没确认过它是你本人的。`,
      '认一下的好处很实在：以后万一忘了密码，你自己收个验证码就能重设，不用来找我们人工核对身份。',
      '我给那个邮箱发 6 位数字，你填回来就好，半分钟的事 🌱',
    ].join('\n\n'),
    confirmLabel: '好，现在认一下',
    laterLabel: '以后再说',
  };
}
