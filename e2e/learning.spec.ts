/*
 * Goes through the learning tab as a learner would: practice, the wrong book, knowledge cards, the
 * level and the import of a file. Where a test must know the right answer, it gets the questions
 * from the server and works out the option with the app's own correctAnswerIndexes. Daily totals
 * and lists are then read from the page, so what was answered in one place has to arrive in
 * another.
 */
import type { Page } from '@playwright/test';
import type { ExamQuestion } from '../src/contracts/examQuestion';
import { correctAnswerIndexes } from '../src/exam/answerSelection';
import { expect, openScreen, test } from './app';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();
/** Chooses an option and says how sure that was: only then is it judged. */
async function answer(page: Page, option: number) {
  await page.getByRole('radio').nth(option).click();
  await press(page, /^很确定/u);
}

test('a first practice: what to practise, questions with their explanations, and a record of it', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '学习');
  await press(page, /^日常刷题/u);
  await press(page, /^科目：/u);
  await page.getByRole('radio', { name: '生理学' }).click();
  await expect(page.getByText(/^当前范围可练 \d+ 题$/u)).toBeVisible();
  await press(page, '开始刷题');
  await press(page, '已知晓，以后不再提示');

  for (const place of [1, 2]) {
    await expect(page.getByText(`已刷 ${place} 题`, { exact: true })).toBeVisible();
    // The first option is taken whether it is right or not, so the check below accepts both
    // verdicts.
    await answer(page, 0);
    await expect(page.getByText(/^(?:✓ 正确！|💡 正确答案：.+)$/u)).toBeVisible();
    await expect(page.getByText('解析', { exact: false }).first()).toBeVisible();
    // Pressed only after the first question; the second is followed by 结束, which leaves two
    // answers in the record.
    if (place === 1) await press(page, '下一题 ›');
  }
  await press(page, '结束');
  await expect(page.getByText(/^本次已答 2 题/u)).toBeVisible();
  await press(page, '返回');
  await expect(page.getByText('今日 2 题')).toBeVisible();
  await expect(page.getByRole('button', { name: /^按当前范围开始练习/u })).toContainText(
    '日常刷题 · 临床执业医师 · 生理学',
  );

  // The next visit goes on from there with one press, and asks nothing.
  await page.reload();
  await press(page, /^按当前范围开始练习/u);
  // The number names the question on the screen, not those answered: it says 1 before anything is
  // chosen. A new session counts from the start, while the total for the day is kept.
  await expect(page.getByText('已刷 1 题', { exact: true })).toBeVisible();
});

test('the wrong book is empty once every question in it was answered right', async ({ page, server }) => {
  const me = await server.me();
  const wish = { examType: 'physician', subject: '内科学', questionType: 'A1', difficulty: 'medium', count: 2 };
  const { questions } = await server.call('POST', '/exam/questions', { ...wish, mode: 'daily' }, me);
  for (const question of questions as ExamQuestion[]) {
    const [right] = correctAnswerIndexes(question);
    const { id: questionId, subject, attemptId } = question;
    // Picks option 1 if option 0 is right, and option 0 otherwise, so the answer misses the right
    // one of a single-choice question. The attemptId handed out with the question goes back with
    // it.
    const wrong = { questionId, subject, attemptId, selectedAnswer: right === 0 ? 1 : 0, examType: 'physician' };
    const clientRequestId = `wrong-answer-to-${questionId}`;
    await server.call('POST', '/exam/answer/sync', { ...wrong, clientRequestId, mode: 'daily' }, me);
  }
  // The list is read before the page opens, and the loop below expects the questions to be shown
  // in exactly this order.
  const waiting: ExamQuestion[] = await server.call('GET', '/exam/wrong', undefined, me);

  await openScreen(page, server, '学习', undefined, me);
  await press(page, /^错题本/u);
  await expect(page.getByText('当前 2 道待巩固')).toBeVisible();
  await press(page, '重做当前错题');
  for (const [at, question] of waiting.entries()) {
    await expect(page.getByText(question.question)).toBeVisible();
    await answer(page, correctAnswerIndexes(question)[0]);
    await expect(page.getByText('✓ 正确！')).toBeVisible();
    // There are two questions, so only the first leads to another one; after the second the button
    // shows the result.
    await press(page, at === 0 ? '下一题 ›' : '查看结果');
  }
  await press(page, '回到错题本');
  await expect(page.getByText('暂时没有待巩固的错题')).toBeVisible();
  await press(page, '返回学习');
  // Two wrong answers sent through the server and two right ones given on the page make four for
  // the day.
  await expect(page.getByText('今日 4 题')).toBeVisible();
});

test('a knowledge card is found, recalled from memory, and leads back from the collection', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '学习');
  await press(page, /^知识卡片/u);
  await page.getByRole('textbox', { name: '搜索系统知识卡的考点或知识点' }).fill('吸烟');
  // The same locator serves twice: for the search result here, and at the end for the card that
  // the collection leads back to.
  const title = page.getByRole('heading', { name: '慢性阻塞性肺疾病' });
  await expect(title).toBeVisible();

  await press(page, '打开卡片工具');
  await press(page, '收藏');
  await press(page, '知道了');
  // The tools have to be opened again, since the notice about the collection came in between.
  await press(page, '打开卡片工具');
  await press(page, '回忆遮挡');
  await press(page, /^开始回忆 · 6 处$/u);
  await page.getByRole('button', { name: '被遮挡的内容，点按揭晓' }).first().click();
  await expect(page.getByText('已揭晓 1 / 6 · 点遮挡处核对答案')).toBeVisible();
  await press(page, '揭晓全部遮挡内容');
  // The rating promises two days, and the line below confirms that interval for the next meeting.
  await press(page, '有点模糊 · 2天后');
  await expect(page.getByText('约 2 天后再见')).toBeVisible();

  await openScreen(page, server, '收藏夹');
  await press(page, '查看来源');
  await expect(title).toBeVisible();
});

test('the profession is chosen once, and the level says how far it has come', async ({ page, server }) => {
  await openScreen(page, server, '我的职业');
  await press(page, /^职业：/u);
  await page.getByRole('radio', { name: '医师', exact: true }).click();
  await press(page, '保存职业');
  await expect(page.getByRole('button', { name: '已保存' })).toBeVisible();

  await openScreen(page, server, '学习');
  await press(page, /看等级怎么算$/u);
  // For a new account the starting level is also the current one, so a single picture carries both
  // descriptions.
  await expect(page.getByRole('img', { name: '规培新手，起始职称，当前职称' })).toBeVisible();
});

test('a file of one’s own becomes cards, each of them looked at before it counts', async ({ page, server }) => {
  const me = await server.me();
  // The consent is stored before the page opens, so the steps of the import below contain no
  // question about it.
  await server.call('POST', '/auth/consents/ai', { authorized: true }, me);
  await openScreen(page, server, '学习', undefined, me);
  await press(page, /^知识卡片/u);
  await page.getByRole('tab', { name: '我的导入' }).click();
  await press(page, '导入新文件');
  // The wait is set up before the press and awaited only afterwards. Awaiting it here would block,
  // as the chooser opens only through that press.
  const chooser = page.waitForEvent('filechooser');
  await press(page, '选择导入文件');
  // Three sentences, which become the three approved cards counted below.
  const notes =
    '心力衰竭是心脏结构或功能异常引起的临床综合征。左心衰竭表现为呼吸困难、咳粉红色泡沫样痰。利尿剂用于减轻容量负荷。';
  await (await chooser).setFiles({ name: '心衰笔记.txt', mimeType: 'text/plain', buffer: Buffer.from(notes) });
  await press(page, '开始上传');
  await expect(page.getByText(/^审核完成：通过 3/u)).toBeVisible();
  await page.getByRole('button', { name: '确认保留' }).first().click();
  await expect(page.getByRole('button', { name: '已加入我的知识卡' })).toBeVisible();

  await press(page, '返回内容列表');
  // Only the first card was confirmed, yet all three are still listed.
  await expect(page.getByRole('button', { name: /^打开/u })).toHaveCount(3);
  await press(page, /^打开利尿剂/u);
  await press(page, '查看背面');
  await expect(page.getByText('利尿剂用于减轻容量负荷。', { exact: true })).toBeVisible();
});
