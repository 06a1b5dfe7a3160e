import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { createAuth } from '../auth';
import { readProfile, readUsername } from '../auth/accounts';
import { domainCorrections, maskEmail, maskPhone, plainText, readEmail, readPhone } from '../auth/contacts';
import { hashPassword, verifyPassword } from '../auth/passwords';
import { registrationRefusal } from '../auth/tickets';
import { ApiFailure, badRequest } from '../errors';
import type { Family, OpenCall } from '../family';
import { choice, text } from '../input';

const GUESSES_PER_ACCOUNT = 10;
const GUESSES_PER_MACHINE = 100;
const EMAIL_PURPOSES = ['login', 'register', 'reset_password', 'bind_email'] as const;

export function readPassword(body: OpenCall['body'], key: string, shortest: number): string {
  const password = text(body, key, { trim: false, min: 0, max: 1_000 });
  if (password.length < shortest) throw badRequest(`密码至少需要 ${shortest} 位。`, 'password_too_short');
  return password;
}

/** Every way in: a password, a code by e-mail or SMS, and registration. */
export default {
  name: 'signIn',
  routes(route, services) {
    const { db, now, sessions } = services;
    const { accounts, codes, tickets, guesses } = createAuth(services);

    const signedIn = (id: string) => ({ token: sessions.start(id), user: accounts.answer(id) });
    const perMachine = ({ request }: OpenCall) => ({ [`machine ${request.ip}`]: GUESSES_PER_MACHINE });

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

    function findByIdentifier(identifier: string) {
      if (identifier.includes('@')) return accounts.find('email', identifier.toLowerCase());
      const phone = normalizeMainlandPhoneInput(identifier);
      return phone ? accounts.find('phone', phone) : accounts.find('username', identifier);
    }

    route.open('POST', '/auth/login', async (call) => {
      // The field is called `email`, but people sign in with a phone number or a user name too.
      const identifier = plainText(text(call.body, 'email', { max: 254 }));
      const password = text(call.body, 'password', { trim: false, max: 1_000 });
      // Another way to write the same number or name is no fresh start.
      const target = `sign in ${normalizeMainlandPhoneInput(identifier) ?? identifier.toLowerCase()}`;
      return guesses.guard({ [target]: GUESSES_PER_ACCOUNT, ...perMachine(call) }, async () => {
        const account = findByIdentifier(identifier);
        const right = await verifyPassword(password, account?.password_hash);
        return db.transaction(() => {
          // The check took a while; a password that was changed meanwhile opens nothing any more.
          if (!right || !account || accounts.get(account.id)?.password_hash !== account.password_hash) {
            throw new ApiFailure(401, '账号或密码不对', 'invalid_credentials');
          }
          return signedIn(account.id);
        })();
      });
    });

    route.open('POST', '/auth/email-code', ({ body }) => {
      const email = readEmail(body.email);
      const purpose = choice(body, 'purpose', EMAIL_PURPOSES);
      const deliver = purpose !== 'reset_password' || accounts.find('email', email) !== undefined;
      const { masked, retryAfterSeconds } = codes.send({ channel: 'email', target: email, purpose, deliver });
      return { maskedEmail: masked, retryAfterSeconds };
    });

    route.open('POST', '/auth/sms/request', ({ body }) => {
      const order = { channel: 'sms', target: readPhone(body.phone), purpose: 'login' } as const;
      const { masked, retryAfterSeconds } = codes.send(order);
      return { maskedPhone: masked, retryAfterSeconds };
    });

    route.open('POST', '/auth/email-login', (call) => {
      const email = readEmail(call.body.email);
      return guesses.guard(perMachine(call), () => {
        codes.check('login', email, call.body.code);
        const account = accounts.find('email', email);
        if (account) return signedIn(account.id);
        const registrationToken = tickets.issue('register email', email);
        return { needsRegistration: true, registrationToken, maskedEmail: maskEmail(email) };
      });
    });

    route.open('POST', '/auth/sms/verify', (call) => {
      const phone = readPhone(call.body.phone);
      return guesses.guard(perMachine(call), () => {
        codes.check('login', phone, call.body.code);
        const account = accounts.find('phone', phone);
        if (account) return signedIn(account.id);
        const registrationToken = tickets.issue('register phone', phone);
        return { needsRegistration: true, registrationToken, maskedPhone: maskPhone(phone) };
      });
    });

    const registerWithTicket = (channel: 'email' | 'phone') =>
      db.transaction((body: OpenCall['body']) => {
        const target = tickets.read(`register ${channel}`, body.registrationToken, registrationRefusal(channel));
        const profile = readProfile(body, now());
        const auth_provider = channel === 'email' ? 'email_code' : 'phone_sms';
        const id = accounts.create({ [channel]: target, auth_provider }, profile);
        tickets.use(body.registrationToken);
        return signedIn(id);
      });
    const withEmail = registerWithTicket('email');
    const withPhone = registerWithTicket('phone');
    route.open('POST', '/auth/email-register', ({ body }) => withEmail(body));
    route.open('POST', '/auth/sms/register', ({ body }) => withPhone(body));

    route.open('POST', '/auth/register', async ({ body }) => {
      const identifier = text(body, 'email', { max: 254 });
      const email = identifier.includes('@') ? readEmail(identifier) : null;
      const username = email ? null : readUsername(identifier);
      const profile = readProfile(body, now());
      const password = readPassword(body, 'password', 6);
      if (email && !body.emailCode) {
        throw badRequest('请填写发到邮箱里的 6 位验证码', 'email_code_required');
      }
      const password_hash = await hashPassword(password);
      // From here on nothing waits, so the code and the account belong together.
      if (email) codes.check('register', email, body.emailCode);
      const identity = { email, username, password_hash, auth_provider: 'password' } as const;
      return db.transaction(() => signedIn(accounts.create(identity, profile)))();
    });

    route.open('POST', '/auth/password/reset-with-email', async (call) => {
      const email = readEmail(call.body.email);
      const password = readPassword(call.body, 'newPassword', 8);
      return guesses.guard(perMachine(call), async () => {
        const password_hash = await hashPassword(password);
        codes.check('reset_password', email, call.body.code);
        const account = accounts.find('email', email);
        if (!account) throw new ApiFailure(400, '验证码不正确，请检查后重试。', 'invalid_code');
        db.transaction(() => {
          accounts.setPassword(account.id, password_hash);
          sessions.revokeAll(account.id);
        })();
        return { emailVerifiedByThisReset: account.email_verified === 0 };
      });
    });
  },
} satisfies Family;
