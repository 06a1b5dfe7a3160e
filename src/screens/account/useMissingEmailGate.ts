import { createStore, useStore } from '@/core/signals';
import { decideMissingEmailGate } from '@/onboarding/missingEmailGate';
import { useAuth } from '@/session/authContext';

/**
 * The account has its contact as soon as the server has taken the code. Without this the gate would vanish in that
 * moment, and the good news with it.
 */
export const tellingTheNews = createStore(false);

/** Whether the signed-in account must first prove a phone number or an address. */
export function useMissingEmailGate(): { blocked: boolean } {
  const { token, user } = useAuth();
  const held = useStore(tellingTheNews);
  if (!token || !user) return { blocked: false };
  const emailVerified = user.emailVerified === true;
  const phoneVerified = user.phoneVerified === true;
  return { blocked: held || decideMissingEmailGate({ emailVerified, phoneVerified }).blocked };
}
