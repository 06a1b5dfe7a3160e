export type PageChrome = Readonly<{
  /** The kind of frame around the page. */
  shell: 'standard' | 'immersive' | 'fullscreenTool';
  /** What the root paints behind the page. */
  backdrop: 'solid' | 'standardScrim' | 'immersive';
  systemBars: 'theme' | 'immersiveLight';
  /** Whether the root keeps the page below the status bar; pages without it draw there themselves. */
  rootSafeAreaEdges: readonly 'top'[];
}>;

export const PHASE_ONE_STANDARD_PAGE_ROUTES: readonly string[] = [
  '设置',
  '提醒设置',
  '文档工坊',
  '图示查看',
  '笔记',
  '珀珀书页',
  '澄屿笔记编辑',
  '错题记忆复习',
  '记忆卡',
  '个人学习内容',
  '刷卡学习',
  '遗忘曲线',
  '模拟考场',
  '考点背诵',
  '人格探索',
  '图示工坊',
  '疾病思维导图',
  '我的图示',
];
export const PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES: readonly string[] = ['宠物', '聊天', '任务', '学习'];
export const PHASE_ONE_IMMERSIVE_PAGE_ROUTES: readonly string[] = ['足迹', '小伙伴主页'];
export const PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES: readonly string[] = [
  '澜汐信箱',
  '珀珀彩蛋册',
  '足迹时光回看',
  '专注陪学',
  '记账',
  '记账首页',
  '中医运气学习盘',
  '学习目标',
];
export const PHASE_ONE_FULLSCREEN_TOOL_ROUTES: readonly string[] = ['沟通大字板', '资料学习包'];
export const NESTED_TAB_CONTAINER_ROUTE = 'Tabs';
const WELCOME_LETTER_ROUTE = '给你的一封信';

const standard: PageChrome = {
  shell: 'standard',
  backdrop: 'solid',
  systemBars: 'theme',
  rootSafeAreaEdges: ['top'],
};
const atmosphericDock: PageChrome = { ...standard, backdrop: 'standardScrim' };
const pageOwned: PageChrome = { ...standard, rootSafeAreaEdges: [] };
const fullscreenTool: PageChrome = { ...pageOwned, shell: 'fullscreenTool' };
const immersive: PageChrome = {
  shell: 'immersive',
  backdrop: 'immersive',
  systemBars: 'immersiveLight',
  rootSafeAreaEdges: [],
};

const CHROMES: readonly (readonly [readonly string[], PageChrome])[] = [
  [PHASE_ONE_IMMERSIVE_PAGE_ROUTES, immersive],
  [PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES, atmosphericDock],
  [PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES, pageOwned],
  [PHASE_ONE_FULLSCREEN_TOOL_ROUTES, fullscreenTool],
  [[WELCOME_LETTER_ROUTE], pageOwned],
];

export function pageChromeForRoute(routeName: string | null | undefined): PageChrome {
  const name = routeName?.trim() ?? '';
  return CHROMES.find(([routes]) => routes.includes(name))?.[1] ?? standard;
}

/** The top padding of a route's content. Each tab pads its own scene, so their container has none. */
export function routeTopInset(routeName: string, topInset: number): number {
  if (routeName === NESTED_TAB_CONTAINER_ROUTE) return 0;
  return pageChromeForRoute(routeName).rootSafeAreaEdges.includes('top') ? topInset : 0;
}
