/** One paper, or one course, of an exam type. */
export type ExamUnit = {
  id: string;
  name: string;
  subjects: string[];
  /** Question type keys, in paper order. */
  questionTypes: string[];
  /** Size and time of the full paper. */
  totalQuestions: number;
  durationMinutes: number;
};

export type ExamStructure = {
  name?: string;
  description?: string;
  /** A set of courses without one official paper, so without a mock exam. */
  frameworkOnly?: boolean;
  units: ExamUnit[];
};

/** What can be practised, by exam type. */
export type ExamCatalog = {
  exams: Record<string, string>;
  /** Labelled groups of exam types, for the picker. */
  examGroups: { label: string; examTypes: string[] }[];
  subjects: Record<string, string[]>;
  /** The label of each question type. */
  qtLabels: Record<string, string>;
  structures: Record<string, ExamStructure>;
  /** Question types that an exam type offers beside those of its units, but not in a mock exam. */
  poolQuestionTypes: Record<string, string[]>;
};

export type ExamCatalogResponse = Omit<ExamCatalog, 'qtLabels'> & { questionTypes: Record<string, string> };

export function examCatalogFrom(response: ExamCatalogResponse): ExamCatalog {
  const { exams, examGroups, subjects, questionTypes, structures, poolQuestionTypes } = response;
  return { exams, examGroups, subjects, qtLabels: questionTypes, structures, poolQuestionTypes };
}
