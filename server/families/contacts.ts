/*
 * Guards every change of a user's e-mail address or phone number with one-time codes. Binding runs
 * demandNone, a code check and then set. A change checks a code sent to the old contact, hands out
 * a ticket through prove, demands that ticket at both later steps, checks a code sent to the new
 * contact and ends in replace inside a transaction. The manual-review routes only store a request
 * in contact_reviews and leave the account as it is.
 */
import { createAuth } from '../auth';
import { readEmail, readPhone } from '../auth/contacts';
import { proofRefusal } from '../auth/tickets';
import { ApiFailure, badRequest } from '../errors';
import type { Call, Family } from '../family';
import { text } from '../input';

type Kind = 'email' | 'phone';
/**
 * The words for each kind inside messages to the user. The keys equal Kind, which also serves as
 * the property name on the account.
 */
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

    // For routes that check no code; the ones that do go through withCode.
    const plain = (path: string, handle: (call: Call) => unknown) => route('POST', path, handle);
    /** A wrong code stays counted, so the route must not roll back as a whole. */
    const withCode = (path: string, handle: (call: Call) => unknown) => route('POST', path, handle, { waits: true });

    // A code, and the proof that follows from it, count for one account and one step only.
    const purpose = (kind: Kind, step: string, userId: string) => `${step} ${kind} ${userId}`;
    // For step 'bind', kind 'phone' and user 'u1' the purpose is "bind phone u1". check builds the
    // same string, so a step name must be spelled alike in the route that sends and the one that
    // confirms.
    const send = (kind: Kind, step: string, call: Call, target: string) =>
      codes.send(call, {
        channel: kind === 'email' ? 'email' : 'sms',
        target,
        purpose: purpose(kind, step, call.userId),
      });
    // The callers ignore the result and go on to write, so a refusal has to arrive as a throw.
    const check = (kind: Kind, step: string, call: Call, target: string, code: unknown) =>
      codes.check(call, purpose(kind, step, call.userId), target, code);
    // The ticket holds the contact as it is at this moment, and demandProof compares that value
    // later. Without a bound contact, current throws before a ticket is issued.
    const prove = (kind: Kind, userId: string) => tickets.issue(purpose(kind, 'proved', userId), current(kind, userId));
    /** A proof is worth something only while the contact that it proved is still the one of the account. */
    function demandProof(kind: Kind, userId: string, proof: unknown) {
      const proved = tickets.read(purpose(kind, 'proved', userId), proof, proofRefusal);
      if (proved !== accounts.get(userId)[kind]) throw proofRefusal.invalid();
    }
    /** Call inside a transaction. All proofs of the old contact end with it. */
    function replace(kind: Kind, userId: string, value: string) {
      // This has to come before set. current still reads the old contact here, the one the tickets
      // were issued for; after the update it would return the new one.
      tickets.use(purpose(kind, 'proved', userId), current(kind, userId));
      set(kind, userId, value);
    }

    // Both null and an empty string count as not bound and end in a 409 with the code no_email or
    // no_phone.
    function current(kind: Kind, userId: string): string {
      const value = accounts.get(userId)[kind];
      if (!value) throw new ApiFailure(409, `这个账号还没有绑定${NAMES[kind]}。`, `no_${kind}`);
      return value;
    }
    // The counterpart of current. The bind routes call it before the code check, so an account
    // that already has a contact is turned away without a code being tried.
    function demandNone(kind: Kind, userId: string) {
      if (!accounts.get(userId)[kind]) return;
      throw badRequest(`这个账号已经有${NAMES[kind]}了，请使用更换${NAMES[kind]}。`, `${kind}_exists`);
    }
    // demandFree runs before the write, so a refused contact changes nothing. The column text
    // comes from two fixed strings and the values stay bound parameters. An e-mail is marked
    // verified at once, because the routes that get here have checked a code for that very
    // address.
    function set(kind: Kind, userId: string, value: string) {
      accounts.demandFree(kind, value);
      const columns = kind === 'email' ? 'email = ?, email_verified = 1' : 'phone = ?';
      db.prepare(`UPDATE users SET ${columns} WHERE id = ?`).run(value, userId);
    }

    withCode('/auth/email/verify', (call) => {
      const { userId, body } = call;
      const email = current('email', userId);
      // A request repeated after success gets its answer here, without a code being looked at.
      if (accounts.get(userId).email_verified) return { alreadyVerified: true };
      // The purpose is written out as in the bind route below, not built by purpose(), so both
      // must keep the same string as the sender of the code.
      codes.check(call, 'bind_email', email, body.code);
      db.prepare('UPDATE users SET email_verified = 1 WHERE id = ?').run(userId);
      return { alreadyVerified: false };
    });
    withCode('/auth/email/bind', (call) => {
      const { userId, body } = call;
      const email = readEmail(body.email);
      demandNone('email', userId);
      codes.check(call, 'bind_email', email, body.code);
      set('email', userId, email);
      return { email };
    });
    plain('/auth/phone/request-bind', (call) => {
      const { masked, retryAfterSeconds } = send('phone', 'bind', call, readPhone(call.body.phone));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/bind', (call) => {
      const { userId, body } = call;
      const phone = readPhone(body.phone);
      demandNone('phone', userId);
      check('phone', 'bind', call, phone, body.code);
      // The code was checked for this same parsed number, so what is stored is what was proved.
      set('phone', userId, phone);
      return { user: accounts.answer(userId) };
    });

    // A change has three steps: prove the current one, get a code at the new one, confirm it.
    plain('/auth/email/change/current/request', (call) => {
      const { masked, retryAfterSeconds } = send('email', 'leave', call, current('email', call.userId));
      return { maskedCurrentEmail: masked, retryAfterSeconds };
    });
    withCode('/auth/email/change/current/confirm', (call) => {
      const { userId, body } = call;
      // The target is read from the account and not from the body, so the code has to belong to
      // the contact now on record.
      check('email', 'leave', call, current('email', userId), body.currentCode);
      return { currentProof: prove('email', userId) };
    });
    plain('/auth/email/change/new/request', (call) => {
      const { userId, body } = call;
      // The proof comes first, so nothing is sent to a new address on behalf of someone who has
      // not proved the current one.
      demandProof('email', userId, body.currentProof);
      const { masked, retryAfterSeconds } = send('email', 'adopt', call, readEmail(body.email));
      return { maskedNewEmail: masked, retryAfterSeconds };
    });
    withCode('/auth/email/change/new/confirm', (call) => {
      const { userId, body } = call;
      // Asked for again because the contact may have changed since the code was requested. It
      // stands before check, so a stale proof is refused without a code being tried.
      demandProof('email', userId, body.currentProof);
      const email = readEmail(body.email);
      check('email', 'adopt', call, email, body.newCode);
      // The code check stays outside, so a wrong try remains counted. Inside, the new address and
      // the change of sign-ins belong together.
      return db.transaction(() => {
        replace('email', userId, email);
        // The address can reset the password, so old sign-ins end with the old address.
        sessions.revokeAll(userId);
        // Must follow revokeAll, or the new session would end with the old ones. The caller
        // carries on with this token.
        return { token: sessions.start(userId), email };
      })();
    });

    plain('/auth/phone/rebind/request-current', (call) => {
      const { masked, retryAfterSeconds } = send('phone', 'leave', call, current('phone', call.userId));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/rebind/verify-current', (call) => {
      const { userId, body } = call;
      check('phone', 'leave', call, current('phone', userId), body.code);
      return { rebindToken: prove('phone', userId) };
    });
    plain('/auth/phone/rebind/request-new', (call) => {
      const { userId, body } = call;
      demandProof('phone', userId, body.rebindToken);
      const { masked, retryAfterSeconds } = send('phone', 'adopt', call, readPhone(body.phone));
      return { maskedPhone: masked, retryAfterSeconds };
    });
    withCode('/auth/phone/rebind/confirm', (call) => {
      const { userId, body } = call;
      demandProof('phone', userId, body.rebindToken);
      const phone = readPhone(body.phone);
      check('phone', 'adopt', call, phone, body.code);
      // The caller's own authorization header tells endOthers which session is asking, so the
      // answer needs no new token as the e-mail change does.
      db.transaction(() => {
        replace('phone', userId, phone);
        // Whoever holds the old number may be signed in with it.
        sessions.endOthers(userId, call.request.headers.authorization);
      })();
      // Read after the transaction, so the answer already shows the new number.
      return { user: accounts.answer(userId) };
    });

    // Nobody sits behind a local server, so the answer says who can help.
    function review(kind: Kind, userId: string, target: string, reason: string) {
      // The row is a note for a person to act on; neither the users table nor any proof is
      // touched.
      const add = 'INSERT INTO contact_reviews (user_id, kind, target, reason, created_at) VALUES (?, ?, ?, ?, ?)';
      db.prepare(add).run(userId, kind, target, reason, now());
      return { message: '申请已经记录下来，会由这台服务器的管理者核对处理。' };
    }
    // The address is taken as plain text that may be empty, while the phone route below parses its
    // number with readPhone.
    plain('/auth/email/change/manual-review', ({ userId, body }) =>
      review('email', userId, text(body, 'email', { min: 0, max: 254 }), text(body, 'reason', { min: 0 })),
    );
    plain('/auth/phone/rebind/manual-review', ({ userId, body }) =>
      review('phone', userId, readPhone(body.phone), text(body, 'reason', { min: 0 })),
    );
  },
} satisfies Family;
