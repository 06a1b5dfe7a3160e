/*
 * Checks that an outfit put on stays on after the page is reloaded, and that an outfit can be
 * saved as a picture. The first test goes through the buttons of the wardrobe, and the second
 * opens it with an outfit already chosen and measures the downloaded file.
 */
import sharp from 'sharp';
import { expect, openScreen, test } from './app';

test('an outfit is looked at, put on, and still worn after a restart', async ({ page, server }) => {
  await openScreen(page, server, '宠物');
  const wardrobe = page.getByRole('button', { name: '打开珀珀衣柜：装扮与色系' });
  await wardrobe.click();
  await page.getByRole('button', { name: '已解锁优先' }).click();
  await page.getByRole('button', { name: '预览奶黄初芽' }).click();
  await page.getByRole('button', { name: '预览开心动作' }).click();
  // Previewing changes nothing that is worn; this button does.
  await page.getByRole('button', { name: '换上奶黄初芽' }).click();
  await expect(page.getByRole('heading', { name: '换装完成' })).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(wardrobe).toBeVisible();

  // A reload drops what the page held in memory, so the outfit shown as worn afterwards must have
  // been stored.
  await page.reload();
  await wardrobe.click();
  await page.getByRole('button', { name: '预览奶黄初芽' }).click();
  await expect(page.getByRole('button', { name: '奶黄初芽已穿戴' })).toBeVisible();
});

test('an outfit of one’s own becomes a picture to share', async ({ page, server }) => {
  await openScreen(page, server, '珀珀衣柜', { previewSkinId: 'sprout' });
  await page.getByRole('button', { name: /^生成.*解锁分享卡$/u }).click();
  const saving = page.waitForEvent('download');
  await page.getByRole('button', { name: '保存到相册' }).click();
  const picture = await (await saving).path();
  const { width, height } = await sharp(picture).metadata();
  // Measured from the pixels of the saved file, not from its preview on the screen.
  expect([width, height]).toEqual([2160, 2700]);
  await expect(page.getByText('分享卡已保存到系统相册')).toBeVisible();
});
