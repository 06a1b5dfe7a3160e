import { loadByokProfile } from '@/ai/byokRuntime';
import { activateScreenSnapshotAccount, clearScreenSnapshotsForUser } from '@/cache/screenSnapshots';
import { activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { activateChatSentImageAccount, clearChatSentImagesForUser } from '@/chat/sentImages';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { clearUserDataExport } from '@/export/userData';
import { activateFootprintDraftAccount, clearFootprintSessionDrafts } from '@/footprint/drafts';
import { activateFootprintShareAccount, clearFootprintShareCacheForUser } from '@/footprint/shareCache';
import { keyValue } from '@/native/keyValue';
import { receiptReminderManager } from '@/notifications/receiptReminderManager';
import { reminderAccount } from '@/notifications/reminderAccount';
import { withdrawReminders } from '@/notifications/reminderSets';
import { stopSpeech } from '@/speech/stopSpeech';
import { activateWordLearningAccount, clearFlashcardLearningAccount } from '@/words/learningAccount';

type SignOutOptions = { accountDeleted: boolean };
type SignOutStep = {
  /** What the log says when it fails. */
  failure: string;
  /** Without an account when the app has not learned yet who is signed in. */
  run(accountId: string | null, options: SignOutOptions): unknown;
};

/** A failure never keeps anybody signed in. */
async function attempt(failure: string, run: () => unknown) {
  try {
    await run();
  } catch (error) {
    console.warn(failure, error);
  }
}

/**
 * What ends the moment the user signs out, while the session is still on the device: should the app die now, the next
 * start finds that the photos were to go, and goes on with them.
 */
export async function leaveAccount(accountId: string | null, { accountDeleted }: SignOutOptions) {
  clearChatSessionDrafts();
  clearFootprintSessionDrafts();
  practiceAnswerSync.stop();
  reminderAccount.activate(null);
  await Promise.all([
    attempt('speech could not be stopped during logout', () => stopSpeech.call()),
    attempt('footprint share cleanup remains pending', () => clearFootprintShareCacheForUser(accountId)),
    attempt('chat image cleanup remains pending', () => clearChatSentImagesForUser(accountId)),
    attempt('reminders remain', withdrawReminders),
    attempt('receipt reminders remain', () => receiptReminderManager.stop(accountId, accountDeleted)),
  ]);
}

/**
 * What a sign-out then takes off the device, one after another. Each subject adds its own line here. What only a deleted
 * account loses stands in the shell's `accountData`.
 */
const signOutSteps: readonly SignOutStep[] = [
  { failure: 'screen snapshots remain', run: clearScreenSnapshotsForUser },
  { failure: 'data export remains', run: clearUserDataExport },
  { failure: 'words remain', run: (accountId) => clearFlashcardLearningAccount(keyValue, accountId) },
];

export async function cleanUpAfterSignOut(accountId: string | null, options: SignOutOptions) {
  for (const { failure, run } of signOutSteps) await attempt(failure, () => run(accountId, options));
}

/** Names the signed-in account to the stores that hold one account's data at a time. */
export function activateAccountStores(accountId: string | null) {
  activateScreenSnapshotAccount(accountId);
  activateChatDraftAccount(accountId);
  activateFootprintDraftAccount(accountId);
  Promise.resolve(activateFootprintShareAccount(accountId)).catch((error: unknown) =>
    console.warn('footprint share cleanup remains pending', error),
  );
  activateChatSentImageAccount(accountId);
  activateWordLearningAccount(accountId);
  reminderAccount.activate(accountId);
  void loadByokProfile(accountId);
}
