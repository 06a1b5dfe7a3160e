import { isRecord } from '@/core/text';
import { PLAN_QUICK_CARDS_KEY, SCHEDULE_CARDS_KEY } from './localPrefs';

/** What the form for new plans makes. */
export type TaskCreateKind = 'plan' | 'countdown' | 'anniversary';

/** Opens the schedule, or there the form for a kind of event; or the form for a new plan. */
type QuickCardAction =
  { kind: 'agenda'; createKind?: 'course' | 'shift' } | { kind: 'create'; createKind: TaskCreateKind };

export type PlanQuickCardKey = 'schedule' | 'countdown' | 'anniversary' | 'course' | 'shift';

/** The large shortcuts below the calendar. */
export const PLAN_QUICK_CARD_CATALOG = [
  {
    key: 'schedule',
    title: '计划日程',
    subtitle: '日程总览与时间轴',
    icon: 'calendar-outline',
    color: '#3E7C59',
    tint: 'rgba(62,124,89,0.12)',
    action: { kind: 'agenda' },
  },
  {
    key: 'countdown',
    title: '倒数日',
    subtitle: '考试与目标日提醒',
    icon: 'hourglass-outline',
    color: '#B0713C',
    tint: 'rgba(176,113,60,0.12)',
    action: { kind: 'create', createKind: 'countdown' },
  },
  {
    key: 'anniversary',
    title: '纪念日',
    subtitle: '重要日子年年记得',
    icon: 'heart-outline',
    color: '#B05457',
    tint: 'rgba(176,84,87,0.12)',
    action: { kind: 'create', createKind: 'anniversary' },
  },
  {
    key: 'course',
    title: '课程表',
    subtitle: '单双周、教室与课前提醒',
    icon: 'school-outline',
    color: '#4F7CAC',
    tint: 'rgba(79,124,172,0.12)',
    action: { kind: 'agenda', createKind: 'course' },
  },
  {
    key: 'shift',
    title: '排班表',
    subtitle: '白夜班、跨天与交班提醒',
    icon: 'briefcase-outline',
    color: '#9B6B43',
    tint: 'rgba(155,107,67,0.12)',
    action: { kind: 'agenda', createKind: 'shift' },
  },
] as const satisfies readonly {
  key: PlanQuickCardKey;
  title: string;
  subtitle: string;
  icon: string;
  color: string;
  tint: string;
  action: QuickCardAction;
}[];

export type PlanQuickCard = (typeof PLAN_QUICK_CARD_CATALOG)[number];

export const MAX_PLAN_QUICK_CARDS = 2;
export const DEFAULT_PLAN_QUICK_CARDS: readonly PlanQuickCardKey[] = ['course', 'shift'];

const isKey = (value: unknown): value is PlanQuickCardKey => PLAN_QUICK_CARD_CATALOG.some(({ key }) => key === value);

/** A choice from anything that was stored. Nobody's choice is the default one; an empty choice stays empty. */
export function normalizePlanQuickCardSelection(value: unknown): PlanQuickCardKey[] {
  if (!Array.isArray(value)) return [...DEFAULT_PLAN_QUICK_CARDS];
  return [...new Set(value.filter(isKey))].slice(0, MAX_PLAN_QUICK_CARDS);
}

export function migrateLegacyScheduleCardVisibility(legacy: { course?: unknown; shift?: unknown }): PlanQuickCardKey[] {
  return (['course', 'shift'] as const).filter((key) => legacy[key] !== false);
}

/** The choice after a tap on a card; a third one takes the place of the oldest. */
export function togglePlanQuickCard(choice: readonly PlanQuickCardKey[], key: string): PlanQuickCardKey[] {
  if (!isKey(key)) return [...choice];
  if (choice.includes(key)) return choice.filter((chosen) => chosen !== key);
  return [...choice, key].slice(-MAX_PLAN_QUICK_CARDS);
}

/** The choice that the phone remembers, also one of an earlier version. */
export function rememberedQuickCards(peek: (key: string) => string | null): PlanQuickCardKey[] {
  try {
    const stored = peek(PLAN_QUICK_CARDS_KEY);
    if (stored) return normalizePlanQuickCardSelection(JSON.parse(stored));
    const legacy: unknown = JSON.parse(peek(SCHEDULE_CARDS_KEY) ?? 'null');
    return isRecord(legacy) ? migrateLegacyScheduleCardVisibility(legacy) : [...DEFAULT_PLAN_QUICK_CARDS];
  } catch {
    return [...DEFAULT_PLAN_QUICK_CARDS];
  }
}
