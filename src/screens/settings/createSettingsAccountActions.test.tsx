/*
 * Runs the account actions against mocked API, session and dialog calls, mainly to pin down what
 * the user is told when a deletion fails, succeeds or leaves something on the phone. A case builds
 * the actions through one helper, runs a single handler and reads the recorded calls. Spies are
 * restored after each test, so a rejected call does not reach the next case.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { ApiError, NetworkError } from '@/api/errors';
import { AppAlert } from '@/components/ui';
import { imagePicker } from '@/native/imagePicker';
import { lin } from '@/screens/testScreen';
import { createSettingsAccountActions, type SettingsAccountActionInputs } from './createSettingsAccountActions';
import { SETTINGS_FIELDS } from './settingsFields';

afterEach(() => vi.restoreAllMocks());

/** The page's state as one redraw sees it; what is set counts for the next one. */
function actionsWith(known: Partial<SettingsAccountActionInputs>) {
  // The setter names are derived from the state fields, so deletePassword gives setDeletePassword,
  // and a new field gets its mock without a change here.
  const setters = Object.keys(SETTINGS_FIELDS).map((name) => [`set${name[0].toUpperCase()}${name.slice(1)}`, vi.fn()]);
  const showNotice = vi.fn();
  // Later entries win, so known can replace a default field, a setter, the token or the user.
  const settings = {
    ...SETTINGS_FIELDS,
    ...Object.fromEntries(setters),
    token: 'token',
    user: lin,
    showNotice,
    ...known,
  };
  return { ...createSettingsAccountActions(settings), showNotice };
}

const REFUSED = '密码不正确或网络异常，账号未被删除。';
test.each([
  ['the server refuses', new ApiError(403, '密码不正确'), REFUSED],
  ['nobody answers', new NetworkError(), '暂时无法连接服务器，请检查网络后重试。'],
  ['the server breaks', new ApiError(500, ''), /账号可能已经注销/u],
  ['the answer cannot be read', new SyntaxError('Unexpected token'), /账号可能已经注销/u],
])('no deletion is called done or undone when %s', async (_, failure, message) => {
  vi.spyOn(api, 'deleteAccount').mockRejectedValue(failure);
  const logout = vi.fn();
  const { handleDeleteAccount, showNotice } = actionsWith({ deletePassword: 'quiet-pond', logout });
  await handleDeleteAccount();
  // Comparing the whole call list also proves that exactly one notice was shown.
  expect(showNotice.mock.calls).toEqual([[expect.objectContaining({ message: expect.stringMatching(message) })]]);
  expect(logout).not.toHaveBeenCalled();
});

test.each([
  [null, /已永久删除，无法恢复/u],
  ['account_erasure_incomplete', /重新打开澄屿后会在恢复登录前继续处理/u],
  ['bookkeeping_local_erasure_user_unavailable', /清除澄屿的应用数据/u],
  ['bookkeeping_local_erasure_durable_barrier_unavailable', /清除澄屿的应用数据/u],
])('after a deletion the user is signed out, and told what the phone still holds: %s', async (left, message) => {
  vi.spyOn(api, 'deleteAccount').mockResolvedValue(undefined);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined);
  const logout = vi.fn(async ({ accountDeleted = false } = {}) => {
    // Only the logout that reports the deletion fails; the plain one after it succeeds.
    if (accountDeleted && left) throw new Error(left);
  });
  await actionsWith({ deletePassword: 'quiet-pond', logout }).handleDeleteAccount();
  // With left = null one call is expected; with a message, a second call without arguments must
  // follow the failed one.
  expect(logout.mock.calls).toEqual([[{ accountDeleted: true }], ...(left ? [[]] : [])]);
  expect(alert.mock.calls).toEqual([['账号已注销', expect.stringMatching(message)]]);
});

test('a picture that cannot be read is not passed over in silence', async () => {
  vi.spyOn(imagePicker, 'fromLibrary').mockRejectedValue(new Error('The source image cannot be decoded.'));
  const { handleChangeAvatar, showNotice } = actionsWith({ confirmDialog: async () => true });
  await handleChangeAvatar();
  expect(showNotice).toHaveBeenCalledWith(expect.objectContaining({ message: '更换头像失败，请稍后再试。' }));
});
