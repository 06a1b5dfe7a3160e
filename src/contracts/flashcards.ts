export type WordCardPayload = {
  word: string;
  phonetics: string[];
  meanings: { partOfSpeech: string; definition: string; englishDefinition?: string | null }[];
  examples: { sentence: string; translation: string }[];
  /** Roots and affixes. */
  morphology: string[];
  mnemonic?: string | null;
  /** Words that are easily taken for this one. */
  confusions: string[];
  /** The letters that the learner fills in. */
  mask: { missingIndexes: number[] };
};

/** A card as every round of reviews sees it. */
export type MemoryCard = {
  id: string;
  deckId: string;
  kind: 'word' | (string & {});
  front: string;
  back: string;
  hint?: string | null;
  nextReviewAt: number;
  word?: WordCardPayload;
};
