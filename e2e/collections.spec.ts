/*
 * Puts two items into the collection through the server, then follows one of them through the
 * page: searched for, opened, saved as a note and traced back to where it came from. The note is
 * checked on the server too, not just by the message on the page.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('what was collected is found again, read, kept as a note, and leads back', async ({ page, server }) => {
  const me = await server.me();
  const collect = (item: object) => server.call('POST', '/collections', item, me);
  await collect({
    kind: 'knowledge_node',
    sourceType: 'knowledge_tree_node',
    sourceId: 'kidney:loop',
    title: '髓袢',
    summary: '升支粗段 · 降支细段',
    detail: '升支粗段：呋塞米在这里起效\n降支细段',
    route: '知识树',
    routeParams: { treeId: 'kidney', nodeId: 'loop' },
  });
  await collect({
    kind: 'question',
    sourceType: 'exam_question',
    sourceId: 'q1',
    title: '保钾的是哪一种',
    summary: '',
  });

  await openScreen(page, server, '收藏夹');
  await expect(page.getByText('共 2 条 · 1 道题')).toBeVisible();
  // The word stands only in the detail of the first item, not in its title or summary, so the
  // count drops from 2 to 1 only if the search reads the full text.
  await page.getByRole('textbox', { name: '搜索聊天、题目或知识点' }).fill('呋塞米');
  await page.keyboard.press('Enter');
  await expect(page.getByText('共 1 条')).toBeVisible();
  await press(page, '阅读全文：髓袢');
  const reader = page.getByRole('dialog', { name: '髓袢' });
  await expect(reader.getByText('升支粗段：呋塞米在这里起效')).toBeVisible();
  await reader.getByRole('button', { name: '存到笔记' }).click();
  await press(page, '保存到笔记');
  await expect(page.getByRole('heading', { name: '已保存到珀珀笔记' })).toBeVisible();
  await press(page, '知道了');
  const { notes } = await server.call('GET', '/notes/v2', undefined, me);
  expect(notes).toMatchObject([{ title: '髓袢', source: 'study_save' }]);

  await press(page, '查看来源');
  await expect(page.locator('html')).toHaveAttribute('data-route', '知识树');
});
