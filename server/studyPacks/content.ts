import type { PackEvidence, PersonalStudyPackCard } from '@/contracts/studyPacks';

export type WrittenQuestion = PackEvidence & {
  id: string;
  type: 'single' | 'multiple' | 'true_false';
  question: string;
  options: { key: string; text: string }[];
  correct: string[];
  explanation: string;
};

export type PackContent = {
  summary: { text: string; knowledgeLabels: string[] };
  cards: PersonalStudyPackCard[];
  questions: WrittenQuestion[];
};

/** With fewer questions there is nothing to practise. */
export const FEWEST_QUESTIONS = 3;
export const MOST_CARDS = 12;

export type Sentence = { text: string; start: number };

/** Blanks in the place of the lines that only say which page of a PDF begins. */
export const withoutPageMarks = (text: string) =>
  text.replace(/^【(?:第 \d+ 页|来源：[^\n]*)】$/gmu, (mark) => ' '.repeat(mark.length));

/** The sentences of a text that say something, each with its place. */
export function sentencesOf(text: string): Sentence[] {
  return [...withoutPageMarks(text).matchAll(/[^。！？!?；;\n]+[。！？!?；;]?/gu)].flatMap(({ 0: piece, index }) => {
    const bare = piece.replace(/^\s*(?:[(（]?[\d一二三四五六七八九十]{1,3}[)）.、](?!\d)\s*|[-•·●]\s*)?/u, '');
    const said = bare.trim();
    return said.length >= 8 && said.length <= 200 ? [{ text: said, start: index + piece.length - bare.length }] : [];
  });
}

export const evidenceOf = ({ text, start }: Sentence): PackEvidence => ({
  evidenceText: text,
  evidenceStart: start,
  evidenceEnd: start + text.length,
});

export const KEYS = 'ABCDEFGH';
export const optionsOf = (texts: readonly string[]) => texts.map((text, at) => ({ key: KEYS[at], text }));
