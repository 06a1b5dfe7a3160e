/** The day's study figures, attached to a footprint. */
export type FootprintStudySnapshot = {
  /** Questions done. */
  studyCount: number;
  /** Whole percent. */
  accuracy: number | null;
  /** Minutes. */
  focusDuration: number;
  planCompletedCount: number;
  /** Days studied in total. */
  studyDays: number;
  examGoal: { label: string; daysLeft: number } | null;
};

/** Body of a new footprint. What is empty is left out. */
export type FootprintCreateRequest = {
  type: 'manual' | 'study_summary' | 'milestone' | 'weekly_review' | 'monthly_review';
  title?: string;
  content?: string;
  /** The list of moods, under this singular name. */
  mood?: readonly string[];
  tags?: readonly string[];
  /** Photos as data URIs. */
  images?: readonly string[];
  includeSnapshot?: boolean;
  aiCommentEnabled?: boolean;
  imageVisionEnabled?: boolean;
  /** Makes a repeated create harmless: the server applies each id once. */
  clientRequestId?: string;
};
