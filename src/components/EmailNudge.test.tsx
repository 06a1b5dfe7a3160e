/*
 * Runs the nudge hook through its whole life for one account: shown, put off, then settled once
 * the address is verified. The steps build on each other, because each one starts from what the
 * one before left in device storage.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { api } from '@/api';
import type { SessionUser } from '@/contracts/account';
import { keyValue } from '@/native/keyValue';
import { emailVerificationNudgeStorageKey, parseEmailVerificationNudgeMemory } from '@/onboarding/emailNudge';
import { lin } from '@/screens/testScreen';
import { AuthContext, type AuthContextValue } from '@/session/authContext';
import { useEmailVerificationNudge } from './EmailNudge';

/**
 * Reads storage through the same key and parser as the hook, so the test sees what a later start
 * of the app would load.
 */
const remembered = async () =>
  parseEmailVerificationNudgeMemory(await keyValue.get(emailVerificationNudgeStorageKey('lin')));

test('the reminder shows, stays away once put off, and is done with when the address is proved', async () => {
  vi.spyOn(api, 'getAuthCapabilities').mockResolvedValue({ email: { available: true } });
  // The wrapper reads this variable whenever it renders, so a new value followed by rerender()
  // acts as a changed session.
  let user: SessionUser = { ...lin, email: 'lin@qq.com' };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthContext value={{ user } as AuthContextValue}>{children}</AuthContext>
  );
  const { result, rerender } = renderHook(useEmailVerificationNudge, { wrapper });
  await waitFor(() => expect(result.current).toMatchObject({ visible: true, audience: 'verify_existing' }));
  // The write follows the showing, so it has to be awaited before the reminder is put off.
  await waitFor(async () => expect((await remembered()).lastShownAt).not.toBeNull());

  act(() => result.current.dismissLater());
  expect(result.current.visible).toBe(false);
  await waitFor(async () => expect(await remembered()).toMatchObject({ laterCount: 1, resolvedAt: null }));

  user = { ...user, emailVerified: true };
  rerender();
  await waitFor(async () => expect((await remembered()).resolvedAt).not.toBeNull());
  expect(result.current.audience).toBe('none');
});
