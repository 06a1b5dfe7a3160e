/*
 * Asks in one dialog for the two consents that a contribution needs, then stores whichever is
 * still missing and runs the caller's `given`. `request` opens the dialog, its last action starts
 * `consent`, and a failure there ends in a notice. The hook's own `given` is true only while the
 * session holds both.
 */
import { useNavigation } from '@react-navigation/native';
import type { AppDialogApi } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { AI_PROVIDER } from '@/legal/publicLinks';
import { useAuth } from '@/session/authContext';

type Wish = {
  title: string;
  /** What is handed over, and what becomes of it. */
  gives: string;
  /**
   * Follows the provider's name in the dialog's message, so it has to read on from there.
   */
  makes: string;
};

/** What a model makes here may help others too. Both consents are asked for where they are needed. */
export function useContributionConsent({ showDialog, showNotice }: AppDialogApi, { title, gives, makes }: Wish) {
  const navigation = useNavigation();
  const session = useAuth();
  const { token, aiAuthorized, publicContentContributionAuthorized: contributes } = session;
  const { busy, run } = useBusyAction();

  const consent = (given?: () => void) =>
    run(async () => {
      try {
        // The two are awaited in turn, and one already held is not sent again. If the first
        // throws, the second is never sent.
        const answers = [
          contributes || (await session.setPublicContentContributionAuthorization(true)),
          aiAuthorized || (await session.setAiAuthorization(true)),
        ];
        // An answer of false is turned into an error, so it shows the same notice as a failed
        // request and `given` does not run.
        if (!answers.every(Boolean)) throw new Error('consent_not_given');
        given?.();
      } catch {
        const message = '网络不太顺畅，稍后重试，或到设置中管理相关授权。';
        showNotice({ title: '暂时无法继续', tone: 'danger', message });
      }
    });

  /** `given` runs once both are there. */
  function request(given?: () => void) {
    if (!token || busy) return;
    showDialog({
      title,
      message: `这次会把${gives}交给 ${AI_PROVIDER.name} ${makes}，少量去标识最终片段也可用于澄屿自身改进。相关授权可在设置分别关闭。`,
      actions: [
        { label: '暂不使用', cancel: true },
        { label: '查看详情', tone: 'neutral', onPress: () => navigation.navigate('我的数据与隐私') },
        { label: '继续', onPress: () => void consent(given) },
      ],
    });
  }
  return { given: aiAuthorized && contributes, busy, request };
}

export type ContributionConsent = ReturnType<typeof useContributionConsent>;
