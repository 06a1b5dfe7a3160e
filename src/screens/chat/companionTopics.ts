/*
 * Supplies what the quick talk shows around the server's actions: a hint and an icon for each
 * button, and the links below a reply. Action ids are plain strings from outside, so lookups by
 * them can find nothing, while shortcut keys are checked by the compiler.
 */
import type { IconName } from '@/components/ui';
import { ownEntry } from '@/core/text';
import { isBuilt } from '@/navigation/notHereYet';
import type { Destination } from '@/navigation/quickLinks';

/* What belongs to the topics of the quick talk, by the ids that the server uses. */

const COMPANION_ACTION_META: Readonly<Record<string, { hint: string; icon: IconName }>> = {
  today_summary: { hint: '题量、正确率与专注', icon: 'stats-chart-outline' },
  study_pick: { hint: '从错题和计划里挑一步', icon: 'compass-outline' },
  wrong_review: { hint: '把待复习题拆成小组', icon: 'refresh-circle-outline' },
  plan_check: { hint: '只关注下一项', icon: 'checkbox-outline' },
  quick_start: { hint: '先做五分钟最小动作', icon: 'flash-outline' },
  focus_sprint: { hint: '开启一轮短专注', icon: 'timer-outline' },
  encourage: { hint: '结合真实学习记录', icon: 'leaf-outline' },
  take_break: { hint: '给节奏留一点余地', icon: 'cafe-outline' },
  daily_review: { hint: '回看学习与生活片段', icon: 'book-outline' },
  tomorrow_plan: { hint: '只给明天留第一步', icon: 'sunny-outline' },
  small_reward: { hint: '抽一个轻量小奖励', icon: 'gift-outline' },
  wind_down: { hint: '把今天停在清楚位置', icon: 'moon-outline' },
  meal_pick: { hint: '随机一个日常吃饭灵感', icon: 'restaurant-outline' },
  drink_pick: { hint: '从常见饮品里抽一个', icon: 'water-outline' },
  break_activity: { hint: '休息五分钟做点什么', icon: 'walk-outline' },
  tidy_up: { hint: '只整理一个小地方', icon: 'albums-outline' },
  decide_now: { hint: '用可撤回规则减少纠结', icon: 'git-compare-outline' },
  random_review: { hint: '随机唤醒一个旧知识点', icon: 'dice-outline' },
};
export const companionActionMeta = (id: string) => ownEntry(COMPANION_ACTION_META, id);

/**
 * The page is the name that isBuilt is asked about; the destination is where a tap leads, either a
 * tab or a route.
 */
type Shortcut = { label: string; icon: IconName; page: string; destination: Destination };

/**
 * The satisfies check keeps the literal keys, from which CompanionShortcut is derived, so a
 * misspelt key in SHORTCUTS fails to compile. A key such as wrong_review can also be an action id;
 * the two tables are separate.
 */
const COMPANION_SHORTCUT_META = {
  study_home: { label: '去学习页', icon: 'school-outline', page: '学习', destination: { tab: '学习' } },
  wrong_review: {
    label: '开始错题复习',
    icon: 'refresh-circle-outline',
    page: '错题记忆复习',
    destination: { route: '错题记忆复习' },
  },
  focus: { label: '开始专注', icon: 'timer-outline', page: '专注陪学', destination: { route: '专注陪学' } },
  plans: { label: '打开学习计划', icon: 'checkbox-outline', page: '任务', destination: { tab: '任务' } },
  footprints: { label: '去写足迹', icon: 'paw-outline', page: '足迹', destination: { tab: '足迹' } },
} as const satisfies Record<string, Shortcut>;

export type CompanionShortcut = keyof typeof COMPANION_SHORTCUT_META;
export const companionShortcutMeta = (shortcut: CompanionShortcut): Shortcut => COMPANION_SHORTCUT_META[shortcut];

/**
 * The order is that of the links below the reply. Actions without an entry, such as take_break,
 * get none. For study_pick there are two, and if 学习 were not built, shortcutsFor would leave only
 * wrong_review.
 */
const SHORTCUTS: Readonly<Record<string, readonly CompanionShortcut[]>> = {
  today_summary: ['study_home'],
  study_pick: ['wrong_review', 'study_home'],
  wrong_review: ['wrong_review'],
  random_review: ['wrong_review'],
  plan_check: ['plans'],
  tomorrow_plan: ['plans'],
  quick_start: ['focus', 'study_home'],
  focus_sprint: ['focus'],
  daily_review: ['footprints'],
  wind_down: ['footprints', 'plans'],
};

/** Where a reply to the action can lead, as far as there is a page. */
export const shortcutsFor = (action: string): CompanionShortcut[] =>
  (ownEntry(SHORTCUTS, action) ?? []).filter((shortcut) => isBuilt(COMPANION_SHORTCUT_META[shortcut].page));
