/*
 * Signs people in by password or by a code, registers accounts and resets passwords. A proven
 * e-mail address or phone number without an account gets a ticket, which the matching register
 * route exchanges for an account. The routes that let someone in end in `signedIn`, which starts
 * the session. Where a password is involved, cheap checks and the counting of tries come before
 * the slow hashing, and the writes follow it in one transaction.
 */
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { createAuth } from '../auth';
import { readProfile, readUsername } from '../auth/accounts';
import { domainCorrections, maskEmail, maskPhone, plainText, readEmail, readPhone } from '../auth/contacts';
import { registrationRefusal } from '../auth/tickets';
import { ApiFailure, badRequest } from '../errors';
import type { Family, OpenCall } from '../family';
import { choice, text } from '../input';

/**
 * Limits password tries for one account and also registrations under one user name.
 */
export const GUESSES_PER_ACCOUNT = 10;
const EMAIL_PURPOSES = ['login', 'register', 'reset_password', 'bind_email'] as const;

/**
 * `min: 0` lets a short password through `text`, so that the check below can refuse it with its
 * own message and code. Spaces at the ends are part of the password and count towards its length.
 */
export function readPassword(body: OpenCall['body'], key: string, shortest: number): string {
  const password = text(body, key, { trim: false, min: 0, max: 1_000 });
  if (password.length < shortest) throw badRequest(`密码至少需要 ${shortest} 位。`, 'password_too_short');
  return password;
}

/** Every way in: a password, a code by e-mail or SMS, and registration. */
export default {
  name: 'signIn',
  routes(route, services) {
    const { db, now, sessions, passwords } = services;
    const { accounts, codes, tickets, guesses } = createAuth(services);

    // Checks nothing itself: callers must have proved who is asking before they come here.
    function signedIn(call: OpenCall, id: string) {
      guesses.signedIn(id, call);
      return { token: sessions.start(id), user: accounts.answer(id) };
    }

    route.open('GET', '/auth/capabilities', () => ({
      phoneSms: { available: true },
      email: {
        available: true,
        required: true,
        supportsBindMissingEmail: true,
        supportsEmailChange: true,
        domainCorrections,
      },
    }));

    // The form of the text decides where to look, and there is no second attempt. What reads as a
    // phone number is looked up only as a phone, so a user name of that form would not be found
    // here.
    function findByIdentifier(identifier: string) {
      if (identifier.includes('@')) return accounts.find('email', identifier.toLowerCase());
      const phone = normalizeMainlandPhoneInput(identifier);
      return phone ? accounts.find('phone', phone) : accounts.find('username', identifier);
    }

    route.open('POST', '/auth/login', async (call) => {
      // The field is called `email`, but people sign in with a phone number or a user name too.
      const identifier = plainText(text(call.body, 'email', { max: 254 }));
      const password = text(call.body, 'password', { trim: false, max: 1_000 });
      const account = findByIdentifier(identifier);
      // Another address, number or name of the same account is no fresh start.
      const who = account?.id ?? normalizeMainlandPhoneInput(identifier) ?? identifier.toLowerCase();
      // The try is counted before the password is checked. `right` is held back and called only
      // once the sign-in has succeeded.
      const right = guesses.count('tries', call, { what: 'password', who, most: GUESSES_PER_ACCOUNT });
      // An unknown account, one without a password and a wrong password all get this same error,
      // so the answer doesn't tell which accounts exist.
      const wrong = () => new ApiFailure(401, '账号或密码不对', 'invalid_credentials');
      // Missing when there is no account or when it was made with a code. `verify` is still called
      // first then; testing the account before it would skip that call for unknown names.
      const checked = account?.password_hash;
      if (!(await passwords.verify(password, checked)) || !account || !checked) throw wrong();
      // The plain password is at hand only during a sign-in, so this is where an outdated hash can
      // be replaced.
      const kept = passwords.isDated(checked) ? await passwords.hash(password) : checked;
      // The callback of a transaction runs synchronously, so the awaited hashing has to be done
      // before it.
      return db.transaction(() => {
        // The check took a while; a password that was changed meanwhile opens nothing any more.
        if (accounts.get(account.id)?.password_hash !== checked) throw wrong();
        if (kept !== checked) accounts.renewHash(account.id, kept);
        right();
        return signedIn(call, account.id);
      })();
    });

    route.open('POST', '/auth/email-code', (call) => {
      const { body } = call;
      const email = readEmail(body.email);
      const purpose = choice(body, 'purpose', EMAIL_PURPOSES);
      // For an unknown address a reset still goes through `send`, only with `deliver` off, and the
      // answer has the same fields as for a known one.
      const deliver = purpose !== 'reset_password' || accounts.find('email', email) !== undefined;
      const { masked, retryAfterSeconds } = codes.send(call, { channel: 'email', target: email, purpose, deliver });
      return { maskedEmail: masked, retryAfterSeconds };
    });

    route.open('POST', '/auth/sms/request', (call) => {
      // The purpose is fixed to 'login', also for new numbers: whether it ends in a registration
      // shows only in the verify route, which checks the code under the same purpose.
      const order = { channel: 'sms', target: readPhone(call.body.phone), purpose: 'login' } as const;
      const { masked, retryAfterSeconds } = codes.send(call, order);
      return { maskedPhone: masked, retryAfterSeconds };
    });

    route.open('POST', '/auth/email-login', (call) => {
      const email = readEmail(call.body.email);
      // The code comes before the account, so only someone who holds it learns whether the address
      // is registered. The result is not used, so a wrong code has to end the request by throwing.
      codes.check(call, 'login', email, call.body.code);
      const account = accounts.find('email', email);
      if (account) return signedIn(call, account.id);
      // The kind must be spelled as `registerWithTicket` builds it from its channel, or the ticket
      // is not found there.
      const registrationToken = tickets.issue('register email', email);
      return { needsRegistration: true, registrationToken, maskedEmail: maskEmail(email) };
    });

    route.open('POST', '/auth/sms/verify', (call) => {
      const phone = readPhone(call.body.phone);
      codes.check(call, 'login', phone, call.body.code);
      const account = accounts.find('phone', phone);
      if (account) return signedIn(call, account.id);
      const registrationToken = tickets.issue('register phone', phone);
      return { needsRegistration: true, registrationToken, maskedPhone: maskPhone(phone) };
    });

    // One handler for both channels; the channel names the ticket kind, the refusal and the
    // account field. If the profile is refused or the account can't be created, `tickets.use` is
    // not reached. The transaction keeps the new account from staying behind when a later step
    // throws.
    const registerWithTicket = (channel: 'email' | 'phone') =>
      db.transaction((call: OpenCall) => {
        const { body } = call;
        const kind = `register ${channel}`;
        const target = tickets.read(kind, body.registrationToken, registrationRefusal(channel));
        const profile = readProfile(body, now());
        const auth_provider = channel === 'email' ? 'email_code' : 'phone_sms';
        // For 'phone' this gives `{ phone: target, auth_provider: 'phone_sms' }`. The address or
        // number comes from the ticket, not from the body, so nobody can register one they haven't
        // proved.
        const id = accounts.create({ [channel]: target, auth_provider }, profile);
        tickets.use(kind, target);
        return signedIn(call, id);
      });
    route.open('POST', '/auth/email-register', registerWithTicket('email'));
    route.open('POST', '/auth/sms/register', registerWithTicket('phone'));

    route.open('POST', '/auth/register', async (call) => {
      const { body } = call;
      const identifier = text(body, 'email', { max: 254 });
      // An '@' makes this a registration by e-mail, which needs a code. Anything else is read as a
      // user name, and the other of the two is stored as null.
      const email = identifier.includes('@') ? readEmail(identifier) : null;
      const username = email ? null : readUsername(identifier);
      const profile = readProfile(body, now());
      const password = readPassword(body, 'password', 6);
      if (email && !body.emailCode) {
        throw badRequest('请填写发到邮箱里的 6 位验证码', 'email_code_required');
      }
      // Hashing is dear, so it comes after what is cheap to refuse, and counts as a try even when it leads to an account.
      if (email) codes.check(call, 'register', email, body.emailCode);
      else guesses.count('tries', call, { what: 'register', who: identifier.toLowerCase(), most: GUESSES_PER_ACCOUNT });
      const password_hash = await passwords.hash(password);
      const identity = { email, username, password_hash, auth_provider: 'password' } as const;
      // The account and its first session are written together, so a failure in `signedIn` leaves
      // no account without an answer.
      return db.transaction(() => signedIn(call, accounts.create(identity, profile)))();
    });

    route.open('POST', '/auth/password/reset-with-email', async (call) => {
      const email = readEmail(call.body.email);
      const password = readPassword(call.body, 'newPassword', 8);
      codes.check(call, 'reset_password', email, call.body.code);
      const password_hash = await passwords.hash(password);
      const account = accounts.find('email', email);
      // Speaks of a wrong code, not of a missing account, and comes only after the hashing.
      if (!account) throw new ApiFailure(400, '验证码不正确，请检查后重试。', 'invalid_code');
      // The new password and the end of the old sessions take effect together or not at all. No
      // session is started here, so the user signs in again with the new password.
      db.transaction(() => {
        accounts.setPassword(account.id, password_hash);
        sessions.revokeAll(account.id);
      })();
      // `account` was read before the change, so this tells whether the address was still
      // unverified until now: a stored 0 gives true.
      return { emailVerifiedByThisReset: account.email_verified === 0 };
    });
  },
} satisfies Family;
