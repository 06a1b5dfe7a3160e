import { test as base, expect, type Page } from '@playwright/test';
import { AppServer } from '../tools/appServer';

export { expect };

export const test = base.extend<{ server: AppServer }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixture's needs from this pattern
  server: async ({}, use) => {
    const server = new AppServer();
    await server.start();
    await use(server);
    await server.remove();
  },
  baseURL: async ({ server }, use) => use(server.address),
});

/** Says yes to the privacy notice and reads the letter, as every new installation asks. */
export async function passFirstPages(page: Page) {
  await page.getByRole('button', { name: '同意并继续' }).click();
}
