/*
 * Lets the app read and steer the phone's bookkeeping notifications through a native module that
 * may be absent. Without it the status reads as unavailable and the other calls do nothing, so
 * callers need no check of their own.
 */
import { optionalModule } from '@/native/optionalModule';

export type BookkeepingNotificationStatus = {
  available: boolean;
  assistanceEnabled: boolean;
  accessEnabled: boolean;
  overlayEnabled: boolean;
  /** As the phone keeps them: to be checked before one is used. */
  pendingCandidates: unknown[];
};

type BookkeepingNotification = {
  getStatus(): BookkeepingNotificationStatus;
  setAssistanceEnabled(enabled: boolean): void;
  openNotificationAccessSettings(): void;
  openOverlayPermissionSettings(): void;
  dismissCandidate(id: string): void;
  clearPendingCandidates(): void;
};

/**
 * Looked up once, when this module loads; the functions below share the result.
 */
const phone = optionalModule<BookkeepingNotification>('BookkeepingNotification');

export function getBookkeepingNotificationStatus(): BookkeepingNotificationStatus {
  if (phone) return phone.getStatus();
  // Made afresh at each call, so a caller that changes the empty list does not affect the next
  // one.
  return {
    available: false,
    assistanceEnabled: false,
    accessEnabled: false,
    overlayEnabled: false,
    pendingCandidates: [],
  };
}

/**
 * Without the module this returns quietly, as do the calls below. Whether anything can happen has
 * to be read from `available` in the status.
 */
export const setBookkeepingNotificationEnabled = (enabled: boolean): void => phone?.setAssistanceEnabled(enabled);
export const openBookkeepingNotificationAccessSettings = (): void => phone?.openNotificationAccessSettings();
export const openBookkeepingOverlayPermissionSettings = (): void => phone?.openOverlayPermissionSettings();
export const dismissBookkeepingNotificationCandidate = (id: string): void => phone?.dismissCandidate(id);
export const clearBookkeepingNotificationCandidates = (): void => phone?.clearPendingCandidates();
