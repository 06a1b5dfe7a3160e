/*
 * Registers accounts, keeps their consents and erases them. The readers turn a request body into a
 * checked profile or throw, and create joins that profile with the sign-in data to write one user
 * row and its first consents. Lookups, gates and the answers for the app then read those same two
 * tables through statements prepared once. Only erase opens a transaction itself, so create
 * depends on its caller to make the checks and the inserts one step.
 */
import type { SessionUser } from '@/contracts/account';
import { ageInYears, MIN_AGE, UNDERAGE_MESSAGE } from '@/contracts/age';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { cnDayKey } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { type Db, wipeDeleted } from '../database';
import { ApiFailure, badRequest } from '../errors';
import type { Services } from '../family';
import { integer, text } from '../input';
import { newId } from '../sessions';
import { maskPhone, plainText } from './contacts';
import type { Guesses } from './guesses';

/** Only ever added to. It outlives the account as the least proof that consent was given, and holds nothing else. */
export const consentTables = `CREATE TABLE consents (
    number INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL,
    kind TEXT NOT NULL,
    granted INTEGER NOT NULL,
    at INTEGER NOT NULL
  );
  CREATE INDEX consents_by_user ON consents (user_id, kind, number);`;

export type ConsentKind = 'terms' | 'adult' | 'thirdPartyAi' | 'publicContent';

/**
 * A users row as SQLite returns it: column names stay in snake case, email_verified is 0 or 1, and
 * what was never given is null.
 */
export type Account = {
  id: string;
  email: string | null;
  email_verified: number;
  phone: string | null;
  username: string | null;
  display_name: string;
  avatar_url: string | null;
  password_hash: string | null;
  auth_provider: string;
  birth_year: number | null;
  birth_month: number | null;
};

export type NewAccount = Partial<Pick<Account, 'email' | 'phone' | 'username' | 'password_hash'>> & {
  auth_provider: 'password' | 'email_code' | 'phone_sms';
};

export function readBirthMonth(body: JsonRecord, now: number) {
  // The wide range only stops nonsense; the age check below decides who may register.
  const birthYear = integer(body, 'birthYear', 1900, 2100);
  const birthMonth = integer(body, 'birthMonth', 1, 12);
  // The day part of the key is dropped, because only year and month of birth are asked for.
  const [year, month] = cnDayKey(now).split('-').map(Number);
  if (ageInYears(birthYear, birthMonth, { year, month }) < MIN_AGE) {
    throw new ApiFailure(403, UNDERAGE_MESSAGE, 'under_age');
  }
  return { birthYear, birthMonth };
}

export type Profile = ReturnType<typeof readProfile>;

/** What every way of registering asks for, checked again whatever the app has checked. */
export function readProfile(body: JsonRecord, now: number) {
  // Only a real true counts, so 1 or the string "true" is refused like a missing field.
  if (body.agreedToTerms !== true) throw badRequest('请阅读并勾选同意《用户协议》《隐私政策》', 'terms_required');
  if (body.consentAdult !== true) throw badRequest('请勾选「我已年满 18 周岁」确认项', 'adult_required');
  // The third consent is optional: anything but true becomes false and does not stop the
  // registration.
  return {
    displayName: text(body, 'displayName', { max: 24 }),
    thirdPartyAi: body.consentThirdPartyAi === true,
    ...readBirthMonth(body, now),
  };
}

export function readUsername(value: string): string {
  // Normalizing comes before the pattern, so full-width "Ａｎｎａ" is checked and returned as "Anna".
  // Upper and lower case stay as typed.
  const username = plainText(value);
  // With the u flag the length counts code points, not UTF-16 units. An @ does not match, so a
  // username cannot have the form of an email address.
  if (!/^[\p{L}\p{N}_.-]{2,32}$/u.test(username) || normalizeMainlandPhoneInput(username)) {
    throw badRequest('用户名需要 2 到 32 个字，可以用文字、数字和 _ . -，不能是手机号。', 'invalid_username');
  }
  return username;
}

/**
 * Keyed like the lookups in createAccounts, so one kind picks both the query and its refusal. They
 * are functions so that each refusal is a new error.
 */
const taken = {
  email: () => new ApiFailure(409, '这个邮箱已经注册过了，直接登录就好。', 'email_taken'),
  phone: () => new ApiFailure(409, '这个手机号已经绑定了别的账号。', 'phone_taken'),
  username: () => new ApiFailure(409, '这个用户名已经有人用了，换一个试试。', 'username_taken'),
};

export function createAccounts(db: Db, now: () => number, guesses: Guesses, sessions: Services['sessions']) {
  const byId = db.prepare('SELECT * FROM users WHERE id = ?');
  // A column name cannot be bound as a parameter, so each kind has a statement of its own.
  const by = {
    email: db.prepare('SELECT * FROM users WHERE email = ?'),
    phone: db.prepare('SELECT * FROM users WHERE phone = ?'),
    username: db.prepare('SELECT * FROM users WHERE username = ?'),
  };
  const add = db.prepare(
    `INSERT INTO users (id, email, email_verified, phone, username, display_name, password_hash, auth_provider,
       birth_year, birth_month, created_at)
     VALUES (@id, @email, @emailVerified, @phone, @username, @displayName, @password_hash, @auth_provider,
       @birthYear, @birthMonth, @at)`,
  );
  const addConsent = db.prepare('INSERT INTO consents (user_id, kind, granted, at) VALUES (?, ?, ?, ?)');
  // The newest row decides: after granted 1 and then 0 the answer is 0. Without a row it is
  // undefined, which hasConsent also takes as no.
  const lastConsent = db
    .prepare('SELECT granted FROM consents WHERE user_id = ? AND kind = ? ORDER BY number DESC LIMIT 1')
    .pluck();

  // The id must belong to an existing account. The cast hides the undefined that an unknown id
  // gives.
  const get = (id: string) => byId.get(id) as Account;
  const find = (kind: keyof typeof by, value: string) => by[kind].get(value) as Account | undefined;
  // Number is needed because the driver does not bind booleans.
  const consent = (id: string, kind: ConsentKind, granted: boolean) => addConsent.run(id, kind, Number(granted), now());
  const hasConsent = (id: string, kind: ConsentKind) => lastConsent.get(id, kind) === 1;
  const pendingConsents = (id: string) => (hasConsent(id, 'adult') ? [] : ['adult']);

  function demandFree(kind: keyof typeof by, value: string | null | undefined) {
    // Null, undefined and the empty string pass, so create can ask about all three kinds whichever
    // were given.
    if (value && find(kind, value)) throw taken[kind]();
  }

  const answer = (id: string): SessionUser => {
    const user = get(id);
    return {
      id: user.id,
      email: user.email,
      displayName: user.display_name,
      avatarUrl: user.avatar_url,
      emailVerified: user.email_verified === 1,
      phoneVerified: user.phone !== null,
      phoneMasked: user.phone && maskPhone(user.phone),
      authProvider: user.auth_provider,
      role: 'user',
      isAdmin: false,
      identityMarkers: [],
    };
  };

  return {
    get,
    find,
    consent,
    hasConsent,
    pendingConsents,
    demandFree,
    /** The account as the app shows it. */
    answer,
    /** The same with what the app still has to ask for. */
    answerWithGates: (id: string) => ({
      ...answer(id),
      pendingConsents: pendingConsents(id),
      aiAuthorized: hasConsent(id, 'thirdPartyAi'),
      publicContentContributionAuthorized: hasConsent(id, 'publicContent'),
      birthYearMissing: get(id).birth_year === null,
    }),
    /** The same password, kept in today's way. */
    renewHash(id: string, passwordHash: string) {
      db.prepare('UPDATE users SET password_hash = ? WHERE id = ?').run(passwordHash, id);
    },
    /** Set through a code sent to the address, so the address is proven as well. Call inside a transaction. */
    setPassword(id: string, passwordHash: string) {
      db.prepare(`UPDATE users SET password_hash = ?, email_verified = 1, auth_provider = 'password' WHERE id = ?`).run(
        passwordHash,
        id,
      );
    },
    /** Takes every record that points at the account along, and what was sent to addresses that it never got to bind. */
    erase(id: string) {
      db.transaction(() => {
        // Read before anything is deleted, since the row is the only source of these values.
        const { email, phone, username } = get(id);
        // The purpose of a code that an account has asked for ends with its id.
        const asked = db.prepare(`SELECT target FROM verification_codes WHERE purpose LIKE '%' || ?`).pluck().all(id);
        // Takes in addresses that received a code but were never bound. An account with only an
        // email and one such address gives its id, both addresses, a null and an undefined; the
        // filter below drops the last two.
        const names = [id, email, phone, username?.toLowerCase(), ...(asked as string[])];
        for (const name of names.filter((each) => typeof each === 'string')) {
          // Table names cannot be bound either; these come from a fixed list, never from input.
          for (const table of ['verification_codes', 'tickets', 'outbound_messages']) {
            db.prepare(`DELETE FROM ${table} WHERE target = ?`).run(name);
          }
          guesses.forget(name);
        }
        sessions.rememberDeleted(id);
        // Rows that reference users with ON DELETE CASCADE, such as sign_in_places, go with it.
        // Consents has no such reference and stays.
        db.prepare('DELETE FROM users WHERE id = ?').run(id);
      })();
      // Stands after the commit; if the transaction throws, this is not reached.
      wipeDeleted(db);
    },
    /** Call inside a transaction. */
    create(
      { email = null, phone = null, username = null, password_hash = null, auth_provider }: NewAccount,
      { displayName, thirdPartyAi, birthYear, birthMonth }: Profile,
    ): string {
      // The first clash in this order is the one reported, before anything is written.
      demandFree('email', email);
      demandFree('phone', phone);
      demandFree('username', username);
      const id = newId('u');
      const person = { displayName, birthYear, birthMonth, at: now() };
      // An email given here is stored as verified, so the caller must have had it proven first.
      // Without one the flag is 0.
      add.run({ id, email, emailVerified: email ? 1 : 0, phone, username, password_hash, auth_provider, ...person });
      consent(id, 'terms', true);
      consent(id, 'adult', true);
      // Written for a refusal too, as granted 0, so the choice itself is on record.
      consent(id, 'thirdPartyAi', thirdPartyAi);
      return id;
    },
  };
}

export type Accounts = ReturnType<typeof createAccounts>;
