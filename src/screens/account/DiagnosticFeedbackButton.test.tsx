/*
 * Follows one report through a failure, a retry and a change of account, counting the calls that
 * reach the API.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import { lin, renderInSession } from '../testScreen';
import { DiagnosticFeedbackButton } from './DiagnosticFeedbackButton';

test('two presses send once, a failure can be retried, and the answer belongs to its account', async () => {
  const send = vi
    .spyOn(api, 'submitDiagnosticFeedback')
    .mockRejectedValueOnce(new NetworkError())
    .mockResolvedValue({ alreadySubmitted: false, reward: { coins: 30, exp: 7 } });
  const view = renderInSession(<DiagnosticFeedbackButton />);
  const press = () => fireEvent.click(screen.getByRole('button'));
  // The second press comes while the first is still under way and must not send again.
  press();
  press();
  expect(await screen.findByText(/^暂时没能发送/u)).toBeTruthy();
  expect(send).toHaveBeenCalledTimes(1);

  press();
  expect(await screen.findByText('收到啦，谢谢你帮我变得更好！30 金币和 7 经验已到账。')).toBeTruthy();
  // After a success the button is spent, so the count stays at the two calls made before.
  press();
  expect(send).toHaveBeenCalledTimes(2);
  expect(send.mock.lastCall?.[1]).toMatchObject({ campaign: 'experience-2026-09', platform: 'web' });

  // Another account finds the button as new, without the thanks meant for the first.
  view.change({ user: { ...lin, id: 'zhou' } });
  expect(screen.getByText('一键发送运行记录')).toBeTruthy();
});
