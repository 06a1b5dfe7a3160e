import { afterAll, beforeAll, expect, it } from 'vitest';
import type { PersonalStudyPack } from '@/contracts/studyPacks';
import { startTestServer } from '../testing';
import { packMessages, readPack } from './byModel';

const NOTES = `心力衰竭是心脏结构或功能异常引起的临床综合征。左心衰竭表现为呼吸困难、咳粉红色泡沫样痰。
右心衰竭表现为下肢水肿、颈静脉怒张。利尿剂用于减轻容量负荷。地高辛用于控制心房颤动时的心室率。
急性左心衰竭常见于急性心肌梗死之后。洋地黄中毒可引起黄视和心律失常。`;

let server: Awaited<ReturnType<typeof startTestServer>>;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const order = (more = {}) => ({
  clientRequestId: `study-pack-${Math.random()}`,
  title: '心衰',
  sourceType: 'paste',
  sourceName: '粘贴内容',
  sourceText: NOTES,
  questionCount: 5,
  rightsConfirmed: true,
  privacyReviewed: true,
  ...more,
});

it('makes a pack of notes that holds together, counts each question once and goes on with new ones', async () => {
  const { token } = await server.signUp();
  const call = async (method: string, path: string, body?: unknown) =>
    (await server.call(method, path, body, token)).body;
  const request = order();
  const { pack }: { pack: PersonalStudyPack } = await call('POST', '/personal-study-packs', request);
  expect((await call('POST', '/personal-study-packs', request)).pack.id).toBe(pack.id);
  expect(pack).toMatchObject({ status: 'ready', generatedQuestionCount: 5, settledCoins: 0, attempts: [] });
  for (const { question, options, answerResult } of pack.questions) {
    expect(new Set(options.map(({ text }) => text)).size, question).toBe(options.length);
    expect(answerResult).toBeUndefined();
  }
  const [first] = pack.questions;
  const answer = (selected: string) =>
    call('POST', `/personal-study-packs/${pack.id}/answers`, {
      questionId: first.id,
      selectedAnswers: [selected],
      confidence: 'likely',
      clientRequestId: `answer-${Math.random()}`,
    });
  const { correctAnswers, evidenceText, evidenceStart } = await answer('A');
  expect(NOTES.slice(evidenceStart, evidenceStart + evidenceText.length)).toBe(evidenceText);
  const again = await answer(correctAnswers[0] === 'A' ? 'B' : correctAnswers[0]);
  expect(again).toMatchObject({ correct: correctAnswers[0] === 'A', mastery: { attempted: 1, total: 5 } });

  const more = { clientRequestId: 'study-pack-continue-1', questionCount: 5 };
  const next = (await call('POST', `/personal-study-packs/${pack.id}/continue`, more)).pack as PersonalStudyPack;
  const asked = pack.questions.map(({ question }) => question);
  expect(next.questions.filter(({ question }) => asked.includes(question))).toEqual([]);

  await call('POST', `/personal-study-packs/${pack.id}/links`, { kind: 'knowledge_cards', clientRequestId: 'l1' });
  await call('POST', `/personal-study-packs/${pack.id}/links`, { kind: 'knowledge_cards', clientRequestId: 'l2' });
  expect((await call('GET', '/collections')).items).toHaveLength(pack.cards.length);
  await call('DELETE', `/personal-study-packs/${pack.id}`);
  expect((await call('GET', '/collections')).items).toEqual([]);
  expect((await call('GET', '/personal-study-packs')).packs).toHaveLength(1);
});

it('refuses what names somebody, what is too short, and what belongs to somebody else', async () => {
  const [one, other] = [await server.signUp(), await server.signUp()];
  const create = (more: object) => server.call('POST', '/personal-study-packs', order(more), one.token);
  expect((await create({ sourceText: `${NOTES}\n患者姓名：王小明，电话 13812345678` })).status).toBe(400);
  expect((await create({ sourceText: '太短' })).status).toBe(400);
  const inspected = await server.call(
    'POST',
    '/personal-study-packs/inspect',
    { sourceText: '住院号：20231' },
    one.token,
  );
  expect(inspected.body).toMatchObject({ requiresReview: true, issues: [{ kind: '病历号' }] });
  const poor = await create({ sourceText: '今天天气很好我们去公园散步了好久好久'.repeat(6) });
  expect(poor.body.pack).toMatchObject({ status: 'failed', refundedCoins: 0, questions: [] });
  const { id } = (await create({})).body.pack;
  expect((await server.call('GET', `/personal-study-packs/${id}`, undefined, other.token)).status).toBe(404);
});

it('keeps of a model answer only the questions that stand', () => {
  const question = { type: 'single', question: '哪个？', options: ['甲', '乙'], answers: [0], source: 1 };
  const output = JSON.stringify({
    summary: '要点',
    labels: ['一', 2],
    cards: [{ title: '心衰', content: '综合征', source: 99 }],
    questions: [
      question,
      { ...question, answers: [2] },
      { ...question, options: ['甲', '甲'] },
      { ...question, type: 'multiple' },
      { ...question, source: 'x' },
      { ...question, type: 'essay' },
    ],
  });
  const { cards, questions, summary } = readPack(output, NOTES, 5);
  expect([cards, questions.map(({ id }) => id), summary.knowledgeLabels]).toEqual([[], ['q-1'], ['一']]);
  const example = /\{.*\}$/u.exec(packMessages(NOTES, 5, [])[0].content)?.[0] ?? '';
  expect(readPack(example, NOTES, 5).questions).toHaveLength(3);
});
