/** From which angle content is written. */
export const CONTENT_ANGLES = ['mixed', 'clinical', 'guideline', 'creator', 'exam'] as const;
export const CONTENT_LEVELS = ['basic', 'professional', 'deep'] as const;

export type MedicalLearningPreferences = {
  /** The field that somebody works or studies in. */
  specialty: string;
  topics: string;
  style: (typeof CONTENT_ANGLES)[number];
  difficulty: (typeof CONTENT_LEVELS)[number];
};

export const INITIAL_PREFERENCES: MedicalLearningPreferences = {
  specialty: '',
  topics: '',
  style: 'mixed',
  difficulty: 'professional',
};
