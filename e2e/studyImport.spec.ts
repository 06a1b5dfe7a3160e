/*
 * Imports files into study cards, once with the first reply lost on the way and once with the
 * user's own key. The first file is a Word document built here, so the number of cards and their
 * text can be foretold from its table. Both tests go through `openImport`, which records the
 * consent to AI before it opens the screen, and then hand over their file with `choose`.
 */
import type { Page } from '@playwright/test';
import { TEST_KEYS } from '../server/ai/testProvider';
import { word } from '../server/documents/testFiles';
import type { AppServer } from '../tools/appServer';
import { expect, openScreen, test } from './app';

/**
 * Cells go into the XML unescaped, so a plain < or & would break the document. The wide ＜ used in
 * the table is ordinary text.
 */
const row = (...cells: string[]) =>
  `<w:tr>${cells.map((cell) => `<w:tc><w:p><w:r><w:t>${cell}</w:t></w:r></w:p></w:tc>`).join('')}</w:tr>`;
/**
 * The first row names the columns and the other three become cards. The row 正常高值 gives a card
 * titled 血压分级：正常高值 with 收缩压：120~139 on its back.
 */
const NOTES = word(
  `<w:p><w:r><w:t>血压分级</w:t></w:r></w:p><w:tbl>${[
    row('类别', '收缩压'),
    row('正常血压', '＜120'),
    row('正常高值', '120~139'),
    row('1级高血压', '140~159'),
  ].join('')}</w:tbl>`,
);

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

async function openImport(page: Page, server: AppServer) {
  await server.call('POST', '/auth/consents/ai', { authorized: true }, await server.me());
  await openScreen(page, server, '学习');
  await press(page, /^知识卡片/u);
  await page.getByRole('tab', { name: '我的导入' }).click();
  await press(page, '导入新文件');
}

/**
 * The chooser is listened for before the tap, as it may open at once.
 */
async function choose(page: Page, file: { name: string; mimeType: string; buffer: Buffer }) {
  const chooser = page.waitForEvent('filechooser');
  await press(page, '选择导入文件');
  await (await chooser).setFiles(file);
}

test('an import whose answer was lost goes on, and makes its cards once', async ({ page, server }) => {
  await openImport(page, server);
  // The name holds quotes, brackets and a wide semicolon, and no type is given, so the import
  // cannot lean on either being tidy.
  await choose(page, { name: '血压 "分级"；(1).docx', mimeType: '', buffer: NOTES });

  // `fetch` lets the server do the work, and `abort` then hides the reply from the page. With
  // `times: 1` the second attempt gets through.
  await page.route(
    '**/process',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await press(page, '开始上传');
  await expect(page.getByText('暂时无法连接导入服务，请检查网络后重试。')).toBeVisible();
  // The same button takes the import up again. Three cards afterwards, not six, show that the work
  // was not done twice.
  await press(page, '开始上传');
  await expect(page.getByText('审核完成：通过 3，未通过 0，需重试 0')).toBeVisible();

  await press(page, '返回内容列表');
  await expect(page.getByRole('button', { name: /^打开/u })).toHaveCount(3);
  await press(page, '打开血压分级：正常高值');
  // The front must not give the answer away: the figures appear only once the card is turned.
  await expect(page.getByText(/120~139/u)).toHaveCount(0);
  await press(page, '查看背面');
  await expect(page.getByText('收缩压：120~139')).toBeVisible();
  await press(page, '编辑');
  await page.getByRole('textbox', { name: '知识卡背面' }).fill('收缩压 120~139，舒张压 80~89');
  await press(page, '保存修改');
  await press(page, '打开血压分级：正常高值');
  await press(page, '确认加入我的知识卡');
  await expect(page.getByText('我的知识卡', { exact: true })).toBeVisible();
});

test('two models of one’s own make the cards and judge them, each by the words of the file', async ({
  page,
  server,
}) => {
  await openScreen(page, server, 'AI密钥');
  await page.getByRole('textbox', { name: 'API 密钥输入框' }).fill(TEST_KEYS[0].key);
  await press(page, '验证并保存');
  await press(page, '已妥善保管，继续');
  await press(page, '知道了');
  await openImport(page, server);
  // This choice relies on the key saved at the start of the test.
  await page.getByRole('radio', { name: /^使用自己的 AI 密钥/u }).click();
  // What the test service writes rests on this sentence.
  const buffer = Buffer.from('【测试】资料原句');
  await choose(page, { name: '笔记.txt', mimeType: 'text/plain', buffer });
  await press(page, '上传并双模型审核');
  await expect(page.getByText('审核完成：通过 1，未通过 0，需重试 0')).toBeVisible();
});
