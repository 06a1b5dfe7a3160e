/*
 * Checks two ways in which a person's records leave the app: the export as a downloaded file, and
 * a feedback sent with the app's own log. Both tests act through the screens and then compare with
 * what the server holds, the first by parsing the file, the second by calling the export itself.
 */
import { readFile } from 'node:fs/promises';
import { expect, openScreen, test } from './app';

test('the copy of my data is a file with all that I wrote', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/tasks', { description: '复习心电图' }, me);
  await openScreen(page, server, '设置', { section: 'data-export' });
  // The wait starts before the click, since a download that began earlier would be missed.
  const downloaded = page.waitForEvent('download');
  await page.getByRole('button', { name: '导出我的数据' }).click();
  const download = await downloaded;
  expect(download.suggestedFilename()).toBe('norvane-my-data-export.json');
  const { account, records } = JSON.parse(await readFile(await download.path(), 'utf8'));
  expect(account).toMatchObject({ id: me.id, display_name: '小满' });
  expect(records.tasks).toContainEqual(expect.objectContaining({ description: '复习心电图' }));
});

test('a feedback arrives with what the app recorded, and names its ticket', async ({ page, server }) => {
  await openScreen(page, server, '我的数据与隐私');
  await page.getByRole('button', { name: '仍有疑问或发现问题' }).click();
  await page.getByRole('button', { name: '提交反馈' }).click();
  await expect(page.getByText('请先填写问题描述或建议内容。')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();

  await page.getByRole('radio', { name: '功能建议' }).click();
  // The blanks at both ends must be gone from the stored record below.
  await page.getByRole('textbox', { name: '描述' }).fill('  想要夜间模式  ');
  await page.getByRole('button', { name: '提交反馈' }).click();
  await expect(page.getByRole('heading', { name: '反馈已提交' })).toBeVisible();
  await expect(page.getByText('工单号：CY-000001')).toBeVisible();
  await page.getByRole('button', { name: '好', exact: true }).click();
  await expect(page.getByRole('heading', { name: '我的数据与隐私' })).toBeVisible();

  const { records } = await server.call('GET', '/me/export', undefined, await server.me());
  expect(records.feedback).toMatchObject([{ category: 'suggestion', description: '想要夜间模式', platform: 'web' }]);
  // The s flag lets the dots run across line breaks, so the submit entry only has to stand
  // somewhere between the two headings.
  expect(records.feedback[0].logs).toMatch(/【请求与操作】.*feedback_submit.*【流畅度】/su);
});
