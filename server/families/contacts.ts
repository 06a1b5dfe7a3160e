import { createAuth } from '../auth';
import { readEmail, readPhone } from '../auth/contacts';
import { proofRefusal } from '../auth/tickets';
import { ApiFailure, badRequest } from '../errors';
import type { Call, Family } from '../family';
import { text } from '../input';

type Kind = 'email' | 'phone';
const NAMES = { email: '邮箱', phone: '手机号' };

/** The e-mail address and the phone number of an account: prove, bind, change. */
export default {
  name: 'contacts',
  migrations: [
    `CREATE TABLE contact_reviews (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      kind TEXT NOT NULL,
      target TEXT NOT NULL,
      reason TEXT NOT NULL,
      created_at INTEGER NOT NULL
    );`,
  ],
  routes(route, services) {
    const { db, now, sessions } = services;
    const { accounts, codes, tickets } = createAuth(services);

    const plain = (path: string, handle: (call: Call) => unknown) => route('POST', path, handle);
    /** A wrong code stays counted, so the route must not roll back as a whole. */
    const withCode = (path: string, handle: (call: Call) => unknown) => route('POST', path, handle, { waits: true });

    // A code, and the proof that follows from it, count for one account and one step only.
    const purpose = (kind: Kind, step: string, userId: string) => `${step} ${kind} ${userId}`;
    const send = (kind: Kind, step: string, userId: string, target: string) =>
      codes.send({ channel: kind === 'email' ? 'email' : 'sms', target, purpose: purpose(kind, step, userId) });
    const check = (kind: Kind, step: string, userId: string, target: string, code: unknown) =>
      codes.check(purpose(kind, step, userId), target, code);
    const prove = (kind: Kind, userId: string) => tickets.issue(purpose(kind, 'proved', userId), current(kind, userId));
    const demandProof = (kind: Kind, userId: string, proof: unknown) =>
      tickets.read(purpose(kind, 'proved', userId), proof, proofRefusal);

    function current(kind: Kind, userId: string): string {
      const value = accounts.get(userId)[kind];
      if (!value) throw new ApiFailure(409, `这个账号还没有绑定${NAMES[kind]}。`, `no_${kind}`);
      return value;
    }
    function demandNone(kind: Kind, userId: string) {
      if (!accounts.get(userId)[kind]) return;
      throw badRequest(`这个账号已经有${NAMES[kind]}了，请使用更换${NAMES[kind]}。`, `${kind}_exists`);
    }
    function set(kind: Kind, userId: string, value: string) {
      accounts.demandFree(kind, value);
      const columns = kind === 'email' ? 'email = ?, email_verified = 1' : 'phone = ?';
      db.prepare(`UPDATE users SET ${columns} WHERE id = ?`).run(value, userId);
    }

    withCode('/auth/email/verify', ({ userId, body }) => {
      const email = current('email', userId);
      if (accounts.get(userId).email_verified) return { alreadyVerified: true };
      codes.check('bind_email', email, body.code);
      db.prepare('UPDATE users SET email_verified = 1 WHERE id = ?').run(userId);
      return { alreadyVerified: false };
    });
    withCode('/auth/email/bind', ({ userId, body }) => {
      const email = readEmail(body.email);
      demandNone('email', userId);
      codes.check('bind_email', email, body.code);
      set('email', userId, email);
      return { email };
    });
    plain('/auth/phone/request-bind', ({ userId, body }) => {
      const { masked, retryAfterSeconds } = send('phone', 'bind', userId, readPhone(body.phone));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/bind', ({ userId, body }) => {
      const phone = readPhone(body.phone);
      demandNone('phone', userId);
      check('phone', 'bind', userId, phone, body.code);
      set('phone', userId, phone);
      return { user: accounts.answer(userId) };
    });

    // A change has three steps: prove the current one, get a code at the new one, confirm it.
    plain('/auth/email/change/current/request', ({ userId }) => {
      const { masked, retryAfterSeconds } = send('email', 'leave', userId, current('email', userId));
      return { maskedCurrentEmail: masked, retryAfterSeconds };
    });
    withCode('/auth/email/change/current/confirm', ({ userId, body }) => {
      check('email', 'leave', userId, current('email', userId), body.currentCode);
      return { currentProof: prove('email', userId) };
    });
    plain('/auth/email/change/new/request', ({ userId, body }) => {
      demandProof('email', userId, body.currentProof);
      const { masked, retryAfterSeconds } = send('email', 'adopt', userId, readEmail(body.email));
      return { maskedNewEmail: masked, retryAfterSeconds };
    });
    withCode('/auth/email/change/new/confirm', ({ userId, body }) => {
      demandProof('email', userId, body.currentProof);
      const email = readEmail(body.email);
      check('email', 'adopt', userId, email, body.newCode);
      return db.transaction(() => {
        set('email', userId, email);
        tickets.use(body.currentProof);
        // The address can reset the password, so old sign-ins end with the old address.
        sessions.revokeAll(userId);
        return { token: sessions.start(userId), email };
      })();
    });

    plain('/auth/phone/rebind/request-current', ({ userId }) => {
      const { masked, retryAfterSeconds } = send('phone', 'leave', userId, current('phone', userId));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/rebind/verify-current', ({ userId, body }) => {
      check('phone', 'leave', userId, current('phone', userId), body.code);
      return { rebindToken: prove('phone', userId) };
    });
    plain('/auth/phone/rebind/request-new', ({ userId, body }) => {
      demandProof('phone', userId, body.rebindToken);
      const { masked, retryAfterSeconds } = send('phone', 'adopt', userId, readPhone(body.phone));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/rebind/confirm', ({ userId, body }) => {
      demandProof('phone', userId, body.rebindToken);
      const phone = readPhone(body.phone);
      check('phone', 'adopt', userId, phone, body.code);
      db.transaction(() => {
        set('phone', userId, phone);
        tickets.use(body.rebindToken);
      })();
      return { user: accounts.answer(userId) };
    });

    // Nobody sits behind a local server, so the answer says who can help.
    function review(kind: Kind, userId: string, target: string, reason: string) {
      const add = 'INSERT INTO contact_reviews (user_id, kind, target, reason, created_at) VALUES (?, ?, ?, ?, ?)';
      db.prepare(add).run(userId, kind, target, reason, now());
      return { message: '申请已经记录下来，会由这台服务器的管理者核对处理。' };
    }
    plain('/auth/email/change/manual-review', ({ userId, body }) =>
      review('email', userId, text(body, 'email', { min: 0, max: 254 }), text(body, 'reason', { min: 0 })),
    );
    plain('/auth/phone/rebind/manual-review', ({ userId, body }) =>
      review('phone', userId, readPhone(body.phone), text(body, 'reason', { min: 0 })),
    );
  },
} satisfies Family;
