/*
 * Drives the sign-in routes of a running server and checks from outside who gets in, who is kept
 * out, and what stays behind in the database, the export and the log. Each test gets a fresh
 * server whose clock is `time`; it stands still until `later` moves it, so limits on codes, tries
 * and sessions can be met to the minute. Codes are read back with `codeFor` after a route has sent
 * them. Some tests write to `server.db` directly, to plant another password hash or to break a
 * table.
 */
import { scryptSync } from 'node:crypto';
import { inspect } from 'node:util';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { forgetOld } from './forgetting';
import { registration, startTestServer } from './testing';

let server: Awaited<ReturnType<typeof startTestServer>>;
let time: number;
/**
 * Moves the server's clock, not the real one. Two minutes are enough to ask for another code for
 * the same address; without that step the second request is answered with 429.
 */
const later = (minutes: number) => {
  time += minutes * 60_000;
};

beforeEach(async () => {
  time = Date.parse('2026-03-10T02:00:00Z');
  server = await startTestServer({ now: () => time });
});
afterEach(() => server.close());

const phone = '13800138000';
const email = 'lin@example.com';

/**
 * Builds a hash in four parts, `scrypt$cost$salt$key`, at a cost that the test chooses. scrypt
 * needs about 128 * N * r bytes: for 2 ** 17 that is 128 * 131072 * 8, or 128 MiB. Node allows 32
 * MiB by default, so `maxmem` is raised to 256 MiB.
 */
function olderHash(password: string, cost: number) {
  const key = scryptSync(password, 'salt', 32, { N: cost, r: 8, p: 1, maxmem: 2 ** 28 });
  return ['scrypt', cost, Buffer.from('salt').toString('base64url'), key.toString('base64url')].join('$');
}

/**
 * Gives back what the verify step says: a registration ticket for a new number, a signed-in user
 * for a known one. It asks for a new code each time, so tests move the clock before they use it
 * again.
 */
async function signInByPhone() {
  await server.call('POST', '/auth/sms/request', { phone });
  return server.call('POST', '/auth/sms/verify', { phone, code: await server.codeFor(phone) });
}

async function signUpByEmail(password = '123456') {
  await server.call('POST', '/auth/email-code', { email, purpose: 'register' });
  const emailCode = await server.codeFor(email);
  return server.call('POST', '/auth/register', { ...registration, email, emailCode, password });
}

describe('ways in', () => {
  test('a phone number becomes an account in one step and signs in again', async () => {
    const first = await signInByPhone();
    expect(first.body).toMatchObject({ needsRegistration: true, maskedPhone: '138****8000' });
    const { registrationToken } = first.body;
    const created = await server.call('POST', '/auth/sms/register', { ...registration, registrationToken });
    expect(created.body.user).toMatchObject({ displayName: '小林', phoneVerified: true, authProvider: 'phone_sms' });

    const me = await server.call('GET', '/auth/me', undefined, created.body.token);
    expect(me.body).toMatchObject({ pendingConsents: [], birthYearMissing: false, aiAuthorized: false });

    later(2);
    expect((await signInByPhone()).body.user.id).toBe(created.body.user.id);
  });

  test('an e-mail address with a password: registered, forgotten, set anew', async () => {
    const created = await signUpByEmail();
    expect(created.body.user).toMatchObject({ email, emailVerified: true });

    // Asked for in capitals, while the code is looked up and used under small letters: both must
    // lead to the same account.
    await server.call('POST', '/auth/email-code', { email: 'LIN@example.com', purpose: 'reset_password' });
    const reset = { email, code: await server.codeFor(email), newPassword: 'a new pond' };
    expect((await server.call('POST', '/auth/password/reset-with-email', reset)).status).toBe(200);

    expect((await server.call('GET', '/auth/me', undefined, created.body.token)).status).toBe(401);
    expect((await server.call('POST', '/auth/login', { email, password: '123456' })).status).toBe(401);
    expect((await server.call('POST', '/auth/login', { email, password: 'a new pond' })).status).toBe(200);
  });

  test('a new address takes over from the old one, and old sign-ins end', async () => {
    const { token } = await server.signUp();
    const step = (path: string, body: object, by = token) => server.call('POST', `/auth/email${path}`, body, by);
    await step('-code', { email, purpose: 'bind_email' });
    expect((await step('/bind', { email, code: await server.codeFor(email) })).body).toEqual({ email });

    const next = 'lin@new.example.com';
    // The old address is proved first. The proof that this earns is sent along with both steps for
    // the new address, and the last step hands out a new token because the old one ends.
    await step('/change/current/request', {});
    const proof = (await step('/change/current/confirm', { currentCode: await server.codeFor(email) })).body;
    await step('/change/new/request', { email: next, ...proof });
    const changed = await step('/change/new/confirm', { email: next, newCode: await server.codeFor(next), ...proof });
    expect((await server.call('GET', '/auth/me', undefined, token)).status).toBe(401);
    expect((await server.call('GET', '/auth/me', undefined, changed.body.token)).body.email).toBe(next);
  });

  test('a session ends on the server when its owner leaves, and after 90 days without use', async () => {
    const { name, token } = await server.signUp();
    const isIn = async (by: string) => (await server.call('GET', '/auth/me', undefined, by)).status === 200;
    const other = (await server.call('POST', '/auth/login', { email: name, password: 'quiet-pond' })).body.token;
    await server.call('POST', '/auth/sign-out', {}, other);
    expect([await isIn(other), await isIn(token)]).toEqual([false, true]);
    // Each check counts as use. After the loop the session is 120 days old and still open, as no
    // gap was longer than 60 days; then 90 days without a check end it.
    for (const days of [60, 60]) {
      later(days * 24 * 60);
      expect(await isIn(token)).toBe(true);
    }
    later(90 * 24 * 60);
    expect(await isIn(token)).toBe(false);
  });

  test('the birth month itself counts as not yet reached', async () => {
    // The clock stands in March 2026. Born in March 2008 may still mean 17, as the day is not
    // given, so that month is refused; February 2008 is surely 18.
    const sign = (birthMonth: number) =>
      server.signUp({ birthYear: 2008, birthMonth }).then(
        () => 'in',
        (error: Error) => error.message,
      );
    expect(await sign(3)).toContain('年满 18 周岁');
    expect(await sign(2)).toBe('in');
  });
});

describe('attacks', () => {
  test('a code is locked after five wrong tries, also for the right one', async () => {
    await server.call('POST', '/auth/sms/request', { phone });
    const code = await server.codeFor(phone);
    const tryCode = (guess: unknown) => server.call('POST', '/auth/sms/verify', { phone, code: guess });
    // The code could by chance be `000000`, and the guess has to be wrong for certain.
    const wrong = code === '000000' ? '000001' : '000000';
    // Sent together, so that tries which overlap have to be counted too. If one got lost in the
    // count, the right code would still be accepted as the sixth.
    const answers = await Promise.all(Array.from({ length: 5 }, () => tryCode(wrong)));
    expect(answers.map((answer) => answer.body.code)).toEqual(Array(5).fill('invalid_code'));
    expect((await tryCode(code)).body.code).toBe('too_many_attempts');
  });

  test('a code works once, for its purpose, and not for long', async () => {
    await server.call('POST', '/auth/email-code', { email, purpose: 'login' });
    const code = await server.codeFor(email);
    const registerWith = { ...registration, email, emailCode: code, password: '123456' };
    // The refusal for the wrong purpose does not use the code up: the login in the next line still
    // succeeds with it.
    expect((await server.call('POST', '/auth/register', registerWith)).body.code).toBe('invalid_code');
    expect((await server.call('POST', '/auth/email-login', { email, code })).status).toBe(200);
    expect((await server.call('POST', '/auth/email-login', { email, code })).body.code).toBe('invalid_code');

    expect((await server.call('POST', '/auth/email-code', { email, purpose: 'login' })).status).toBe(429);
    later(2);
    await server.call('POST', '/auth/email-code', { email, purpose: 'login' });
    later(10);
    const late = await server.call('POST', '/auth/email-login', { email, code: await server.codeFor(email) });
    expect(late.body.code).toBe('code_expired');
  });

  test('a registration ticket makes one account', async () => {
    const { registrationToken } = (await signInByPhone()).body;
    const register = () => server.call('POST', '/auth/sms/register', { ...registration, registrationToken });
    expect((await register()).status).toBe(200);
    expect((await register()).body.code).toBe('phone_registration_ticket_invalid');
    const asEmail = await server.call('POST', '/auth/email-register', { ...registration, registrationToken });
    expect(asEmail.body.code).toBe('email_registration_ticket_invalid');
  });

  test('passwords cannot be guessed by many tries at once, however the account is written', async () => {
    const { user } = await server.signUp();
    server.db.prepare('UPDATE users SET phone = ? WHERE id = ?').run(phone, user.id);
    const guess = (password: string, written = phone) =>
      server.call('POST', '/auth/login', { email: written, password });
    const written = [phone, '138 0013 8000', '+86 138-0013-8000'];
    // Spread over the three spellings these are 5, 5 and 4 tries. Counted for each spelling, none
    // would reach ten and all 14 would get 401; exactly ten shows that the spellings share one
    // count.
    const answers = await Promise.all(Array.from({ length: 14 }, (_, index) => guess('guess', written[index % 3])));
    expect(answers.filter((answer) => answer.status === 401)).toHaveLength(10);
    // While the limit holds, the right password is refused as well. A different answer would tell
    // whoever is guessing that it has been found.
    expect((await guess('quiet-pond')).status).toBe(429);
    later(15);
    expect((await guess('quiet-pond')).status).toBe(200);
  });

  test("a password that was kept in an older way still opens, and is kept in today's from then on", async () => {
    await signUpByEmail();
    server.db.prepare('UPDATE users SET password_hash = ?').run(olderHash('my pond', 2 ** 10));
    const login = () => server.call('POST', '/auth/login', { email, password: 'my pond' });
    expect((await login()).status).toBe(200);
    // The cost is part of the hash, so `$1024$` would still be there if the login had not stored a
    // new one. The second login shows that the new hash fits the same password.
    expect(server.db.prepare('SELECT password_hash FROM users').pluck().get()).not.toContain(`$${2 ** 10}$`);
    expect((await login()).status).toBe(200);
  });

  test('a login that was checked against the old password does not outlive its reset', async () => {
    await signUpByEmail('the old pond');
    // A hash that takes long to check stands for a busy machine.
    server.db.prepare('UPDATE users SET password_hash = ?').run(olderHash('the old pond', 2 ** 17));
    await server.call('POST', '/auth/email-code', { email, purpose: 'reset_password' });
    const reset = { email, code: await server.codeFor(email), newPassword: 'the new pond' };

    // Not awaited: the login is still busy with the old hash while the reset goes through.
    // Afterwards it has to notice that the password has changed, answer 401 and leave no session
    // behind.
    const login = server.call('POST', '/auth/login', { email, password: 'the old pond' });
    expect((await server.call('POST', '/auth/password/reset-with-email', reset)).status).toBe(200);
    expect((await login).status).toBe(401);
    expect(server.db.prepare('SELECT count(*) FROM sessions').pluck().get()).toBe(0);
  });

  test('wrong tries from elsewhere do not lock the owner out', async () => {
    const { name } = await server.signUp();
    const login = async (remoteAddress: string, password: string) => {
      const payload = { email: name, password };
      return (await server.app.inject({ method: 'POST', url: '/auth/login', remoteAddress, payload })).statusCode;
    };
    const strangers = Array.from({ length: 11 }, (_, index) => login(`203.0.113.${index}`, 'guess'));
    // Eleven strangers make one guess each: ten are heard and one gets 429, though no address was
    // used twice. From then on a stranger is refused even with the right password, while this
    // machine's own address still gets in.
    expect((await Promise.all(strangers)).filter((status) => status === 429)).toHaveLength(1);
    expect(await login('203.0.113.99', 'quiet-pond')).toBe(429);
    expect(await login('127.0.0.1', 'quiet-pond')).toBe(200);
  });

  test('one guess for each of many people does not get further', async () => {
    const guess = (index: number) =>
      server.call('POST', '/auth/sms/verify', { phone: `138${String(index).padStart(8, '0')}`, code: '123456' });
    // Each guess names another phone number, so a limit for each number would never be reached.
    // One hundred are heard and four refused, which takes a count that reaches across the numbers.
    const answers = await Promise.all(Array.from({ length: 104 }, (_, index) => guess(index)));
    expect(answers.filter((answer) => answer.status === 429)).toHaveLength(4);
  });

  test('a stolen sign-in is not enough to take the account', async () => {
    const { token } = (await signUpByEmail()).body;
    const act = (path: string, body: object) => server.call('POST', path, body, token);
    await server.call('POST', '/auth/email-code', { email, purpose: 'login' });
    const code = await server.codeFor(email);
    // A valid token and a code meant for login are tried on everything that could take the account
    // over. The calls run one after another, and the expected answers below stand in the same
    // order.
    const tried = [
      await act('/auth/password/change', { code, newPassword: 'the thief has it' }),
      await act('/auth/email/bind', { email: 'thief@example.com', code }),
      await act('/auth/email/change/current/confirm', { currentCode: code }),
      await act('/auth/email/change/new/request', { email: 'thief@example.com', currentProof: token }),
      await act('/auth/delete-account', { password: code, smsCode: code }),
    ];
    expect(tried.map((answer) => answer.body.code)).toEqual([
      'invalid_code',
      'email_exists',
      'invalid_code',
      'proof_invalid',
      'invalid_credentials',
    ]);

    await act('/auth/password/change/request-code', {});
    const change = { code: await server.codeFor(email), newPassword: 'mine again' };
    const mine = (await act('/auth/password/change', change)).body.token;
    // Changing the password ends the old token, also for the one who changed it; the answer
    // carries the new one.
    expect((await act('/auth/avatar', {})).status).toBe(401);
    expect((await server.call('GET', '/auth/me', undefined, mine)).status).toBe(200);
  });

  test('whoever registers an address again does not get its account', async () => {
    await signUpByEmail();
    later(2);
    expect((await signUpByEmail('another one')).body.code).toBe('email_taken');
    expect((await server.call('POST', '/auth/login', { email, password: 'another one' })).status).toBe(401);
  });

  test('nobody learns who has an account', async () => {
    await signUpByEmail();
    const ask = async (address: string) => {
      const { status, body } = await server.call('POST', '/auth/email-code', {
        email: address,
        purpose: 'reset_password',
      });
      const again = await server.call('POST', '/auth/email-code', { email: address, purpose: 'reset_password' });
      const login = await server.call('POST', '/auth/login', { email: address, password: 'wrong' });
      // Of the first answer the keys are compared, as its values may differ from call to call. The
      // second request follows at once, so the answer to asking too soon has to be the same for
      // both as well.
      return { status, keys: Object.keys(body), again: again.body, login: login.body };
    };
    expect(await ask('nobody@example.com')).toEqual(await ask(email));
    expect(await server.lastMessage('nobody@example.com')).toBeUndefined();
  });

  test('one account cannot use what another one proved', async () => {
    const [mine, theirs] = [await server.signUp(), await server.signUp()];
    await server.call('POST', '/auth/phone/request-bind', { phone }, mine.token);
    const code = await server.codeFor(phone);
    const bind = (token: string) => server.call('POST', '/auth/phone/bind', { phone, code }, token);
    // The wrong account tries first, and must not use the code up for the right one.
    expect((await bind(theirs.token)).body.code).toBe('invalid_code');
    expect((await bind(mine.token)).body.user.phoneMasked).toBe('138****8000');

    later(2);
    await server.call('POST', '/auth/phone/rebind/request-current', {}, mine.token);
    const proof = { code: await server.codeFor(phone) };
    const { rebindToken } = (await server.call('POST', '/auth/phone/rebind/verify-current', proof, mine.token)).body;
    const next = { rebindToken, phone: '13900139000' };
    expect((await server.call('POST', '/auth/phone/rebind/request-new', next, theirs.token)).body.code).toBe(
      'proof_invalid',
    );
    expect((await server.call('POST', '/auth/phone/rebind/request-new', next, mine.token)).status).toBe(200);
  });

  test('a proof moves only the number that it proved, and the old number opens nothing any more', async () => {
    const { registrationToken } = (await signInByPhone()).body;
    const { token } = (await server.call('POST', '/auth/sms/register', { ...registration, registrationToken })).body;
    later(2);
    const elsewhere = (await signInByPhone()).body.token;
    const step = (path: string, body: object) => server.call('POST', `/auth/phone/rebind${path}`, body, token);
    const prove = async () => {
      later(2);
      await step('/request-current', {});
      return (await step('/verify-current', { code: await server.codeFor(phone) })).body as { rebindToken: string };
    };
    // Both proofs are taken while the old number still holds. Using the first moves the account,
    // and the second, though never used, has to fail because it proved a number that the account
    // no longer has.
    const [first, second] = [await prove(), await prove()];
    const move = async (proof: object, next: string) => {
      await step('/request-new', { ...proof, phone: next });
      return (await step('/confirm', { ...proof, phone: next, code: await server.codeFor(next) })).body;
    };
    expect((await move(first, '13900139000')).user.phoneMasked).toBe('139****9000');
    expect((await move(second, '13700137000')).code).toBe('proof_invalid');
    expect((await server.call('GET', '/auth/me', undefined, elsewhere)).status).toBe(401);
  });
});

test('a deleted account is gone with all its records, but for the proof of consent', async () => {
  const name = 'forget-me';
  const { token, user } = await server.signUp({ email: name });
  await server.call('POST', '/auth/phone/request-bind', { phone }, token);
  const leave = (password: string) => server.call('POST', '/auth/delete-account', { password }, token);
  expect((await leave('wrong')).status).toBe(403);
  // The answer can get lost, and is asked for again.
  const answers = [...(await Promise.all([leave('quiet-pond'), leave('quiet-pond')])), await leave('quiet-pond')];
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  // These are the bytes of the whole database, so text left behind in freed pages would be found
  // too. Latin-1 turns each byte into one character, which keeps plain ASCII searchable.
  const kept = server.db.serialize().toString('latin1');
  for (const trace of [name, phone]) expect(kept).not.toContain(trace);
  const me = async () => (await server.call('GET', '/auth/me', undefined, token)).body;
  expect(await me()).toMatchObject({ code: 'account_deleted' });
  // Until here the token is remembered as that of a deleted account. Once that note is forgotten,
  // it is answered like one that never existed.
  forgetOld(server.db, Date.now() + 2 * 24 * 60 * 60_000);
  expect(await me()).toEqual({ error: 'unauthorized' });
  expect((await server.call('POST', '/auth/login', { email: name, password: 'quiet-pond' })).status).toBe(401);
  expect(server.db.prepare('SELECT count(*) FROM consents WHERE user_id = ?').pluck().get(user.id)).toBeGreaterThan(0);
});

test('every table belongs to an account and goes with it, or holds nothing of anybody', () => {
  // Follows cascading foreign keys upwards to `users`: a table goes with the account if some chain
  // of them ends there. A link without cascade does not count.
  const goes = (table: string): boolean => {
    const links = server.db.pragma(`foreign_key_list(${table})`) as { table: string; on_delete: string }[];
    return table === 'users' || links.some((link) => link.on_delete === 'CASCADE' && goes(link.table));
  };
  const common = [
    'ai_spent_plans',
    'deleted_sessions',
    'feature_opens',
    'knowledge_card_texts',
    'medical_safety_feedback',
    'migrations',
    'owed_compensation',
    'sqlite_sequence',
  ];
  // Deleting an account looks for its addresses in these. The consents stay as proof.
  const named = ['guesses', 'outbound_messages', 'tickets', 'verification_codes', 'consents'];
  const tables = server.db.prepare(`SELECT name FROM sqlite_master WHERE type = 'table'`).pluck().all() as string[];
  // Compares whole lists, so a new table fails here until it cascades from `users` or is named in
  // one of the two lists. A listed table that is dropped fails as well.
  expect(tables.filter((table) => !goes(table)).sort()).toEqual([...common, ...named].sort());
});

test('no table that the export hands out has a column for keys, tokens or codes', async () => {
  const { token } = await server.signUp();
  const { records } = (await server.call('GET', '/me/export', undefined, token)).body;
  const columns = Object.keys(records).flatMap((table) =>
    (server.db.pragma(`table_info(${table})`) as { name: string }[]).map(({ name }) => `${table}.${name}`),
  );
  // Looks at `table.column`, so a telling table name can make its columns count too. `ticket` and
  // `key` count at the end alone: `feedback.ticket` is found, while a column `ticket_count` would
  // not be.
  const telling = columns.filter((column) => /token|secret|passw|hash|salt|code|proof|ticket$|key$/i.test(column));
  // The number of a feedback, the name of a suggestion, and what tells whether something was there before.
  expect(telling.sort()).toEqual([
    'chat_turns.hash',
    'feedback.ticket',
    'ignored_memories.hash',
    'learning_evidence.request_hash',
    'offered_tasks.key',
  ]);
});

test('the export holds what belongs to the person, and no key to the account', async () => {
  const { token } = await server.signUp();
  // A second account, whose consents would raise the count of three below if the export reached
  // beyond the person.
  await server.signUp();
  await server.call('POST', '/tasks', { description: '读一章生理' }, token);
  const { account, records } = (await server.call('GET', '/me/export', undefined, token)).body;
  expect(account.display_name).toBe('小林');
  expect(records.tasks).toMatchObject([{ description: '读一章生理' }]);
  expect(records.consents).toHaveLength(3);
  expect(JSON.stringify({ account, records })).not.toMatch(/scrypt|_hash/);
});

test('no password, code or token is logged, also when a request breaks or the server does', async () => {
  const log = (['log', 'info', 'warn', 'error'] as const).map((name) =>
    vi.spyOn(console, name).mockImplementation(() => undefined),
  );
  const password = 'a very secret pond';
  const { token } = (await signUpByEmail(password)).body;
  const code = await server.codeFor(email);
  const kept = server.db.serialize().toString('latin1');
  for (const secret of [password, token]) expect(kept).not.toContain(secret);

  // The closing brace is missing, so the parser fails on a text that holds the password, and its
  // message could quote it.
  const torn = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: `{"password":"${password}"` };
  expect((await fetch(`${server.url}/auth/login`, torn)).status).toBe(400);
  server.db.exec('ALTER TABLE sessions RENAME TO lost');
  expect((await server.call('POST', '/auth/login', { email, password })).status).toBe(500);
  expect((await server.call('POST', '/auth/email-login', { email, code }, token)).status).toBe(400);

  // Unlimited depth and `showHidden` bring out what an error carries in nested or hidden
  // properties, which a plain print can leave out.
  const logged = inspect(
    log.flatMap((spy) => spy.mock.calls),
    { depth: null, showHidden: true },
  );
  vi.restoreAllMocks();
  // Shows that the spies did catch the failure. On an empty log the check below would pass without
  // proving anything.
  expect(logged).toContain('no such table');
  for (const secret of [password, code, token]) expect(logged).not.toContain(secret);
});
