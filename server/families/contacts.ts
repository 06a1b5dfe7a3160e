import { createAuth } from '../auth';
import { readEmail, readPhone } from '../auth/contacts';
import { proofRefusal } from '../auth/tickets';
import { ApiFailure, badRequest } from '../errors';
import type { Family } from '../family';
import { text } from '../input';

const CHECKS_A_CODE = { waits: true };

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

    const setEmail = (userId: string, email: string) => {
      accounts.demandFree('email', email);
      db.prepare('UPDATE users SET email = ?, email_verified = 1 WHERE id = ?').run(email, userId);
    };
    const setPhone = (userId: string, phone: string) => {
      accounts.demandFree('phone', phone);
      db.prepare('UPDATE users SET phone = ? WHERE id = ?').run(phone, userId);
    };
    function current(userId: string, kind: 'email' | 'phone'): string {
      const value = accounts.get(userId)[kind];
      if (value) return value;
      const name = kind === 'email' ? '邮箱' : '手机号';
      throw new ApiFailure(409, `这个账号还没有绑定${name}。`, kind === 'email' ? 'no_email' : 'no_phone');
    }

    route(
      'POST',
      '/auth/email/verify',
      ({ userId, body }) => {
        const email = current(userId, 'email');
        if (accounts.get(userId).email_verified) return { alreadyVerified: true };
        codes.check('bind_email', email, body.code);
        db.prepare('UPDATE users SET email_verified = 1 WHERE id = ?').run(userId);
        return { alreadyVerified: false };
      },
      CHECKS_A_CODE,
    );
    route(
      'POST',
      '/auth/email/bind',
      ({ userId, body }) => {
        const email = readEmail(body.email);
        if (accounts.get(userId).email) throw badRequest('这个账号已经有邮箱了，请使用更换邮箱。', 'email_exists');
        codes.check('bind_email', email, body.code);
        setEmail(userId, email);
        return { email };
      },
      CHECKS_A_CODE,
    );

    // Changing an address: prove the current one, prove the new one, done. Old sign-ins end with it.
    const emailPurpose = (step: string, userId: string) => `change email ${step} ${userId}`;
    route('POST', '/auth/email/change/current/request', ({ userId }) => {
      const target = current(userId, 'email');
      const sent = codes.send({ channel: 'email', target, purpose: emailPurpose('current', userId) });
      return { maskedCurrentEmail: sent.masked, retryAfterSeconds: sent.retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/email/change/current/confirm',
      ({ userId, body }) => {
        const email = current(userId, 'email');
        codes.check(emailPurpose('current', userId), email, body.currentCode);
        return { currentProof: tickets.issue(emailPurpose('proof', userId), email) };
      },
      CHECKS_A_CODE,
    );
    const readEmailProof = (userId: string, proof: unknown) =>
      tickets.read(emailPurpose('proof', userId), proof, proofRefusal);
    route('POST', '/auth/email/change/new/request', ({ userId, body }) => {
      readEmailProof(userId, body.currentProof);
      const target = readEmail(body.email);
      const sent = codes.send({ channel: 'email', target, purpose: emailPurpose('new', userId) });
      return { maskedNewEmail: sent.masked, retryAfterSeconds: sent.retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/email/change/new/confirm',
      ({ userId, body }) => {
        readEmailProof(userId, body.currentProof);
        const email = readEmail(body.email);
        codes.check(emailPurpose('new', userId), email, body.newCode);
        return db.transaction(() => {
          setEmail(userId, email);
          tickets.use(body.currentProof);
          sessions.revokeAll(userId);
          return { token: sessions.start(userId), email };
        })();
      },
      CHECKS_A_CODE,
    );

    const bindPurpose = (userId: string) => `bind phone ${userId}`;
    route('POST', '/auth/phone/request-bind', ({ userId, body }) => {
      const sent = codes.send({ channel: 'sms', target: readPhone(body.phone), purpose: bindPurpose(userId) });
      return { maskedPhone: sent.masked, retryAfterSeconds: sent.retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/phone/bind',
      ({ userId, body }) => {
        const phone = readPhone(body.phone);
        if (accounts.get(userId).phone) throw badRequest('这个账号已经有手机号了，请使用更换手机号。', 'phone_exists');
        codes.check(bindPurpose(userId), phone, body.code);
        setPhone(userId, phone);
        return { user: accounts.answer(userId) };
      },
      CHECKS_A_CODE,
    );

    const phonePurpose = (step: string, userId: string) => `change phone ${step} ${userId}`;
    route('POST', '/auth/phone/rebind/request-current', ({ userId }) => {
      const target = current(userId, 'phone');
      const sent = codes.send({ channel: 'sms', target, purpose: phonePurpose('current', userId) });
      return { maskedPhone: sent.masked, retryAfterSeconds: sent.retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/phone/rebind/verify-current',
      ({ userId, body }) => {
        const phone = current(userId, 'phone');
        codes.check(phonePurpose('current', userId), phone, body.code);
        return { rebindToken: tickets.issue(phonePurpose('proof', userId), phone) };
      },
      CHECKS_A_CODE,
    );
    const readPhoneProof = (userId: string, proof: unknown) =>
      tickets.read(phonePurpose('proof', userId), proof, proofRefusal);
    route('POST', '/auth/phone/rebind/request-new', ({ userId, body }) => {
      readPhoneProof(userId, body.rebindToken);
      const target = readPhone(body.phone);
      const sent = codes.send({ channel: 'sms', target, purpose: phonePurpose('new', userId) });
      return { maskedPhone: sent.masked, retryAfterSeconds: sent.retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/phone/rebind/confirm',
      ({ userId, body }) => {
        readPhoneProof(userId, body.rebindToken);
        const phone = readPhone(body.phone);
        codes.check(phonePurpose('new', userId), phone, body.code);
        db.transaction(() => {
          setPhone(userId, phone);
          tickets.use(body.rebindToken);
        })();
        return { user: accounts.answer(userId) };
      },
      CHECKS_A_CODE,
    );

    // Nobody sits behind a local server, so the answer says who can help.
    const review = (kind: string, userId: string, target: string, reason: string) => {
      db.prepare('INSERT INTO contact_reviews (user_id, kind, target, reason, created_at) VALUES (?, ?, ?, ?, ?)').run(
        userId,
        kind,
        target,
        reason,
        now(),
      );
      return { message: '申请已经记录下来，会由这台服务器的管理者核对处理。' };
    };
    route('POST', '/auth/email/change/manual-review', ({ userId, body }) =>
      review('email', userId, text(body, 'email', { min: 0, max: 254 }), text(body, 'reason', { min: 0 })),
    );
    route('POST', '/auth/phone/rebind/manual-review', ({ userId, body }) =>
      review('phone', userId, readPhone(body.phone), text(body, 'reason', { min: 0 })),
    );
  },
} satisfies Family;
