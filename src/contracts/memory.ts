export const MEMORY_KINDS = [
  'identity',
  'preference',
  'study',
  'routine',
  'important_date',
  'temporary',
  'general',
] as const;
export type MemoryKind = (typeof MEMORY_KINDS)[number];

/** Something that the pet knows about the user. Times are epoch milliseconds. */
export type MemoryItem = {
  id: string;
  content: string;
  /** Absent is "general". */
  kind?: MemoryKind;
  pinned: boolean;
  createdAt: number;
  updatedAt?: number;
  /** When the server drops it by itself. */
  expiresAt?: number;
};

/** Something noticed in a talk, which is no fact until the user says so. */
export type MemoryCandidate = {
  id: string;
  content: string;
  kind: MemoryKind;
  /** 0 to 1. */
  confidence: number;
};

export type MemorySummaryResult = {
  items: MemoryItem[];
  candidateItems: MemoryCandidate[];
  proposedPetName: string | null;
};
