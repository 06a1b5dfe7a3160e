/*
 * Runs the local learning data against a store in memory: the limits of the caches, damaged
 * drafts, the replay of unsent grades and what a sign-out leaves. Each test begins with a new
 * store, but the active account belongs to the module, so the sign-out test sets it itself. The
 * user id contains a slash and a space, which lets the expected keys show the encoding as well.
 */
import { beforeEach, expect, it } from 'vitest';
import { ApiError, NetworkError } from '@/api/errors';
import { createMemoryStore } from '@/core/storage';
import { replayAssessmentOutbox } from './assessmentOutbox';
import { activateWordLearningAccount, clearFlashcardLearningAccount, keepCopy } from './learningAccount';
import { createLearningMockExamDraft } from './learningMockExam';
import {
  cacheLearningCardSession,
  cacheLearningMockExamDraft,
  cacheLearningQuizSet,
  cacheLearningWordbooks,
  dropCachedSessionCard,
  mergeLearningWordCardBank,
  putLearningAssessmentOutboxItem,
  readCachedLearningCardSession,
  readCachedLearningQuizSet,
  readCachedLearningWordbooks,
  readLearningAssessmentOutbox,
  readLearningMockExamDraft,
  readLearningWordCardBank,
} from './learningStore';
import { testCard, testPaper, testQuizSet, testWordbook } from './testWords';

let store = createMemoryStore();
beforeEach(() => {
  store = createMemoryStore();
});
const me = 'a/b c';
const keyOf = (slot: string) => `@norvane/flashcard-learning/v1/a%2Fb%20c/${slot}`;

/**
 * The card id follows from the request id, so a list of ids is enough to tell the entries apart.
 */
const grade = (id: string) => ({
  clientRequestId: id,
  cardId: `card-${id}`,
  assessment: 'fuzzy' as const,
  sessionToken: 't',
  createdAt: 1,
});
const waiting = async () =>
  (await readLearningAssessmentOutbox(store, me)).map(({ clientRequestId }) => clientRequestId);

it('keeps the newest 500 cards, and renews one that it has in its place', async () => {
  await mergeLearningWordCardBank(
    store,
    me,
    Array.from({ length: 500 }, (_, at) => testCard(`w${at}`)),
  );
  // The new w1 takes the place of the old one and the other card goes to the end. That makes 501,
  // so w0 is cut from the front and w1 comes first.
  await mergeLearningWordCardBank(store, me, [testCard('w1', { reviewCount: 4 }), testCard('new')]);
  const bank = await readLearningWordCardBank(store, me);
  expect([bank.length, bank[0], bank.at(-1)?.id]).toMatchObject([500, { id: 'w1', reviewCount: 4 }, 'new']);
  // A blank id throws while the key is built. The reader is async, so the caller sees a rejection.
  await expect(readLearningWordCardBank(store, '  ')).rejects.toThrow('flashcard_account_required');
});

it('keeps the last twelve quiz sets by what was asked', async () => {
  const query = (topic: string) => ({ domain: 'general_english', kind: 'cloze', level: 'cet4', topic }) as const;
  for (let at = 0; at < 12; at++) await cacheLearningQuizSet(store, me, query(`t${at}`), testQuizSet('cloze'));
  // Trimmed and in lower case this is the key of t0, so the set is replaced and moves to the end.
  // t1 is now the oldest, and t12 pushes it out.
  await cacheLearningQuizSet(store, me, query(' T0 '), testQuizSet('cloze', 1));
  await cacheLearningQuizSet(store, me, query('t12'), testQuizSet('cloze'));
  expect((await readCachedLearningQuizSet(store, me, query('t0')))?.items).toHaveLength(1);
  expect(await readCachedLearningQuizSet(store, me, query('t1'))).toBe(null);
});

it('keeps one session, without the cards that are done', async () => {
  await cacheLearningCardSession(store, me, 'cet4', { sessionToken: 't', cards: [testCard('a'), testCard('b')] });
  await dropCachedSessionCard(store, me, 'cet4', 'a');
  // The session held is that of cet4, so a removal under cet6 must leave b in it.
  await dropCachedSessionCard(store, me, 'cet6', 'b');
  expect((await readCachedLearningCardSession(store, me, 'cet4'))?.cards.map(({ id }) => id)).toEqual(['b']);
  expect(await readCachedLearningCardSession(store, me, 'cet6')).toBe(null);
});

it('takes a damaged paper for none', async () => {
  await cacheLearningMockExamDraft(store, me, createLearningMockExamDraft(testPaper()));
  expect((await readLearningMockExamDraft(store, me))?.bundle.scope).toBe('cet4');
  // The first fails by its version, the second by its missing sections. The third passes both
  // checks and throws when its section without a set is flattened, which must read as none, too.
  for (const draft of [
    { version: 2 },
    { version: 1, bundle: {} },
    { version: 1, bundle: { sections: [{ kind: 'cloze' }] } },
  ]) {
    await store.set(keyOf('mock-exam-draft'), JSON.stringify({ draft }));
    expect(await readLearningMockExamDraft(store, me)).toBe(null);
  }
});

it('sends grades in their order until one has to wait, and loses none that is given meanwhile', async () => {
  // The four start together, so each has to build on what the one before it stored, or grades
  // would be lost.
  await Promise.all(['1', '2', '3', '4'].map((id) => putLearningAssessmentOutboxItem(store, me, grade(id))));
  const sent: string[] = [];
  // Grade 1 is refused and 2 was done elsewhere, so both leave the outbox. 3 is not listed and is
  // delivered. The 503 makes 4 wait.
  const answers: Record<string, Error> = {
    '1': new ApiError(400, 'no'),
    '2': new ApiError(409, 'done', { error: 'done', code: 'memory_card_not_due' }),
    '4': new ApiError(503, 'busy'),
  };
  await replayAssessmentOutbox(store, me, async (_, { clientRequestId }) => {
    sent.push(clientRequestId);
    // Put in while the replay goes through the list it read at the start: it is not sent this
    // time, but must outlast the removals that follow.
    if (clientRequestId === '1') await putLearningAssessmentOutboxItem(store, me, grade('new'));
    if (answers[clientRequestId]) throw answers[clientRequestId];
    return { card: { nextReviewAt: 1 }, expGain: 0 };
  });
  expect(sent).toEqual(['1', '2', '3', '4']);
  expect(await waiting()).toEqual(['4', 'new']);
});

it('leaves only unsent grades behind after a sign-out, and nothing that comes later', async () => {
  activateWordLearningAccount(me);
  const keepWordbooks = () => keepCopy(me, () => cacheLearningWordbooks(store, me, [testWordbook('cet4')]));
  await putLearningAssessmentOutboxItem(store, me, grade('1'));
  // Begun while the account is active and not awaited, so the write can still be under way at the
  // sign-out.
  const late = keepWordbooks();
  activateWordLearningAccount(null);
  // The clearing has to remove what the late write leaves, and the last call, made after the
  // sign-out, must write nothing.
  await Promise.all([late, clearFlashcardLearningAccount(store, me), keepWordbooks()]);
  expect(await readCachedLearningWordbooks(store, me)).toEqual([]);
  expect(await store.keys()).toEqual([keyOf('assessment-outbox')]);

  // A 401 concerns the session and a network error the connection. Neither speaks against the
  // grade, so it stays.
  await replayAssessmentOutbox(store, me, () => Promise.reject(new ApiError(401, 'unauthorized')));
  await replayAssessmentOutbox(store, me, () => Promise.reject(new NetworkError()));
  expect(await waiting()).toEqual(['1']);
});
