import { useRef } from 'react';
import type { ScrollView } from 'react-native';
import type { LearningProgram } from '@/contracts/learning/catalog';
import type { AiCoachAdviceResponse } from '@/contracts/learning/coachAdvice';
import type { LearningCoachFollow } from '@/contracts/learning/coachFollow';
import type { LearningGoal, LearningGoalList } from '@/contracts/learning/goals';
import type { MasteryPage } from '@/contracts/learning/mastery';
import type { LearningRecommendation, LearningRecommendationSet } from '@/contracts/learning/recommendation';
import type { PersonalStudyPlan } from '@/contracts/learning/studyPlan';
import type { PersonalStudyPlanSetupOptions } from '@/contracts/learning/studyPlanRequests';
import { createGeneration } from '@/core/generation';
import { useFields } from '@/core/react';
import type { PersonalStudyPlanRouteParams } from '@/learning/personalStudyPlanRoute';
import type { AiCoachFailureView } from './coachAdvice';
import type { LearningRecommendationProgressNote } from './coachModel';
import type { PersonalStudyPlanDraft, PersonalStudyPlanSubmissionAttempt } from './planDraft';

export type CoachProgram = LearningProgram & { domainId: string; domainName: string };
export type LegacyCandidate = NonNullable<LearningGoalList['legacyExamCountdownCandidate']>;
export type PlanRouteParams = PersonalStudyPlanRouteParams<LegacyCandidate>;
export type GoalDraft = {
  editing: LearningGoal;
  title: string;
  /** Empty for none. */
  targetDate: string;
  priority: number;
  makePrimary: boolean;
};
export type PlanPresentation = 'unknown' | 'shown' | 'missing' | 'unsupported' | 'failed';

const none = <T>(): T | null => null;

/**
 * Everything that the page of goals knows. It lives as long as one account looks at it; the next account gets a page of
 * its own, so nothing has to be taken back.
 */
export function useGoalsPage(token: string, accountId: string) {
  const fields = useFields({
    loading: true,
    refreshing: false,
    programs: [] as CoachProgram[],
    /** The last look at the catalogue went well: practice can be opened from here. */
    catalogVerified: false,
    catalogError: none<string>(),
    goals: none<LearningGoalList>(),
    goalsError: none<string>(),
    recommendations: none<LearningRecommendationSet>(),
    recommendationError: none<string>(),
    progressUpdate: none<LearningRecommendationProgressNote>(),
    mastery: none<MasteryPage>(),
    masteryError: none<string>(),
    coachFollow: none<LearningCoachFollow>(),
    coachFollowError: none<string>(),
    coachFollowBusy: false,
    coachAdvice: none<AiCoachAdviceResponse>(),
    coachFailure: none<AiCoachFailureView>(),
    coachLoading: false,
    plan: none<PersonalStudyPlan>(),
    planPresentation: 'unknown' as PlanPresentation,
    planError: none<string>(),
    planProgressed: false,
    /** The wizard is open while this is set. */
    wizard: none<{
      params: PlanRouteParams;
      initialDraft: PersonalStudyPlanDraft | null;
      reuse: LearningGoal | null;
    }>(),
    setup: none<PersonalStudyPlanSetupOptions>(),
    setupError: none<string>(),
    setupLoading: false,
    submitting: false,
    draft: none<GoalDraft>(),
    /** Names the write that runs. */
    busyKey: none<string>(),
    firstPractice: none<LearningRecommendation>(),
    explaining: false,
    expandedId: none<string>(),
  });
  const refs = {
    loads: useRef(createGeneration()).current,
    setups: useRef(createGeneration()).current,
    advices: useRef(createGeneration()).current,
    /** What was applied last; what is drawn may lag behind. */
    latestPlan: useRef<PersonalStudyPlan>(null),
    latestAdvice: useRef<LearningRecommendationSet>(null),
    attempt: useRef<PersonalStudyPlanSubmissionAttempt>(null),
    personalized: useRef(new Map<string, string>()).current,
    scroller: useRef<ScrollView>(null),
    pathTop: useRef(0),
  };
  return { token, accountId, ...fields, ...refs };
}

export type GoalsPage = ReturnType<typeof useGoalsPage>;
