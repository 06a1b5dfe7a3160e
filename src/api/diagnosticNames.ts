/*
 * Reduces whatever describes a request or an action to a word from fixed lists. Outcomes, actions,
 * methods and pages are looked up as they are, while a path is translated into a feature name
 * through two tables. Input that matches nothing becomes a catch-all word, so these functions need
 * no checks by their callers.
 */
import * as chromeRoutes from '@/core/pageRoutes';
import { ownEntry } from '@/core/text';

/** The only words that a diagnostic record may hold: nothing a person wrote, and no path, ever gets into one. */

export const DIAGNOSTIC_OUTCOMES = [
  'success',
  'http_error',
  'timeout',
  'cancelled',
  'unreachable',
  'invalid_response',
  'blocked',
  'error',
] as const;
export type DiagnosticOutcome = (typeof DIAGNOSTIC_OUTCOMES)[number];

export const DIAGNOSTIC_ACTIONS = [
  'image_pick',
  'image_prepare',
  'image_vision',
  'chat_send',
  'image_flow',
  'feedback_submit',
] as const;
export type DiagnosticAction = (typeof DIAGNOSTIC_ACTIONS)[number] | 'other';

const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'HEAD', 'OPTIONS'] as const;
export type DiagnosticMethod = (typeof METHODS)[number] | 'OTHER';

/**
 * Returns the word from the list, compared strictly and with its case: `get` is not `GET` and
 * becomes `OTHER`. Input that is not a string matches nothing.
 */
const known = <T extends string, F extends string>(words: readonly T[], word: unknown, otherwise: F): T | F =>
  words.find((each) => each === word) ?? otherwise;

export const safeDiagnosticOutcome = (outcome: unknown) => known(DIAGNOSTIC_OUTCOMES, outcome, 'error');
export const safeDiagnosticAction = (action: unknown) => known(DIAGNOSTIC_ACTIONS, action, 'other');
export const safeDiagnosticMethod = (method: unknown) => known(METHODS, method, 'OTHER');

/**
 * `flat` lets a route export be a single name or a list of names. The loop below adds further
 * names while the module loads, before anything can ask for a page.
 */
const PAGES = new Set(Object.values(chromeRoutes).flat());
for (const page of [
  ...['startup', 'unknown', 'Tabs', '问题反馈', '关于', '记忆', '学习偏好', '我的数据与隐私', '足迹详情'],
  ...['给你的一封信', '登录', '注册', '我的职业', '新手使用教程', '新功能介绍', '笔记回收站', '病历模拟'],
  ...['病历模拟病例', '病历模拟文书', '病历模拟已归档', '病历校对', '成就墙', '珀珀花园', '珀珀日程', '珀珀小屋'],
  ...['珀珀衣柜', '反馈', '截图记账设置', '快捷互动', '朗读设置', '临床工具', '临床工具分类', '临床工具详情'],
  ...['屏幕节律设置', '收藏夹', '天气关怀', '天气设置', '小游戏', '小游戏中心', '悬浮宠物', '悬浮外观设置'],
  ...['用药学习卡', '知识陪伴设置', '知识树', '桌面小组件', 'AI密钥'],
]) {
  PAGES.add(page);
}

/**
 * A page that is missing from `PAGES` is reported as `other`, so a new screen needs its exact
 * route name there to be told apart.
 */
export function safeDiagnosticPage(routeName: unknown): string {
  return typeof routeName === 'string' && PAGES.has(routeName) ? routeName : 'other';
}

/**
 * Consulted before the segments, so `/chat/messages` is `chat_history`, while a chat path without
 * an entry here is just `chat`.
 */
const FEATURE_BY_PATH: Readonly<Record<string, string>> = {
  '/chat/send': 'chat_send',
  '/chat/messages': 'chat_history',
  '/chat/send/byok/prepare': 'chat_byok_prepare',
  '/chat/send/byok/complete': 'chat_byok_complete',
  '/ai/vision/analyze': 'image_vision',
  '/feedback': 'feedback',
  '/app-feedback': 'feedback',
  '/pet': 'pet',
  '/tasks': 'tasks',
  '/app-config': 'app_config',
};

const FEATURE_BY_SEGMENT: Readonly<Record<string, string>> = {
  auth: 'auth',
  chat: 'chat',
  ai: 'ai',
  bookkeeping: 'bookkeeping',
  'bookkeeping-v2': 'bookkeeping',
  tasks: 'tasks',
  memories: 'memory',
  memory: 'memory',
  pet: 'pet',
  pets: 'pet',
  learning: 'learning',
  'learning-cards': 'learning',
  'learning-coach': 'learning',
  notes: 'notes',
  'medical-notes': 'notes',
  'document-workshop': 'documents',
  'native-focus': 'focus',
  focus: 'focus',
  weather: 'weather',
  sync: 'sync',
  notifications: 'notifications',
  schedule: 'schedule',
  footprints: 'footprints',
  'app-feedback': 'feedback',
  feedback: 'feedback',
  'personal-study-packs': 'study_pack',
};

/**
 * Drops the query and fragment, then tries the whole path and after it the first segment. For
 * `/tasks/7?x=1` the bare path `/tasks/7` has no entry, and its segment `tasks` gives `tasks`. The
 * path must begin with a slash, because index 1 of the split is taken: `tasks/7` would look up `7`
 * and end as `other`.
 */
export function diagnosticFeature(path: string): string {
  const bare = path.split(/[?#]/u, 1)[0];
  return ownEntry(FEATURE_BY_PATH, bare) ?? ownEntry(FEATURE_BY_SEGMENT, bare.split('/')[1] ?? '') ?? 'other';
}
