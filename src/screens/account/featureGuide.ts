import type { Destination } from '@/navigation/quickLinks';

/** Where a page of the feature guide can lead. */
export const FEATURE_GUIDE_ROUTES = {
  purposeGuide: { route: '新手使用教程' },
  feedback: { route: '反馈' },
  learningCoach: { route: '学习目标' },
  notesWorkshop: { route: '珀珀书页' },
  oceanMailbox: { route: '澜汐信箱' },
  privacyData: { route: '我的数据与隐私' },
  focusCompanion: { route: '专注陪学' },
  planCalendar: { tab: '任务' },
  bookkeeping: { route: '记账' },
  aiKeySettings: { route: 'AI密钥' },
  clinicalTools: { route: '临床工具' },
  clinicalProofread: { route: '病历校对' },
  flashcards: { route: '刷卡学习' },
  personalStudyPack: { route: '资料学习包' },
  mipoWardrobe: { route: '珀珀衣柜' },
  footprintTimeline: { tab: '足迹' },
  mipoGarden: { route: '珀珀花园' },
  learningHome: { tab: '学习' },
  chatHub: { tab: '聊天' },
} as const satisfies Record<string, Destination>;

export type FeatureGuideDestination = keyof typeof FEATURE_GUIDE_ROUTES;
