/*
 * Takes a person's own AI key through its life in the settings page: choosing a model, checking,
 * saving, using and deleting it, and the words shown when something is wrong with it. The keys
 * come from the test provider, where each one stands for a kind of answer, and keyFor picks one by
 * that meaning. To see whether a saved key is really used, readPicture calls a function that the
 * page itself offers, outside the settings screen.
 */
import type { Page, Request } from '@playwright/test';
import { TEST_KEYS } from '../server/ai/testProvider';
import type { Person } from '../tools/appServer';
import { expect, openScreen, test } from './app';

const keyFor = (means: string) => TEST_KEYS.find((key) => key.means === means)?.key ?? '';
const GOOD = keyFor('正常回答');
/** One red point. */
const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==';

/**
 * Ends once the reminder to keep the key has been confirmed; the result of the check is left to
 * the caller, since it may be a success, a refusal or an offer to save anyway.
 */
async function enterKey(page: Page, key: string) {
  await page.getByRole('textbox', { name: 'API 密钥输入框' }).fill(key);
  await page.getByRole('button', { name: '验证并保存' }).click();
  await page.getByRole('button', { name: '已妥善保管，继续' }).click();
}

/** What an image is read to show, or the words for a failure. */
const readPicture = (page: Page, me: Person) =>
  page.evaluate(
    ([person, picture]) =>
      (globalThis as unknown as { readPicture(by: Person, uri: string): Promise<string> }).readPicture(person, picture),
    [me, PICTURE] as const,
  );

test('a key of my own is tried, kept, used and deleted, and only its provider ever sees it', async ({
  page,
  server,
}) => {
  const me = await server.me();
  await server.call('POST', '/auth/consents/ai', { authorized: true }, me);
  // Gathers the requests that carry the key in their address, headers or body. Listening starts
  // before the key is typed, so that no early request slips by.
  const withKey: Request[] = [];
  page.on('request', (request) => {
    if (`${request.url()}${JSON.stringify(request.headers())}${request.postData()}`.includes(GOOD))
      withKey.push(request);
  });

  await openScreen(page, server, 'AI密钥');
  await page.getByRole('radio', { name: /通义千问/u }).click();
  await page.getByRole('textbox', { name: 'API 密钥输入框' }).fill(GOOD);
  await page.getByRole('button', { name: '获取可用模型' }).click();
  await page.getByRole('radio', { name: '选择模型 qwen-vl-plus' }).click();
  await enterKey(page, GOOD);
  await expect(page.getByRole('heading', { name: '已保存并验证通过' })).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  await expect(page.getByText('通义千问（阿里云百炼） · qwen-vl-plus', { exact: true })).toBeVisible();

  expect(await readPicture(page, me)).toContain('它收到了1 张图片');
  // Without this lower bound the loop below would also pass on an empty list.
  expect(withKey.length).toBeGreaterThan(2);
  for (const request of withKey) expect(request.url()).toContain('/test-provider/qwen/');

  await page.getByRole('button', { name: '删除本机保存的密钥' }).click();
  // An exact name, since the button that opened this question contains the same word.
  await page.getByRole('button', { name: '删除', exact: true }).click();
  await expect(page.getByText('配置自己的密钥')).toBeVisible();
  // The reload shows that the key is gone from what the device stores and not just from the
  // screen.
  await page.reload();
  await expect(page.getByText('配置自己的密钥')).toBeVisible();
  // With the key deleted the same picture goes to the platform's service, which has no answer
  // here; the changed words prove that the old key is no longer used.
  await expect.poll(() => readPicture(page, me)).toContain('平台看图服务暂不可用');
});

test('what is wrong with a key is said in words of its own', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/auth/consents/ai', { authorized: true }, me);
  await openScreen(page, server, 'AI密钥');
  const field = page.getByRole('textbox', { name: 'API 密钥输入框' });
  // Each pair holds the meaning of a test key and a part of the sentence expected for it. The
  // field is refilled on every round without saving, so the person's settings stay as they were.
  for (const [means, reason] of [
    ['密钥无效', '这个密钥没有通过厂商验证'],
    ['余额不足', '厂商提示余额不足'],
    ['被限流', '厂商这会儿限流了'],
    ['服务故障', '厂商返回的模型列表看不懂'],
    ['回答是空白', '厂商这次没有返回可用的模型'],
  ]) {
    await field.fill(keyFor(means));
    await page.getByRole('button', { name: '获取可用模型' }).click();
    await expect(page.getByText(reason)).toBeVisible();
  }

  // A key that the provider rejects is not saved at all, unlike the one with an empty balance
  // below, which may be kept unchecked.
  await enterKey(page, keyFor('密钥无效'));
  await expect(page.getByText(/没有保存，你现在的配置没有被改动。/u)).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();

  // Whoever insists hears it again from the feature.
  await enterKey(page, keyFor('余额不足'));
  await page.getByRole('button', { name: '仍然保存' }).click();
  await expect(page.getByRole('heading', { name: '已保存，还没有验证过' })).toBeVisible();
  expect(await readPicture(page, me)).toBe('你的 API Key 余额不足了，去厂商控制台充值后就能继续用。');
});
