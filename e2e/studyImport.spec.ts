import { word } from '../server/documents/testFiles';
import { expect, openScreen, test } from './app';

const row = (...cells: string[]) =>
  `<w:tr>${cells.map((cell) => `<w:tc><w:p><w:r><w:t>${cell}</w:t></w:r></w:p></w:tc>`).join('')}</w:tr>`;
const NOTES = word(
  `<w:p><w:r><w:t>血压分级</w:t></w:r></w:p><w:tbl>${[
    row('类别', '收缩压'),
    row('正常血压', '＜120'),
    row('正常高值', '120~139'),
    row('1级高血压', '140~159'),
  ].join('')}</w:tbl>`,
);

test('an import whose answer was lost goes on, and makes its cards once', async ({ page, server }) => {
  const me = await server.me();
  await server.call('POST', '/auth/consents/ai', { authorized: true }, me);
  await openScreen(page, server, '学习', undefined, me);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  await press(/^知识卡片/u);
  await page.getByRole('tab', { name: '我的导入' }).click();
  await press('导入新文件');
  const chooser = page.waitForEvent('filechooser');
  await press('选择导入文件');
  await (await chooser).setFiles({ name: '血压 "分级"；(1).docx', mimeType: '', buffer: NOTES });

  await page.route(
    '**/process',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await press('开始上传');
  await expect(page.getByText('暂时无法连接导入服务，请检查网络后重试。')).toBeVisible();
  await press('开始上传');
  await expect(page.getByText('审核完成：通过 3，未通过 0，需重试 0')).toBeVisible();

  await press('返回内容列表');
  await expect(page.getByRole('button', { name: /^打开/u })).toHaveCount(3);
  await press('打开血压分级：正常高值');
  await expect(page.getByText(/120~139/u)).toHaveCount(0);
  await press('查看背面');
  await expect(page.getByText('收缩压：120~139')).toBeVisible();
  await press('编辑');
  await page.getByRole('textbox', { name: '知识卡背面' }).fill('收缩压 120~139，舒张压 80~89');
  await press('保存修改');
  await press('打开血压分级：正常高值');
  await press('确认加入我的知识卡');
  await expect(page.getByText('我的知识卡', { exact: true })).toBeVisible();
});
