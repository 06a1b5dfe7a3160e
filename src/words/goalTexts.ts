/*
 * Turns a computed goal plan into Chinese sentences that address the learner: a headline by
 * status, a note on words whose content is not prepared yet, and an alert for a plan that misses
 * its day. The figures are taken from the plan; only the days to spare are worked out here.
 */
import { MAX_DAILY_NEW_WORDS, type WordbookGoalPlan } from './goalPlan';

/** 3 月 9 日, with the year where it is another one. */
export function formatGoalDate(dayKey: string, todayKey: string): string {
  const [year, month, day] = dayKey.split('-').map(Number);
  // Missing or non-numeric parts make a comparison false, and the key is then returned as it came.
  if (!(year >= 0 && month >= 0 && day >= 0)) return dayKey;
  const date = `${month} 月 ${day} 日`;
  return year === Number(todayKey.split('-')[0]) ? date : `${year} 年 ${date}`;
}

export function goalPlanHeadline(plan: WordbookGoalPlan, todayKey: string): string {
  const { status, remainingWordCount: rest, dailyNewWords: daily, daysNeeded, projectedFinishDate } = plan;
  // The finish date is null only when no words remain, so today merely fills the gap there.
  const end = formatGoalDate(projectedFinishDate ?? todayKey, todayKey);
  const covered = `按每天 ${daily} 个，到你定的日期只能背完整本词书的约 ${plan.projectedCoveragePercent ?? 0}%。`;
  const required = plan.requiredDailyWords ?? 0;
  switch (status) {
    case 'completed':
      return '这本词书的词已经全部开始学了，接下来靠复习巩固。';
    case 'no_deadline':
      return `还剩 ${rest} 个新词，按每天 ${daily} 个，大约 ${daysNeeded} 天后（${end}）背完。`;
    case 'on_track': {
      // With 5 days left and 3 needed, the learner is 2 days early. Both counts include today, so
      // it cancels out.
      const early = Math.max(0, (plan.daysUntilTarget ?? 0) - daysNeeded);
      return `还剩 ${rest} 个新词，按每天 ${daily} 个，预计 ${end}背完，比你定的日期还早 ${early} 天。`;
    }
    case 'behind':
      return `${covered}要全部背完，每天需要 ${required} 个。`;
    case 'unreachable':
      return `${covered}全部背完需要每天 ${required} 个，已经超过每天 ${MAX_DAILY_NEW_WORDS} 个的上限——这个时间里背不完，可以往后挪日期，或者换一本词量更小的词书。`;
    case 'deadline_passed':
      return `你定的日期已经过去了。这本词书还剩 ${rest} 个新词，重新定一个日期吧。`;
  }
}

export function goalContentReadinessNote({ plannedWordCount, readyWordCount }: WordbookGoalPlan): string | null {
  // An empty wordbook also counts as ready.
  if (readyWordCount >= plannedWordCount) return null;
  return `这本词书共 ${plannedWordCount} 个词，释义和例句已备好 ${readyWordCount} 个，其余会随你的进度逐批备出来。上面的天数按完整词表计算。`;
}

/** What is wrong with a plan that misses its day. */
export function goalPlanAlert({ status, requiredDailyWords, dailyNewWords }: WordbookGoalPlan): string | null {
  // The other statuses have nothing to warn of and give null.
  switch (status) {
    case 'deadline_passed':
      return '目标日期已过，可以重新调整。';
    case 'unreachable':
      return `按目标日期需每天 ${requiredDailyWords} 词，超过 ${MAX_DAILY_NEW_WORDS} 词的上限，请调整期限。`;
    case 'behind':
      return `按目标日期需每天 ${requiredDailyWords} 词，当前每天 ${dailyNewWords} 词。可以调整节奏或期限。`;
    default:
      return null;
  }
}

export const dailyAllowanceText = (dailyNewWords: number): string => `每日最多 ${dailyNewWords} 个新词`;
