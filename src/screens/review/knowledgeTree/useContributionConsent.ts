/*
 * Asks in one dialog for the two authorisations that generation depends on, and reports whether
 * both are held. Agreeing only stores the consents: the action that called request is not resumed,
 * so the user has to start it again.
 */
import { useNavigation } from '@react-navigation/native';
import type { AppDialogApi } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { AI_PROVIDER } from '@/legal/publicLinks';
import { useAuth } from '@/session/authContext';

/** What is made of a topic may help others too. Both consents are asked for where they are needed. */
export function useContributionConsent({ showDialog, showNotice }: AppDialogApi) {
  const navigation = useNavigation();
  const session = useAuth();
  const { token, aiAuthorized, publicContentContributionAuthorized: contributes } = session;
  const { busy, run } = useBusyAction();

  const consent = () =>
    run(async () => {
      try {
        // An authorisation already held is not requested again. The calls run one after the other,
        // and a false answer to the first still lets the second go out, so one consent may end up
        // stored even though the failure notice appears.
        const given = [
          contributes || (await session.setPublicContentContributionAuthorization(true)),
          aiAuthorized || (await session.setAiAuthorization(true)),
        ];
        if (!given.every(Boolean)) throw new Error('consent_not_given');
      } catch {
        const message = '网络不太顺畅，稍后重试，或到设置中管理相关授权。';
        showNotice({ title: '暂时无法继续', tone: 'danger', message });
      }
    });

  function request() {
    if (!token || busy) return;
    showDialog({
      title: '继续生成知识内容',
      message: `这次会把你输入的主题交给 ${AI_PROVIDER.name} 生成；经筛查合格的知识树和练习题可加入公共知识池，少量去标识最终片段也可用于澄屿自身改进。相关授权可在设置分别关闭。`,
      actions: [
        { label: '暂不使用', cancel: true },
        { label: '查看详情', tone: 'neutral', onPress: () => navigation.navigate('我的数据与隐私') },
        { label: '继续', onPress: () => void consent() },
      ],
    });
  }
  return { given: aiAuthorized && contributes, busy, request };
}

export type ContributionConsent = ReturnType<typeof useContributionConsent>;
