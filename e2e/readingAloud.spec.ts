/*
 * Checks who may speak when several parts of the app read aloud: the sample in the voice settings
 * and an audiobook started through the page's own coordinator. giveVoices supplies the voices;
 * sounding tells what is being read now, heard what has been read so far. The book is interrupted
 * by the sample and must later go on from the same place.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';
import { finish, giveVoices, heard, type Speaking, sounding } from './voices';

const control = (page: Page, what: 'pause' | 'resume' | 'next') =>
  page.evaluate(async (command) => (await (window as unknown as Speaking).readAloud()).control(command), what);

test('a text is read in the chosen voice, paused and continued, and gives way to what another page reads', async ({
  page,
  server,
}) => {
  await giveVoices(page);
  await openScreen(page, server, '朗读设置');
  const listen = page.getByRole('button', { name: '试听当前选择' });
  await listen.click();
  await expect(page.getByText('本次实际使用：手机系统语音')).toBeVisible();
  await page.getByRole('radio', { name: '英音' }).click();
  await page.getByRole('radio', { name: '稍快' }).click();
  await listen.click();
  await expect.poll(() => sounding(page)).toBe('Mipo is ready to study with you.');
  // The first sample used the settings as they were, the second the British voice and the faster
  // rate, so both the choice and the order are checked.
  expect(await heard(page)).toEqual([
    { text: '珀珀准备好陪你学习啦。', voice: 'Mandarin', rate: 1 },
    { text: 'Mipo is ready to study with you.', voice: 'Alice', rate: 1.15 },
  ]);

  const person = await server.me();
  await page.evaluate(async (id) => {
    const coordinator = await (window as unknown as Speaking).readAloud();
    // The text is Markdown: the dashes and asterisks must not be read, and each list item is
    // spoken separately.
    await coordinator.startAudiobookForAccount(id, '药理', '- 阿司匹林 **75~100 mg**，每日一次。\n\n- 随餐服用。');
  }, person.id);
  await expect.poll(() => sounding(page)).toBe('阿司匹林 75~100 mg，每日一次。');
  await control(page, 'pause');
  expect(await sounding(page)).toBeNull();
  await control(page, 'resume');
  // Continuing reads the interrupted sentence again from its start.
  await expect.poll(() => sounding(page)).toBe('阿司匹林 75~100 mg，每日一次。');
  await finish(page);
  await expect.poll(() => sounding(page)).toBe('随餐服用。');

  await listen.click();
  await expect.poll(() => sounding(page)).toBe('Mipo is ready to study with you.');
  await finish(page);
  // The sample took the book's place during its second item, so that item is the one to come back.
  await control(page, 'resume');
  await expect.poll(() => sounding(page)).toBe('随餐服用。');

  // What a page reads ends with it.
  await listen.click();
  await expect.poll(() => sounding(page)).toBe('Mipo is ready to study with you.');
  await page.getByRole('button', { name: '返回' }).click();
  await expect.poll(() => sounding(page)).toBeNull();

  await openScreen(page, server, '朗读设置');
  await expect(page.getByRole('radio', { name: '英音' })).toBeChecked();
});
