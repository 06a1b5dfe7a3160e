/*
 * Takes a Word file through the making of questions, an answer whose reply is lost and a further
 * batch, then archives, restores and deletes study content. Screens are driven by taps, while
 * direct calls prepare data and check what the server holds in the end. Both tests pass one `me`
 * to the calls and the screens, so the two see the same account.
 */
import { word } from '../server/documents/testFiles';
import { bankQuestions } from '../server/exam/questionBank';
import { expect, openScreen, test } from './app';

/**
 * The last line carries a phone number, which is what sets off the privacy notice. The test later
 * removes that sentence by its exact words, so the two must be changed together.
 */
const NOTES = [
  '心力衰竭是心脏结构或功能异常引起的临床综合征。',
  '左心衰竭表现为呼吸困难、咳粉红色泡沫样痰。',
  '右心衰竭表现为下肢水肿、颈静脉怒张。',
  '利尿剂用于减轻容量负荷。',
  '地高辛用于控制心房颤动时的心室率。',
  '急性左心衰竭常见于急性心肌梗死之后。联系电话 13812345678。',
];

test('a Word file becomes questions, which are answered once, on any device, and taken further', async ({
  page,
  server,
}) => {
  const me = await server.me();
  await openScreen(page, server, '资料学习包', undefined, me);
  await page.getByRole('button', { name: '创建第一份' }).click();
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '选择文档' }).click();
  const buffer = word(NOTES.map((line) => `<w:p><w:r><w:t>${line}</w:t></w:r></w:p>`).join(''));
  // The pack takes its name from the file without the extension, so 心衰笔记.docx becomes 心衰笔记.
  await (await choosing).setFiles({ name: '心衰笔记.docx', mimeType: '', buffer });
  await expect(page.getByText('发现可能的隐私信息')).toBeVisible();
  await expect(page.getByRole('textbox', { name: '学习包名称' })).toHaveValue('心衰笔记');
  const material = page.getByRole('textbox', { name: '学习资料' });
  // The text is read back from the box and only the sentence with the number is cut, so the rest
  // stays as it was extracted from the document.
  await material.fill((await material.inputValue()).replace('联系电话 13812345678。', ''));
  await page.getByRole('button', { name: '检查隐私与可用文字' }).click();
  await expect(page.getByText('文字检查通过')).toBeVisible();
  await page.getByRole('radio', { name: /^5 题/u }).click();
  await page.getByRole('checkbox', { name: /^我有权使用/u }).click();
  await page.getByRole('checkbox', { name: /^我已检查/u }).click();
  await page.getByRole('button', { name: '确认并开始整理' }).click();

  // Either kind of question may come first, so the pattern accepts both and the first match is
  // opened.
  await page
    .getByRole('button', { name: /(?:单选|判断)题$/u })
    .first()
    .click();
  await page.getByRole('radio').first().click();
  await page.getByRole('button', { name: '确认答案' }).click();
  // The answer arrives, and its reply is lost.
  await page.route('**/answers', async (route) => {
    // `fetch` waits until the server has replied, so the answer is stored before the page is shown
    // a broken connection.
    await route.fetch();
    await route.abort();
  });
  await page.getByRole('button', { name: '大概会' }).click();
  await page.getByRole('button', { name: '知道了' }).click();
  // Must come before the second attempt, or that reply would be lost too.
  await page.unroute('**/answers');
  // Another option and another degree of sureness are sent for the same question. The first answer
  // stands: the first option is still checked and 大概会 is still shown.
  await page.getByRole('radio').nth(1).click();
  await page.getByRole('button', { name: '很确定' }).click();
  await expect(page.getByText('把握程度：大概会')).toBeVisible();
  await expect(page.getByRole('radio').first()).toBeChecked();

  const [pack] = (await server.call('GET', '/personal-study-packs', undefined, me)).packs;
  const second = await page.context().newPage();
  await openScreen(second, server, '资料学习包', { packId: pack.id }, me);
  // The 5 is the number of questions chosen above, and the 1 is the answer sent twice but counted
  // once.
  await expect(second.getByText(/已答 1\/5/u)).toBeVisible();
  await second.close();

  await page.getByRole('button', { name: '关闭', exact: true }).click();
  await expect(page.getByText(/已答 1\/5/u)).toBeVisible();

  await page.getByRole('button', { name: '复习计划' }).click();
  await page.getByRole('button', { name: '知道了' }).click();
  await page.getByRole('button', { name: '继续出题' }).click();
  await page.getByRole('dialog').getByRole('radio', { name: /^5 题/u }).click();
  await page.getByRole('button', { name: '生成续练批次' }).click();
  await expect(page.getByRole('heading', { name: '心衰笔记 · 续练' })).toBeVisible();
  const tasks = await server.call('GET', '/tasks', undefined, me);
  // A task may come without a link, and the empty default keeps `includes` from failing on it. One
  // task for the packs is expected even after a second batch.
  expect(tasks.filter(({ link = '' }: { link?: string }) => link.includes('personal-study-pack'))).toHaveLength(1);
});

test('what was put away comes back, or goes for good', async ({ page, server }) => {
  const me = await server.me();
  const [question] = bankQuestions;
  // Adding one and taking the remainder always misses the right option: with four options, answer
  // 1 gives 2 and answer 3 gives 0.
  const answer = { questionId: question.id, selectedAnswer: (question.answer + 1) % question.options.length };
  const about = {
    clientRequestId: 'practice-answer-once',
    examType: 'physician',
    subject: question.subject,
    mode: 'daily',
  };
  // The question has to be answered wrongly first, so that there is a review to archive.
  await server.call('POST', '/exam/answer/sync', { ...answer, ...about }, me);
  await server.call('POST', '/exam/review/status', { questionId: question.id, status: 'archived' }, me);
  // No call here makes a deck, so the account must already have one by now.
  const [deck] = (await server.call('GET', '/memory-cards/decks', undefined, me)).decks;
  await server.call('POST', `/memory-cards/decks/${deck.id}/archive`, {}, me);

  await openScreen(page, server, '个人学习内容', undefined, me);
  await page.getByRole('button', { name: `恢复：${deck.title}` }).click();
  await expect(page.getByText(deck.title)).toBeHidden();
  // Used in both tabs, since it is looked up anew at each click. It has to match a single button,
  // which is why the deck is restored first and the question alone is left.
  const remove = page.getByRole('button', { name: /^删除：/u });
  await remove.click();
  await page.getByRole('button', { name: '移到最近删除' }).click();
  await expect(page.getByText('没有已归档内容')).toBeVisible();
  await page.getByRole('tab', { name: '最近删除' }).click();
  await expect(page.getByText(/还可恢复约 30 天/u)).toBeVisible();
  // The first removal only moved the question to the recently deleted. This one, from that tab, is
  // final.
  await remove.click();
  await page.getByRole('button', { name: '永久删除' }).click();
  await expect(page.getByText('最近删除是空的')).toBeVisible();
  // The restored deck has to outlive the deletion of the question beside it.
  const { decks } = await server.call('GET', '/memory-cards/decks', undefined, me);
  expect(decks.map(({ id }: { id: string }) => id)).toContain(deck.id);
});
