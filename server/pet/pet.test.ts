/*
 * Plays the pet game through the server, with time moved by hand, and checks above all that
 * rewards and prices apply once. Reading the pet also brings it up to date, so many tests call
 * `pet()` just to let a day or an ended activity take effect. Two tests look at the outfit list or
 * at `catchUp` directly. Amounts are compared with the coins read at the start, not with fixed
 * totals.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestServer } from '../testing';
import { catchUp, newPet } from './care';
import { SKINS, THEMES } from './wardrobe';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let server: Awaited<ReturnType<typeof startTestServer>>;
let time: number;
let token: string;
const pet = async () => (await server.call('GET', '/pet', undefined, token)).body;
/**
 * Returns the whole reply, so that refusals can be checked by status; `pet` above returns the body
 * alone.
 */
const act = (path: string, body: object = {}) => server.call('POST', `/pet/${path}`, body, token);

beforeEach(async () => {
  // Ten in the morning in China, on a Monday. The tests about titles of the year depend on this
  // date, since such titles are earned between set days.
  time = Date.parse('2026-03-09T02:00:00Z');
  server = await startTestServer({ now: () => time });
  ({ token } = await server.signUp());
});
afterEach(() => server.close());

test('a theme is paid once, however often the button is pressed', async () => {
  const { priceCoins } = THEMES.find(({ id }) => id === 'peach-cafe') ?? { priceCoins: 0 };
  const { coins } = await pet();
  const unlock = () => act('themes/unlock', { themeId: 'peach-cafe', equip: true });
  // Both requests are under way together, and each must answer with the price taken once.
  const answers = await Promise.all([unlock(), unlock()]);
  for (const { body } of answers) {
    expect(body.state).toMatchObject({ coins: coins - priceCoins, equippedAppThemeId: 'peach-cafe' });
  }
  const tooDear = await act('themes/unlock', { themeId: 'knowledge-star-crown' });
  expect(tooDear).toMatchObject({ status: 400, body: { error: '金币不够啦' } });
  // The refused purchase has neither cost anything nor changed the theme that is worn.
  expect(await pet()).toMatchObject({ coins: coins - priceCoins, equippedAppThemeId: 'peach-cafe' });
  expect((await act('themes/equip', { themeId: 'snow-reader' })).status).toBe(400);
});

test('a name is paid once, also when it is sent again', async () => {
  // Read before the first naming: a total of 50 less at the end shows that the first name was free
  // and the second was paid once.
  const { coins } = await pet();
  await act('name', { name: '团团' });
  expect((await act('name', { name: '圆圆' })).body).toMatchObject({ charged: 50 });
  expect((await act('name', { name: '圆圆' })).body).toMatchObject({ charged: 0, petName: '圆圆' });
  expect(await pet()).toMatchObject({ coins: coins - 50, petName: '圆圆' });
});

test('work takes its time, its strength and brings its coins once', async () => {
  const before = await pet();
  const started = (await act('work/start', { jobId: 'chores' })).body;
  // The stamina is taken at the start, while the coins come at the end.
  expect(started).toMatchObject({ isWorking: true, workingJobId: 'chores', stamina: before.stamina - 8 });
  // A second activity is refused while the first is running.
  expect((await act('study/start', { subject: '洗手歌' })).status).toBe(400);
  // Long enough for the job to be over; the next reading of the pet settles it.
  time += 11 * MINUTE;
  // The first job is an achievement, which brings 15 more.
  expect(await pet()).toMatchObject({ isWorking: false, coins: before.coins + 12 + 15 });
  // A second reading must not pay the job or the achievement again.
  expect(await pet()).toMatchObject({ coins: before.coins + 12 + 15 });
});

test('enough lessons lift the pet to the next school, with its outfit', async () => {
  // Each start settles the lesson before it, which six minutes have ended. The third is settled by
  // the reading after the loop.
  for (let lesson = 0; lesson < 3; lesson++) {
    expect((await act('study/start', { subject: '认识身体' })).status).toBe(200);
    time += 6 * MINUTE;
  }
  const graduate = await pet();
  // The progress starts again at 0 in the new school, and the ball is part of the reward for the
  // one left behind.
  expect(graduate).toMatchObject({ education: 'preschool', studyProgress: 0, toys: { ball: 1 } });
  expect(graduate.ownedSkins).toContain(graduate.educationReward.outfit.skinId);
});

test('an outfit for coming back can be tried on at once and is kept after seven days in a row', async () => {
  // This outfit is neither owned nor open to trial. The next has a goal counted in `loginStreak`,
  // which is what `canTryOn` asks for.
  expect((await act('equip-skin', { skinId: 'snow-reader' })).status).toBe(400);
  expect((await act('equip-skin', { skinId: 'dawn-companion' })).body).toMatchObject({
    equippedSkinId: 'dawn-companion',
    trialSkinIds: ['dawn-companion'],
  });
  // Six more days make seven with the first. The pet has to be read on each, because a day left
  // out would set the streak back to 1.
  for (let day = 1; day < 7; day++) {
    time += DAY;
    await pet();
  }
  expect((await pet()).ownedSkins).toContain('dawn-companion');
});

test('the catalog has every outfit once', async () => {
  const { skins } = (await server.call('GET', '/pet/catalog', undefined, token)).body;
  // Counts distinct ids, so an id used twice would give fewer than the 31 entries expected below.
  // A new outfit means raising both numbers.
  expect(new Set(skins.map(({ id }: { id: string }) => id)).size).toBe(31);
  expect(SKINS).toHaveLength(31);
});

test('a maintenance brings the promised coins once it is over, and only once', async () => {
  const { coins } = await pet();
  // On, off, and off once more: the second off ends nothing, so it must not bring another 50
  // coins.
  for (const on of [true, false, false]) await server.call('POST', '/local/switches', { name: 'maintenance', on });
  expect(await pet()).toMatchObject({ coins: coins + 50 });
});

test('titles of a year are kept, and shown as their owner likes', async () => {
  const shown = async () => {
    const { limitedTitleKeys, equippedLimitedTitleKey, ownedSkins } = await pet();
    return [limitedTitleKeys.length, equippedLimitedTitleKey, ownedSkins.includes('together-wyde')];
  };
  // Joining on this date is enough for the first title and its outfit. It is shown without being
  // chosen, because an absent choice falls back to the first one earned.
  expect(await shown()).toEqual([1, 'first_wyde_companion_2026', true]);
  for (let day = 0; day < 2; day++) {
    time += DAY;
    await pet();
  }
  // The second title is there after two more days, but the first in the list stays on display
  // until another is chosen.
  expect(await shown()).toEqual([2, 'first_wyde_companion_2026', true]);
  await act('equip-limited-title', { entitlementKey: 'domestic_homecoming_witness_2026' });
  expect(await shown()).toEqual([2, 'domestic_homecoming_witness_2026', true]);
  // A title that has not been earned cannot be put on.
  expect((await act('equip-limited-title', { entitlementKey: 'physician_day_2026' })).status).toBe(400);
  await act('equip-limited-title', { entitlementKey: null });
  // null hides the title but takes none away: two are still owned.
  expect(await shown()).toEqual([2, null, true]);

  // The wall speaks of a day that is over only to those who were there.
  for (let month = 0; month < 6; month++) {
    time += 30 * DAY;
    await pet();
  }
  const { achievements } = (await server.call('GET', '/achievements', undefined, token)).body;
  const ofTheYear = achievements.filter(({ limited }: { limited: boolean }) => limited);
  expect(ofTheYear.map(({ id }: { id: string }) => id)).toEqual([
    'first_wyde_companion_2026',
    'domestic_homecoming_witness_2026',
  ]);
});

test('every outfit can be earned: by its goal, at school or with a title of a year', () => {
  const withoutGoal = SKINS.filter(({ goal, educationLevel }) => !goal && !educationLevel);
  // `sprout` belongs to every new pet, and `together-wyde` came with a title in the test before.
  // An outfit added without a goal or a school fails here until its source is settled.
  expect(withoutGoal.map(({ id }) => id)).toEqual(['sprout', 'healer-lantern', 'together-wyde']);
  const scholar = newPet(time);
  // The counts are set by hand, so `catchUp` can be tried without a server or records. One of them
  // carries the word book in its name, after the colon.
  Object.assign(scholar.counts, { studyDays: 7, 'wordbookPercent:medical_english': 100 });
  catchUp(scholar, time);
  expect(Object.keys(scholar.skins)).toEqual(expect.arrayContaining(['bamboo-scribe', 'medical-english-graduate']));
});

test('a week of shifts counts as soon as it is put down', async () => {
  const look = { kind: 'shift', color: '#2f8a68' };
  const { book } = (await server.call('POST', '/schedule/books', { ...look, name: '值班' }, token)).body;
  // A week after the test clock, so the shifts still lie ahead when the achievement is unlocked.
  const monday = Date.parse('2026-03-16T08:00:00+08:00');
  // Days are numbered from 0 at the start of the cycle, so this gives four shifts in each week, on
  // Monday, Tuesday, Thursday and Saturday.
  const daily = { repeatMode: 'rotation', recurrence: { cycleLengthDays: 7, activeCycleDays: [0, 1, 3, 5] } };
  const shift = { ...look, ...daily, bookId: book.id, title: '白班', startAt: monday, endAt: monday, reminders: [] };
  await server.call('POST', '/schedule/events', shift, token);
  const { achievements } = (await server.call('GET', '/achievements', undefined, token)).body;
  const unlocked = achievements.filter((one: { unlocked: boolean }) => one.unlocked);
  expect(unlocked.map(({ id }: { id: string }) => id)).toContain('schedule_shift_week');
});

test('an achievement is unlocked by what was done, rewarded once, and can then be worn', async () => {
  const wall = async () => (await server.call('GET', '/achievements', undefined, token)).body;
  const of = async (id: string) => (await wall()).achievements.find((one: { id: string }) => one.id === id);
  const wear = (equippedIds: string[]) => server.call('POST', '/achievements/showcase', { equippedIds }, token);
  expect(await of('first_pat')).toMatchObject({ unlocked: false, progressPercent: 0 });
  // An achievement that is still locked cannot be shown.
  expect((await wear(['first_pat'])).status).toBe(400);
  const { coins } = await pet();
  await act('pat');
  await act('pat');
  // Two pats, but the 15 coins of the first one come once.
  expect((await pet()).coins).toBe(coins + 15);
  expect(await of('first_pat')).toMatchObject({ unlocked: true, unlockedAt: time, progressPercent: 100 });
  // One locked entry refuses the whole choice, although the other is unlocked.
  expect((await wear(['first_pat', 'feed_1'])).status).toBe(400);
  expect((await wear(['first_pat'])).body.showcase.equippedIds).toEqual(['first_pat']);
  expect((await wall()).showcase.equippedIds).toEqual(['first_pat']);

  // Seven days in a row with the first, after which a theme that is not for sale has become owned.
  for (let day = 1; day < 7; day++) {
    time += DAY;
    await pet();
  }
  const { items } = (await server.call('GET', '/pet/catalog', undefined, token)).body.appThemes;
  expect(items.find(({ id }: { id: string }) => id === 'morning-bloom')).toMatchObject({
    kind: 'limited',
    owned: true,
  });
});
