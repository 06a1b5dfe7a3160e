import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderInSession } from '@/screens/testScreen';
import { AppAlertHost } from './AppAlert';
import { type AppDialogApi, useAppDialog } from './AppDialog';
import { AppAlert } from './alertQueue';

beforeEach(() => vi.useFakeTimers());

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const goBack = () => fireEvent.keyDown(document.body, { key: 'Escape' });
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

let api: AppDialogApi;
function Page() {
  api = useAppDialog();
  return api.dialog;
}

test('an answer does its work once the dialog has gone, and only if nothing took its place', async () => {
  renderInSession(<Page />);
  const onPress = vi.fn();
  act(() => api.showNotice({ title: '保存好了', onPress }));
  goBack();
  await wait(169);
  expect(onPress).not.toHaveBeenCalled();
  await wait(1);
  expect(onPress).toHaveBeenCalledTimes(1);

  act(() => api.showNotice({ title: '又一次', onPress }));
  press('知道了');
  act(() => api.showNotice({ title: '别的事' }));
  await wait(500);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(screen.getByRole('dialog').textContent).toContain('别的事');
});

test('a confirmation is true only for its own button', async () => {
  const { unmount } = renderInSession(<Page />);
  const answers: boolean[] = [];
  const ask = () =>
    act(() => void api.confirmDialog({ title: '删除？', confirmLabel: '删除' }).then((sure) => answers.push(sure)));

  for (const leave of [() => press('删除'), () => press('取消'), goBack, () => press('关闭弹窗')]) {
    await ask();
    await wait(300);
    leave();
    await wait(170);
  }
  expect(answers).toEqual([true, false, false, false]);

  await ask();
  await act(async () => api.showNotice({ title: '网络断开了' }));
  expect(answers).toHaveLength(5);
  await ask();
  unmount();
  await wait(0);
  expect(answers.slice(4)).toEqual([false, false]);
});

test('a dialog that must be answered stays, and a disabled answer is none', async () => {
  renderInSession(<Page />);
  const onPress = vi.fn();
  act(() =>
    api.showDialog({
      title: '选一个',
      cancelable: false,
      actions: [{ label: '甲', disabled: true, onPress }, { label: '乙' }],
    }),
  );
  goBack();
  await wait(300);
  press('关闭弹窗');
  press('甲');
  await wait(200);
  expect(screen.queryByRole('dialog')).not.toBeNull();
  expect(onPress).not.toHaveBeenCalled();
});

test('a list opens as a sheet whose way out is the cancel action', async () => {
  renderInSession(<Page />);
  const chosen: string[] = [];
  const action = (label: string, cancel = false) => ({ label, cancel, onPress: () => chosen.push(label) });
  const request = { title: '这条计划', layout: 'list' as const, actions: [action('取消', true), action('改到明天')] };
  act(() => api.showDialog(request));
  press('改到明天');
  await wait(170);
  act(() => api.showDialog(request));
  await wait(300);
  press('关闭这条计划');
  await wait(170);
  expect(chosen).toEqual(['改到明天', '取消']);
});

test('alerts come one after another; one raised by an answer waits behind the others', async () => {
  renderInSession(<AppAlertHost />);
  const shown = () => screen.getByRole('dialog').querySelector('[role=heading]')?.textContent;
  const left = vi.fn();
  act(() => {
    AppAlert.alert('一', '', [{ text: '好', onPress: () => AppAlert.alert('三') }]);
    AppAlert.alert('二', '', [{ text: '不要', style: 'cancel' }], { cancelable: true, onDismiss: left });
  });
  goBack();
  const answer = screen.getByRole('button', { name: '好' });
  fireEvent.click(answer);
  fireEvent.click(answer);
  await wait(199);
  expect(screen.queryByText('二')).toBeNull();
  await wait(1);
  expect(shown()).toBe('二');
  goBack();
  await wait(200);
  expect(left).toHaveBeenCalledTimes(1);
  expect(shown()).toBe('三');
  press('知道了');
  await wait(500);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('of two hosts only the inner one draws, and the outer one again once that has gone', async () => {
  const hosts = (inner: boolean) => (
    <>
      <AppAlertHost />
      {inner ? <AppAlertHost /> : null}
    </>
  );
  const { rerender } = renderInSession(hosts(false));
  act(() => AppAlert.alert('打不开网页'));
  for (const inner of [true, false]) {
    rerender(hosts(inner));
    await wait(500);
    expect(screen.getAllByRole('dialog')).toHaveLength(1);
  }
  press('知道了');
  await wait(500);
});
