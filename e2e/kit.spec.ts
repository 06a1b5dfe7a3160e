/*
 * Exercises single components on pages opened with the kit parameter, with no account and no
 * server fixture. Exports are caught as downloads and inspected as bytes: size, label and pixels
 * for pictures, file signature for the PDF. The conversation test instead measures where rows
 * stand on the screen before and after messages are added.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { readAigcMetadataFromPng } from '../src/export/aigcPng';
import { expect, test } from './app';

const open = (page: Page, what: string) => page.goto(`/?kit=${what}`);

test('every picture of a shared reply says that it was generated, and foreign text in it stays text', async ({
  page,
}) => {
  await open(page, 'sprout');
  await page.getByRole('button', { name: '分享一条长回复' }).click();
  const pictures: Promise<Buffer>[] = [];
  // Listening starts before the click, or an early download would be missed. The list holds
  // promises in order of arrival, and the loop below relies on that order.
  page.on('download', (download) => pictures.push(download.path().then((path) => readFile(path))));
  await page.getByRole('button', { name: '保存全部图片' }).click();
  await expect(page.getByText('全部 2 张已保存到相册。')).toBeVisible();
  await expect.poll(() => pictures.length).toBe(2);

  for (const [index, picture] of (await Promise.all(pictures)).entries()) {
    const label = readAigcMetadataFromPng(picture);
    expect(label).toMatchObject({ Label: '1', ReservedCode1: 'chat-reply' });
    // The identifier ends in the position of the picture, so the first download must end in -0 and
    // the second in -1.
    expect(label?.ProduceID).toMatch(new RegExp(`^reply-.+-${index}$`, 'u'));
    // Without alpha the raw data has three bytes per pixel, red, green and blue, which is why the
    // loop below moves on by 3.
    const { data, info } = await sharp(picture).removeAlpha().raw().toBuffer({ resolveWithObject: true });
    expect([info.width, info.height]).toEqual([1800, 2700]);
    // The reply holds a tag that would paint this colour if it were more than text.
    let magenta = 0;
    for (let at = 0; at < data.length; at += 3) {
      if (data[at] > 240 && data[at + 1] < 20 && data[at + 2] > 240) magenta += 1;
    }
    expect(magenta).toBe(0);
  }
});

test('a long conversation opens at its end, follows what is new and leaves the reader in peace', async ({ page }) => {
  await open(page, 'chat');
  const add = page.getByRole('button', { name: '来一条' });
  const row = (id: number) => page.getByText(new RegExp(`^第 ${id} 条`, 'u'));
  await expect(row(4999)).toBeInViewport();
  await add.click();
  await expect(row(5000)).toBeInViewport();
  // About 5,000 messages exist by now, yet fewer than 400 elements: only a part of the
  // conversation may be in the document at a time.
  expect(await page.locator('*').count()).toBeLessThan(400);

  await page.mouse.move(195, 400);
  await page.mouse.wheel(0, -3000);
  await expect(row(5000)).not.toBeInViewport();
  await page.waitForTimeout(500);
  const rows = page.getByText(/^第 \d+ 条/u);
  // Picks the first row whose top lies well inside the view, between 100 and 600 pixels. Its text
  // is remembered rather than its index, because the index shifts as rows come and go.
  const read = await rows.evaluateAll((all) =>
    all.map((one) => one.getBoundingClientRect().top).findIndex((top) => top > 100 && top < 600),
  );
  const text = await rows.nth(read).innerText();
  const top = async () => (await page.getByText(text, { exact: true }).boundingBox())?.y;
  const before = await top();
  // One message is added at the end and older ones are loaded above; neither may move the row
  // being read.
  await add.click();
  await page.getByRole('button', { name: '更早的' }).click();
  await page.waitForTimeout(500);
  // A list may land between two pixels.
  expect(Math.abs(Number(await top()) - Number(before))).toBeLessThan(2);

  await page.getByRole('button', { name: '长回答' }).click();
  const reply = page.getByText(/^珀珀的长回答/u);
  // Its beginning stands below the header.
  await expect.poll(async () => Math.round((await reply.boundingBox())?.y ?? 0)).toBeGreaterThan(60);
  await expect.poll(async () => Math.round((await reply.boundingBox())?.y ?? 0)).toBeLessThan(160);
  // The reader had scrolled away. After this jump the list has to follow again, so the next
  // message comes into view by itself.
  await page.getByRole('button', { name: '到最新' }).click();
  await page.getByRole('button', { name: '来一条' }).click();
  await expect(row(5003)).toBeInViewport();
});

test('a table of a reply goes whole into the gallery and into a file', async ({ page }) => {
  await open(page, 'sprout');
  const save = async (as: string) => {
    await page.getByRole('button', { name: '保存或导出表格' }).click();
    // The wait for the download and the click start together, so a quick download cannot slip by.
    const [file] = await Promise.all([page.waitForEvent('download'), page.getByRole('button', { name: as }).click()]);
    return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
  };
  const picture = await save('保存为图片');
  expect(picture.name).toMatch(/^四类药怎么分工-\d+\.png$/u);
  expect((await sharp(picture.bytes).metadata()).width).toBe(1800);
  // Saving a picture ends in a dialog, which has to be closed before the tools can be opened for
  // the PDF.
  await page.getByRole('dialog', { name: '保存成功' }).getByRole('button', { name: '知道了' }).click();
  const pdf = await save('导出 PDF');
  expect(pdf.name).toMatch(/^四类药怎么分工-\d+\.pdf$/u);
  expect(pdf.bytes.subarray(0, 5).toString()).toBe('%PDF-');
});
