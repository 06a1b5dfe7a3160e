import type { JsonRecord } from '@/core/text';

/** Cards for oneself, or questions for everybody's informal practice. */
export type ImportIntent = 'private' | 'community';
/** Who reads the files: the platform, or two models of the user's own keys. */
export type ImportProcessing = 'platform' | 'byok';

export type StudyContentImportFile = {
  uri: string;
  name: string;
  mimeType: string;
  format: 'image' | 'pdf' | 'docx' | 'txt';
  sizeBytes: number;
  pageCount?: number;
};

export type ImportReason =
  | 'file_required'
  | 'public_content_contribution_required'
  | 'ai_authorization_required'
  | 'route_unavailable'
  | 'network_unavailable'
  | 'account_access_required'
  | 'unknown';

export type StudyContentImportPreflight = { accepted: boolean; reason: string; byokAdmissionToken?: string };
export type StudyContentImportSession = { id: string; uploadedFileCount: number };
export type StudyContentImportReviewCounts = { accepted: number; rejected: number; retry: number };
export type StudyContentImportReviewStatus = {
  review: StudyContentImportReviewCounts & { status: 'completed' | 'failed' | (string & {}); failureCode?: string };
};

export type StudyContentImportCandidate = {
  id: string;
  kind: 'knowledge_card' | 'question';
  /** "private_draft", "community_non_formal", or anything else for what did not pass. */
  status: string;
  /** `front` and `back` of a card; `question`, `options`, `answer` and `explanation` of a question. */
  content: JsonRecord;
  sourceLabel: string;
  sourceEvidence?: { quote?: string };
  confirmedAt?: number | null;
  deletedAt?: number | null;
  withdrawnAt?: number | null;
};

export type StudyContentLibraryItem = StudyContentImportCandidate & { mine: boolean };
export type StudyContentLibrarySource = 'private' | 'community' | 'mine';
export type StudyContentImportBatch = {
  id: string;
  createdAt: number;
  status: string;
  accepted?: number;
  rejected?: number;
};
export type StudyContentLibraryPage = {
  items: StudyContentLibraryItem[];
  batches: StudyContentImportBatch[];
  nextOffset: number | null;
};

export type StudyContentImportByokPlan = {
  planToken: string;
  sourceFileNames: string[];
  /** Empty for images, which the models read themselves. */
  sourceText: string;
  primaryInstruction: string;
  secondaryInstruction: string;
};

type ModelOutput<Key extends string> = { providerId: string; modelId: string } & Record<Key, unknown[]>;
/** What two models have made of the material, as they returned it. */
export type StudyContentImportByokReview = {
  primary: ModelOutput<'candidates'>;
  secondary: ModelOutput<'reviews'>;
  sourceText: string;
};
export type StudyContentImportByokCompletion = { planToken: string } & StudyContentImportByokReview;

export const LONGEST_IMPORT_TEXT = 120_000;
export const MOST_IMPORTED_PAGES = 30;
export const LARGEST_IMPORTED_PDF = 12 * 1024 * 1024;
