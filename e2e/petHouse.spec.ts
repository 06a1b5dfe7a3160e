/*
 * Sends the pet to work by a server call, lets the time pass and checks its pay and then its title
 * on the house page. The coins shown must equal the server's balance.
 */
import { expect, openScreen, test } from './app';

const MINUTE = 60_000;

test('the pet comes home from work with its pay, and shows the title that it likes', async ({ page, server }) => {
  const me = await server.me();
  const { coins } = await server.call('GET', '/pet', undefined, me);
  const { jobs } = await server.call('GET', '/pet/catalog', undefined, me);
  await server.call('POST', '/pet/work/start', { jobId: jobs[0].id }, me);
  await openScreen(page, server, '珀珀小屋', undefined, me);
  await expect(page.getByText('正在打工')).toBeVisible();
  await expect(page.getByRole('timer')).toHaveText(/^剩余 \d+:\d\d$/u);

  // A minute past the end of the job. The page has a clock of its own, so it is set to the
  // server's new time before the reload.
  await server.advance(jobs[0].durationMs + MINUTE);
  await page.clock.setSystemTime(server.now());
  await page.reload();
  await expect(page.getByText('正在打工')).toBeHidden();
  // Its first day at work is an achievement, which pays as well.
  const { coins: now } = await server.call('GET', '/pet', undefined, me);
  expect(now).toBeGreaterThanOrEqual(coins + jobs[0].coinReward);
  await expect(page.getByRole('button', { name: `金币 ${now}，查看金币说明` })).toBeVisible();

  await page.getByRole('button', { name: '当前佩戴称号：限定纪念称号，点击管理' }).click();
  // Taking the title off must also change the name of the button that shows it.
  await page.getByRole('radio', { name: /^暂不佩戴/u }).click();
  await expect(page.getByRole('button', { name: '尚未佩戴限定称号，点击管理' })).toBeVisible();
});
