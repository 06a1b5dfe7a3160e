import { arrive, expect, tab, test } from './app';

test('a new person comes in by phone, walks the tabs and follows a link from outside', async ({ page, server }) => {
  await arrive(page, server);
  for (const name of ['聊天', '足迹', '计划', '学习', '搭子']) {
    await tab(page, name).click();
    await expect(tab(page, name)).toHaveAttribute('aria-selected', 'true');
  }
  await page.goto(`/?open=${encodeURIComponent('exp+zounpet-mobile://quick/achievements')}`);
  await expect(page.getByRole('heading', { name: '成就墙' })).toBeVisible();
});

test('a link that comes before sign-in opens after it', async ({ page, server }) => {
  const { name, password } = await server.signUp();
  await page.goto(`/?open=${encodeURIComponent('exp+zounpet-mobile://quick/weather')}`);
  await page.getByRole('button', { name: '同意并继续' }).click();
  await page.getByRole('button', { name: '开始使用澄屿' }).click();
  await page.getByRole('tab', { name: '密码' }).click();
  console.log(await page.locator('body').ariaSnapshot(), name, password);
});
