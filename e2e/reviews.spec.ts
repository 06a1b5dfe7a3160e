/*
 * Drives two review journeys in a browser, taking some steps by taps and others by direct server
 * calls. Both routes act for the same `me`, so what a call changes is looked for on the screen
 * opened after it. Cards and questions fall due because the server's clock is moved forward, not
 * because the test waits.
 */
import type { Page } from '@playwright/test';
import { TEST_KEYS } from '../server/ai/testProvider';
import { bankQuestions } from '../server/exam/questionBank';
import { expect, openScreen, test } from './app';

const HOUR = 60 * 60_000;
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

test('cards are made of a wish, learned, met again on the next day, and let go', async ({ page, server }) => {
  // The server's own test provider stands in for a model.
  await server.kill();
  // The new process is pointed at a provider under its own address, so that address has to be the
  // same before the kill and after the start.
  await server.start({
    OPENAI_BASE_URL: `${server.address}/test-provider/deepseek`,
    OPENAI_API_KEY: TEST_KEYS[0].key,
    OPENAI_MODEL: 'deepseek-chat',
  });
  const me = await server.me();
  await server.call('POST', '/auth/consents/ai', { authorized: true }, me);

  await openScreen(page, server, '记忆卡', undefined, me);
  await press(page, '生成新记忆卡');
  await page.getByRole('textbox', { name: '想背点什么？' }).fill('抗生素的分类');
  await press(page, '开始生成');
  // The counter is awaited before each tap, so card 0 must show 1 / 3 first. Without that a tap
  // could land on the card just graded.
  for (let card = 0; card < 3; card++) {
    await expect(page.getByText(`${card + 1} / 3`)).toBeVisible();
    await press(page, '想好了，看答案');
    await press(page, /记住了/u);
  }
  await expect(page.getByText('记住 3 · 模糊 0 · 忘记 0')).toBeVisible();
  await press(page, '休息一下');
  await expect(page.getByText('今天没有到期卡')).toBeVisible();

  await server.advance(25 * HOUR);
  await openScreen(page, server, '遗忘曲线', undefined, me);
  await expect(page.getByRole('heading', { name: '还有 3 项到期' })).toBeVisible();
  const [deck] = (await server.call('GET', '/memory-cards/decks', undefined, me)).decks;
  await server.call('POST', `/memory-cards/decks/${deck.id}/archive`, {}, me);
  await openScreen(page, server, '记忆卡', undefined, me);
  await expect(page.getByText('今天没有到期卡')).toBeVisible();
  await press(page, '归档与删除');
  await press(page, '恢复');
  // Asks that the text be in the page, not that it can be seen.
  await expect(page.getByText('今天先复习 3 张')).toBeAttached();
});

test('a wrong question comes back until it is mastered', async ({ page, server }) => {
  const me = await server.me();
  const [question] = bankQuestions;
  // The remainder keeps the chosen index in range and different from the right one: with four
  // options and answer 3, (3 + 1) % 4 gives 0.
  const answer = {
    clientRequestId: 'practice-answer-once',
    questionId: question.id,
    selectedAnswer: (question.answer + 1) % question.options.length,
    examType: 'physician',
    subject: question.subject,
    mode: 'daily',
  };
  await server.call('POST', '/exam/answer/sync', answer, me);
  // A round ends with nothing left due, so it is the moved clock that brings the question back in
  // the next one. The screen is opened after the clock moves, to load what is due by then.
  for (const hours of [2, 25, 49]) {
    await server.advance(hours * HOUR);
    await openScreen(page, server, '错题记忆复习', undefined, me);
    await page.getByText(question.options[question.answer]).click();
    await expect(page.getByText('答对了，记忆正在变稳。')).toBeVisible();
    await press(page, /^记住了/u);
    await expect(page.getByText('今天到期的复习已全部完成')).toBeVisible();
  }
  await press(page, '回看上一题');
  await expect(page.getByText('已进入低频巩固，约 30 天后再复查').first()).toBeVisible();
  expect(await server.call('GET', '/exam/wrong', undefined, me)).toEqual([]);
});
