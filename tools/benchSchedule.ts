import type { Page } from '@playwright/test';
import { quickLink } from '../e2e/app';
import type { AppServer } from './appServer';

const LESSONS = 500;
const LOADS = 5;

/** Fills a week with lessons and tells how long the page takes to show them once it has them. */
export async function timeFullWeek(page: Page, server: AppServer, token: string) {
  const book = { kind: 'course', name: '课程', color: '#4f7cac' };
  await server.call('POST', '/schedule/books', book, { token });
  const lessons = Array.from({ length: LESSONS }, (_, at) => {
    const hour = String(at % 24).padStart(2, '0');
    return `BEGIN:VEVENT\nUID:${at}\nSUMMARY:第${at}课\nDTSTART:20260907T${hour}0000\nRRULE:FREQ=WEEKLY\nEND:VEVENT`;
  });
  const content = ['BEGIN:VCALENDAR', ...lessons, 'END:VCALENDAR'].join('\n');
  await server.call('POST', '/schedule/import.ics', { content }, { token });
  // A string, since what compiles this file adds helpers that the page lacks.
  await page.addInitScript({
    content: `requestAnimationFrame(function look() {
      if (/第\\d+课/u.test(document.body?.textContent)) globalThis.shownAt = performance.now();
      else requestAnimationFrame(look);
    })`,
  });
  const times: number[] = [];
  for (let load = 0; load < LOADS; load++) {
    await page.goto(quickLink('schedule'));
    await page.waitForFunction(() => 'shownAt' in globalThis);
    times.push(
      await page.evaluate<number>(
        `shownAt - performance.getEntriesByType('resource').find(({ name }) => name.includes('/schedule/agenda')).responseEnd`,
      ),
    );
  }
  return { lessons: LESSONS, times };
}
