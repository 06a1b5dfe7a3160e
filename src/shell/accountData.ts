import { screenSnapshotData } from '@/cache/screenSnapshots';
import { chatDraftData } from '@/chat/draft';
import { sentImageData } from '@/chat/sentImages';
import { dockPreferenceKey } from '@/components/dock/DockPreferenceProvider';
import { lastKnownThemeData } from '@/components/ui/themeCache';
import type { AccountData } from '@/core/account';
import { activityReadKey } from '@/footprint/activityWatch';
import { footprintDraftData } from '@/footprint/drafts';
import { footprintShareData } from '@/footprint/shareCache';
import { emailNudgeData } from '@/onboarding/emailNudge';
import { featureGuideData } from '@/onboarding/featureGuideSeen';
import { petCatalogData } from '@/pet/catalogRepository';

/**
 * Everything that an account leaves on the device. A deleted account loses all of it, also when the app dies half way:
 * whoever stores something under an account's name adds a line here.
 */
export const accountData: readonly AccountData[] = [
  chatDraftData,
  sentImageData,
  footprintDraftData,
  footprintShareData,
  screenSnapshotData,
  lastKnownThemeData,
  emailNudgeData,
  featureGuideData,
  petCatalogData,
  { name: 'dock preference', keys: (accountId) => [dockPreferenceKey(accountId)] },
  { name: 'journal read mark', keys: (accountId) => [activityReadKey(accountId)] },
];
