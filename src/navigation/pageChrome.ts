import {
  PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES,
  PHASE_ONE_FULLSCREEN_TOOL_ROUTES,
  PHASE_ONE_IMMERSIVE_PAGE_ROUTES,
  PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES,
} from '@/core/pageRoutes';

export * from '@/core/pageRoutes';

export type PageChrome = Readonly<{
  /** The kind of frame around the page. */
  shell: 'standard' | 'immersive' | 'fullscreenTool';
  /** What the root paints behind the page. */
  backdrop: 'solid' | 'standardScrim' | 'immersive';
  systemBars: 'theme' | 'immersiveLight';
  /** Whether the root keeps the page below the status bar; pages without it draw there themselves. */
  rootSafeAreaEdges: readonly 'top'[];
}>;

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
