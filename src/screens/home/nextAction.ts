import type { IconName } from '@/components/ui';
import { localDayKey, timeLabel } from '@/core/days';
import type { FeatureRegistryEntry } from '@/features/registry';
import { isBuilt } from '@/navigation/notHereYet';
import type { Destination } from '@/navigation/quickLinks';
import type { HomeNews } from './useIdleContext';

/** The one thing that the page suggests to do next. */
export type HomeNextAction = {
  key: string;
  eyebrow: string;
  title: string;
  meta: string;
  icon: IconName;
  /** One of the theme's colours, or a colour of its own. */
  accent: 'brand' | 'violet' | (string & {});
  /** Where it leads, unless it is a feature. */
  to?: Destination;
  feature?: FeatureRegistryEntry;
};

const FIRST_SET = 20;

/** What waits comes first: reviews that are due, then the plan. */
function waiting({ reviewsDue, about }: HomeNews): HomeNextAction | undefined {
  const plan = about.upcomingTask?.description;
  if (reviewsDue > 0 && isBuilt('错题记忆复习')) {
    return {
      key: 'review',
      eyebrow: '今天最值得先做',
      title: `${reviewsDue} 道错题已到期`,
      meta: `本轮先做 ${Math.min(FIRST_SET, reviewsDue)} 道，完成后可继续下一组`,
      icon: 'analytics-outline',
      accent: '#546ca8',
      to: { route: '错题记忆复习' },
    };
  }
  if (!plan) return undefined;
  return {
    key: 'plan',
    eyebrow: '接着完成计划',
    title: plan,
    meta: '打开计划页查看时间与提醒',
    icon: 'checkbox-outline',
    accent: '#a66c21',
    to: { tab: '任务' },
  };
}

const discovered = (feature: FeatureRegistryEntry): HomeNextAction => ({
  key: `feature-discovery:${feature.id}`,
  eyebrow: '你可能还没发现',
  title: feature.name,
  meta: feature.description,
  icon: feature.icon as IconName,
  accent: feature.color,
  feature,
});

const NOTES: HomeNextAction = {
  key: 'notes-new',
  eyebrow: '把今天学到的留下来',
  title: '打开珀珀笔记',
  meta: '题目、知识树和聊天里的内容都能放进来',
  icon: 'book-outline',
  accent: 'violet',
  to: { route: '珀珀书页' },
};
const SCHEDULE: HomeNextAction = {
  key: 'schedule',
  eyebrow: '看看接下来的安排',
  title: '补一项课程、值班或生活日程',
  meta: '珀珀会在合适的时间提醒你',
  icon: 'calendar-outline',
  accent: 'brand',
  to: { route: '珀珀日程' },
};
const FOCUS: HomeNextAction = {
  key: 'focus',
  eyebrow: '从一个小动作开始',
  title: '来一轮短专注',
  meta: '先完成五分钟，再决定要不要继续',
  icon: 'timer-outline',
  accent: 'brand',
  to: { route: '专注陪学' },
};

/** Always something: what waits, else the feature of the day, else one of a few small beginnings, another each day. */
export function homeNextAction(news: HomeNews, discovery: FeatureRegistryEntry | null, now: number): HomeNextAction {
  const found = waiting(news) ?? (discovery && discovered(discovery));
  if (found) return found;
  const beginnings = [NOTES, ...(news.nextSchedule ? [] : [SCHEDULE]), FOCUS].filter(
    ({ to }) => to && 'route' in to && isBuilt(to.route),
  );
  return beginnings[new Date(now).getDate() % beginnings.length];
}

const DAY_MS = 86_400_000;

/** 今天 08:05 */
export function nextScheduleTime(startAt: number, now: number): string {
  const day = localDayKey(startAt);
  const date = new Date(startAt);
  const tomorrow = new Date(now).setHours(12) + DAY_MS;
  const name =
    day === localDayKey(now)
      ? '今天'
      : day === localDayKey(tomorrow)
        ? '明天'
        : `${date.getMonth() + 1}月${date.getDate()}日`;
  return `${name} ${timeLabel(startAt)}`;
}
