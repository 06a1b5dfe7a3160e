import type { MemoryCard } from '@/contracts/flashcards';
import type { SpeechSegment } from '@/speech/requests';
import { containsChinese } from '@/words/wordCompletion';

const chinese = (text: string): SpeechSegment => ({ text, language: 'zh-CN' });
const english = (text: string): SpeechSegment => ({ text, language: 'en-US' });

/** A whole card as it is read aloud, each text in its own language. */
export function cardSpeechSegments({ kind, word, front, back }: MemoryCard): SpeechSegment[] {
  if (kind !== 'word' || !word) return [chinese(front), chinese(back)];
  return [
    english(word.word),
    ...word.meanings.map(({ definition }) => (containsChinese(definition) ? chinese : english)(definition)),
    ...word.examples
      .slice(0, 2)
      .flatMap(({ sentence, translation }) => [english(sentence), ...(translation ? [chinese(translation)] : [])]),
  ];
}

/** Before the answer is seen only the question is read. */
export const cardCueSegments = ({ kind, front }: MemoryCard): SpeechSegment[] => [
  (kind === 'word' ? english : chinese)(front),
];
