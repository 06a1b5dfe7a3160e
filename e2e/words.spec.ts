/*
 * Follows word study through daily cards, the forgetting curve, single exercises and mock papers.
 * `gradeWord` takes one card from its place in the round to its grade, and the tests string such
 * steps together while they cut the network, hold back requests or move a clock. The server's
 * clock decides which words are due; for the mock paper it is the page's own clock that is moved.
 * Most tests set the goal by a call before the screen opens, while the first sets it by hand.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

const HOUR = 60 * 60_000;
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

/**
 * Waiting for the place makes sure that the card before has gone. The match is exact because a
 * short place can be part of a longer one, as 1 / 1 is of 1 / 17.
 */
async function gradeWord(page: Page, place: string, answer: RegExp) {
  await expect(page.getByText(place, { exact: true })).toBeVisible();
  await press(page, '先看答案');
  await press(page, answer);
}

/** Four-level English, five new words a day. */
const goal = {
  targetKind: 'cet4',
  customLabel: null,
  pace: 'daily_words',
  dailyNewWords: 5,
  targetDate: null,
  wordbookId: null,
};

test('the words of a day are learned, some without a network, and come back on the next', async ({ page, server }) => {
  const me = await server.me();
  await openScreen(page, server, '刷卡学习', undefined, me);
  await press(page, '选一本词书开始');
  await page.getByRole('radio', { name: /^大学英语四级/u }).click();
  await page.getByRole('radio', { name: '自定义' }).click();
  await page.getByRole('textbox', { name: '自定义每日新词数量' }).fill('5');
  await press(page, '保存词书与目标');

  await press(page, '开始今日学习');
  await gradeWord(page, '1 / 5', /^记住了/u);
  await gradeWord(page, '2 / 5', /^没记住/u);
  await expect(page.getByText('3 / 5', { exact: true })).toBeVisible();
  // The third card is already on the screen when the network goes, so what follows tests grading
  // offline and not the loading of the round.
  await page.context().setOffline(true);
  await gradeWord(page, '3 / 5', /^记住了/u);
  await expect(page.getByText('已保存在本机，联网后自动同步')).toBeVisible();
  await gradeWord(page, '4 / 5', /^记住了/u);
  await expect(page.getByText('5 / 5', { exact: true })).toBeVisible();
  // The network has to be back before the reload, which fetches the page again. Four words were
  // graded by then, and the one not remembered counts as learned too.
  await page.context().setOffline(false);
  await page.reload();
  await expect(page.getByText('已学 4 / 320 词')).toBeVisible();

  // Of the five new words for the day four are done, which leaves a round of 1 / 1.
  await press(page, '开始今日学习');
  // A network that never answers holds up no word.
  await page.route(/\/recall$/u, () => undefined);
  await gradeWord(page, '1 / 1', /^有点模糊/u);
  await expect(page.getByText(/^记住 0 · 模糊 1 · 忘记 0/u)).toContainText('1 条自评待联网同步');
  await page.unroute(/\/recall$/u);
  await press(page, '再来一组');
  await expect(page.getByText('今天的新卡额度已经完成')).toBeVisible();
  await page.goBack();
  // The vague word counts here as the fifth, although its grade was still waiting to be sent when
  // the round ended.
  await expect(page.getByText('已学 5 / 320 词')).toBeVisible();

  // By then all but the word that was vague have come back.
  await server.advance(25 * HOUR);
  await openScreen(page, server, '刷卡学习', undefined, me);
  await expect(page.getByText('待复习 4 词')).toBeVisible();
  await press(page, '开始今日学习');
  // Four words due and a new day's five make nine, hence 1 / 9 on the next card.
  await expect(page.getByText('本组 4 张到期 · 5 张新卡')).toBeVisible();
  await gradeWord(page, '1 / 9', /^记住了/u);
});

test('a word is put away, comes back, and is reviewed from the forgetting curve', async ({ page, server }) => {
  const me = await server.me();
  await server.call('PUT', '/learning/wordbook-goal', goal, me);
  await openScreen(page, server, '刷卡学习', undefined, me);
  await press(page, '开始今日学习');
  await gradeWord(page, '1 / 5', /^记住了/u);
  await expect(page.getByText('2 / 5', { exact: true })).toBeVisible();
  // The delay is the time between pressing and letting go: 600 ms, long enough to be taken as a
  // long press and not a tap.
  await page.getByRole('button', { name: /长按处理这张到期卡/u }).click({ delay: 600 });
  await press(page, /^归档/u);
  await press(page, '知道了');
  // The archived word leaves the round, so the total falls from 5 to 4 while the place stays at 2.
  await expect(page.getByText('2 / 4', { exact: true })).toBeVisible();
  await page.goBack();

  await press(page, '管理已归档与最近删除的单词卡');
  await press(page, /^放回复习/u);
  await press(page, '知道了');
  await expect(page.getByText('还没有归档的单词卡。')).toBeVisible();

  await server.advance(25 * HOUR);
  await openScreen(page, server, '遗忘曲线', undefined, me);
  await press(page, /^背单词/u);
  await expect(page.getByRole('heading', { name: '到期单词复习' })).toBeVisible();
  // The two are the word that was remembered and the one put back from the archive.
  await gradeWord(page, '1 / 2', /^记住了/u);
  await gradeWord(page, '2 / 2', /^记住了/u);
  await expect(page.getByText('这一轮结束')).toBeVisible();
});

test('questions are answered, and a paper survives a reload and ends by itself', async ({ page, server }) => {
  const me = await server.me();
  await server.call('PUT', '/learning/wordbook-goal', goal, me);
  await openScreen(page, server, '刷卡学习', undefined, me);
  await page.getByRole('tab', { name: '专项练习' }).click();
  await press(page, /^看词选义/u);
  await page.getByRole('radio').first().click();
  await press(page, '确认答案');
  // The first option may be right or wrong, so either heading will do. What matters is that the
  // answer gets judged.
  await expect(page.getByText(/^(答对啦|一起看一下)$/u)).toBeVisible();
  await page.goBack();
  await press(page, /^完形填空/u);
  await page.getByRole('radio').first().click();
  await press(page, '提交答案');
  await expect(page.getByText(/^(答对啦|一起看解析)$/u)).toBeVisible();
  await page.goBack();

  await page.getByRole('tab', { name: '模拟考试' }).click();
  await press(page, '开始模拟考试');
  await page.getByRole('radio').first().click();
  await press(page, '下一题');
  await expect(page.getByText('第 2 / 17 题')).toBeVisible();
  await page.getByRole('radio').nth(2).click();
  await expect(page.getByText('已答 2/17')).toBeVisible();

  // The tab has to be chosen again after a reload, but the paper opens at question 2 with its
  // third option, index 2, still checked.
  await page.reload();
  await page.getByRole('tab', { name: '模拟考试' }).click();
  await press(page, /^继续上次模拟考/u);
  await expect(page.getByText('第 2 / 17 题')).toBeVisible();
  await expect(page.getByRole('radio').nth(2)).toBeChecked();
  // `setSystemTime` changes what the page reads as the present without running its timers ahead.
  // The paper therefore has to notice by the clock that its time is up, and it ends with the two
  // answers given, with nothing pressed.
  await page.clock.setSystemTime(server.now() + 25 * 60_000);
  await expect(page.getByRole('heading', { name: '模拟考成绩' })).toBeVisible();
  await expect(page.getByText(/作答 2 题$/u)).toBeVisible();
  await press(page, '返回单词学习');
  await expect(page.getByRole('button', { name: '开始模拟考试' })).toBeVisible();
});

test('a paper that is gone back to while another is prepared is not replaced', async ({ page, server }) => {
  const me = await server.me();
  await server.call('PUT', '/learning/wordbook-goal', goal, me);
  await openScreen(page, server, '刷卡学习', undefined, me);
  await page.getByRole('tab', { name: '模拟考试' }).click();
  await press(page, '开始模拟考试');
  await page.getByRole('radio').first().click();
  await expect(page.getByText('已答 1/17')).toBeVisible();
  await page.goBack();

  // The empty function is a placeholder. A promise runs its executor at once, so `release` is the
  // real resolver before the route is set up.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Requests for a new paper wait here until `release` is called, which leaves time to go back to
  // the old one. Once `held` is resolved, later requests pass straight through.
  await page.route(/\/learning\/quizzes\//u, async (route) => {
    await held;
    await route.continue();
  });
  await press(page, '重新准备一套试卷');
  await press(page, '准备新试卷');
  await press(page, /^继续上次模拟考/u);
  // Waiting requests go on only after the current code has yielded. The wait on the next line is
  // therefore in place before the response can arrive, so nothing should be awaited between the
  // two.
  release();
  await page.waitForResponse(/kind=reading/u);
  await page.goBack();
  // The button being usable again shows that the preparation is over. The old paper must still be
  // there with its one answer.
  await expect(page.getByRole('button', { name: '重新准备一套试卷' })).toBeEnabled();
  await expect(page.getByText(/已答 1\/17 题/u)).toBeVisible();
});
