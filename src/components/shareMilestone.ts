import { useState } from 'react';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AppDialogApi } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import {
  type AchievementShareSnapshot,
  achievementShareFileText,
  achievementShareHtml,
  createAchievementShareSnapshot,
} from '@/export/achievementShare';
import { type ResolvedBrandSignature, resolveStoredBrandSignature } from '@/export/brandSignature';
import { currentMipoShareDataUri } from '@/export/dataUris';
import { SHARE_CARD_4_5_PAGE } from '@/export/printPageSize';
import { renderHtmlShareCard } from '@/export/shareCard';
import { useAuth } from '@/session/authContext';
import { presentLocalShareCardActions, type ShareCardOutcome } from './presentShareCard';

export type AchievementShareResult = {
  action: ShareCardOutcome;
  fallbackReason: string | null;
  effectiveQrMode: ResolvedBrandSignature['effectiveQrMode'];
};

type ShareRequest = {
  token: string | null;
  snapshot: AchievementShareSnapshot;
  /** The outfit in which the pet is drawn; without one it wears its own. */
  mascotSkinId?: string;
  dialog: AppDialogApi;
};

/** Draws the card of a milestone while the user is asked what to do with it. Fails with the error of either. */
export async function shareAchievementSnapshot({
  token,
  snapshot,
  mascotSkinId,
  dialog,
}: ShareRequest): Promise<AchievementShareResult> {
  const signing = resolveStoredBrandSignature(token);
  const draw = async () => {
    const [signature, mascotDataUri] = await Promise.all([signing, currentMipoShareDataUri(mascotSkinId)]);
    return renderHtmlShareCard({
      html: achievementShareHtml({ snapshot, signature, mascotDataUri }),
      pageSize: SHARE_CARD_4_5_PAGE,
      namespace: 'achievement-share',
      documentId: achievementShareFileText(snapshot.sourceId),
      cacheDirectory: 'AchievementShareCards',
      fileName: `${achievementShareFileText(snapshot.title)}-${Date.now()}`,
    });
  };
  const action = await presentLocalShareCardActions(draw(), {
    dialog,
    title: snapshot.title,
    savedMessage: '分享卡已保存到系统相册',
  });
  const { fallbackReason, effectiveQrMode } = await signing;
  return { action, fallbackReason: action === 'cancelled' ? null : fallbackReason, effectiveQrMode };
}

type Milestone = Parameters<typeof createAchievementShareSnapshot>[0] & { mascotSkinId?: string };

/**
 * Shares milestones from a page, one at a time. `sharing` is the `sourceId` of the one that is on its way; `failed` is
 * said when an error has nothing better to say.
 */
export function useShareMilestone(dialog: AppDialogApi, failed = '请稍后再试。') {
  const { token, user } = useAuth();
  const { run } = useBusyAction();
  const [sharing, setSharing] = useState<string | null>(null);

  const share = ({ mascotSkinId, ...milestone }: Milestone) =>
    run(async () => {
      const snapshot = createAchievementShareSnapshot({ nickname: user?.displayName, ...milestone });
      setSharing(snapshot.sourceId);
      try {
        const { fallbackReason } = await shareAchievementSnapshot({ token, snapshot, mascotSkinId, dialog });
        if (fallbackReason) dialog.showNotice({ title: '已使用官网二维码', message: fallbackReason });
      } catch (error) {
        const message = userFacingErrorMessage(error, failed);
        dialog.showNotice({ title: '分享卡没有生成', tone: 'danger', message });
      } finally {
        setSharing(null);
      }
    });
  return { share, sharing };
}
