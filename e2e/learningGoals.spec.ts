/*
 * Covers learning goals from setting one up to changing it while another device does the same. The
 * first test answers the questions of the setup, works through the first task and checks on the
 * server that the day counts as completed. The second writes to the goal through the server while
 * the page still holds an older version, and expects a refusal first and success on the next
 * press.
 */
import { expect, openScreen, test } from './app';

test('a goal with a date gives a plan, and answers alone move it on', async ({ page, server }) => {
  await openScreen(page, server, '学习目标');
  await expect(page.getByRole('button', { name: '开始定制' })).toBeVisible();
  await page.getByRole('button', { name: '开始定制' }).click();
  const next = page.getByRole('button', { name: '继续下一步' });
  await expect(page.getByRole('radio', { name: /临床执业医师/u })).toBeChecked();
  // The first two steps are accepted as they stand; the exam is already chosen.
  await next.click();
  await next.click();
  await page.getByRole('radio', { name: '每天 15 分钟' }).click();
  await next.click();
  await page.getByRole('radio', { name: '药理学' }).click();
  await next.click();
  // A question that was left out is asked for.
  const make = page.getByRole('button', { name: '生成我的专属学习计划' });
  // The starting point was left out deliberately. The alert names what is missing, and the same
  // button works once it is filled in.
  await make.click();
  await expect(page.getByRole('alert')).toContainText('请选择最接近你现在状态的起点。');
  await page.getByRole('radio', { name: /刚开始/u }).click();
  await make.click();

  await expect(page.getByRole('button', { name: '开始起点练习' })).toBeVisible();
  await page.getByRole('button', { name: '稍后再说' }).click();
  await expect(page.getByRole('progressbar', { name: '整体进度' })).toHaveAttribute('aria-valuenow', '0');
  await page.getByRole('button', { name: /^开始 药理学/u }).click();
  await page.getByRole('button', { name: '已知晓，以后不再提示' }).click();
  for (let place = 1; place <= 5; place++) {
    // Pressed between questions only, so five answers are given and no sixth question is opened
    // before the session ends.
    if (place > 1) await page.getByRole('button', { name: '下一题 ›' }).click();
    await page.getByRole('radio').first().click();
    await page.getByRole('button', { name: /^很确定/u }).click();
    await expect(page.getByText(/^(?:✓ 正确！|💡 正确答案：.+)$/u)).toBeVisible();
  }
  await page.getByRole('button', { name: '结束' }).click();
  await expect(page.getByText('学习完成，下一步做一次复测')).toBeVisible();

  const me = await server.me();
  const today = async () => (await server.call('GET', '/learning/plans/primary', undefined, me)).today.state;
  // Asks repeatedly, because the page may show the task as done before the server has the plan up
  // to date.
  await expect.poll(today).toBe('completed');
  // The same on another device, and with the next step on the learning tab.
  await openScreen(page, server, '学习目标');
  await expect(page.getByText('今天的安排已完成')).toBeVisible();
  await openScreen(page, server, '学习');
  await expect(page.getByRole('button', { name: /^开始 \d+ 分钟练习$/u })).toBeVisible();
});

test('a goal that was changed elsewhere meanwhile is changed with the second press', async ({ page, server }) => {
  const me = await server.me();
  const scope = { kind: 'program', domainId: 'medicine', programId: 'exam-physician', knowledgeNodeIds: [] };
  const origin = { kind: 'user_created', referenceId: null };
  const goal = { goalId: 'goal-1', title: '医师', note: null, priority: 3, scope, targetDate: null, origin };
  // The request id is built from the path, giving id for the creation and id/goal-1 for a change.
  // Fields are spread last, so a caller can replace it.
  const write = (method: string, path: string, fields: object) =>
    server.call(method, `/learning/goals${path}`, { clientRequestId: `id${path}`, confirmed: true, ...fields }, me);
  await write('POST', '', { ...goal, makePrimary: true });
  await openScreen(page, server, '学习目标');
  await page.getByRole('button', { name: '编辑 医师' }).click();
  await page.getByRole('textbox', { name: '目标名称' }).fill('通过执业医师考试');
  // The form was opened at version 1, and this change raises the goal to version 2. The first save
  // is therefore refused.
  await write('PATCH', '/goal-1', { expectedVersion: 1, priority: 5 });

  const save = page.getByRole('button', { name: '确认保存' });
  await save.click();
  await expect(page.getByText('这个目标刚刚在别处更新过，请刷新后重试。')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  // Only the button is pressed again, so the typed name must have survived the refusal.
  await save.click();
  await expect(page.getByRole('button', { name: '编辑 通过执业医师考试' })).toBeVisible();

  // The saved name made version 3, hence the number here. A second change to the same path would
  // repeat id/goal-1, so it brings an id of its own.
  await write('PATCH', '/goal-1', { clientRequestId: 'once-more', expectedVersion: 3, priority: 4 });
  const primary = page.getByRole('button', { name: '取消主目标' });
  await primary.click();
  await expect(page.getByText('主目标没有更新')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  // The page was one version behind at the first press; after the refusal it must have caught up,
  // as nothing is reloaded here.
  await primary.click();
  await expect(page.getByRole('button', { name: '设为主目标' })).toBeVisible();
});
