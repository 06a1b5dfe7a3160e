/*
 * Checks reminders from the plan on the server to the notification on the page and the tap that
 * follows it, and that signing out clears them for the next person. Two views are compared:
 * planned reads what the browser's database still has to show, and shownTexts what has been shown.
 * The page's clock is installed before the app opens, so the test can jump ahead instead of
 * waiting.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { expect, openScreen, signIn, tab, test } from './app';

const MINUTE = 60_000;

/** Headless browsers show no notifications, so the page is given some that only take notes. */
async function allowNotifications(context: BrowserContext) {
  // Runs in each page of the context before the page's own scripts, so the app finds the
  // replacement from the start.
  await context.addInitScript(() => {
    class Noted extends EventTarget {
      static permission = 'granted';
      static requestPermission = async () => 'granted';
      onclick: (() => void) | null = null;
      onclose: (() => void) | null = null;
      constructor(title: string, { body }: { body: string }) {
        super();
        // Takes a note instead of showing anything. The handler is looked up at the time of the
        // tap, because the app can set onclick only after the constructor has returned.
        shown.push({ text: `${title} ${body}`, tap: () => this.onclick?.() });
      }
      close() {
        this.onclose?.();
      }
    }
    const shown: { text: string; tap(): void }[] = [];
    Object.assign(window, { Notification: Noted, shown });
  });
}

type Shown = Window & { shown: { text: string; tap(): void }[] };
const shownTexts = (page: Page) => page.evaluate(() => (window as unknown as Shown).shown.map(({ text }) => text));

/** The ids of what the browser still has to show. */
const planned = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('norvane-notifications');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const database = opening.result;
          const keys = database.transaction('scheduled').objectStore('scheduled').getAllKeys();
          keys.onsuccess = () => {
            // Closed at once, since an open connection could block the app from upgrading or
            // deleting the database.
            database.close();
            resolve(keys.result.map(String));
          };
        };
      }),
  );

test('a reminder comes while the page is open, leads to its plan, and none outlasts the sign-out', async ({
  page,
  server,
  context,
}) => {
  await allowNotifications(context);
  const me: { token: string } = await server.me();
  const plan = (description: string, dueAt: number, person = me) =>
    server.call('POST', '/tasks', { description, dueAt, reminderDelivery: 'app_notification' }, person);
  // The cycle reminders are off and the weekly one for the partner is on, which adds one reminder
  // to the two plans.
  await server.call(
    'PUT',
    '/me/wellbeing-care',
    {
      cycle: {
        enabled: false,
        lastPeriodStart: null,
        cycleLengthDays: 28,
        periodLengthDays: 5,
        advanceDays: 3,
        reminderTime: '20:00',
        discreetMode: true,
      },
      partner: { enabled: true, weekday: 5, reminderTime: '20:00' },
    },
    me,
  );
  // The later plan is added first, so the order of adding cannot explain which one is shown.
  await plan('交实验报告', Date.now() + 50 * MINUTE);
  await plan('背药理', Date.now() + 20 * MINUTE);

  await page.clock.install();
  await openScreen(page, server, '关于');
  // The app must have planned all three before the clock jumps.
  await expect.poll(() => planned(page)).toHaveLength(3);
  // One minute past the plan due in 20, well short of the one due in 50.
  await page.clock.fastForward(21 * MINUTE);
  await expect.poll(() => shownTexts(page)).toEqual(['计划提醒 背药理']);
  await page.evaluate(() => (window as unknown as Shown).shown[0].tap());
  await expect(tab(page, '计划')).toHaveAttribute('aria-selected', 'true');

  await openScreen(page, server, '设置', { section: 'account' });
  await expect.poll(() => planned(page)).toHaveLength(2);
  await page.getByRole('button', { name: '退出当前账号' }).click();
  await page.getByRole('button', { name: '退出登录' }).click();
  await expect(page.getByRole('tab', { name: '密码' })).toBeVisible();
  // Signing out has to remove the two that are left, or they would appear for whoever uses the
  // browser next.
  await expect.poll(() => planned(page)).toEqual([]);

  const other = await server.signUp();
  const [task] = await plan('还书', Date.now() + 50 * MINUTE, other);
  await signIn(page, other.name, other.password);
  // Only the new person's plan may be there; the id is built from the task's own.
  await expect.poll(() => planned(page)).toEqual([`task-${task.id}-0`]);
});
