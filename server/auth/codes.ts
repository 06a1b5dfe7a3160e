import { randomInt, timingSafeEqual } from 'node:crypto';
import type { Db } from '../database';
import { ApiFailure } from '../errors';
import type { Outbox } from '../outbox';
import { hashToken, newToken } from '../sessions';
import { maskEmail, maskPhone } from './contacts';
import type { Caller, Guesses } from './guesses';

const MINUTE = 60_000;
const RESEND_SECONDS = 60;
const TRIES = 5;
const CODES_PER_HOUR = 10;

export const codeTables = `CREATE TABLE verification_codes (
    purpose TEXT NOT NULL,
    target TEXT NOT NULL,
    salt TEXT NOT NULL,
    code_hash TEXT NOT NULL,
    sent_at INTEGER NOT NULL,
    expires_at INTEGER NOT NULL,
    tries INTEGER NOT NULL DEFAULT 0,
    used INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (purpose, target)
  ) WITHOUT ROWID;`;

/** Wrong tries are counted with all others. */
export const codeTablesWithoutTries = 'ALTER TABLE verification_codes DROP COLUMN tries;';

export type Channel = 'email' | 'sms';
const LIFE_MINUTES = { email: 10, sms: 5 };
const mask = { email: maskEmail, sms: maskPhone };

type Row = { salt: string; code_hash: string; sent_at: number; expires_at: number; used: number };
type Order = {
  channel: Channel;
  target: string;
  /** What the code may be used for; a code asked for by an account names the account here too. */
  purpose: string;
  /** False keeps the message back: whoever asks cannot tell that nobody is there. */
  deliver?: boolean;
};

const wrong = () => new ApiFailure(400, '验证码不正确，请检查后重试。', 'invalid_code');

const worn = () => new ApiFailure(400, '验证码错误次数太多，请重新获取。', 'too_many_attempts');

/** Six random digits for one address and one purpose: short-lived, used once, locked after a few wrong tries. */
export function createCodes(db: Db, now: () => number, outbox: Outbox, guesses: Guesses) {
  const find = db.prepare('SELECT * FROM verification_codes WHERE purpose = ? AND target = ?');
  const put = db.prepare(
    `INSERT OR REPLACE INTO verification_codes (purpose, target, salt, code_hash, sent_at, expires_at)
     VALUES (?, ?, ?, ?, ?, ?)`,
  );
  const use = db.prepare('UPDATE verification_codes SET used = 1 WHERE purpose = ? AND target = ?');

  return {
    send: db.transaction((caller: Caller, { channel, target, purpose, deliver = true }: Order) => {
      const at = now();
      const earlier = find.get(purpose, target) as Row | undefined;
      const wait = earlier ? Math.ceil((earlier.sent_at + RESEND_SECONDS * 1000 - at) / 1000) : 0;
      if (wait > 0) {
        throw new ApiFailure(429, `验证码刚刚发过，请 ${wait} 秒后再试。`, 'code_too_soon', {
          retryAfterSeconds: wait,
        });
      }
      guesses.count('messages', caller, { what: 'codes', who: target, most: CODES_PER_HOUR });
      const code = String(randomInt(1_000_000)).padStart(6, '0');
      const salt = newToken();
      const minutes = LIFE_MINUTES[channel];
      put.run(purpose, target, salt, hashToken(salt + code), at, at + minutes * MINUTE);
      if (deliver) {
        const text = `【澄屿】验证码 ${code}，${minutes} 分钟内有效。如果不是你本人操作，忽略这条消息就好。`;
        outbox.send({ channel, target, text, code });
      }
      return { masked: mask[channel](target), retryAfterSeconds: RESEND_SECONDS };
    }),

    /** Uses the code up, or refuses. Wrong tries stay counted, so call this outside the transaction of what follows. */
    check(caller: Caller, purpose: string, target: string, code: unknown) {
      if (db.inTransaction) throw new Error('A refused code would roll back its own count.');
      const row = find.get(purpose, target) as Row | undefined;
      // With each new code its tries begin anew, since it comes with a salt of its own.
      const what = `code ${row?.salt ?? purpose}`;
      const right = guesses.count('tries', caller, { what, who: target, most: TRIES, refusal: worn });
      if (!row) throw wrong();
      // Who goes back a step finds it still in its field.
      if (row.used) throw new ApiFailure(400, '这个验证码已经用过了，请重新获取。', 'invalid_code');
      if (now() >= row.expires_at) throw new ApiFailure(400, '验证码已过期，请重新获取。', 'code_expired');
      const given = Buffer.from(hashToken(row.salt + String(code)));
      if (!timingSafeEqual(given, Buffer.from(row.code_hash))) throw wrong();
      use.run(purpose, target);
      right();
    },
  };
}
