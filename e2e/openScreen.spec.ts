/*
 * Checks that a page opened directly receives its parameters, here the section that picks a tab,
 * and that going back from it leads to the home tab.
 */
import { expect, openScreen, test } from './app';

test('any page opens by its name with parameters, above the home tab', async ({ page, server }) => {
  await openScreen(page, server, '珀珀衣柜', { section: 'themes' });
  await expect(page.getByRole('tab', { name: '色系主题' })).toHaveAttribute('aria-selected', 'true');
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByRole('button', { name: '摸摸珀珀的头' })).toBeVisible();
});
