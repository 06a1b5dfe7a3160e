/*
 * Plays two mini games through the page and compares the outcome with what the server holds for
 * the same account. The first test loses the answer to a finished round and checks that the coins
 * are still paid once. The second meets the refusal while the pet rests, then lets a timed game
 * run out.
 */
import { expect, openScreen, test } from './app';

test('a round is played from start to reward, paid once although its answer was lost', async ({ page, server }) => {
  const me = await server.me();
  const coins = async () => (await server.call('GET', '/pet', undefined, me)).coins;
  const before = await coins();
  let lost = 0;
  // The first finish request does reach the server, but its answer is dropped; from the second on,
  // answers are passed through. The server therefore sees the same round finished more than once.
  await page.route('**/games/judge/finish', async (route) => {
    const answer = await route.fetch();
    if (lost++ > 0) return route.fulfill({ response: answer });
    return route.abort();
  });
  await openScreen(page, server, '小游戏中心', undefined, me);
  await page.getByRole('button', { name: '开始七秒判断' }).click();
  for (let question = 1; question <= 10; question++) {
    await expect(page.getByText(`${question} / 10`)).toBeVisible();
    await page.getByRole('button', { name: '✓ 对' }).click();
    await page.getByRole('button', { name: question < 10 ? '下一题' : '查看结果' }).click();
  }
  // Requests that are lost are sent again by themselves; the button is for those that stay lost.
  const again = page.getByRole('button', { name: '再试一次' });
  const settled = page.getByRole('heading', { name: '七秒判断 · 结算' });
  // Either outcome is fine here: the page may have recovered by itself, or it may offer the
  // button.
  await expect(again.or(settled)).toBeVisible();
  if (await again.isVisible()) await again.click();
  await expect(settled).toBeVisible();
  // The label reads like 金币 +12; its first four characters are 金, 币, a space and the plus sign, so
  // slice(4) leaves 12.
  const earned = Number((await page.getByLabel(/^金币 \+/u).getAttribute('aria-label'))?.slice(4));
  expect(await coins()).toBe(before + earned);
  await page.getByRole('button', { name: '返回' }).last().click();
  await expect(page.getByText(/^今日奖励进度 1\/6/u)).toBeVisible();
});

test('a tired pet is sent to rest, and the catching game ends with its time', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/pet/rest/start', {}, me);
  await openScreen(page, server, '小游戏', { gameId: 'judge', gameName: '七秒判断' }, me);
  const dialog = page.getByRole('dialog', { name: '先照顾一下珀珀' });
  await dialog.getByRole('button', { name: '取消' }).click();
  await expect(page.getByRole('button', { name: '查看当前活动' })).toBeVisible();
  await server.call('POST', '/pet/rest/stop', {}, me);

  await openScreen(page, server, '小游戏', { gameId: 'catch', gameName: '接住好运' }, me);
  await page.getByRole('button', { name: '😌 放松模式' }).click();
  await expect(page.getByLabel('游戏区，左右移动珀珀')).toBeFocused();
  await page.keyboard.press('ArrowLeft');
  // The game is played in real time, hence the long timeout.
  await expect(page.getByRole('heading', { name: '接住好运 · 结算' })).toBeVisible({ timeout: 90_000 });
});
