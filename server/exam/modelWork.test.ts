/*
 * Runs the endpoints that depend on a model against a test server whose model is a mock. Each test
 * gets a new server and a user who has agreed to third-party AI, sets what the model says, then
 * calls the endpoint and checks the answer. The mock itself is shared by the tests, so each one
 * sets its reply before the first call that needs it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { form } from '@/core/query';
import type { Model } from '../ai/model';
import { ApiFailure } from '../errors';
import { startTestServer } from '../testing';
import { bankQuestions } from './questionBank';

let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
const model = vi.fn<Model>();
beforeEach(async () => {
  server = await startTestServer({ model });
  ({ token } = await server.signUp({ consentThirdPartyAi: true }));
});
afterEach(() => server.close());

/**
 * The reply stays in place for every later call until another one is set.
 */
const says = (answer: unknown) => model.mockResolvedValue({ text: JSON.stringify(answer), finishReason: 'stop' });
/**
 * The default is evaluated at each call, so it picks up the token of the current test.
 */
const cards = async (as = token) =>
  (await server.call('GET', `/exam/graph?${form({ examType: 'physician', subject: '病理学' })}`, undefined, as)).body
    .cards;

test('a rewritten card is new for everybody, and only the platform writes it', async () => {
  const [card] = await cards();
  const rewrite = () => server.call('POST', '/exam/cards/regenerate', { cardId: card.id }, token);
  // An empty body makes the answer unusable. The status is 422, not the 400 that `badRequest`
  // carries.
  says({ sections: [{ heading: '定义', body: '' }] });
  expect((await rewrite()).status).toBe(422);
  says({ sections: [{ heading: '定义', body: '新写的「要点」。' }] });
  expect((await rewrite()).body.card).toMatchObject({ id: card.id, content: '【定义】新写的「要点」。' });
  // Another account sees the new text, so the rewrite belongs to the card and not to the user who
  // asked for it.
  const [seen] = await cards((await server.signUp()).token);
  expect(seen).toMatchObject({ contentSections: [{ heading: '定义', body: '新写的「要点」。' }] });
  expect(seen.contentVersion).not.toBe(card.contentVersion);
  expect((await server.call('POST', '/exam/cards/regenerate/byok/plan', { cardId: card.id }, token)).status).toBe(404);
});

test('questions on a card point at one of their options', async () => {
  const [card] = await cards();
  const ask = () => server.call('POST', '/exam/cards/questions', { cardId: card.id }, token);
  const question = { question: '题', options: ['甲', '乙'], answer: 1, explanation: '因为。' };
  says({ questions: [question] });
  expect((await ask()).body).toEqual({ questions: [question] });
  // With two options the last position is 1, so 2 points past the end.
  says({ questions: [{ ...question, answer: 2 }] });
  expect((await ask()).status).toBe(422);
});

test('a short answer is graded by its points when the model fails', async () => {
  const question = bankQuestions.find(({ questionType }) => questionType === 'SA');
  // The reference answer is handed in as the user's own, which is why grading by points gives 100
  // below.
  const body = { questionId: question?.id, answerText: question?.referenceAnswer };
  const grade = async () => (await server.call('POST', '/exam/sa/answer', body, token)).body;
  // The model's score is rounded, 71.6 to 72.
  says({ scorePercent: 71.6, feedback: '不错' });
  expect(await grade()).toMatchObject({ scorePercent: 72, feedback: '不错', keyPointsHit: [] });
  // A score that is not a number is treated like a failed call: the points decide, and the request
  // still succeeds.
  says({ scorePercent: '很高' });
  expect(await grade()).toMatchObject({ scorePercent: 100 });
  model.mockRejectedValue(new ApiFailure(500, '', 'ai_failed'));
  expect(await grade()).toMatchObject({ scorePercent: 100 });
});
