/*
 * Serves what signed-in people do with their own account, from reading it to erasing it. Changing
 * the password takes a mailed code, and deleting the account takes either a texted code or the
 * password. Both check the session again after slow password work, because other requests run
 * during the wait. Each code is sent and checked under a purpose that names the action and the
 * user.
 */
import { ACCOUNT_DELETED } from '@/contracts/account';
import { authTables, createAuth } from '../auth';
import { readBirthMonth } from '../auth/accounts';
import { ApiFailure, badRequest } from '../errors';
import type { Family, OpenCall } from '../family';
import { avatar, flag, text } from '../input';
import { GUESSES_PER_ACCOUNT, readPassword } from './signIn';

/** Who I am, what I agreed to, my password, and leaving for good. */
export default {
  name: 'account',
  migrations: authTables,
  routes(route, services) {
    const { db, now, sessions, passwords } = services;
    const { accounts, codes, guesses } = createAuth(services);

    route('GET', '/auth/me', ({ userId }) => accounts.answerWithGates(userId));

    route('POST', '/me/birth-year', ({ userId, body }) => {
      const { birthYear, birthMonth } = readBirthMonth(body, now());
      db.prepare('UPDATE users SET birth_year = ?, birth_month = ? WHERE id = ?').run(birthYear, birthMonth, userId);
      return { birthYearMissing: false };
    });

    route('POST', '/auth/consents/sign', ({ userId, body }) => {
      // Only a literal true signs. A missing or false field leaves the consent as it was, whereas
      // the two routes below pass on either value and so can also withdraw.
      if (body.consentAdult === true) accounts.consent(userId, 'adult', true);
      if (body.consentThirdPartyAi === true) accounts.consent(userId, 'thirdPartyAi', true);
      return { pendingConsents: accounts.pendingConsents(userId) };
    });
    route('POST', '/auth/consents/ai', ({ userId, body }) => {
      accounts.consent(userId, 'thirdPartyAi', flag(body, 'authorized'));
      return { aiAuthorized: accounts.hasConsent(userId, 'thirdPartyAi') };
    });
    route('POST', '/auth/consents/public-content-contribution', ({ userId, body }) => {
      accounts.consent(userId, 'publicContent', flag(body, 'authorized'));
      return { publicContentContributionAuthorized: accounts.hasConsent(userId, 'publicContent') };
    });

    route('POST', '/auth/sign-out', ({ request }) => sessions.end(request.headers.authorization));

    route('POST', '/auth/avatar', ({ userId, body }) => {
      db.prepare('UPDATE users SET avatar_url = ? WHERE id = ?').run(avatar(body), userId);
      return accounts.answer(userId);
    });

    // The request for a code and the check of it must build the same string, so both go through
    // this function.
    const changePurpose = (userId: string) => `change password ${userId}`;
    // Both steps of the change read the address from the account, not from the request, so the
    // code is checked against the address bound at that moment.
    function ownEmail(userId: string): string {
      const { email } = accounts.get(userId);
      if (!email) throw new ApiFailure(409, '这个账号还没有绑定邮箱，请先绑定邮箱。', 'no_email');
      return email;
    }
    const demandSession = ({ request }: OpenCall) => sessions.demandUser(request.headers.authorization);
    route('POST', '/auth/password/change/request-code', (call) => {
      const { userId } = call;
      const order = { channel: 'email', target: ownEmail(userId), purpose: changePurpose(userId) } as const;
      const { masked, retryAfterSeconds } = codes.send(call, order);
      return { maskedEmail: masked, retryAfterSeconds };
    });
    route(
      'POST',
      '/auth/password/change',
      async (call) => {
        const { userId, body } = call;
        // The new password is read before the code is checked and hashed after it: an unacceptable
        // password fails before the code is touched, and a wrong code costs no hashing.
        const password = readPassword(body, 'newPassword', 8);
        codes.check(call, changePurpose(userId), ownEmail(userId), body.code);
        const password_hash = await passwords.hash(password);
        // Hashing takes a while, in which the session can end or the account go.
        demandSession(call);
        // Read before the password is set, so it tells whether the address was still unverified
        // when this change began.
        const emailVerifiedByThisChange = accounts.get(userId).email_verified === 0;
        // Password, sign-outs and new session stand or fall together. The new session has to start
        // after revokeAll, or it would be revoked with the others. Nothing in here may wait, which
        // is why the hash is made beforehand.
        return db.transaction(() => {
          accounts.setPassword(userId, password_hash);
          sessions.revokeAll(userId);
          return { token: sessions.start(userId), emailVerifiedByThisChange };
        })();
      },
      { waits: true },
    );

    const deletePurpose = (userId: string) => `delete account ${userId}`;
    route('POST', '/auth/delete-account/sms/request', (call) => {
      const { userId } = call;
      const { phone } = accounts.get(userId);
      if (!phone) throw badRequest('这个账号没有绑定手机号。', 'no_phone');
      const { masked, retryAfterSeconds } = codes.send(call, {
        channel: 'sms',
        target: phone,
        purpose: deletePurpose(userId),
      });
      return { maskedPhone: masked, retryAfterSeconds };
    });
    async function deleteAccount(call: OpenCall) {
      // An open route brings no user id, so it is taken from the session and added for the calls
      // that need it.
      const known = { ...call, userId: demandSession(call) };
      const { userId, body } = known;
      const { phone, password_hash } = accounts.get(userId);
      // The code counts only when a phone is bound and the code is a string. In every other case
      // the password is required.
      if (phone && typeof body.smsCode === 'string') codes.check(known, deletePurpose(userId), phone, body.smsCode);
      else {
        const password = text(body, 'password', { trim: false, max: 1_000 });
        // The try is counted before the slow verification, so tries that arrive together are all
        // counted up front. `right` is reached only after a correct password.
        const right = guesses.count('tries', known, { what: 'password', who: userId, most: GUESSES_PER_ACCOUNT });
        if (!(await passwords.verify(password, password_hash))) {
          throw new ApiFailure(403, '密码不正确，账号没有被删除。', 'invalid_credentials');
        }
        right();
      }
      // Nothing waits between this check and the erasure, so the session cannot end in between.
      demandSession(call);
      accounts.erase(userId);
    }
    // A repeated request fails in the session check with ACCOUNT_DELETED and is still answered
    // with `deleted: true`. Any other error is passed on.
    route.open('POST', '/auth/delete-account', async (call) => {
      await deleteAccount(call).catch((error) => {
        // Asked again, since the first answer got lost.
        if (!(error instanceof ApiFailure && error.code === ACCOUNT_DELETED)) throw error;
      });
      return { deleted: true };
    });
  },
} satisfies Family;
