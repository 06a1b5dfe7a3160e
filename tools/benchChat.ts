/*
 * Puts thousands of messages into the chat, then measures how soon the last reply is in sight and
 * how long typed letters take to reach a frame. The server's answer is fetched but held back until
 * the page has settled without it; `arrive` then lets it through, so the server's own time stays
 * out of the figure.
 */
import type { Page } from '@playwright/test';
import { tab } from '../e2e/app';
import type { AppServer } from './appServer';

const TURNS = 2500;

/** A talk of years, put in behind the server's back. The last reply begins with "第 2500 答". */
export const longTalk = `
  WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${TURNS})
  INSERT INTO chat_turns (id, user_id, hash, question, asked_at, reply, replied_at, is_crisis, answer)
  SELECT 'old' || i || users.id, users.id, 'hash' || i, '第 ' || i || ' 问', 1750000000000 + i * 60000,
    '第 ' || i || ' 答：' || substr('先把今天最难的一张卡片看完，其余的慢慢来。先利尿，再扩血管，再看电解质。', 1, 5 + i % 30),
    1750000001000 + i * 60000, 0, '{}'
  FROM n, users`;

/** How long the chat takes from the arrival of a long history to its end in sight, and each letter that is typed below it. */
export async function timeLongTalk(page: Page, server: AppServer) {
  server.edit(longTalk);
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  await page.route(/\/chat\/messages$/u, async (route) => {
    const response = await route.fetch();
    await arrival;
    await route.fulfill({ response });
  });
  await page.reload();
  await tab(page, '聊天').evaluate((element: HTMLElement) => element.click());
  await page.getByText('你好呀，找我聊聊吧。').waitFor();
  await page.waitForTimeout(2000);

  const shown = page.waitForFunction(
    (last) => {
      const reply = [...document.querySelectorAll('[dir=auto]')].find((text) => text.textContent?.startsWith(last));
      const { top = 0, bottom = 0 } = reply?.getBoundingClientRect() ?? {};
      // The reply must lie wholly inside the window. While it is missing, both edges are 0 and
      // `top > 0` fails.
      const isShown = top > 0 && bottom < innerHeight && reply?.checkVisibility({ opacityProperty: true });
      // Zero keeps the polling going; a time ends it and becomes the result.
      return isShown ? performance.now() : 0;
    },
    `第 ${TURNS} 答`,
    { polling: 'raf' },
  );
  arrive();
  const shownAt = Number(await (await shown).jsonValue());
  // Read from the page's own clock, as `shownAt` is, so that the two can be subtracted.
  const arrivedAt = await page.evaluate(() => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    return requests.findLast(({ name }) => name.endsWith('/chat/messages'))?.responseEnd ?? 0;
  });

  await page.waitForTimeout(1000);
  await page.getByRole('textbox', { name: '聊天输入框' }).focus();
  const letters: number[] = [];
  for (let typed = 0; typed < 20; typed++) {
    const from = await page.evaluate(() => performance.now());
    await page.keyboard.insertText('记');
    // The callback receives the time of its frame, on the same clock as `from`.
    letters.push((await page.evaluate(() => new Promise<number>((resolve) => requestAnimationFrame(resolve)))) - from);
  }
  // A turn is a question and a reply, so 2500 turns make 5000 messages.
  return { messages: 2 * TURNS, shownMs: shownAt - arrivedAt, letters };
}
