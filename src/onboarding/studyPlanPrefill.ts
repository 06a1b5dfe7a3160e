import { personalStudyPlanRouteParams } from '@/learning/personalStudyPlanRoute';

/** Opens the learning goals right in the plan wizard, with a program preselected where one is known. */
export const buildOnboardingStudyPlanPrefill = (candidate?: { programId?: string } | null) =>
  personalStudyPlanRouteParams({ presetProgramId: candidate?.programId, source: 'onboarding' });
