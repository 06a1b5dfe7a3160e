import { createAccountEpoch } from '@/core/account';

/** Whose reminders the phone may hold. A run that began for another account, or for none, plans nothing more. */
export const reminderAccount = createAccountEpoch();
