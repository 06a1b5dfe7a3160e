import type { IconName } from '@/components/ui';
import type { Destination } from '@/navigation/quickLinks';
import { buildOnboardingStudyPlanPrefill } from '@/onboarding/studyPlanPrefill';

export type StartChoice = {
  label: string;
  /** What happens after the press, in order. */
  detail: string;
  icon: IconName;
  /** Made at the press: a screen that acts once for each request id acts on each press. */
  destination(pressedAt: number): Destination;
};

/** What one can begin with, grouped by what it is for. */
export const START_CHOICES: readonly { heading: string; choices: readonly StartChoice[] }[] = [
  {
    heading: '学习',
    choices: [
      {
        label: '选择学习目标与计划',
        detail: '先选要学什么 → 安排学习节奏 → 按计划开始',
        icon: 'compass-outline',
        destination: () => ({ route: '学习目标', params: buildOnboardingStudyPlanPrefill() }),
      },
      {
        label: '选一组练习',
        detail: '也可以先试做：选科目 → 做题 → 看解析与复习错题',
        icon: 'school-outline',
        destination: (requestId) => ({ tab: '学习', params: { openStudyModeQuick: { requestId, mode: 'daily' } } }),
      },
      {
        label: '背单词',
        detail: '选词书与每日目标 → 学一组 → 按计划复习',
        icon: 'language-outline',
        destination: () => ({ route: '刷卡学习' }),
      },
    ],
  },
  {
    heading: '记账',
    choices: [
      {
        label: '记下第一笔账',
        detail: '记一笔 → 确认保存 → 查看账本，先不用截图权限',
        icon: 'wallet-outline',
        destination: (quickRequestId) => ({ route: '记账', params: { quickRequestId, quickType: 'expense' } }),
      },
    ],
  },
  {
    heading: '珀珀陪伴',
    choices: [
      {
        label: '先和珀珀聊聊',
        detail: '聊聊今天 → 记录足迹 → 看看珀珀和伙伴的回应',
        icon: 'chatbubble-ellipses-outline',
        destination: () => ({ tab: '聊天' }),
      },
    ],
  },
  {
    heading: '文档',
    choices: [
      {
        label: '制作一份文档',
        detail: '写下用途 → 预览修改 → 保存或导出',
        icon: 'document-text-outline',
        destination: () => ({ route: '文档工坊', params: { startNew: true } }),
      },
    ],
  },
];

/** Two destinations with the same key serve the same purpose, whatever they ask of the screen. */
export const onboardingPurposeKey = (destination: Destination | null | undefined): string | null => {
  if (!destination) return null;
  return 'tab' in destination ? destination.tab : destination.route;
};
