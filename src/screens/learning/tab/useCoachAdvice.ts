/*
 * Asks for the learning recommendations, the programme catalogue and the primary study plan
 * together, and reduces them to the flags and values that a page shows.
 */
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';

async function ask(token: string) {
  const [advice, catalog, plan] = await Promise.allSettled([
    api.getLearningRecommendations(token),
    api.getLearningCatalog(token),
    api.getPrimaryPersonalStudyPlan(token),
  ]);
  // Only the advice is indispensable: without it the whole request fails, whereas a failed
  // catalogue becomes an empty list and a failed plan null.
  if (advice.status === 'rejected') throw advice.reason;
  return {
    advice: advice.value,
    programs: catalog.status === 'fulfilled' ? catalog.value.domains.flatMap(({ programs }) => programs) : [],
    plan: plan.status === 'fulfilled' ? plan.value : null,
  };
}

/** What the coach advises today. A recommendation counts only while the coach stands by its goal. */
export function useCoachAdvice() {
  const { data, error } = useServerData({ ask, failed: '' });
  const state = data?.advice.state;
  return {
    waiting: data === null && error === null,
    needsGoal: state === 'no_explicit_goal' || state === 'no_primary_goal',
    choosesGoal: state === 'no_primary_goal',
    next: state === 'ready' ? data?.advice.recommendations.at(0) : undefined,
    programs: data?.programs ?? [],
    plan: data?.plan,
  };
}

export type CoachAdvice = ReturnType<typeof useCoachAdvice>;
