import type { Page } from '@playwright/test';
import { tab } from '../e2e/app';
import type { AppServer } from './appServer';

const PLANS = 2000;

/** Hourly plans around now, put in behind the server's back: it answers each new plan with the whole list. */
const longList = (now: number) => `
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${PLANS})
  INSERT INTO tasks (id, user_id, description, due_at, repeat, category, reminder_delivery, created_at)
  SELECT 'bench' || i, users.id, '复习第 ' || i || ' 章', ${now} + (i - 300) * 3600000, 'none', 'manual_task', 'none', i
  FROM n, users`;

/** How long the plan tab takes from the arrival of a long list to its rows, and each frame while it scrolls past them. */
export async function timeLongList(page: Page, server: AppServer) {
  server.edit(longList(server.now()));
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  await page.route(/\/tasks$/u, async (route) => {
    const response = await route.fetch();
    await arrival;
    await route.fulfill({ response });
  });
  await page.reload();
  await tab(page, '计划').evaluate((element: HTMLElement) => element.click());
  await page.getByRole('heading', { name: '计划日历', includeHidden: true }).waitFor({ state: 'attached' });
  // The empty page has come to rest.
  await page.waitForTimeout(1000);

  const rows = page.waitForFunction(() => document.querySelector('[role=checkbox]') !== null, null, { polling: 'raf' });
  const start = performance.now();
  arrive();
  await rows;
  const shownMs = performance.now() - start;

  await page.waitForTimeout(1000);
  const frames = await page.evaluate(async () => {
    let list = document.querySelector('[role=checkbox]')?.parentElement;
    while (list && list.scrollHeight <= list.clientHeight + 1) list = list.parentElement;
    const times: number[] = [];
    let last = performance.now();
    for (let frame = 0; frame < 150; frame++) {
      if (list) list.scrollTop += 60;
      last = await new Promise<number>((resolve) => {
        requestAnimationFrame((now) => {
          times.push(now - last);
          resolve(now);
        });
      });
    }
    return times.slice(1);
  });
  return { plans: PLANS, shownMs, frames };
}
