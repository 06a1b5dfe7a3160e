/*
 * Runs two study sessions from the learning tab, one for what survives when its page is closed and
 * one for how soon the next question is drawn. Both enter through start. The exam test reads the
 * saved answers from the browser's database with keptAnswers and goes on in a second page of the
 * same context, which shares that storage. The other test slows the processor and records what the
 * first frame after a tap shows.
 */
import type { Page } from '@playwright/test';
import type { Person } from '../tools/appServer';
import { expect, openScreen, test } from './app';

/** From the learning tab into a session of its own page. */
async function start(page: Page, mode: string, begin: string, unit?: string) {
  await page.getByRole('button', { name: new RegExp(`^${mode}`, 'u') }).click();
  // Only the mock exam names a unit; without one this step is left out.
  if (unit) {
    await page.getByRole('button', { name: /^单元：/u }).click();
    await page.getByRole('radio', { name: new RegExp(`^${unit}`, 'u') }).click();
  }
  await page.getByRole('button', { name: begin }).click();
  await page.getByRole('button', { name: '已知晓，以后不再提示' }).click();
}
const next = (page: Page) => page.getByRole('button', { name: '下一题 ›' });
const place = (page: Page, text: string) => expect(page.getByText(text, { exact: true })).toBeVisible();

/** Whether the phone has kept the exam with so many answers. */
const keptAnswers = (page: Page, { id }: Person) =>
  page.evaluate(
    (key) =>
      new Promise<number>((resolve) => {
        // Gives 0 when nothing is stored under the key. The connection is closed after a read
        // because the test polls this, and one left open could hold up a change of the database's
        // version.
        const opened = indexedDB.open('norvane');
        opened.onsuccess = () => {
          const read = opened.result.transaction('values').objectStore('values').get(key);
          read.onsuccess = () => {
            opened.result.close();
            resolve(read.result ? Object.keys(JSON.parse(read.result).answers).length : 0);
          };
        };
      }),
    `exam_saved_state_${id}`,
  );

test('a mock exam outlives its page, closes its sections behind it and is graded by the server', async ({
  page,
  context,
  server,
}) => {
  const me = await server.me();
  await openScreen(page, server, '学习', undefined, me);
  await start(page, '模拟考场', '开始考试（20题）', '基础小卷');
  await place(page, '1/20');
  await expect(page.getByText(/^剩余 24:/u)).toBeVisible();
  await page.getByRole('radio').nth(1).click();
  await next(page).click();
  await page.getByRole('radio').nth(2).click();
  await page.getByRole('button', { name: '⚑ 标疑' }).click();

  await page.goBack();
  await expect(page.getByRole('dialog', { name: '考试进行中' })).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  // Nothing on the page tells when saving is done, so the page is closed only after both answers
  // are in the database; closed sooner, the next page could find fewer.
  await expect.poll(() => keptAnswers(page, me)).toBe(2);
  await page.close();

  const later = await context.newPage();
  await openScreen(later, server, '学习', undefined, me);
  await later.getByRole('button', { name: /^继续未完成的学习/u }).click();
  await place(later, '2/20');
  await expect(later.getByRole('radio').nth(2)).toBeChecked();
  await later.getByRole('button', { name: /^🗂️ 答题卡（2\/20 · 疑1）$/u }).click();
  await later.getByRole('button', { name: '第 5 题，未答' }).click();
  await place(later, '5/20');
  // Question 5 ends the first section: moving on asks for confirmation, and from question 6 there
  // is no way back.
  await next(later).click();
  await later.getByRole('button', { name: '确认进入' }).click();
  await place(later, '6/20');
  await expect(later.getByRole('button', { name: '‹ 上一题' })).toBeDisabled();

  await later.getByRole('button', { name: /答题卡/u }).click();
  await later.getByRole('button', { name: '交卷（2/20）' }).click();
  await expect(later.getByText('还有 18 题未作答，确定现在交卷吗？')).toBeVisible();
  await later.getByRole('button', { name: '确定交卷' }).click();
  // The options were picked by position, so how many of the two are right is left open.
  await expect(later.getByText(/^答对 \d\/2 题（已答）· 共 20 题$/u)).toBeVisible();
  // Once the exam is handed in, no saved answers may be left to resume.
  await expect.poll(() => keptAnswers(later, me)).toBe(0);
  await later.getByRole('button', { name: '返回' }).last().click();
  await expect(later.locator('html')).toHaveAttribute('data-route', '学习');
});

test('the next question stands in the first frame after the tap, on a slow phone too', async ({
  page,
  context,
  server,
}) => {
  await openScreen(page, server, '学习');
  // Each question comes with its explanation: nothing in a session is more to draw.
  await start(page, '考点背诵', '开始背诵');
  await place(page, '已刷 1 题');
  await page.evaluate(() => {
    const seen: string[] = [];
    Object.assign(globalThis, { seen });
    const look = () => seen.push(/已刷 \d+ 题/u.exec(document.body.textContent)?.[0] ?? '');
    // On its way down, so that a button can't keep it to itself. The frame is drawn once the app has dealt with the tap.
    document.addEventListener('click', () => requestAnimationFrame(look), true);
  });
  const device = await context.newCDPSession(page);
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  for (let question = 2; question <= 8; question++) {
    await next(page).click();
    await place(page, `已刷 ${question} 题`);
  }
  // Had a frame still shown the old question, its entry would repeat the count before it, for
  // example 已刷 2 题 for the tap that leads to question 3.
  expect(await page.evaluate(() => (globalThis as unknown as { seen: string[] }).seen)).toEqual(
    [2, 3, 4, 5, 6, 7, 8].map((question) => `已刷 ${question} 题`),
  );
});
