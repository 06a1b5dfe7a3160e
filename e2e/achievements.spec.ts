/*
 * Wears one achievement, replaces it with another and takes it off again from the home screen,
 * although the server's first answer is lost on the way. The same person makes the server calls
 * and opens both screens, so what the setup unlocks is what the page shows.
 */
import type { Route } from '@playwright/test';
import { expect, openScreen, test } from './app';

test('an achievement is worn, replaced and shown at home', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/pet/work/start', { jobId: 'chores' }, me);
  server.advance(11 * 60_000);
  await server.call('GET', '/pet', undefined, me);
  const { achievements } = await server.call('GET', '/achievements', undefined, me);
  const unlocked = achievements.filter((achievement: { unlocked: boolean }) => achievement.unlocked);

  await openScreen(page, server, '成就墙', undefined, me);
  await expect(page.getByText(`已解锁 ${unlocked.length} / ${achievements.length}`)).toBeVisible();
  async function wear(rarity: string, name: string) {
    await page.getByRole('button', { name: new RegExp(`^${rarity}，已解锁`, 'u') }).click();
    await page.getByRole('button', { name: new RegExp(`^${name}，`, 'u') }).click();
    await page.getByRole('button', { name: `佩戴${name}` }).click();
  }
  // The request still reaches the server; only its answer is dropped. With times: 1 a single
  // request is hit, and the first achievement must end up worn all the same.
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await page.route('**/achievements/showcase', loseAnswer, { times: 1 });
  const close = () => page.getByRole('button', { name: '关闭成就详情' }).last().click();
  await wear('普通', '第一份工钱');
  await expect(page.getByRole('button', { name: '取下第一份工钱' })).toBeVisible();
  await close();
  await wear('传说', '初澜同行者');
  await page.getByRole('button', { name: '更换', exact: true }).click();
  await expect(page.getByRole('button', { name: '取下初澜同行者' })).toBeVisible();
  await close();
  await openScreen(page, server, 'Tabs', undefined, me);
  await page.getByRole('button', { name: '当前佩戴成就：初澜同行者' }).click();
  await page.getByRole('button', { name: /^取下成就：/u }).click();
  await expect(page.getByText('0/1')).toBeVisible();
});
