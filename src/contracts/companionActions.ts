/** What the user can say to the pet with one tap, by theme. */
export type CompanionActionGroup = { id: string; label: string; description: string; actions: CompanionAction[] };
/**
 * An action does not say which group it belongs to, so its `id` has to be enough to tell it from
 * the actions of other groups.
 */
export type CompanionAction = { id: string; label: string };

/**
 * No action `id` occurs twice, even across groups; a new one should keep to that. `readonly`
 * covers just the outer list: the type still lets code alter a group or its `actions`, and such a
 * change would reach everyone who imports this constant, so copy before adapting.
 */
export const DEFAULT_COMPANION_ACTION_GROUPS: readonly CompanionActionGroup[] = [
  {
    id: 'study',
    label: '学习推进',
    description: '从记录里找出下一步',
    actions: [
      { id: 'today_summary', label: '看看今天的进度' },
      { id: 'study_pick', label: '现在学什么' },
      { id: 'wrong_review', label: '安排错题复习' },
      { id: 'plan_check', label: '看看学习计划' },
      { id: 'quick_start', label: '帮我快速开始' },
      { id: 'focus_sprint', label: '来一轮专注' },
    ],
  },
  {
    id: 'state',
    label: '状态陪伴',
    description: '接住情绪、进度和休息节奏',
    actions: [
      { id: 'encourage', label: '给我一点鼓励' },
      { id: 'take_break', label: '我想休息一下' },
      { id: 'daily_review', label: '陪我回顾今天' },
      { id: 'tomorrow_plan', label: '替明天留一步' },
      { id: 'small_reward', label: '选个小奖励' },
      { id: 'wind_down', label: '帮我慢慢收尾' },
    ],
  },
  {
    id: 'choices',
    label: '帮我选选',
    description: '给日常小决定一个轻松答案',
    actions: [
      { id: 'meal_pick', label: '今天吃什么' },
      { id: 'drink_pick', label: '今天喝什么' },
      { id: 'break_activity', label: '休息时做什么' },
      { id: 'tidy_up', label: '先整理哪里' },
      { id: 'decide_now', label: '帮我二选一' },
      { id: 'random_review', label: '随机复习一个' },
    ],
  },
];
