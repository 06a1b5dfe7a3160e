/*
 * Follows two queued answers through the bridge and the status card: first offline, then refused
 * by the server, then accepted.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { queuePracticeAnswer } from '@/exam/practiceAnswerSync';
import { AuthContext, type AuthContextValue } from '@/session/authContext';
import { PracticeAnswerSyncBridge } from './PracticeAnswerSyncBridge';
import { PracticeAnswerSyncStatus } from './PracticeAnswerSyncStatus';

const session = { token: 'token', accountId: 'lin' } as AuthContextValue;
const answer = { questionId: 'q1', selectedAnswer: 0, examType: 'physician', subject: '', mode: 'daily' } as const;
/**
 * Stands for the app returning to the front; act applies the updates that follow from it.
 */
const comeBack = () => act(async () => void document.dispatchEvent(new Event('visibilitychange')));

it('tells what waits, delivers it when the app comes back, and leaves what was refused to the user', async () => {
  const server = vi.fn(async (): Promise<Response> => Promise.reject(new TypeError('offline')));
  vi.stubGlobal('fetch', server);
  render(
    <AuthContext value={session}>
      <PracticeAnswerSyncBridge>
        <PracticeAnswerSyncStatus />
      </PracticeAnswerSyncBridge>
    </AuthContext>,
  );
  expect(screen.getByText('正在读取本机作答记录…')).toBeTruthy();
  await act(() => queuePracticeAnswer('token', answer));
  // The same answer queued twice still counts as two.
  await act(() => queuePracticeAnswer('token', answer));
  await screen.findByText('2 道作答待同步');
  expect(screen.queryByText('打开问题反馈')).toBeNull();

  server.mockImplementation(async () => Response.json({ error: '没有这道题' }, { status: 404 }));
  await comeBack();
  await screen.findByText('打开问题反馈');
  // Clears the recorded calls but keeps the 404 reply, so the next check sees only new requests.
  server.mockClear();
  await comeBack();
  // Coming back does not send refused answers again; the button's flush(true) below does, once for
  // each of the two.
  expect(server).not.toHaveBeenCalled();

  server.mockImplementation(async () => Response.json({ petMessage: '对了' }));
  fireEvent.click(screen.getByText('重试同步'));
  await waitFor(() => expect(screen.queryByText(/作答/u)).toBeNull());
  expect(server).toHaveBeenCalledTimes(2);
});
