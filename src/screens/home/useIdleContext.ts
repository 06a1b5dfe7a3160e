/*
 * Gathers what the home page has to tell from several requests and shapes it into values for the
 * cards and topics for the pet's idle lines. A round runs every two minutes, but the learning
 * recommendations are kept for ten. A counter moves through the wrong questions and memories, so
 * that each round can bring up another one. Before the first answer the snapshot stands in, and
 * without one `NO_NEWS`.
 */
import { useRef } from 'react';
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { isRecord } from '@/core/text';
import { stripOptionPrefix } from '@/exam/optionLabels';
import type { IdleContext } from '@/home/chatter';
import { selectUpcomingPlan } from '@/home/upcomingPlan';

const EVERY_MS = 120_000;
const COACH_EVERY_MS = 600_000;

export type HomeNews = {
  about: IdleContext;
  reviewsDue: number;
  nextSchedule: ScheduleOccurrence | null;
  /** The learner has goals, but none of them is the main one. */
  asksForMainGoal: boolean;
};
const NO_NEWS: HomeNews = { about: {}, reviewsDue: 0, nextSchedule: null, asksForMainGoal: false };

/** What the cards were about last time, so that a start shows them at once. What the pet talks of is not kept. */
const snapshot = {
  name: 'home-news',
  version: 1,
  // Of the plan only its text is kept. Without a plan that is an empty text, which `decode` turns
  // back into null.
  encode: ({ reviewsDue, nextSchedule, about }: HomeNews) => ({
    reviewsDue,
    nextSchedule,
    plan: textOf(about.upcomingTask?.description),
  }),
  decode(json: unknown): HomeNews | null {
    if (!isRecord(json)) return null;
    // An occurrence that has ended since it was saved is dropped. One without a usable `endAt`
    // counts as 0 and so as over.
    const next = isRecord(json.nextSchedule) && numberOf(json.nextSchedule.endAt) > Date.now();
    const plan = textOf(json.plan);
    return {
      ...NO_NEWS,
      about: { upcomingTask: plan ? { description: plan } : null },
      reviewsDue: numberOf(json.reviewsDue),
      nextSchedule: next ? (json.nextSchedule as ScheduleOccurrence) : null,
    };
  },
};

/**
 * These three make answers and stored JSON fit to use: a value of the wrong type becomes an empty
 * list, an empty text or 0, and list items that aren't records are left out.
 */
const listOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const numberOf = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0);

function wrongQuestionOf(question: Record<string, unknown> | undefined): IdleContext['wrongQuestion'] {
  if (!question) return null;
  // Options are mapped and not filtered, because the answer is an index into them: 2 means the
  // third option even if the first is unusable. An index past the end gives an empty answer.
  const options = Array.isArray(question.options) ? question.options.map(textOf) : [];
  const answer = options[numberOf(question.answer)];
  return {
    subject: textOf(question.subject),
    question: textOf(question.question),
    answer: answer ? stripOptionPrefix(answer, options).trim() : '',
    knowledgePoint: listOfTexts(question.knowledgeTags).slice(0, 2).join(' · '),
  };
}
const listOfTexts = (value: unknown) => (Array.isArray(value) ? value.map(textOf).filter(Boolean) : []);

async function coachNews(token: string) {
  const { state, goal, recommendations } = await api.getLearningRecommendations(token);
  // Only the first recommendation is used. Without one, or without a goal, the coach has nothing
  // to say even in the 'ready' state.
  const [first] = recommendations;
  const learningCoach: IdleContext['learningCoach'] =
    state === 'ready' && goal && first
      ? {
          goalTitle: goal.title,
          nodeName: first.node.name,
          activityType: first.suggestedActivity.type,
          masteryStatus: first.evidence.masteryStatus,
          masteryScore: first.evidence.masteryScore,
          evidenceCount: first.evidence.evidenceCount,
        }
      : null;
  return { learningCoach, asksForMainGoal: state === 'no_primary_goal' };
}

/** What there is to tell on the home page. Each part that can't be had is simply not spoken of. */
export function useIdleContext(): HomeNews {
  const round = useRef(0);
  const coach = useRef({
    askedAt: 0,
    news: { learningCoach: null, asksForMainGoal: false } as Awaited<ReturnType<typeof coachNews>>,
  });

  async function askCoach(token: string) {
    // `askedAt` begins at 0, so the first round asks. A failure is kept like an answer, so it too
    // is not tried again for ten minutes, about five rounds.
    if (Date.now() - coach.current.askedAt < COACH_EVERY_MS) return coach.current.news;
    const news = await coachNews(token).catch(() => ({ learningCoach: null, asksForMainGoal: false }));
    coach.current = { askedAt: Date.now(), news };
    return news;
  }

  async function ask(token: string): Promise<HomeNews> {
    // One rejected request would make `Promise.all` reject and lose the whole round; as null it
    // costs only its own part.
    const orNull = <T>(answer: Promise<T>) => answer.catch(() => null);
    const [wrong, tasks, countdown, review, memories, schedule, { learningCoach, asksForMainGoal }] = await Promise.all(
      [
        orNull(api.getExamWrong(token)),
        orNull(api.getTasks(token)),
        orNull(api.getExamCountdown(token)),
        orNull(api.getReviewToday(token)),
        orNull(api.getMemoryHighlights(token, 'home', '', 4)),
        orNull(api.getNextScheduleOccurrence(token, 30)),
        askCoach(token),
      ],
    );
    round.current++;
    // With three items, rounds 1, 2 and 3 give the indexes 1, 2 and 0. An empty list gives `n %
    // 0`, which is NaN, and so undefined.
    const inTurn = <T>(list: readonly T[]): T | undefined => list[round.current % list.length];
    const reviewsDue = numberOf(review?.stats?.todayDue);
    const exam = isRecord(countdown) && isRecord(countdown.countdown) ? countdown.countdown : null;
    const memory = inTurn(listOf(memories));
    const plan = selectUpcomingPlan(tasks ?? []);
    return {
      about: {
        learningCoach,
        wrongQuestion: wrongQuestionOf(inTurn(listOf(wrong))),
        memoryReview: reviewsDue > 0 ? { todayDue: reviewsDue } : null,
        upcomingTask: plan && { description: plan.description },
        examCountdown: exam && { label: textOf(exam.label), daysLeft: numberOf(exam.daysLeft) },
        personalMemory: memory ? { content: textOf(memory.content) } : null,
      },
      reviewsDue,
      nextSchedule: schedule?.next ?? null,
      asksForMainGoal,
    };
  }

  // `NO_NEWS` is a shared constant, so `about` stays the same object between renders and doesn't
  // restart effects that depend on it.
  return useServerData({ ask, failed: '', everyMs: EVERY_MS, snapshot }).data ?? NO_NEWS;
}
