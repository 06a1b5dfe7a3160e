/*
 * Drives the review routes of a test server and checks that wrong questions, memory cards and
 * knowledge cards come back on time, can be put away and restored, and can be deleted for good.
 * Each test gets its own server and user. The server's clock reads the shared `time`, so adding to
 * it makes hours or months pass at once. A test makes things wait with `miss` and `ownDeck`, moves
 * `time`, acts through `call` and compares the screens with `due`. Later steps build on the rows
 * left by earlier ones, so their order matters.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { PRACTICE_ANSWER_SYNC_PATH } from '@/contracts/practiceAnswer';
import type { ReviewManagementItem } from '@/contracts/reviewManagement';
import { correctAnswerIndexes } from '@/exam/answerSelection';
import { bankQuestions } from '../exam/questionBank';
import { forgetOld } from '../forgetting';
import { startTestServer } from '../testing';
import { createDecks } from './decks';
import { createTrees } from './trees';

const HOUR = 60 * 60_000;
const DAY = 24 * HOUR;
const questions = bankQuestions.filter(({ questionType }) => questionType === 'A1');

let time: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
let userId: string;
beforeEach(async () => {
  // This is 10:00 in Beijing, so the Chinese day ends 14 hours later, at 16:00 UTC.
  time = Date.parse('2026-03-02T02:00:00Z');
  // The clock is passed as a function that reads `time` anew, so a later assignment moves the
  // server along without a restart.
  server = await startTestServer({ now: () => time });
  ({
    token,
    user: { id: userId },
  } = await server.signUp());
});
afterEach(() => server.close());

/**
 * Drops the status, so a refused request yields only its error body here. Steps that expect a
 * refusal use `statusOf` or `server.call` instead.
 */
const call = async (method: string, path: string, body?: unknown) =>
  (await server.call(method, path, body, token)).body;
const statusOf = async (method: string, path: string, body?: unknown) =>
  (await server.call(method, path, body, token)).status;

async function miss(number: number) {
  const question = questions[number];
  // Takes the option after the right one and wraps around: with five options and the right one at
  // index 4, (4 + 1) % 5 gives 0. This is a wrong answer as long as the question has a single
  // right one.
  const selectedAnswer = (correctAnswerIndexes(question)[0] + 1) % question.options.length;
  const { id: questionId, subject } = question;
  // The request id holds the number and the time, so missing the same question at another time is
  // a new answer and not a repeat.
  const answer = {
    clientRequestId: `miss-${number}-${time}`,
    questionId,
    selectedAnswer,
    examType: 'physician',
    subject,
  };
  expect(await statusOf('POST', PRACTICE_ANSWER_SYNC_PATH, { ...answer, mode: 'daily' })).toBe(200);
  return questionId;
}
/**
 * Goes past the routes and writes with the same database and clock as the server. The result is
 * the deck's id, and the cards are due from the moment they are made, unlike a missed question,
 * which first rests an hour.
 */
const ownDeck = (cards: number, title = '卡组') =>
  createDecks(server.db, () => time).create(
    userId,
    'made',
    title,
    Array.from({ length: cards }, (_, index) => ({ front: `问${index}`, back: '答' })),
  );

/** What each screen says is due, kind by kind. They read it from different answers; the plans tell once a day. */
async function due() {
  const { today } = await call('GET', '/learning/review-insights');
  const { queue, stats } = await call('GET', '/exam/review/today');
  const { decks } = await call('GET', '/memory-cards/decks');
  const inDecks = (kind: string) =>
    decks.reduce(
      (sum: number, deck: { reviewKind: string; dueCount: number }) =>
        sum + (deck.reviewKind === kind ? deck.dueCount : 0),
      0,
    );
  const cards = async (kind: string) =>
    (await call('GET', `/memory-cards/due?limit=200&reviewKind=${kind}`)).cards.length;
  const managed = async (scope: string) =>
    (await call('GET', `/learning/review-management?scope=${scope}&state=due&offset=0`)).total;
  // Takes the count out of the task's Chinese wording, so a change of that text must be made here
  // too. Without a match the list stays empty, and `wrong` falls back to the count in the stats
  // instead of reporting a difference.
  const told = ((await call('GET', '/tasks')) as { description: string }[]).flatMap(({ description }) => {
    const [, count] = /今日错题复习：(\d+) 道/.exec(description) ?? [];
    return count ? [Number(count)] : [];
  });
  const counts = {
    wrong: [today.wrongDue, stats.todayDue, queue.length, await managed('wrong_question'), told[0] ?? stats.todayDue],
    memory: [today.memoryCardDue, inDecks('memory_card'), await cards('memory_card'), await managed('memory_card')],
    knowledge: [
      today.knowledgeCardDue,
      inDecks('knowledge_card'),
      await cards('knowledge_card'),
      await managed('knowledge_card'),
    ],
    all: [today.due, await managed('all')],
  };
  // Where the screens agree, a kind becomes a single number; otherwise the whole list stays. A
  // failing test then shows [3, 3, 2, 3, 3] instead of 3, and the position tells which screen
  // differs.
  return Object.fromEntries(
    Object.entries(counts).map(([kind, numbers]) => [kind, new Set(numbers).size === 1 ? numbers[0] : numbers]),
  );
}

describe('a wrong question over months', () => {
  const ANSWERS = { r: 'remembered', f: 'fuzzy', x: 'forgotten' };

  // Each letter is one answer, and each number the hours until the next review, counted from that
  // answer. In `rrrxrrr` the third r masters the question for 720 hours, the x brings it back
  // after 12, and three more r climb through 24 and 48 to 720 again.
  test.each([
    ['rrr', [24, 48, 720], 'mastered'],
    ['rrfrrfrr', [24, 48, 48, 96, 168, 48, 360, 720], 'learning'],
    ['rrrxrrr', [24, 48, 720, 12, 24, 48, 720], 'mastered'],
    ['xxff', [12, 12, 48, 48], 'learning'],
  ])('%s, each answer sent twice', async (course, waits, status) => {
    const questionId = await miss(0);
    // A missed question is due only after an hour, and an answer before that would not move it.
    time += HOUR;
    const seen: number[] = [];
    let last = '';
    for (const answer of course as Iterable<keyof typeof ANSWERS>) {
      expect((await due()).wrong).toBe(1);
      const send = () => call('POST', '/exam/review/assess', { questionId, assessment: ANSWERS[answer] });
      const first = await send();
      // Must be measured before the clock moves on for the repeat, or the wait would come out 40
      // seconds short.
      seen.push((first.nextReviewAt - time) / HOUR);
      // The repeat arrives when the question is no longer due. It must give the same answer as the
      // first and leave the next date where it was.
      time += 40_000;
      expect(await send()).toEqual(first);
      expect((await due()).wrong).toBe(0);
      last = first.status;
      // Jumps to the very millisecond of the next review, so the check at the top of the loop also
      // proves that an item counts as due at its time and not just after it.
      time = first.nextReviewAt;
    }
    expect([seen, last]).toEqual([waits, status]);
    // The repeats leave no trace in the history: eight letters sent twice are still eight reviews.
    expect((await call('GET', '/learning/review-insights')).totals.reviews).toBe(course.length);
    // Mastered, it has left the wrong book.
    expect(await call('GET', '/exam/wrong')).toHaveLength(status === 'mastered' ? 0 : 1);
  });
});

describe('the end of a day', () => {
  test('is rewarded once, with nothing left and something done', async () => {
    const complete = () => call('POST', '/exam/review/complete', {});
    const coins = async () => (await call('GET', '/pet')).coins;
    // With nothing to review the day counts as completed, but it earns nothing.
    expect(await complete()).toEqual({ completed: true, rewarded: false, remainingDue: 0 });
    const [first, second] = [await miss(0), await miss(1)];
    time += HOUR;
    await call('POST', '/exam/review/status', { questionId: first, status: 'mastered' });
    expect(await complete()).toEqual({ completed: false, rewarded: false, remainingDue: 1 });
    await call('POST', '/exam/review/assess', { questionId: second, assessment: 'fuzzy' });
    await call('GET', '/pet');
    // Read after the assessment, so that whatever the review itself brought in is not part of the
    // difference below.
    const before = await coins();
    // A repeat within the same moment is told `rewarded` as well, while an hour later the answer
    // is false. All three calls together add just 10 coins.
    expect([(await complete()).rewarded, (await complete()).rewarded]).toEqual([true, true]);
    time += HOUR;
    expect((await complete()).rewarded).toBe(false);
    expect((await coins()) - before).toBe(10);
  });
});

describe('what waits', () => {
  test('is the same number on every screen, whatever is put away', async () => {
    expect(await due()).toEqual({ wrong: 0, memory: 0, knowledge: 0, all: 0 });
    const wrong = [await miss(0), await miss(1), await miss(2)];
    const deckId = ownDeck(4);
    // A ready card and a knowledge card count from their first grade on.
    await call('POST', '/memory-cards/lab-reticulocyte/recall', { assessment: 'forgotten', clientRequestId: 'a' });
    await call('POST', '/exam/cards/im-copd/recall', { assessment: 'forgotten' });
    time += HOUR;
    // Only the three questions and the four cards of the own deck are due. The two cards graded as
    // forgotten rest for longer than an hour, and both are back when another day has passed.
    expect(await due()).toEqual({ wrong: 3, memory: 4, knowledge: 0, all: 7 });
    time += DAY;
    expect(await due()).toEqual({ wrong: 3, memory: 5, knowledge: 1, all: 9 });

    await call('POST', `/memory-cards/decks/${deckId}/archive`, {});
    await call('DELETE', `/exam/review/${wrong[0]}`);
    await call('POST', '/exam/review/status', { questionId: wrong[1], status: 'archived' });
    await call('POST', '/memory-cards/lab-reticulocyte/lifecycle', { action: 'trash', clientRequestId: 'b' });
    // The archived deck takes its four cards out of the count, and the ready card goes by its own
    // lifecycle. Of the questions one is deleted and one archived, which leaves one.
    expect(await due()).toEqual({ wrong: 1, memory: 0, knowledge: 1, all: 2 });

    await call('POST', `/memory-cards/decks/${deckId}/restore`, {});
    await call('POST', `/exam/review/${wrong[0]}/restore`, {});
    await call('POST', '/memory-cards/lab-reticulocyte/lifecycle', { action: 'restore', clientRequestId: 'c' });
    // The archived question was not restored, so two of the three count, while the five cards are
    // due again at once because putting away keeps their dates.
    expect(await due()).toEqual({ wrong: 2, memory: 5, knowledge: 1, all: 8 });
  });

  test('can be left until tomorrow in Beijing, or put away, as it was seen', async () => {
    for (const number of [0, 1, 2]) await miss(number);
    ownDeck(2);
    time += HOUR;
    const read = (state = 'due') => call('GET', `/learning/review-management?scope=all&state=${state}&offset=0`);
    const manage = (action: string, selection: object, state = 'due') =>
      server.call('POST', '/learning/review-management', { action, scope: 'all', state, selection }, token);
    // The version says which state of the item was seen; any change to the item raises it.
    const pick = ({ id, kind, version }: ReviewManagementItem) => ({ id, kind, version });

    const { items, snapshot, total } = await read();
    expect([total, items[0]]).toMatchObject([5, { kind: 'memory_card', title: '问0', source: '卡组' }]);
    const some = { all: false, items: items.slice(0, 2).map(pick) };
    expect((await manage('archive', some)).body).toEqual({ changed: 2 });
    // Sent again after a lost answer; then what was seen before the change.
    expect((await manage('archive', some)).body).toEqual({ changed: 2 });
    expect((await manage('defer', some)).status).toBe(409);
    // A selection of everything is bound to the snapshot of the list, which the archiving has made
    // old, so nothing may be deferred by it.
    expect((await manage('defer', { all: true, snapshot })).status).toBe(409);

    const left = await read();
    expect((await manage('defer', { all: true, snapshot: left.snapshot })).body).toEqual({ changed: 3 });
    expect(await due()).toEqual({ wrong: 0, memory: 0, knowledge: 0, all: 0 });
    const archived = await read('archived');
    expect((await manage('restore', { all: true, snapshot: archived.snapshot }, 'archived')).body).toEqual({
      changed: 2,
    });
    // The two restored items were archived while the others were deferred, so they kept their old
    // dates and are due right away.
    expect((await due()).all).toBe(2);
    // Midnight in Beijing, as 16:00 UTC is 00:00 on 3 March there. The three deferred items are
    // due at exactly this moment and join the two restored ones.
    time = Date.parse('2026-03-02T16:00:00Z');
    expect((await due()).all).toBe(5);
  });
});

describe('what was deleted', () => {
  test('can come back for 30 days, and only then be gone for good', async () => {
    const id = await miss(0);
    const deckId = ownDeck(2);
    const listed = async (state: string) => [
      (await call('GET', `/exam/review/lifecycle?state=${state}`)).items.length,
      (await call('GET', `/memory-cards/decks?state=${state}`)).decks.length,
    ];
    // Deleting for good works only on what is already in the bin, so both requests are refused and
    // change nothing.
    expect(await statusOf('DELETE', `/exam/review/${id}?permanent=true`)).toBe(409);
    expect(await statusOf('DELETE', `/memory-cards/decks/${deckId}?permanent=true`)).toBe(409);
    await call('DELETE', `/exam/review/${id}`);
    await call('DELETE', `/memory-cards/decks/${deckId}`);
    await call('DELETE', '/memory-cards/decks/deck-lab-values');
    expect(await listed('recently_deleted')).toEqual([1, 2]);

    await call('DELETE', `/exam/review/${id}?permanent=true`);
    await call('DELETE', `/memory-cards/decks/${deckId}?permanent=true`);
    await call('DELETE', '/memory-cards/decks/deck-lab-values?permanent=true');
    expect(await listed('recently_deleted')).toEqual([0, 0]);
    const { decks } = await call('GET', '/memory-cards/decks');
    // A ready deck stays out of the list even after its permanent deletion, and does not return as
    // if it had never been touched.
    expect(decks.map((deck: { id: string }) => deck.id)).not.toContain('deck-lab-values');
    for (const table of ['memory_cards', 'memory_decks', 'review_items']) {
      expect(server.db.prepare(`SELECT count(*) FROM ${table}`).pluck().get()).toBe(0);
    }
    // What was answered stays a fact.
    expect((await call('GET', '/exam/stats')).total).toBe(1);
  });
});

describe('a deck', () => {
  test('of 5,000 cards comes whole, and its cards can be changed', async () => {
    const deckId = ownDeck(5_000);
    // Measures real time, as the server's own clock stands still during the test. The limit covers
    // both requests together.
    const begun = performance.now();
    const { cards } = await call('GET', `/memory-cards/decks/${deckId}/cards`);
    const { decks } = await call('GET', '/memory-cards/decks');
    expect(decks[0]).toMatchObject({ id: deckId, deckKind: 'custom', cardCount: 5_000, dueCount: 5_000 });
    expect(performance.now() - begun).toBeLessThan(15_000);
    expect([cards.length, cards[0].front, cards.at(-1).front]).toEqual([5_000, '问0', '问4999']);

    const changes = { front: '新', back: '长'.repeat(8_000), hint: null };
    expect((await call('PATCH', `/memory-cards/${cards[0].id}`, changes)).card).toMatchObject(changes);
    expect(await statusOf('PATCH', `/memory-cards/${cards[0].id}`, { ...changes, back: ' ' })).toBe(400);
    // Cards of a ready deck can't be edited, whereas somebody else's card is answered below as if
    // it didn't exist.
    expect(await statusOf('PATCH', '/memory-cards/lab-reticulocyte', changes)).toBe(400);
    const other = await server.signUp();
    expect((await server.call('PATCH', `/memory-cards/${cards[0].id}`, changes, other.token)).status).toBe(404);
  });

  test('that is ready can be begun at any time, and owes nothing until then', async () => {
    const { cards } = await call('GET', '/memory-cards/decks/deck-lab-values/cards');
    // A card nobody has graded shows the present as its next review, yet the list of due cards
    // leaves it out.
    expect([cards.length, cards[0].nextReviewAt]).toEqual([40, time]);
    expect((await call('GET', '/memory-cards/due?deckId=deck-lab-values')).cards).toEqual([]);
  });
});

test('own decks and trees are in the export, go after 30 days in the bin, and go with the account', async () => {
  const TABLES = ['memory_decks', 'memory_cards', 'review_items', 'knowledge_trees', 'weak_tree_nodes'];
  // Counts the rows of all users, so the zeros below hold only because no other account has made
  // any here.
  const kept = () => TABLES.map((table) => server.db.prepare(`SELECT count(*) FROM ${table}`).pluck().get());
  const trees = createTrees(server.db, () => time);
  const make = () => {
    const nodes = [{ id: 'node-1', title: '概念' }];
    const { id } = trees.add(userId, { title: '贫血', summary: '', nodes }, true);
    // Needed for the row in `weak_tree_nodes`; the deck's single card provides the one in
    // `review_items`.
    trees.practised(userId, id, 'node-1', 1);
    return { deckId: ownDeck(1), treeId: id };
  };
  const { deckId, treeId } = make();
  const { records } = await call('GET', '/me/export');
  expect(TABLES.map((table) => records[table].length)).toEqual([1, 1, 1, 1, 1]);
  await call('DELETE', `/memory-cards/decks/${deckId}`);
  await call('DELETE', `/knowledge-tree/${treeId}`);
  // Only the moment handed over moves, not `time`. A day before the limit everything must still be
  // there, and a day after it everything must be gone.
  forgetOld(server.db, time + 29 * DAY);
  expect(kept()).toEqual([1, 1, 1, 1, 1]);
  forgetOld(server.db, time + 31 * DAY);
  expect(kept()).toEqual([0, 0, 0, 0, 0]);
  make();
  // Removes just the user's row. The others follow through the database, as with ON DELETE CASCADE
  // on `review_items`.
  server.db.prepare('DELETE FROM users WHERE id = ?').run(userId);
  expect(kept()).toEqual([0, 0, 0, 0, 0]);
});
