import { useMemo, useState } from 'react';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { type AppThemeColors, type IconName, useAppTheme } from '@/components/ui';
import type { FeatureGuideDestination } from './featureGuide';

export type FeatureGuideStep = {
  /** Stands above the title. */
  eyebrow: string;
  title: string;
  body: string;
  icon: IconName;
  tint: string;
  color: string;
  action: string;
  destination: FeatureGuideDestination;
  /** Shown where the guide has a page of its own. */
  bullets: readonly string[];
  /** For pages that belong to a campaign. */
  visibleOn?(now: number): boolean;
};

export type AiStepCopy = Pick<FeatureGuideStep, 'eyebrow' | 'title' | 'body' | 'action' | 'bullets'>;

export const AI_STEP_WITH_PLATFORM: AiStepCopy = {
  eyebrow: '珀珀的新本领',
  title: '你主动交给我的图片，我现在能看懂啦',
  body: '聊天里一次选一张；足迹则由你为每一条单独打开看图。开关默认关闭，也不会记住上一次选择。',
  action: '去看看',
  bullets: ['可以使用澄屿提供的共享额度', '也可以在「AI 密钥」里改用自己的密钥；密钥只保存在这台手机上'],
};

export const AI_STEP_WITHOUT_PLATFORM: AiStepCopy = {
  eyebrow: '珀珀的新本领',
  title: '自己的 AI 密钥，现在能用在更多地方',
  body: '在「设置 → AI 密钥」填一次，就能用于看图、练习和校对。不填写也没关系，题库、记账和笔记照常使用。',
  action: '去设置 AI 密钥',
  bullets: ['支持 DeepSeek、通义千问和 Kimi', 'AI 密钥只保存在这台手机上，不会上传到澄屿服务器'],
};

export const aiStepCopyFor = (platformAiAvailable: boolean): AiStepCopy =>
  platformAiAvailable ? AI_STEP_WITH_PLATFORM : AI_STEP_WITHOUT_PLATFORM;

function guideSteps(colors: AppThemeColors, platformAiAvailable: boolean): FeatureGuideStep[] {
  const look = { tint: colors.brandTint, color: colors.brand };
  return [
    {
      ...look,
      eyebrow: '从你想做的事开始',
      title: '学习、记账、陪伴，先选一个起点',
      body: '常用入口整理好了。选一个用途直接开始，中途或完成后都能换一个试试。',
      icon: 'compass-outline',
      action: '按用途开始',
      destination: 'purposeGuide',
      bullets: ['功能中心保留完整目录与搜索', '返回选择可换用途，结束探索后也能从设置重看'],
    },
    { ...look, ...aiStepCopyFor(platformAiAvailable), icon: 'options-outline', destination: 'aiKeySettings' },
  ];
}

/** The pages that count at this moment. A guide without any would be empty, so then all of them do. */
export function visibleCampaignSteps<Step extends Pick<FeatureGuideStep, 'visibleOn'>>(
  steps: readonly Step[],
  now: number,
): Step[] {
  const visible = steps.filter((step) => step.visibleOn?.(now) ?? true);
  return visible.length > 0 ? visible : [...steps];
}

/** The pages of the guide. The time is taken once, so that none comes or goes while someone is reading. */
export function useGuideSteps(): FeatureGuideStep[] {
  const { colors } = useAppTheme();
  const liveAiDisabled = useLiveAiDisabled();
  const [openedAt] = useState(Date.now);
  return useMemo(
    () => visibleCampaignSteps(guideSteps(colors, !liveAiDisabled), openedAt),
    [colors, liveAiDisabled, openedAt],
  );
}
