/*
 * Tests the server mostly from outside, through its HTTP answers, with a few looks into its
 * database. The first test kills a real server process amid a burst of writes and checks what is
 * there after a restart. The others each get a fresh test server, the token of a new user and a
 * clock that stands still. The server reads that clock through a closure over `time`, so a test
 * lets minutes pass by adding to it, or hands a later time straight to `forgetOld`.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { parseServerMaintenanceStatus } from '@/api/maintenance';
import { parseAppConfigResponse } from '@/contracts/appConfig';
import { EMPTY_PROFILE } from '@/contracts/optionalProfile';
import { parseSyncDeviceRegistrationResponse } from '@/contracts/sync';
import { AppServer } from '../tools/appServer';
import { forgetOld } from './forgetting';
import { createTasks } from './tasks';
import { startTestServer } from './testing';

// Two promises are checked: what was confirmed before the kill survives it, and sending all 200
// writes again leaves each plan there exactly once.
test('a killed server has kept all it confirmed, and applies a repeated write once', { timeout: 90_000 }, async () => {
  const server = new AppServer();
  // Registered before the start, so the server is removed even when starting or an expectation
  // fails.
  onTestFinished(() => server.remove());
  await server.start();
  const { token } = await server.signUp();
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
  // The request id follows from the number, so a second `plan(7)` is the same write as the first.
  // The promise resolves only after the whole answer has been read; one cut off halfway does not
  // count as confirmed.
  const plan = async (number: number) => {
    const body = JSON.stringify({ description: `plan ${number}`, clientRequestId: `request-${number}` });
    await (await fetch(`${server.address}/tasks`, { method: 'POST', headers, body })).json();
  };

  const confirmed = new Set<number>();
  // Sends all 200 without waiting in between. The empty second handler takes up the failures that
  // the kill causes, so none of these promises rejects.
  const writes = Array.from({ length: 200 }, (_, number) =>
    plan(number).then(
      () => confirmed.add(number),
      () => {},
    ),
  );
  // Goes on as soon as the first request has settled, so that the kill can hit the others while
  // they are under way.
  await Promise.race(writes);
  await server.kill();
  // All requests have to settle before the set is read, or a late confirmation would be missed.
  await Promise.all(writes);
  // With nothing confirmed, the comparison after the restart would pass without proving anything.
  expect(confirmed.size).toBeGreaterThan(0);

  await server.start();
  const kept = async () => {
    const answer = await fetch(`${server.address}/tasks`, { headers });
    return ((await answer.json()) as { description: string }[]).map(({ description }) => description);
  };
  // Asks for at least the confirmed plans. There may be more, because a write can be stored and
  // its answer still be lost in the kill.
  expect(await kept()).toEqual(expect.arrayContaining([...confirmed].map((number) => `plan ${number}`)));

  // Sends confirmed and failed numbers alike: what was stored before must be recognised by its
  // request id, and the rest is applied now.
  await Promise.all(Array.from({ length: 200 }, (_, number) => plan(number)));
  const plans = (await kept()).filter((description) => description.startsWith('plan'));
  // The count alone would not notice one plan doubled and another lost; the set of distinct
  // descriptions does.
  expect(plans).toHaveLength(200);
  expect(new Set(plans).size).toBe(200);
});

describe('a running server', () => {
  let server: Awaited<ReturnType<typeof startTestServer>>;
  let time: number;
  let token: string;

  beforeEach(async () => {
    // Noon in UTC is 20:00 at +08:00, so it is Sunday, 20 September, by both. The due dates in the
    // tests below are reckoned from this day.
    time = Date.parse('2026-09-20T12:00:00Z');
    server = await startTestServer({ now: () => time });
    ({ token } = await server.signUp());
  });
  afterEach(() => server.close());

  test('refuses another body under the same request id', async () => {
    const add = (description: string) => server.call('POST', '/tasks', { description, clientRequestId: 'same' }, token);
    const first = await add('读一章生理');
    // The same words under the same id get the first answer again; other words under it are a
    // conflict.
    expect(await add('读一章生理')).toMatchObject({ status: 200, body: first.body });
    expect((await add('读两章生理')).status).toBe(409);
    const receipts = server.db.prepare('SELECT count(*) FROM request_receipts').pluck();
    // Counts from the test's own clock, which the receipt was written with, and not from real
    // time.
    const days = (count: number) => time + count * 24 * 60 * 60_000;
    // The limit is exact: after seven days to the millisecond the receipt is still there, and one
    // millisecond later it is gone. The count of 1 also shows that neither the repeat nor the
    // refused write left a second one.
    forgetOld(server.db, days(7));
    expect(receipts.get()).toBe(1);
    forgetOld(server.db, days(7) + 1);
    expect(receipts.get()).toBe(0);
  });

  test('answers everything that the app asks for when it starts', async () => {
    const asked: [string, string][] = [
      ['GET', '/auth/me'],
      ['GET', '/pet'],
      ['GET', '/tasks'],
      ['POST', '/tasks/sync-holidays'],
      ['POST', '/exam/companion/sync'],
      ['GET', '/focus/stats'],
      ['POST', '/usage/heartbeat'],
      ['GET', '/reminder/prefs'],
      ['GET', '/me/wellbeing-care'],
      ['GET', `/schedule/occurrences?from=${time}&to=${time + 1}`],
      ['GET', '/footprints/activity?&after=5'],
    ];
    for (const [method, path] of asked) {
      // The path is compared along with the status, so that a failure names the path it happened
      // on. Each one must refuse a call without a token before it is tried with one.
      expect([path, (await server.call(method, path)).status]).toEqual([path, 401]);
      expect([path, (await server.call(method, path, undefined, token)).status]).toEqual([path, 200]);
    }
  });

  test('says what the app can read', async () => {
    // The answers go through the app's own parsers, so a change that the app could not read fails
    // here.
    expect(parseAppConfigResponse((await server.call('GET', '/app/config')).body)).toMatchObject({
      liveAiDisabled: true,
      chatMode: 'curated',
    });
    const device = { deviceId: 'install-0123456789', platform: 'android' };
    const registered = await server.call('POST', '/sync/devices/register', device, token);
    expect(parseSyncDeviceRegistrationResponse(registered.body).device).toMatchObject(device);
    const notice = async () =>
      parseServerMaintenanceStatus((await server.call('GET', '/.well-known/norvane-maintenance.json')).body);
    expect(await notice()).toMatchObject({ active: false });
    await server.call('POST', '/local/switches', { name: 'maintenance', on: true });
    expect(await notice()).toMatchObject({ active: true });
    // Turned off again, so that the forced update below is tested by itself.
    await server.call('POST', '/local/switches', { name: 'maintenance', on: false });
    await server.call('POST', '/local/switches', { name: 'forcedUpdate', on: true });
    expect(parseAppConfigResponse((await server.call('GET', '/app/config')).body).appRelease?.required).toBe(true);
  });

  test('quiet hours that are off keep their last times', async () => {
    const save = (prefs: object) => server.call('PUT', '/reminder/prefs', { intensity: 'single', ...prefs }, token);
    await save({ quietEnabled: true, quietStart: '23:00', quietEnd: '7:30' });
    // With quiet hours off, the empty start falls back to the kept 23:00, while the end that was
    // given replaces the old one.
    const off = await save({ quietEnabled: false, quietStart: '', quietEnd: '06:00' });
    expect(off.body).toMatchObject({ quietEnabled: false, quietStart: '23:00', quietEnd: '06:00' });
    // Once quiet hours are on, an empty start is refused, although an earlier time is kept.
    expect((await save({ quietEnabled: true, quietStart: '', quietEnd: '06:00' })).status).toBe(400);
  });

  // Reckoned from 20 September 2026, a plan jumps over dates that have passed: weekly from the 7th
  // goes to the 21st, not the 14th. A day that a month lacks is shortened for that month only, so
  // the 31st gives 30 September and then 31 October again. Likewise 29 February 2024 gives 28
  // February 2027 and then 29 February 2028.
  test.each([
    ['monthly', '2026-08-31', ['2026-09-30', '2026-10-31', '2026-11-30']],
    ['yearly', '2024-02-29', ['2027-02-28', '2028-02-29']],
    ['weekly', '2026-09-07', ['2026-09-21', '2026-09-28']],
    // Ticked ahead of its time.
    ['daily', '2026-09-25', ['2026-09-26', '2026-09-27']],
  ])('a %s plan for %s moves on each time that it is done', async (repeat, day, next) => {
    // A fixed offset keeps the dates of the table independent of the time zone of the machine that
    // runs the test.
    const at = (date: string) => Date.parse(`${date}T09:00:00+08:00`);
    const plan = { description: '交房租', dueAt: at(day), repeat };
    const [task] = (await server.call('POST', '/tasks', plan, token)).body;
    const seen = [];
    for (const date of next) {
      // Ticking off a repeating plan moves the same task to its next date, so it comes back as not
      // done.
      const [moved] = (await server.call('POST', `/tasks/${task.id}/toggle`, { done: true }, token)).body;
      expect(moved.done).toBe(false);
      seen.push([date, moved.dueAt]);
    }
    // The expected date stands beside each time, so that a failure shows which step went wrong.
    expect(seen).toEqual(next.map((date) => [date, at(date)]));
  });

  // An anniversary is moved to its next return when it is added: 29 February 1968 becomes 28
  // February 2027. One that still lies ahead stays where it is. The yearly fee is long past too,
  // but keeps its date and so remains overdue.
  test.each([
    ['🎈 纪念日 · 爸妈结婚', '1968-02-29', '2027-02-28'],
    ['🎈 纪念日 · 开学', '2026-12-01', '2026-12-01'],
    // A duty stays one.
    ['交年费', '2025-12-01', '2025-12-01'],
  ])('%s on %s is due on %s', async (description, day, next) => {
    const at = (date: string) => Date.parse(`${date}T09:00:00+08:00`);
    const plan = { description, dueAt: at(day), repeat: 'yearly' };
    const [task] = (await server.call('POST', '/tasks', plan, token)).body;
    expect(task).toMatchObject({ dueAt: at(next), done: false });
  });

  test('a plan keeps its hour and its day where the phone is, also when clocks change there', async () => {
    // In UTC this moment is already midnight on 1 September. Reckoning the day there would lose
    // the 31st, so the months below only come out right in the zone of the phone.
    const plan = { description: '给家里打电话', dueAt: Date.parse('2026-08-31T20:00:00-04:00'), repeat: 'monthly' };
    const [task] = (await server.call('POST', '/tasks', plan, token)).body;
    const due: string[] = [];
    for (let times = 0; times < 4; times++) {
      // The zone comes with each toggle; the plan itself was added without one.
      const done = { done: true, timeZone: 'America/New_York' };
      const [moved] = (await server.call('POST', `/tasks/${task.id}/toggle`, done, token)).body;
      // The Swedish format writes date and time as year, month, day and hour, which makes the
      // result easy to compare.
      due.push(new Date(moved.dueAt).toLocaleString('sv-SE', { timeZone: 'America/New_York' }));
    }
    // New York leaves summer time on 1 November 2026, between the second and third dates. The hour
    // still reads 20:00, although the distance to UTC has grown by one hour.
    expect(due).toEqual(['2026-09-30 20:00:00', '2026-10-31 20:00:00', '2026-11-30 20:00:00', '2026-12-31 20:00:00']);
  });

  test('a done plan goes after a week, unless it was taken up again', async () => {
    for (const description of ['第一章', '第二章']) await server.call('POST', '/tasks', { description }, token);
    const list = async () => (await server.call('GET', '/tasks', undefined, token)).body as { id: string }[];
    const [second, first] = await list();
    // Both plans are ticked off and then the first is reopened, so only the second may be
    // forgotten.
    for (const { id } of [first, second]) await server.call('POST', `/tasks/${id}/toggle`, { done: true }, token);
    await server.call('POST', `/tasks/${first.id}/toggle`, { done: false }, token);
    const week = 7 * 24 * 60 * 60_000;
    forgetOld(server.db, time + week);
    // After exactly one week both are still there; one more millisecond removes the plan that
    // stayed done.
    expect(await list()).toHaveLength(2);
    forgetOld(server.db, time + week + 1);
    // `first` was read before it was ticked off, so this also shows that reopening brings back the
    // same record.
    expect(await list()).toEqual([first]);
  });

  test('knows the days off and the working days that make up for them', async () => {
    const { days } = (await server.call('GET', '/calendar/holidays?year=2026', undefined, token)).body;
    // A Saturday that is worked: it bears the name of the holiday it makes up for, but is not a
    // day off.
    expect(days).toContainEqual({ date: '2026-02-14', name: '春节', isOffDay: false });
    // A year far ahead still gets seven days instead of an empty list or an error.
    expect((await server.call('GET', '/calendar/holidays?year=2050', undefined, token)).body.days).toHaveLength(7);
  });

  test('tells where a finished job leads', async () => {
    // Makes a separate owner for the task, so that the shared `token` can play the stranger at the
    // end.
    const { user, token: own } = await server.signUp();
    const target = { kind: 'knowledge_tree', treeId: 'heart' } as const;
    // Adds the task straight to the database of the running server, on the same clock, instead of
    // through a request.
    createTasks(server.db, () => time).add(user.id, { description: '知识树好了', target });
    const [{ id }] = (await server.call('GET', '/tasks', undefined, own)).body;
    expect((await server.call('GET', `/learning/async-task/${id}`, undefined, own)).body).toEqual(target);
    // To another user the job looks as if it did not exist.
    expect((await server.call('GET', `/learning/async-task/${id}`, undefined, token)).status).toBe(404);
  });

  test('holidays ahead are offered once, also after they were deleted', async () => {
    const sync = async () => (await server.call('POST', '/tasks/sync-holidays', undefined, token)).body;
    const festivals = (await sync()) as { id: string; description: string }[];
    expect(festivals.map(({ description }) => description)).toEqual(['🎉 国庆节', '🎉 中秋节']);
    // A holiday that was deleted must not come back: the second sync returns only the one that is
    // left.
    await server.call('DELETE', `/tasks/${festivals[0].id}`, undefined, token);
    expect(await sync()).toEqual(festivals.slice(1));
  });

  test("nobody reads or changes another person's records", async () => {
    const [task] = (await server.call('POST', '/tasks', { description: '我的' }, token)).body;
    const other = await server.signUp();
    const answer = await server.call('PATCH', `/tasks/${task.id}`, { description: '你的' }, other.token);
    // The answer is the same 404 as for a missing task, so it does not tell that the task exists.
    expect(answer.status).toBe(404);
    expect((await server.call('GET', '/tasks', undefined, other.token)).body).toEqual([]);
  });

  test('keeps a profile as far as it was given, refuses days that never were, and forgets an empty one', async () => {
    const path = '/me/wellbeing-profile';
    // Each save starts from the empty profile and replaces the whole, so a case names only the
    // fields it is about.
    const save = (profile: object) => server.call('PUT', path, { ...EMPTY_PROFILE, ...profile }, token);
    // The year 2000 had a 29 February, so this birthday is valid and the cases below can each
    // spoil one thing in it.
    const born = { birthdayPrecision: 'day', birthdayYear: 2000, birthdayMonth: 2, birthdayDay: 29 };
    // In order: 29 February in a year without one, a year after the current one, a year too early,
    // a day given with month precision, day precision without a day, and a lone year. Then come a
    // self-description that is only blanks, one beside a gender that takes none, and an unknown
    // gender.
    const refused = [
      { ...born, birthdayYear: 2001 },
      { ...born, birthdayYear: 2027 },
      { ...born, birthdayYear: 1899 },
      { ...born, birthdayPrecision: 'month' },
      { ...born, birthdayDay: null },
      { birthdayYear: 2000 },
      { gender: 'self_described', genderSelfDescription: '  ' },
      { gender: 'woman', genderSelfDescription: '性别流动' },
      { gender: 'other' },
    ];
    for (const profile of refused) expect([profile, (await save(profile)).status]).toEqual([profile, 400]);
    await save({ gender: 'man', ...born });
    expect((await server.call('GET', path, undefined, token)).body).toMatchObject({ gender: 'man', ...born });
    // An empty profile is not stored as an empty record: the export that follows holds no
    // preferences at all.
    expect((await save({})).body).toEqual(EMPTY_PROFILE);
    expect((await server.call('GET', '/me/export', undefined, token)).body.records.preferences).toEqual([]);
  });

  test('tells how long a feedback may be', async () => {
    const feedback = { category: 'bug', platform: 'android 35', appVersion: '1.0.0', logs: '' };
    const send = (description: string) => server.call('POST', '/app-feedback', { ...feedback, description }, token);
    // The limit belongs to what is allowed: 20,000 characters pass and one more is refused, with
    // an error that names the limit.
    expect((await send('长'.repeat(20_000))).body.ticketNo).toMatch(/^CY-\d{6}$/);
    expect((await send('长'.repeat(20_001))).body.error).toContain('最多 20000 个字');
  });

  test('answers a feedback that speaks of a crisis with help, but not a report of what others wrote', async () => {
    // The words are the same in both calls and only the category differs, so the category alone
    // decides whether help is offered.
    const send = (category: string) =>
      server.call(
        'POST',
        '/app-feedback',
        { category, description: '我不想活了', platform: 'web', appVersion: '1.0.0', logs: '' },
        token,
      );
    expect((await send('other')).body.crisis).toMatchObject({ level: 'crisis' });
    // `toEqual` compares the whole answer, so a `crisis` part beside the ticket number would fail
    // here.
    expect((await send('content_report')).body).toEqual({ ticketNo: expect.any(String) });
  });

  test('holds a collected thing once, finds it by kind and words, and gives it back whole', async () => {
    const reply = {
      kind: 'chat_message',
      sourceType: 'chat',
      sourceId: 'm1',
      title: '珀珀的回复',
      summary: '呋塞米……',
      detail: '呋塞米抑制 Na-K-2Cl 共转运体',
      route: '聊天',
      routeParams: { collectionSnapshotVersion: 1, collectionContext: '它怎么起效？' },
    };
    // Shares its `sourceId` with the reply but differs in kind and source type, so the two must be
    // held as separate things.
    const node = {
      ...reply,
      kind: 'knowledge_node',
      sourceType: 'knowledge_tree_node',
      title: '100%',
      routeParams: null,
    };
    const post = async (item: object) => (await server.call('POST', '/collections', item, token)).body;
    const get = async (path: string) => (await server.call('GET', `/collections${path}`, undefined, token)).body;
    const found = async (query: string) => (await get(`?${query}`)).items.map(({ title }: typeof reply) => title);
    // Saved without its detail at first, so the content below falls back on the summary and the
    // item is marked incomplete.
    expect(await post({ ...reply, detail: null })).toEqual({ created: true });
    const [{ id }] = (await get('')).items;
    expect(await get(`/${id}`)).toMatchObject({ content: '呋塞米……', context: '它怎么起效？', incomplete: true });
    // A single millisecond is enough to give the two items a definite order in time.
    time += 1;
    expect(await post(node)).toEqual({ created: true });
    expect(await found('')).toEqual(['100%', '珀珀的回复']);
    time += 1;
    // Collecting the same thing again creates nothing new, but it fills in the missing detail and
    // moves the item to the top, under the id it already had.
    expect(await post(reply)).toEqual({ created: false });
    expect(await found('')).toEqual(['珀珀的回复', '100%']);
    expect(await get(`/${id}`)).toMatchObject({ item: reply, content: reply.detail, incomplete: false });

    // The words are found in the detail, whatever their case. Both items have that detail, so it
    // is the kind that leaves one.
    expect(await found('q=na-k&kind=chat_message')).toEqual(['珀珀的回复']);
    // An encoded percent sign. It has to be taken literally; as a wildcard in SQL it would find
    // both items.
    expect(await found('q=%25')).toEqual(['100%']);
    expect(await found('limit=1')).toHaveLength(1);
    const other = await server.signUp();
    for (const method of ['GET', 'DELETE']) {
      expect((await server.call(method, `/collections/${id}`, undefined, other.token)).status).toBe(404);
    }
    // The attempts of the other user above changed nothing, so the item is still there for its
    // owner to delete.
    await server.call('DELETE', `/collections/${id}`, undefined, token);
    expect(await found('')).toEqual(['100%']);
  });

  test('the copy of all records holds what hangs on them too', async () => {
    const post = async (path: string, body: object) => (await server.call('POST', path, body, token)).body;
    const look = { kind: 'course', color: '#2f8a68' };
    const { book } = await post('/schedule/books', { ...look, name: '大三' });
    const { event } = await post('/schedule/events', {
      ...look,
      bookId: book.id,
      title: '内科学',
      startAt: time,
      endAt: time,
      repeatMode: 'rotation',
      recurrence: { cycleLengthDays: 7, activeCycleDays: [0] },
      reminders: [],
    });
    // Cancels one occurrence. The record hangs on the event, and the export has to carry it for
    // the owner of that event and for nobody else.
    await post(`/schedule/events/${event.id}/exceptions`, { originalStartAt: time, action: 'cancel' });
    const held = async (reader: string) =>
      (await server.call('GET', '/me/export', undefined, reader)).body.records.schedule_exceptions;
    expect(await held(token)).toMatchObject([{ event_id: event.id }]);
    expect(await held((await server.signUp()).token)).toEqual([]);
  });

  test('refuses links and time ranges that would make an answer huge', async () => {
    const post = async (path: string, body: object) => server.call('POST', path, body, token);
    const look = { kind: 'shift', color: '#2f8a68' };
    const { book } = (await post('/schedule/books', { ...look, name: '值班' })).body;
    // A cycle of one day with day 0 active, which makes the event return daily.
    const daily = { repeatMode: 'rotation', recurrence: { cycleLengthDays: 1, activeCycleDays: [0] } };
    const event = { ...look, ...daily, bookId: book.id, title: '夜班', startAt: time, endAt: time, reminders: [] };
    expect((await post('/schedule/events', { ...event, links: { planId: 'x'.repeat(1_000) } })).status).toBe(400);
    // Thirteen daily events make about 91 occurrences in a week, which is answered, but some 5,200
    // in 400 days, which is refused.
    for (let each = 0; each < 13; each++) await post('/schedule/events', { ...event, links: { planId: 'p1' } });
    const ask = async (days: number) => {
      const to = time + days * 24 * 60 * 60_000;
      return server.call('GET', `/schedule/occurrences?from=${time}&to=${to}`, undefined, token);
    };
    expect((await ask(7)).body.occurrences[0].links).toEqual({ planId: 'p1' });
    expect(await ask(400)).toMatchObject({ status: 400, body: { error: expect.stringContaining('日程太多') } });
  });

  test('a focus session runs on the clock of the server and is settled once', async () => {
    const uuid = (digit: number) => `00000000-0000-4000-8000-00000000000${digit}`;
    // The revision counts accepted changes: it is 0 before the first session, 1 after the start
    // and 2 after the settling. Each command names the revision it expects to find.
    const command = { schemaVersion: 1, clientRequestId: uuid(1), expectedRevision: 0 };
    const begin = { ...command, timerKind: 'countdown', durationSeconds: 1500, taskDesc: '生理', mode: 'gentle' };
    const path = '/focus/native/v1';
    const started = (await server.call('POST', `${path}/start`, begin, token)).body;
    // The same start sent twice begins one session: the second answer is marked as replayed and
    // the revision stays at 1.
    expect((await server.call('POST', `${path}/start`, begin, token)).body).toMatchObject({
      replayed: true,
      revision: 1,
    });

    const { sessionId } = started.activeSession;
    const end = { ...command, clientRequestId: uuid(2), expectedRevision: 1, sessionId, outcome: 'finish' };
    const finish = () => server.call('POST', `${path}/settle`, { ...end, interruptReason: null }, token);
    // At 24 of 25 minutes the finish is refused and the revision stays. The later attempts carry
    // the same request id, so a refusal must not be kept as the answer to it.
    time += 24 * 60_000;
    expect((await finish()).body).toMatchObject({ code: 'native_focus_finish_too_early', revision: 1 });
    time += 60_000;
    // Read before the finish, so that the comparison below covers only what the settling brought.
    const { coins } = (await server.call('GET', '/pet', undefined, token)).body;
    // Array elements are awaited in order, so the second finish is sent after the first has been
    // answered and must give back the same result.
    const [done, again] = [await finish(), await finish()];
    expect(done.body).toMatchObject({
      replayed: false,
      revision: 2,
      result: { resultKind: 'completed', actualMinutes: 25 },
    });
    expect(again.body).toMatchObject({ replayed: true, result: done.body.result });
    const pet = (await server.call('GET', '/pet', undefined, token)).body;
    // The first session and the first day of study are achievements, which bring 15 each.
    expect(pet.coins).toBe(coins + done.body.result.reward.coins + 30);
    // The settled session also unlocks the outfit for a first focus session, without a further
    // request to claim it.
    expect(pet.ownedSkins).toContain('cloud-researcher');
  });
});
