/** What the user says after trying to recall something. */
export type RecallAssessment = 'remembered' | 'fuzzy' | 'forgotten';
