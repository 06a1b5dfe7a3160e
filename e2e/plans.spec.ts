/*
 * Leads plans through the task page: one without a time, a daily one that is ticked, put off,
 * searched and deleted, and one with a very long text. The server's clock is set to a fixed
 * morning first, so that the dates, weeks and headings are the same on every run. The steps build
 * on each other, as each leaves the list on the day that the next one expects.
 */
import type { Page } from '@playwright/test';
import { expect, openScreen, test } from './app';

/**
 * The title is used as a pattern, so a title with characters such as brackets or dots would need
 * escaping.
 */
const row = (page: Page, title: string) => page.getByRole('button', { name: new RegExp(title, 'u') });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('a plan is added, ticked, repeated, postponed and deleted', async ({ page, server, context }) => {
  await context.grantPermissions(['notifications']);
  // By night there is already something in the list: the advice to sleep.
  await server.setClock('2031-05-12T10:00:00+08:00');
  await openScreen(page, server, '任务');
  await expect(page.getByText('今天暂时没有计划')).toBeVisible();

  // A plan without a time stands in today's list until it is ticked.
  await press(page, '新建计划、倒数日或纪念日');
  await page.getByRole('textbox', { name: '要做什么？' }).fill('整理笔记');
  await page.getByRole('textbox', { name: '日期与提醒时间（可选）' }).fill('');
  await press(page, '保存');
  await expect(row(page, '整理笔记')).toBeVisible();
  await page.getByRole('checkbox', { name: '标记完成' }).click();
  // The ticked plan has moved to a group of its own, which has to be opened before its box can be
  // seen.
  await press(page, '已完成 · 1');
  await expect(page.getByRole('checkbox', { name: '标记未完成' })).toBeChecked();

  // A daily plan that is done moves on to the next day.
  await press(page, '计划');
  await page.getByRole('textbox', { name: '要做什么？' }).fill('背单词');
  await page.getByRole('textbox', { name: '日期与提醒时间（可选）' }).fill('2031-5-30 9:00');
  await page.getByRole('radio', { name: '每天' }).click();
  await press(page, '保存');
  // Saving leads the list to the day of the new plan, so the box ticked next belongs to it.
  await expect(page.getByRole('heading', { name: /^5月30日/u })).toBeVisible();
  await page.getByRole('checkbox', { name: '标记完成' }).click();
  await expect(page.getByText('这天还没有安排')).toBeVisible();
  await page.getByRole('button', { name: /^5月31日/u }).click();
  await expect(row(page, '背单词')).toBeVisible();

  // It is put off to a day and a time that are picked.
  await press(page, '更多操作');
  await press(page, '修改（时间与提醒方式）');
  await press(page, '选择提醒时间');
  await press(page, '下个月');
  await page.getByRole('radio', { name: /^2031年6月2日/u }).click();
  await press(page, '确定日期');
  // Only the hour is typed; the minutes stay at 00 from the earlier 9:00, which gives the 18:00
  // expected below.
  await page.getByRole('textbox', { name: /^小时/u }).fill('18');
  await press(page, '确定时间');
  await expect(page.getByRole('textbox', { name: '提醒时间' })).toHaveValue('2031-06-02 18:00');
  await press(page, '保存');
  // The list still shows May 31, which is empty now that the plan has moved to June 2.
  await expect(page.getByText('这天还没有安排')).toBeVisible();
  await press(page, '查看全部');
  await page.getByRole('textbox', { name: '搜索计划…' }).fill('背单词');
  await expect(row(page, '背单词')).toContainText('18:00');

  await press(page, '更多操作');
  await press(page, '删除');
  await page.getByRole('dialog', { name: '删除这条计划？' }).getByRole('button', { name: '删除' }).click();
  await expect(row(page, '背单词')).toHaveCount(0);
  await expect(page.getByText('没有匹配的计划')).toBeVisible();
});

test('a plan as long as a page leaves room for its menu', async ({ page, server }) => {
  await server.setClock('2031-05-12T10:00:00+08:00');
  // Nine letters repeated 200 times make a description of 1,800.
  await server.call('POST', '/tasks', { description: '复习周围神经系统，'.repeat(200) }, await server.me());
  await openScreen(page, server, '任务');
  await press(page, '更多操作');
  await press(page, '修改（时间与提醒方式）');
  await expect(page.getByRole('dialog', { name: '修改计划' })).toBeVisible();
});
