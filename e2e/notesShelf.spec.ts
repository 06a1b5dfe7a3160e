/*
 * Follows notes around the shelf: through a folder, the recycle bin and final deletion, and from a
 * course in the timetable to its note. The first test works wholly through the screens, while the
 * second sets up its course by server calls and opens the note twice from there. The small helpers
 * press and fill by accessible name.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const fill = (page: Page, name: string, text: string) => page.getByRole('textbox', { name }).fill(text);
const note = (page: Page, title: string) => page.getByRole('button', { name: `打开笔记 ${title}` });

/** A note that holds something opens to be read. */
const write = (page: Page) => page.getByRole('tab', { name: '编辑笔记' }).click();

/**
 * Ends inside the recycle bin, so the caller goes on there and has to press back to see the shelf
 * again.
 */
async function throwAway(page: Page, title: string) {
  await press(page, `笔记操作 ${title}`);
  await press(page, '移入回收站');
  await expect(note(page, title)).toBeHidden();
  await press(page, '打开回收站');
}

test('a note is written into a folder, thrown away, fetched back, and then gone for good', async ({ page, server }) => {
  await openScreen(page, server, '笔记');
  await press(page, '新建文件夹');
  await fill(page, '新分组名称', '内科学');
  await page.keyboard.press('Enter');
  await press(page, '内科学');
  await press(page, '新建笔记');
  await fill(page, '笔记标题', '利尿剂');
  await fill(page, '笔记正文', '呋塞米作用于髓袢升支粗段。');
  await press(page, '返回');
  // The folder's name follows the text directly in the button, which shows that the note was filed
  // where it was begun.
  await expect(note(page, '利尿剂')).toContainText('呋塞米作用于髓袢升支粗段。内科学');

  await throwAway(page, '利尿剂');
  await press(page, '恢复笔记 利尿剂');
  await expect(page.getByText('回收站是空的。')).toBeVisible();
  await press(page, '返回');
  // A note that is fetched back must return to its folder.
  await expect(note(page, '利尿剂')).toContainText('内科学');

  await throwAway(page, '利尿剂');
  await press(page, '彻底删除笔记 利尿剂');
  await press(page, '彻底删除');
  await expect(page.getByText('回收站是空的。')).toBeVisible();
  await press(page, '返回');
  await expect(page.getByText('没有匹配的笔记。')).toBeVisible();
});

test('a course keeps its one note', async ({ page, server }) => {
  const me = await server.me();
  const look = { kind: 'course', color: '#2f8a68' };
  const { book } = await server.call('POST', '/schedule/books', { ...look, name: '大三' }, me);
  // The lesson begins an hour from the server's own time. With day 0 as the one active day of a
  // 60-day cycle, it does not come again for 60 days, so the search for its button finds no second
  // lesson nearby.
  const startAt = server.now() + 60 * 60_000;
  await server.call(
    'POST',
    '/schedule/events',
    {
      ...look,
      bookId: book.id,
      title: '药理学',
      startAt,
      endAt: startAt + 60 * 60_000,
      repeatMode: 'rotation',
      recurrence: { cycleLengthDays: 60, activeCycleDays: [0] },
      reminders: [],
    },
    me,
  );
  const open = async () => {
    await page.getByRole('button', { name: /^药理学/u }).click();
    await press(page, '课程书页');
  };

  await openScreen(page, server, '珀珀日程');
  await open();
  await write(page);
  await fill(page, '笔记正文', '第一讲');
  await press(page, '返回');
  await open();
  await write(page);
  await expect(page.getByRole('textbox', { name: '笔记正文' })).toHaveValue('第一讲');
  const { notes } = await server.call('GET', '/notes/v2', undefined, me);
  // One entry after two visits: the second opened the same note instead of making another.
  expect(notes).toMatchObject([{ title: '药理学', source: 'user' }]);
});
