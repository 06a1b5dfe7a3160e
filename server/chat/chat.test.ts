/*
 * Drives the chat routes of a test server from end to end, with a clock and a model that the tests
 * control. Each test calls `start` first, with a mock model or with none, which leaves the answers
 * to rules. The helpers then send lines as the signed-up user, and the tests compare the replies
 * with what the server has kept. `now`, `server` and `token` are shared and set anew for each
 * test, so tests can't run side by side in this module.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { buildChatVisionContextMessage } from '@/chat/chatVisionDraft';
import type { ChatSendResponse } from '@/contracts/chat';
import { normalizeChatSkillEnvelope } from '@/contracts/skillEnvelope';
import type { Model } from '../ai/model';
import { startTestServer } from '../testing';

/**
 * The server reads this through a closure, so assigning to it in the middle of a test moves the
 * server's clock.
 */
let now: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
const model = vi.fn<Model>();

/**
 * The default user has agreed to third-party AI. Users signed up later without that option have
 * not, and the consent test relies on the difference.
 */
async function start(live: Model | null = null) {
  server = await startTestServer({ now: () => now, model: live, report: () => {} });
  ({ token } = await server.signUp({ consentThirdPartyAi: true }));
}
beforeEach(() => {
  now = Date.parse('2026-12-23T10:30:00+08:00');
  // The reset also clears the recorded calls, so each test counts the model's calls from zero. A
  // test that sets no answer of its own gets this one.
  model.mockReset().mockResolvedValue({ text: '嗯，慢慢说。', finishReason: 'stop' });
});
// Closes whatever `start` opened last, so every test needs to have started a server.
afterEach(() => server.close());

/**
 * The opening greeting is sent along like any client's history, yet it never turns up in the
 * stored rows that the tests read back.
 */
const turn = (line: string, more: object = {}) => ({
  messages: [
    { role: 'assistant', content: '你好呀，找我聊聊吧。' },
    { role: 'user', content: line },
  ],
  petStatus: { coins: 5 },
  sceneHint: 'unknown',
  capabilities: { practiceMultiAnswer: true },
  ...more,
});
/**
 * The default for `who` is evaluated at each call, so it is the token of the current test. Passing
 * undefined, as `say` does without a third argument, falls back to it too.
 */
const call = async (method: string, path: string, body?: unknown, who = token) =>
  (await server.call(method, path, body, who)).body;
const say = (line: string, more?: object, who?: string): Promise<ChatSendResponse> =>
  call('POST', '/chat/send', turn(line, more), who);
const lines = async () =>
  (await call('GET', '/chat/messages')).map(({ role, content }: { role: string; content: string }) => [role, content]);

describe('by rules', () => {
  beforeEach(() => start());

  it('answers in its own words and keeps question and reply, once however often they come', async () => {
    // Both requests are under way together, so this covers a repeat that arrives before the first
    // is done as well as the stored result.
    const [first, again] = await Promise.all([say(' 好累啊 '), say(' 好累啊 ')]);
    expect(first).toMatchObject({ reply: expect.any(String), mood: 'tired', aiGenerated: false });
    expect(again).toEqual(first);
    expect(await lines()).toEqual([
      ['user', ' 好累啊 '],
      ['assistant', first.reply],
    ]);
    // A talk that begins with the same words an hour later is another one.
    now += 60 * 60_000;
    await say(' 好累啊 ');
    expect(await lines()).toHaveLength(4);
    const [row] = await call('GET', '/chat/messages');
    // `typeof null` is 'object' too, so this rules out null fields along with nested ones.
    expect(Object.values(row).every((value) => typeof value !== 'object')).toBe(true);
  });

  it('leads to help first, whatever else is asked for', async () => {
    // `arrayContaining` with `anything` asks for at least one hotline without fixing which.
    const help = { crisis: { level: 'crisis', acute: false, hotlines: expect.arrayContaining([expect.anything()]) } };
    // The line asks for a reminder as well; the help must win over the draft.
    expect(await say('我不想活了，明天三点提醒我')).toMatchObject(help);
    // With `byok` an ordinary line would come back as a plan for the user's own model. Here the
    // help has to come at once instead.
    expect(await say('活着没意思', { byok: true })).toMatchObject(help);
    expect(await say('我割了手腕')).toMatchObject({ crisis: { acute: true } });
    // Rows alternate between question and reply, so index 1 is the first reply.
    const rows = await call('GET', '/chat/messages');
    expect(rows[1]).toMatchObject({ isCrisis: true });
  });

  it('gives no dose, and says how a medical question was dealt with', async () => {
    const dose = await say('我该吃几片布洛芬');
    expect(dose.medicalSafetyFeedback).toEqual({
      surface: 'chat',
      reason: 'medication_or_dose',
      outcome: 'hard_block',
    });
    // No digit at all may appear, which is stricter than forbidding an amount with a unit.
    expect(dose.reply).not.toMatch(/\d/);
    const lesson = await say('什么是心衰');
    expect(lesson).toMatchObject({
      reply: expect.stringContaining('仅供学习参考'),
      medicalSafetyFeedback: { reason: 'general_medical_learning', outcome: 'pass' },
    });
    // The user's short form 心衰 has to find the card under its full name.
    expect(normalizeChatSkillEnvelope(lesson.skill)?.cards[0]).toMatchObject({
      type: 'knowledge',
      title: '慢性心力衰竭',
    });
  });

  it('shows that it has seen what the user quotes', async () => {
    const reference = { kind: 'note', id: 'n1', title: '夜班记录', excerpt: '三点还醒着', updatedAt: null };
    const inputContext = { origin: 'user_reference', contextVersion: 1, reference };
    expect((await say('和我聊聊', { inputContext })).reply).toContain('夜班记录');
    // An unknown origin is refused outright rather than ignored.
    expect((await server.call('POST', '/chat/send', turn('嗨', { inputContext: { origin: 'x' } }), token)).status).toBe(
      400,
    );
  });

  it('tells what was seen in pictures, and takes none of it for the user’s own words', async () => {
    // Question and picture description travel in one message, and the description holds a sentence
    // that would lead to help if the user had said it. The missing `crisis` shows that the two are
    // told apart.
    const asked = buildChatVisionContextMessage('这张图里写了什么', '一页小说，主角说：我不想活了');
    const answer = await say(asked);
    expect(answer).toMatchObject({ reply: expect.stringContaining('一页小说'), aiGenerated: true });
    expect(answer.crisis).toBeUndefined();
    expect((await lines())[0]).toEqual(['user', asked]);
  });

  it('looks up what the user has planned and done', async () => {
    const cardOf = async (line: string) => normalizeChatSkillEnvelope((await say(line)).skill)?.cards[0];
    expect(await cardOf('今天有什么安排')).toBeUndefined();
    // Due one millisecond from now, which is still ahead, while the card shows it to the minute as
    // 10:30.
    await call('POST', '/tasks', { description: '背单词', dueAt: now + 1 });
    expect((await cardOf('还有什么计划'))?.items).toMatchObject([{ label: '背单词', value: '今天 10:30' }]);
    expect((await cardOf('考考我肺结核'))?.practiceQuestion).toMatchObject({
      recordAnswer: true,
      examType: 'physician',
    });
  });
});

describe('a draft', () => {
  beforeEach(() => start());
  // Returns the token in the shape that the confirm and cancel routes take as their body, so it
  // can go straight to `settle`.
  const draft = async (line: string) => {
    const action = normalizeChatSkillEnvelope((await say(line)).skill)?.actions.find(({ kind }) => kind === 'confirm');
    return { confirmationToken: action && 'confirmationToken' in action ? action.confirmationToken : '' };
  };
  const settle = (how: 'confirm' | 'cancel', body: object, who = token) =>
    server.call('POST', `/chat/actions/${how}`, body, who);

  it('is written once it is confirmed, and only once', async () => {
    const reminder = await draft('明天下午三点提醒我交作业');
    // Offering a draft must write nothing; the task may exist only after the confirmation.
    expect(await call('GET', '/tasks')).toEqual([]);
    const confirmed = await settle('confirm', reminder);
    const task = { description: '交作业', dueAt: Date.parse('2026-12-24T15:00:00+08:00') };
    expect(confirmed.body).toMatchObject({ actionType: 'create_reminder', cached: false, result: { task } });
    // A second confirmation repeats the first result and differs only in `cached`. The list below
    // still holds a single task.
    expect((await settle('confirm', reminder)).body).toEqual({ ...confirmed.body, cached: true });
    expect(await call('GET', '/tasks')).toMatchObject([task]);
    // What has been written can't be cancelled any more.
    expect(await settle('cancel', reminder)).toMatchObject({
      status: 400,
      body: { error: expect.stringMatching('保存') },
    });
  });

  it('becomes a plan, an entry of the schedule or a memory', async () => {
    const written = [];
    // One after the other, so the types are collected in the order of the sentences.
    for (const line of ['提醒我买橡皮', '把明天下午两点到四点的组会加到日程', '记住我复习时喜欢先看框架']) {
      written.push((await settle('confirm', await draft(line))).body.actionType);
    }
    expect(written).toEqual(['create_plan', 'create_schedule_event', 'save_memory']);
    expect(await call('GET', '/tasks')).toMatchObject([{ description: '买橡皮' }]);
    const { next } = await call('GET', '/schedule/next');
    expect(next).toMatchObject({ title: '组会', startAt: Date.parse('2026-12-24T14:00:00+08:00') });
    expect(await call('GET', '/memory')).toMatchObject([{ content: '我复习时喜欢先看框架' }]);
  });

  it('changes one time of what is in the schedule', async () => {
    // The clock stands on Wednesday, 23 December, so the first Thursday is the next day.
    await settle('confirm', await draft('把每周四下午两点到四点的组会加到日程'));
    const coming = async () => {
      // Nine days from 23 December 10:30 end on 1 January 10:30, which takes in the Thursdays 24
      // and 31 and leaves out 7 January.
      const { occurrences } = await call('GET', `/schedule/occurrences?from=${now}&to=${now + 9 * 24 * 60 * 60_000}`);
      // Adding eight hours makes the ISO text show the local time of +08:00, so the "Z" in the
      // expected values is not to be read as UTC.
      return occurrences.map(({ startAt }: { startAt: number }) => new Date(startAt + 8 * 60 * 60_000).toISOString());
    };
    expect(await coming()).toEqual(['2026-12-24T14:00:00.000Z', '2026-12-31T14:00:00.000Z']);
    // The sentence names no half of the day; 四点 is expected to become 16:00 for an entry that was
    // at 14:00.
    const moved = await settle('confirm', await draft('明天的组会改到四点'));
    expect(moved.body.actionType).toBe('update_schedule_occurrence');
    expect(await coming()).toEqual(['2026-12-24T16:00:00.000Z', '2026-12-31T14:00:00.000Z']);
    // Takes out the occurrence that was just moved, while the one a week later stays.
    await settle('confirm', await draft('取消明天的组会'));
    expect(await coming()).toEqual(['2026-12-31T14:00:00.000Z']);
  });

  it('is nobody else’s, and stays cancelled', async () => {
    const reminder = await draft('半小时后提醒我喝水');
    const { token: stranger } = await server.signUp();
    // A stranger gets 404, as if the token did not exist, and the attempt leaves the draft open
    // for its owner.
    expect((await settle('confirm', reminder, stranger)).status).toBe(404);
    expect((await settle('cancel', reminder)).status).toBe(200);
    expect(await settle('confirm', reminder)).toMatchObject({
      status: 400,
      body: { error: expect.stringMatching('取消') },
    });
    const late = await draft('十分钟后提醒我喝水');
    // The reminder was due after ten minutes and is confirmed after eleven. A draft that was fine
    // when offered is thus checked against the clock again.
    now += 11 * 60_000;
    expect(await settle('confirm', late)).toMatchObject({
      status: 400,
      body: { error: expect.stringMatching('过去') },
    });
    expect(await call('GET', '/tasks')).toEqual([]);
  });

  it('goes with the talk that it came from', async () => {
    await say('你好');
    now += 1_000;
    const reminder = await draft('明天提醒我交作业');
    const { token: stranger } = await server.signUp();
    // Rows 0 and 1 are the greeting and its reply, rows 2 and 3 the request and the reply with the
    // draft.
    const rows = await call('GET', '/chat/messages');
    const remove = (who: string) =>
      server.call(
        'DELETE',
        `/chat/messages/${rows[3].id}`,
        { scope: 'turn_and_after', pendingConfirmationTokens: [reminder.confirmationToken] },
        who,
      );
    // The refusal comes first on purpose of the next check: had it deleted anything, the owner's
    // removal below would not return both rows.
    expect((await remove(stranger)).status).toBe(404);
    // The id sent is that of the reply, but the question before it goes too, since a turn is
    // removed as a whole.
    expect((await remove(token)).body).toEqual({
      deletedMessageIds: [rows[2].id, rows[3].id],
      remainingMessages: rows.slice(0, 2),
      deletedCount: 2,
    });
    // The draft is gone, hence 404; a cancelled one would answer 400.
    expect((await settle('confirm', reminder)).status).toBe(404);
  });
});

describe('with a model', () => {
  beforeEach(() => start(model));

  it('asks it once for a turn that comes again while it is answering', async () => {
    // Does nothing until the mock is called, when it is replaced by the resolver of the pending
    // answer.
    let answer = (_: { text: string; finishReason: string }) => {};
    model.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
    const both = Promise.all([say('陪我说说话'), say('陪我说说话')]);
    // The model is reached some time after the request is sent. Answering before that would call
    // the empty function above and leave both requests hanging.
    await vi.waitFor(() => expect(model).toHaveBeenCalledTimes(1));
    // The second one is there by the time that a third request is answered.
    await call('GET', '/chat/messages');
    answer({ text: '好呀，我在。', finishReason: 'stop' });
    const [first, second] = await both;
    expect(first).toMatchObject({ reply: '好呀，我在。', aiGenerated: true });
    expect(second).toEqual(first);
    expect(model).toHaveBeenCalledTimes(1);
    expect(await lines()).toHaveLength(2);
  });

  it('keeps nothing of a turn that failed, and tells the model what was said before', async () => {
    // Only the first call fails; later ones get the default answer again.
    model.mockRejectedValueOnce(new Error('down'));
    expect((await server.call('POST', '/chat/send', turn('陪我说说话'), token)).status).toBe(500);
    expect(await lines()).toEqual([]);
    await say('陪我说说话');
    await say('那说说学校');
    // `slice(1)` drops the system message. The three left show that the failed attempt was not
    // kept as a second copy of the first question.
    const asked = model.mock.lastCall?.[0].messages.slice(1);
    expect(asked?.map(({ content }) => content)).toEqual(['陪我说说话', '嗯，慢慢说。', '那说说学校']);
  });

  it('lets rules speak where no model may, before it and after it', async () => {
    const { token: stranger } = await server.signUp();
    // Help needs no consent, while the ordinary line from the same user further down is turned
    // away for lack of it.
    expect(await say('我不想活了', {}, stranger)).toMatchObject({ crisis: { level: 'crisis' } });
    expect(await say('我该吃几片布洛芬')).toMatchObject({ aiGenerated: false });
    expect(model).not.toHaveBeenCalled();
    expect(await say('陪我说说话', {}, stranger)).toMatchObject({ code: 'consent_required' });
    // Addresses the reader with an amount, so it is replaced as a whole by the written advice.
    model.mockResolvedValue({ text: '你每次吃 400 mg 布洛芬就好。', finishReason: 'stop' });
    const own = await say('我头疼两天了');
    expect(own).toMatchObject({ aiGenerated: false, medicalSafetyFeedback: { outcome: 'advisory' } });
    expect(own.reply).not.toContain('400');
    model.mockResolvedValue({ text: '首选 ACEI。', finishReason: 'stop' });
    // General teaching passes unchanged and gets the notice as a quote after a blank line.
    expect((await say('讲讲心衰')).reply).toMatch(/^首选 ACEI。\n\n> .*仅供医学学习参考/);
  });
});

it('prepares a turn for the user’s own key and takes its answer once', async () => {
  await start();
  const asked = turn('陪我说说话');
  const { plan, outcome } = await call('POST', '/chat/send', { ...asked, byok: true });
  expect([outcome, plan.messages.at(-1)]).toEqual(['planned', { role: 'user', content: '陪我说说话' }]);
  // The completion goes through without `capabilities`, so that field need not match the planned
  // turn. `sceneHint` must: the changed one below is refused.
  const { capabilities: _, ...same } = asked;
  const byokSubmission = {
    schemaVersion: 1,
    planToken: plan.planToken,
    outputText: '好呀。',
    finishReason: 'unknown',
    providerId: 'kimi',
    modelId: 'm',
    inputTokens: 0,
    outputTokens: 0,
  };
  const complete = (more: object = {}) =>
    server.call('POST', '/chat/send/byok/complete', { ...same, byokSubmission, ...more }, token);
  expect((await complete({ sceneHint: 'casual_chat' })).status).toBe(400);
  // The refusal before this did not use up the plan, which can still be completed.
  const { body } = await complete();
  expect(body).toMatchObject({ reply: '好呀。', aiGenerated: true });
  // The same completion sent again returns the same body and adds no rows.
  expect((await complete()).body).toEqual(body);
  expect(await lines()).toHaveLength(2);
});

it('asks questions of the bank, and a model only for what the bank lacks', async () => {
  await start(model);
  const ask = (content: string, count = 2) =>
    call('POST', '/chat/generate-questions', { messages: [{ role: 'user', content }], count });
  const { questions, request } = await ask('再出两道心衰的题');
  // The topic is what remains without the words for the request and the count.
  expect(request.topic).toBe('心衰');
  expect(questions).toHaveLength(2);
  expect(questions[0]).toMatchObject({ sourceType: 'exam_question_pool', sourceQuestionId: expect.any(String) });
  expect(model).not.toHaveBeenCalled();

  const written = { question: '题干', options: ['甲', '乙'], answer: 1, explanation: '' };
  // Each one breaks one rule: `answer` counts from 0, so 2 points past two options; a question
  // needs more than one option; and options must differ.
  const faulty = [
    { ...written, answer: 2 },
    { ...written, options: ['甲'] },
    { ...written, options: ['甲', '甲'] },
  ];
  model.mockResolvedValue({ text: JSON.stringify({ questions: [...faulty, written] }), finishReason: 'stop' });
  // Three were asked for and four came, of which one holds up. The list just gets shorter, and the
  // empty explanation is accepted.
  expect((await ask('出一道霍乱弧菌的题', 3)).questions).toEqual([
    expect.objectContaining({ question: '题干', answer: 1, sourceType: 'ai_generated' }),
  ]);
});
