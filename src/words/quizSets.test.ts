/*
 * Runs the preparation of a quiz set against a fake server and a store in memory. Each fake
 * answers with a set, with nothing or with an error, and the result is cut down to the set's id
 * and its source. The store lives through a whole test, so what one call receives can come back as
 * the offline copy in a later one.
 */
import { beforeEach, expect, it } from 'vitest';
import { ApiError, NetworkError } from '@/api/errors';
import { createMemoryStore } from '@/core/storage';
import { activateWordLearningAccount } from './learningAccount';
import { learningQuizErrorCopy, prepareLearningQuizSet } from './quizSets';
import { testQuizSet } from './testWords';

/**
 * The two sets differ only in their id, which shows where a result came from.
 */
const shared = { ...testQuizSet('cloze'), id: 'shared' };
const made = { ...testQuizSet('cloze'), id: 'made' };
const offline = () => Promise.reject(new NetworkError());
const busy = () => Promise.reject(new ApiError(429, 'busy'));
let learner = { token: 't', userId: 'lin', store: createMemoryStore() };
// A new store for each test keeps the copies of one out of the next. The id is the same as the
// learner's.
beforeEach(() => {
  learner = { ...learner, store: createMemoryStore() };
  activateWordLearningAccount('lin');
});

type Server = Parameters<typeof prepareLearningQuizSet>[0];
const offers = (set: typeof shared | null) => async () => ({ set });
const makes = async () => ({ set: made, source: 'ai' });
const prepare = (
  session: Server['getLearningQuizSession'],
  generate: Server['generateOrReuseLearningQuiz'],
  allow = true,
) =>
  prepareLearningQuizSet({ getLearningQuizSession: session, generateOrReuseLearningQuiz: generate }, learner, {
    kind: 'cloze',
    scope: 'cet4',
    topic: '综合英语',
    allowGenerate: allow,
  }).then((quiz) => quiz && `${quiz.set.id} ${quiz.source}`);

it('prefers what the server has, then a new set, then the copy on the phone', async () => {
  // Nothing is stored yet: without leave to generate, a failing server ends in null, but with
  // leave the error gets through.
  expect(await prepare(offers(null), makes, false)).toBe(null);
  expect(await prepare(offline, makes, false)).toBe(null);
  await expect(prepare(offline, makes)).rejects.toThrow(NetworkError);
  await expect(prepare(offers(null), busy)).rejects.toThrow(ApiError);

  // The order matters from here on. This call leaves "made" on the phone, which the next two fall
  // back to, and the "shared" set later takes its place.
  expect(await prepare(offers(null), makes)).toBe('made ai');
  expect(await prepare(offers(null), busy)).toBe('made offline');
  expect(await prepare(offers(null), makes, false)).toBe('made offline');
  expect(await prepare(offers(shared), makes)).toBe('shared cache');
  expect(await prepare(offline, makes)).toBe('shared offline');
});

it('gives the set also when the phone cannot keep it', async () => {
  // Keeping the copy is not awaited for the result, so a full store costs only the copy.
  learner.store.set = () => Promise.reject(new Error('full'));
  expect(await prepare(offers(shared), makes)).toBe('shared cache');
});

it('says why there is nothing to practise', () => {
  // The status is 502, so these texts must be chosen by the code and not by the 429 rule.
  const refused = (code: string) => new ApiError(502, code, { error: code, code });
  expect(learningQuizErrorCopy(refused('learning_quiz_quality_gate_failed'))).toContain('完整性校验');
  expect(learningQuizErrorCopy(refused('learning_quiz_provider_failed'))).toContain('没有响应');
  expect(learningQuizErrorCopy(new ApiError(429, ''))).toContain('频繁');
  expect(learningQuizErrorCopy(new Error('x'))).toBe('请检查网络后重试。');
});
