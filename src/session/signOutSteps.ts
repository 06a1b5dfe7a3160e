import { activateScreenSnapshotAccount, clearScreenSnapshotsForUser } from '@/cache/screenSnapshots';
import { activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { activateChatSentImageAccount, clearChatSentImagesForUser } from '@/chat/sentImages';
import { activateFootprintDraftAccount, clearFootprintSessionDrafts } from '@/footprint/drafts';
import { activateFootprintShareAccount, clearFootprintShareCacheForUser } from '@/footprint/shareCache';

type SignOutStep = {
  /** What the log says when it fails. A failure never keeps anybody signed in. */
  failure: string;
  run(accountId: string, options: { accountDeleted: boolean }): unknown;
};

/** What ends the moment the user signs out, before anything is waited for. */
export function dropUnsentWork() {
  clearChatSessionDrafts();
  clearFootprintSessionDrafts();
}

/**
 * What a sign-out takes off the device, one after another. Each subject adds its own line here. What only a deleted
 * account loses stands in the shell's `accountData`.
 */
export const signOutSteps: readonly SignOutStep[] = [
  { failure: 'screen snapshots remain', run: clearScreenSnapshotsForUser },
  { failure: 'chat image cleanup remains pending', run: clearChatSentImagesForUser },
  { failure: 'footprint share cleanup remains pending', run: clearFootprintShareCacheForUser },
];

/** Names the signed-in account to the stores that hold one account's data at a time. */
export function activateAccountStores(accountId: string | null) {
  activateScreenSnapshotAccount(accountId);
  activateChatDraftAccount(accountId);
  activateFootprintDraftAccount(accountId);
  Promise.resolve(activateFootprintShareAccount(accountId)).catch((error: unknown) =>
    console.warn('footprint share cleanup remains pending', error),
  );
  activateChatSentImageAccount(accountId);
}
