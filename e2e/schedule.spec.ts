/*
 * Builds a week in the calendar under a fixed clock, cancels one lesson, then imports a foreign
 * calendar and the app's own export. The clock has to be set before the screen opens, since the
 * expected dates follow from it. The steps build on one another: the last import counts as
 * duplicates what the earlier ones made.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

/**
 * An exact name keeps longer labels that contain the same words from matching. Buttons whose label
 * runs on after the known words are therefore found by a pattern instead.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * The title goes into the pattern unescaped, so it must hold no characters that mean something in
 * a regular expression.
 */
const lessons = (page: Page, title: string) => page.getByRole('button', { name: new RegExp(`^${title}`, 'u') });

/** What another calendar wrote: a 文献研讨 on three Thursdays, and a rule that nobody understands. */
const ELSEWHERE = [
  ...['BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Elsewhere//EN'],
  ...[
    'BEGIN:VEVENT',
    'UID:seminar@elsewhere',
    'SUMMARY:\xce\xc4\xcf\xd7\xd1\xd0\xcc\xd6',
    'DTSTART:20260910T060000Z',
    'DTEND:20260910T073000Z',
  ],
  ...['RRULE:FREQ=WEEKLY;COUNT=3', 'END:VEVENT'],
  ...['BEGIN:VEVENT', 'UID:dinner@elsewhere', 'SUMMARY:Dinner', 'DTSTART:20260911T100000Z', 'DURATION:PT2H'],
  ...['RRULE:FREQ=MONTHLY;BYDAY=2FR', 'END:VEVENT', 'END:VCALENDAR'],
].join('\r\n');

/**
 * Listening for the chooser begins before the tap that opens it, or the event could pass unheard.
 * The promise is awaited after the tap, because awaiting it sooner would wait for a tap that never
 * comes.
 */
async function importFile(page: Page, buffer: Buffer) {
  await press(page, '导入或导出日程');
  const choosing = page.waitForEvent('filechooser');
  await press(page, '导入 .ics');
  // The extension is in capitals, so the import has to accept it in either case.
  await (await choosing).setFiles({ name: '课表.ICS', mimeType: 'text/calendar', buffer });
  await expect(page.getByRole('heading', { name: '导入完成' })).toBeVisible();
}

test('a term is built, a lesson cancelled, and calendars exchanged without doubles', async ({ page, server }) => {
  // A Monday.
  await server.setClock('2026-09-07T10:00:00+08:00');
  await openScreen(page, server, '珀珀日程');
  await expect(page.getByText('9月7日 – 9月13日')).toBeVisible();

  await page.getByRole('button', { name: /^新建课程表/u }).click();
  await press(page, '保存');
  await expect(page.getByText('请填写课程名称。')).toBeVisible();
  await press(page, '知道了');
  await page.getByRole('textbox', { name: '课程名称' }).fill('内科学');
  await press(page, '保存');
  await expect(lessons(page, '内科学')).toHaveCount(1);

  await page.getByRole('button', { name: /^新建课程表/u }).click();
  await page.getByRole('textbox', { name: '课程名称' }).fill('外科学');
  // The first course got one lesson with no day tapped, so a day is chosen from the start.
  // Wednesday is added to it, which makes two.
  await press(page, '星期三');
  await press(page, '保存');
  await expect(lessons(page, '外科学')).toHaveCount(2);

  // Two nights on, two off.
  await page.getByRole('button', { name: /^新建排班表/u }).click();
  await press(page, '夜班');
  await page.getByRole('radio', { name: '轮班周期' }).click();
  await press(page, '保存');
  await expect(lessons(page, '夜班').first()).toContainText('9月7日 周一 · 20:00–08:00');
  // Counting from the 7th, the nights fall on the 7th and 8th, the 9th and 10th are free, and the
  // third night, index 2, is the 11th.
  await expect(lessons(page, '夜班').nth(2)).toContainText('9月11日 周五');

  await lessons(page, '外科学').last().click();
  await press(page, '取消本次');
  // The second tap must not press what lies below.
  await page.getByRole('dialog', { name: '只取消这一次？' }).getByRole('button', { name: '取消本次' }).dblclick();
  await expect(lessons(page, '外科学').last()).toContainText('已取消 · 可恢复');
  await expect(lessons(page, '外科学').first()).not.toContainText('已取消');

  // In the national encoding, as older programs have it.
  await importFile(page, Buffer.from(ELSEWHERE, 'latin1'));
  // A repeating event counts as one item: the seminar and the dinner make 2, however many dates
  // they cover.
  await expect(page.getByText(/已导入 2 项，跳过 0 项重复安排。\s+另有 1 条提示/u)).toBeVisible();
  await press(page, '知道了');
  // 06:00 to 07:30 in UTC is 14:00 to 15:30 at +08:00. The title can be found only if the file's
  // bytes were decoded in the right encoding.
  await expect(lessons(page, '文献研讨')).toContainText('9月10日 周四 · 14:00–15:30');

  await press(page, '导入或导出日程');
  const downloading = page.waitForEvent('download');
  await press(page, '导出 .ics');
  const download = await downloading;
  expect(download.suggestedFilename()).toMatch(/^澄屿-珀珀日程-\d+\.ics$/u);
  // The 6 skipped are two courses, two nights of the rotation, and the seminar and dinner imported
  // before.
  await importFile(page, await readFile(await download.path()));
  // The rotation takes an entry for each of its nights.
  await expect(page.getByText('已导入 0 项，跳过 6 项重复安排。')).toBeVisible();
});
