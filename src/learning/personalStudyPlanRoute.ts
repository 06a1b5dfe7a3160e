export const PERSONAL_STUDY_PLAN_SOURCES = [
  'learning_goals',
  'home',
  'onboarding',
  'feature_finder',
  'countdown',
] as const;
export type PersonalStudyPlanSource = (typeof PERSONAL_STUDY_PLAN_SOURCES)[number];

/** What asks the learning goals screen to open the plan wizard. */
export type PersonalStudyPlanRouteParams<Candidate extends object = object> = {
  openCustomization: true;
  presetProgramId?: string;
  /** An older exam countdown from which the plan's goal is made. */
  legacyCandidate?: Candidate;
  source: PersonalStudyPlanSource;
};

export function personalStudyPlanRouteParams<Candidate extends object = object>({
  presetProgramId,
  legacyCandidate,
  source,
}: {
  presetProgramId?: string | null;
  legacyCandidate?: Candidate | null;
  source: PersonalStudyPlanSource;
}): PersonalStudyPlanRouteParams<Candidate> {
  const programId = presetProgramId?.trim();
  return {
    openCustomization: true,
    ...(programId && { presetProgramId: programId }),
    ...(legacyCandidate && { legacyCandidate }),
    source,
  };
}
