import type { NavigatorScreenParams } from '@react-navigation/native';

/** The six tabs in their order; the dock shows five of them. */
export const TAB_ROUTES = ['宠物', '聊天', '足迹', '任务', '学习', '记账首页'] as const;
export type TabRouteName = (typeof TAB_ROUTES)[number];

/** Every route of the root stack, in the order in which it is registered. */
export const STACK_ROUTES = [
  'Tabs',
  '足迹详情',
  '珀珀彩蛋册',
  '足迹时光回看',
  '澜汐信箱',
  '设置',
  '记忆',
  '我的职业',
  '学习偏好',
  '提醒设置',
  '关于',
  '给你的一封信',
  '我的数据与隐私',
  '新手使用教程',
  '新功能介绍',
  '悬浮宠物',
  '悬浮外观设置',
  '截图记账设置',
  '屏幕节律设置',
  '知识陪伴设置',
  '天气关怀',
  '天气设置',
  '珀珀小屋',
  '珀珀衣柜',
  '反馈',
  '小游戏中心',
  '小游戏',
  '错题记忆复习',
  '记忆卡',
  '个人学习内容',
  '刷卡学习',
  '朗读设置',
  'AI密钥',
  '珀珀花园',
  '遗忘曲线',
  '笔记',
  '图示工坊',
  '文档工坊',
  '疾病思维导图',
  '图示查看',
  '我的图示',
  '用药学习卡',
  '病历模拟',
  '病历模拟已归档',
  '病历模拟病例',
  '病历模拟文书',
  '病历校对',
  '知识树',
  '专注陪学',
  '小伙伴主页',
  '成就墙',
  '模拟考场',
  '考点背诵',
  '临床工具',
  '临床工具分类',
  '临床工具详情',
  '快捷互动',
  '记账',
  '沟通大字板',
  '中医运气学习盘',
  '人格探索',
  '珀珀书页',
  '澄屿笔记编辑',
  '笔记回收站',
  '收藏夹',
  '珀珀日程',
  '学习目标',
  '资料学习包',
  '桌面小组件',
] as const;
export type StackRouteName = (typeof STACK_ROUTES)[number];

export type RootRouteName = StackRouteName | TabRouteName;

/** Parameters are typed by the screen that reads them; here a route only promises that they are plain values. */
export type RouteParams = Record<string, unknown> | undefined;

export type TabParamList = Record<TabRouteName, RouteParams>;
export type RootStackParamList = Record<Exclude<StackRouteName, 'Tabs'>, RouteParams> & {
  Tabs: NavigatorScreenParams<TabParamList> | undefined;
};

declare global {
  namespace ReactNavigation {
    interface RootParamList extends RootStackParamList {}
  }
}
