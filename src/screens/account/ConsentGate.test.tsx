/*
 * Checks that the button does nothing before the box is ticked, and which failures the gate
 * reports itself.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/api/errors';
import { renderInSession } from '../testScreen';
import { ConsentGate } from './ConsentGate';

test('nothing is signed before it is checked; a failure is told unless the whole app answers it', async () => {
  // The first call meets a required update, all later ones a plain error.
  const signConsents = vi
    .fn()
    .mockRejectedValueOnce(new ApiError(426, '请先更新'))
    .mockRejectedValue(new Error('lost'));
  renderInSession(<ConsentGate />, { signConsents });
  const submit = () => fireEvent.click(screen.getByRole('button', { name: '确认并继续' }));
  submit();
  expect(signConsents).not.toHaveBeenCalled();

  fireEvent.click(screen.getByRole('checkbox'));
  submit();
  await waitFor(() => expect(signConsents).toHaveBeenCalledWith({ adult: true }));
  // Only when the button is idle again has the failure been dealt with; before that, a missing
  // notice would prove nothing.
  await screen.findByRole('button', { name: '确认并继续', busy: false });
  expect(screen.queryByText('提交失败')).toBeNull();

  submit();
  expect(await screen.findByText('提交失败')).toBeTruthy();
});
