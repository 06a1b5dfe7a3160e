/*
 * Maps every stack route except Tabs to the component that shows it, with optional first
 * parameters and a background. The table is plain data typed by the route names, so a route
 * without an entry, or an entry that is no route, fails the type check. Apart from the welcome
 * letter and the two guide screens, which are imported directly and load together with this
 * module, the components are taken from lazyScreens. Some components serve several routes, so a
 * change to one of them can show up under more than one name.
 */
import type { ComponentType } from 'react';
import type { StackRouteName } from '@/navigation/routes';
import { FeatureGuideScreen } from '@/screens/account/FeatureGuideScreen';
import { NewUserGuideScreen } from '@/screens/account/NewUserGuideScreen';
import { WelcomeLetterScreen } from '@/screens/account/WelcomeLetterScreen';
import { lazyScreens as lazy } from './lazyScreens';

/**
 * One entry of the table; only the component is required. Because it accepts any props, the
 * compiler does not compare initialParams with what the screen reads, so a parameter renamed in a
 * screen has to be renamed in the table by hand.
 */
export type StackScreen = {
  // biome-ignore lint/suspicious/noExplicitAny: each screen types the parameters that it reads
  component: ComponentType<any>;
  /**
   * Values are strings, so a number or a flag would have to be written as text. 悬浮外观设置 and 截图记账设置
   * both open FloatingPetScreen, the first with section 'overlay' and the second with
   * 'screenshot'. 疾病思维导图 gives DiagramStudioScreen three values, while 图示工坊 opens the same screen
   * with none, so that screen has to cope with their absence. 笔记 and 珀珀书页 share NotesShelfScreen
   * without any, and their entries are therefore alike.
   */
  initialParams?: Record<string, string>;
  /** The colour under the page while it is pushed; without one the navigator's own shows. */
  background?: 'page' | 'surface';
};

/** Which screen each route of the stack shows. Routes that share a screen differ by their first parameters. */
export const stackScreens: Record<Exclude<StackRouteName, 'Tabs'>, StackScreen> = {
  足迹详情: { component: lazy.FootprintDetailScreen, background: 'page' },
  珀珀彩蛋册: { component: lazy.FootprintStickerCollectionScreen, background: 'surface' },
  足迹时光回看: { component: lazy.FootprintRecapScreen, background: 'surface' },
  澜汐信箱: { component: lazy.FootprintOceanMailboxScreen },
  设置: { component: lazy.SettingsScreen },
  记忆: { component: lazy.MemoryScreen },
  我的职业: { component: lazy.CareerScreen },
  学习偏好: { component: lazy.PreferencesScreen },
  提醒设置: { component: lazy.ReminderSettingsScreen },
  关于: { component: lazy.AboutScreen },
  给你的一封信: { component: WelcomeLetterScreen },
  我的数据与隐私: { component: lazy.PrivacyDataScreen },
  新手使用教程: { component: NewUserGuideScreen },
  新功能介绍: { component: FeatureGuideScreen },
  悬浮宠物: { component: lazy.FloatingPetHubScreen },
  悬浮外观设置: { component: lazy.FloatingPetScreen, initialParams: { section: 'overlay' } },
  截图记账设置: { component: lazy.FloatingPetScreen, initialParams: { section: 'screenshot' } },
  屏幕节律设置: { component: lazy.FloatingPetScreen, initialParams: { section: 'rhythm' } },
  知识陪伴设置: { component: lazy.FloatingPetScreen, initialParams: { section: 'ambient' } },
  天气关怀: { component: lazy.WeatherCareSettingsScreen },
  天气设置: { component: lazy.WeatherSettingsScreen },
  珀珀小屋: { component: lazy.MipoHouseScreen },
  珀珀衣柜: { component: lazy.MipoWardrobeScreen },
  反馈: { component: lazy.FeedbackScreen },
  小游戏中心: { component: lazy.GameCenterScreen },
  小游戏: { component: lazy.GameShellScreen },
  错题记忆复习: { component: lazy.MemoryReviewScreen },
  记忆卡: { component: lazy.MemoryCardsScreen },
  个人学习内容: { component: lazy.PersonalLearningContentScreen },
  刷卡学习: { component: lazy.FlashcardLearningScreen },
  朗读设置: { component: lazy.SpeechSettingsScreen },
  AI密钥: { component: lazy.AiKeySettingsScreen },
  珀珀花园: { component: lazy.MipoGardenScreen },
  遗忘曲线: { component: lazy.ForgettingCurveScreen },
  笔记: { component: lazy.NotesShelfScreen },
  图示工坊: { component: lazy.DiagramStudioScreen },
  文档工坊: { component: lazy.DocumentWorkshopScreen },
  疾病思维导图: {
    component: lazy.DiagramStudioScreen,
    initialParams: { experience: 'disease', kind: 'flowchart', templateId: 'disease' },
  },
  图示查看: { component: lazy.DiagramViewerScreen },
  我的图示: { component: lazy.DiagramLibraryScreen },
  用药学习卡: { component: lazy.DrugCardScreen },
  病历模拟: { component: lazy.ClinicalCasesScreen },
  病历模拟已归档: { component: lazy.ClinicalArchivedCasesScreen },
  病历模拟病例: { component: lazy.ClinicalCaseScreen },
  病历模拟文书: { component: lazy.ClinicalDocumentScreen },
  病历校对: { component: lazy.ClinicalProofreadScreen },
  知识树: { component: lazy.KnowledgeTreeScreen },
  专注陪学: { component: lazy.FocusScreen },
  小伙伴主页: { component: lazy.FootprintCompanionProfileScreen },
  成就墙: { component: lazy.AchievementsScreen },
  模拟考场: { component: lazy.MockExamScreen },
  考点背诵: { component: lazy.MemorizeScreen },
  临床工具: { component: lazy.ClinicalToolsScreen },
  临床工具分类: { component: lazy.ClinicalCategoryScreen },
  临床工具详情: { component: lazy.ClinicalToolDetailScreen },
  快捷互动: { component: lazy.TemplateCompanionScreen },
  记账: { component: lazy.BookkeepingScreen },
  沟通大字板: { component: lazy.CommunicationBoardScreen },
  中医运气学习盘: { component: lazy.FiveMovementsSixQiScreen },
  人格探索: { component: lazy.PersonalityExplorationScreen },
  珀珀书页: { component: lazy.NotesShelfScreen },
  澄屿笔记编辑: { component: lazy.NoteEditorScreen },
  笔记回收站: { component: lazy.NotesTrashScreen },
  收藏夹: { component: lazy.CollectionsScreen },
  珀珀日程: { component: lazy.ScheduleScreen },
  学习目标: { component: lazy.LearningGoalsScreen },
  资料学习包: { component: lazy.PersonalStudyPackScreen },
  桌面小组件: { component: lazy.HomeWidgetSettingsScreen },
};
