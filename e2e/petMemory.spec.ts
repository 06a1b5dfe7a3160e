/*
 * Covers the pet's memories, from a suggestion to confirming, pinning, editing and deleting, and
 * its quick replies to a tap. The first test plants a suggestion by a server call, works through
 * the memory page and finally asks the server what is left; the second one watches the requests
 * that the page sends.
 */
import { expect, openScreen, test } from './app';

test('what the pet noticed becomes a memory once it is confirmed, and is then pinned, changed and forgotten', async ({
  page,
  server,
}) => {
  const me = await server.me();
  const said = (content: string) => ({ role: 'user', content });
  await server.call('POST', '/memory/summarize', { recentMessages: [said('我的生日是5月20日')] }, me);
  await openScreen(page, server, '记忆');
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await press('确认记住');
  await expect(page.getByText('已经记住 · 1')).toBeVisible();
  await expect(page.getByText('待你确认 · 1')).toHaveCount(0);
  await press('置顶');
  await expect(page.getByRole('heading', { name: '置顶' })).toBeVisible();

  await page.getByRole('textbox', { name: '写一条想让珀珀记住的事' }).fill('复习时喜欢先看框架');
  await press('添加');
  await expect(page.getByText('已经记住 · 2')).toBeVisible();
  // The last entry is the one just added, as the pinned one stands above it. The deletion below
  // relies on the same order.
  await page.getByRole('button', { name: '编辑' }).last().click();
  await page.getByRole('textbox', { name: '记忆内容' }).fill('复习时喜欢先看病例');
  await press('保存');
  await expect(page.getByText('复习时喜欢先看病例')).toBeVisible();
  await page.getByRole('button', { name: '删除' }).last().click();
  await page.getByRole('dialog').getByRole('button', { name: '删除', exact: true }).click();
  await expect(page.getByText('已经记住 · 1')).toBeVisible();
  const memories = await server.call('GET', '/memory', undefined, me);
  // Exactly one memory may remain, and its pin shows that the edit and the deletion hit the other
  // one.
  expect(memories).toEqual([expect.objectContaining({ pinned: true })]);
});

test('a tap asks the pet, and the next one gets another answer', async ({ page, server }) => {
  await openScreen(page, server, '快捷互动');
  const variants: number[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/companion/respond')) variants.push(request.postDataJSON().variant);
  });
  const encourage = page.getByRole('button', { name: '给我一点鼓励' });
  await page.getByRole('tab', { name: '状态陪伴' }).click();
  for (let taps = 1; taps <= 2; taps++) {
    await encourage.click();
    // The words stand once on the button and once more for each tap: 2 after the first, 3 after
    // the second.
    await expect(page.getByText('给我一点鼓励', { exact: true })).toHaveCount(taps + 1);
    // Waits for the reply to finish before the next tap.
    await expect(encourage).toBeEnabled();
  }
  // The number sent grows with each tap, which is how the page asks for a different answer.
  expect(variants).toEqual([0, 1]);
});
