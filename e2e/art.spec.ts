/*
 * Spoils the first two downloads of a pet's picture and checks that only an intact one replaces
 * the preview, then that the picture still appears with the asset addresses blocked.
 */
import { expect, openScreen, test } from './app';

test('art is shown once it came whole, in place of the preview, and again when there is none to be had', async ({
  page,
  server,
}) => {
  await openScreen(page, server, '宠物');
  server.edit("UPDATE pets SET pet = json_set(pet, '$.skinId', 'gilded-ledger')");
  const picture = page.getByRole('button', { name: '摸摸珀珀的头' }).locator('img').last();
  let fetched = 0;
  await page.route('**/assets/files/**/gilded-ledger/idle.webp', async (route) => {
    // Of three fetches the first comes nine bytes short, the second has its full length but one
    // bit flipped, and the third is untouched.
    fetched += 1;
    if (fetched > 2) return route.continue();
    const body = await (await route.fetch()).body();
    if (fetched === 2) body[body.length - 9] ^= 1;
    return route.fulfill({ body: fetched === 1 ? body.subarray(0, -9) : body, contentType: 'image/webp' });
  });

  await page.reload();
  await expect(picture).toHaveAttribute('src', /gilded-ledger/u);
  await expect(picture).toHaveAttribute('src', /^blob:/u, { timeout: 15_000 });
  expect(fetched).toBe(3);

  await page.route(/\/assets\/(?:manifest|files)/u, (route) => route.abort());
  await page.reload();
  await expect(picture).toHaveAttribute('src', /^blob:/u);
  expect(fetched).toBe(3);
});
