/*
 * Turns loosely written explanation text into option cards and toned narrative blocks, and offers
 * small helpers for showing such text. The text is first broken so that headings and options stand
 * on their own lines, then read line by line into reasons by option letter and into blocks. The
 * last step joins those reasons, or structured ones given in their place, with the options and the
 * answers to settle text and status for a card. No state is kept between calls, and the checks at
 * the end guard records and titles that come from elsewhere.
 */
import type { StructuredQuestionExplanationLayout } from '@/contracts/examQuestion';
import { isRecord } from '@/core/text';
import { stripOptionPrefix } from './optionLabels';

/**
 * Explanations are free text in many loose styles: "考点：", "【易错点】", "A项：…", "B正确，…". Here they become one card
 * for each option and a narrative of headings and short paragraphs.
 */
export type ExplanationOptionCard = {
  index: number;
  label: string;
  /** Empty when the options are not known. */
  optionText: string;
  /**
   * Null when nothing is left after the option's own words are taken off the front.
   */
  reason: string | null;
  /**
   * 'neutral' stands for an option that cannot be judged, because no correct answer falls within
   * the cards.
   */
  status: 'correct' | 'selected_wrong' | 'incorrect' | 'neutral';
};

export type ExplanationNarrativeBlock =
  { kind: 'heading'; text: string } | { kind: 'paragraph'; text: string; tone: 'key' | 'warning' | 'normal' };

export type QuestionExplanationLayout = {
  optionCards: ExplanationOptionCard[];
  narrativeBlocks: ExplanationNarrativeBlock[];
};

export { stripOptionPrefix as stripExplanationOptionPrefix } from './optionLabels';

/**
 * Its length also caps the cards: options past the eighth get none.
 */
const LETTERS = 'ABCDEFGH';
const LONGEST_PARAGRAPH = 88;

const HEADINGS = [
  '答案解析',
  '解析',
  '考点',
  '核心考点',
  '解题思路',
  '易错点',
  '记忆提示',
  '知识拓展',
  '各选项分析',
  '选项分析',
  '结论',
];
const KEY_WORDS = '结论|核心|关键|正确答案|答案|本题考查';
const WARNING_WORDS = '易错|注意|误区|错误|警惕';

/** "A.", "b、", "C项：", or a letter right before its verdict. */
const OPTION_MARKER = String.raw`([A-Ha-h])(?:\s*[.．、：:）)]|\s*项\s*[：:]?|\s*(?=正确|错误|不正确|不符合|符合|对|错))`;
/**
 * The verdict is matched by lookahead and so stays in the reason: "B正确，因为…" gives B and "正确，因为…".
 */
const OPTION_LINE = new RegExp(String.raw`^${OPTION_MARKER}\s*(\S.*)$`, 'u');
/**
 * A new option is seen inside a line only after a sentence mark, so that a letter in the middle of
 * a sentence does not cut it.
 */
const OPTION_INSIDE_LINE = new RegExp(String.raw`([。！？；;])\s*(?=${OPTION_MARKER})`, 'gu');
/**
 * Matches a heading that fills its line, boxed in group 1 or bare in group 2. "考点是心衰" is therefore
 * no heading.
 */
const HEADING_LINE = new RegExp(String.raw`^(?:【(${HEADINGS.join('|')})】|(${HEADINGS.join('|')})\s*[：:]?)$`, 'u');
const HEADINGS_INSIDE_LINE = HEADINGS.map(
  (word) => [word, new RegExp(String.raw`(^|[\n。！？；;])\s*(?:【${word}】|${word})\s*[：:]\s*`, 'gu')] as const,
);

/** Every heading and every option on a line of its own. */
function normalizeExplanation(text: string): string {
  const plain = text
    .replace(/\r\n?/gu, '\n')
    .replace(/[ \t]+/gu, ' ')
    .trim();
  // "心衰。考点：甲" becomes "心衰。", "考点" and "甲" on three lines. The mark before the heading is put back
  // by $1, while brackets and colon are dropped.
  return HEADINGS_INSIDE_LINE.reduce((lines, [word, pattern]) => lines.replace(pattern, `$1\n${word}\n`), plain)
    .replace(OPTION_INSIDE_LINE, '$1\n')
    .trim();
}

function splitLongParagraph(text: string): string[] {
  if (text.length <= LONGEST_PARAGRAPH) return [text];
  const chunks = [''];
  // The second alternative takes a tail without an end mark, which would otherwise be lost.
  for (const sentence of text.match(/[^。！？；]*[。！？；]+|[^。！？；]+$/gu) ?? []) {
    const held = chunks[chunks.length - 1];
    // Sentences of 50, 30 and 20 characters give chunks of 80 and 20, since 100 would pass the
    // limit of 88. A single sentence above the limit stays whole, and the check on held keeps it
    // from leaving an empty chunk before it.
    if (held && (held + sentence).trim().length > LONGEST_PARAGRAPH) chunks.push(sentence);
    else chunks[chunks.length - 1] = held + sentence;
  }
  return chunks.map((chunk) => chunk.trim()).filter(Boolean);
}

type Tone = 'key' | 'warning' | 'normal';

function toneOf(text: string): Tone {
  // Key words are tried first, so a text that opens with "关键误区" is 'key' and not 'warning'.
  if (new RegExp(`^【?(?:${KEY_WORDS})`, 'u').test(text)) return 'key';
  return new RegExp(`^【?(?:${WARNING_WORDS})`, 'u').test(text) ? 'warning' : 'normal';
}

/** What a heading says of the paragraph that follows it. */
function toneAfter(heading: string): Tone {
  if (/易错|注意|误区/u.test(heading)) return 'warning';
  return /结论|核心|答案/u.test(heading) ? 'key' : 'normal';
}

function readLines(explanation: string) {
  const reasons = new Map<string, string[]>();
  const narrativeBlocks: ExplanationNarrativeBlock[] = [];
  let pending: Tone = 'normal';
  const lines = normalizeExplanation(explanation).split('\n');
  for (const line of lines.map((each) => each.trim()).filter(Boolean)) {
    const [, letter, reason] = OPTION_LINE.exec(line) ?? [];
    const [, boxed, bare] = HEADING_LINE.exec(line) ?? [];
    const heading = boxed ?? bare;
    if (letter) {
      const key = letter.toUpperCase();
      // A letter that comes up again, in either case, adds to its reasons instead of replacing
      // them.
      reasons.set(key, [...(reasons.get(key) ?? []), reason.trim()]);
    } else if (heading) {
      narrativeBlocks.push({ kind: 'heading', text: heading });
      pending = toneAfter(heading);
    } else {
      for (const [at, text] of splitLongParagraph(line).entries()) {
        const own = toneOf(text);
        // The heading's tone reaches just the first chunk of the next paragraph, and yields to a
        // tone that the chunk has by itself.
        narrativeBlocks.push({ kind: 'paragraph', text, tone: at === 0 && own === 'normal' ? pending : own });
      }
      pending = 'normal';
    }
  }
  return { reasons, narrativeBlocks };
}

/** Without the option's own words at its front, which the card shows already. */
function cleanOptionReason(reason: string, optionText: string): string | null {
  const text = reason.trim();
  // Every string starts with the empty one, so without the first test an unknown option would cost
  // the reason its leading marks.
  const repeats = optionText !== '' && text.startsWith(optionText);
  return (repeats ? text.slice(optionText.length).replace(/^[\s，,。；;：:—-]+/u, '') : text) || null;
}

type ExplanationSource = {
  explanation?: unknown;
  options?: readonly string[];
  correctAnswers?: readonly number[];
  selectedAnswers?: readonly number[];
  /** By option; they replace what the text says of each option. */
  structuredOptionReasons?: readonly (string | null)[];
};

export function buildQuestionExplanationLayout({
  explanation,
  options = [],
  correctAnswers = [],
  selectedAnswers = [],
  structuredOptionReasons,
}: ExplanationSource): QuestionExplanationLayout {
  const { reasons, narrativeBlocks } = readLines(String(explanation ?? ''));
  const used = options.slice(0, LETTERS.length);
  // Without options the highest letter decides: reasons for A and C make three cards, B with a
  // null reason. The 0 covers text without any option.
  const count = used.length || Math.max(0, ...[...reasons.keys()].map((letter) => LETTERS.indexOf(letter) + 1));
  // An index such as -1 is no answer; counting it would mark the other options as incorrect.
  const hasAnswer = correctAnswers.some((index) => Number.isInteger(index) && index >= 0 && index < count);

  const optionCards = Array.from({ length: count }, (_, index): ExplanationOptionCard => {
    const label = LETTERS[index];
    const optionText = index < used.length ? stripOptionPrefix(used[index], used) : '';
    // Once a structured list is given, a null in it leaves the card without a reason, even if the
    // text has one.
    const reason = structuredOptionReasons
      ? (structuredOptionReasons[index] ?? '')
      : (reasons.get(label) ?? []).join(' ');
    const missed = selectedAnswers.includes(index) ? 'selected_wrong' : 'incorrect';
    const status = correctAnswers.includes(index) ? 'correct' : hasAnswer ? missed : 'neutral';
    return { index, label, optionText, reason: cleanOptionReason(reason, optionText), status };
  });
  return { optionCards, narrativeBlocks };
}

/**
 * A callout has a title, so its text does without "核心：" or "【注意】". Only a word that is set off like this goes: the
 * sentence "错误使用抗生素会导致耐药" needs its first one.
 */
export function calloutText(block: ExplanationNarrativeBlock): string {
  if (block.kind === 'heading' || block.tone === 'normal') return block.text;
  const words = block.tone === 'key' ? KEY_WORDS : WARNING_WORDS;
  return block.text.replace(new RegExp(String.raw`^【?(?:${words})(?:】\s*[：:]?|\s*[：:]|\s)`, 'u'), '').trim();
}

const isReasonList = (value: unknown) =>
  Array.isArray(value) && value.every((reason) => reason === null || typeof reason === 'string');

/**
 * The lengths of the lists are not compared with any options; a caller has to do that.
 */
export const isStructuredQuestionExplanationLayout = (value: unknown): value is StructuredQuestionExplanationLayout =>
  isRecord(value) &&
  value.schemaVersion === 1 &&
  isReasonList(value.optionReasons) &&
  isReasonList(value.detailOptionReasons);

/** Nothing when the text is only a title. */
export function normalizeCommonMistake(text: string | null | undefined): string {
  const mistake = (text ?? '').trim();
  return /^(?:选项分析|各选项分析|常见误区|易错提醒|易错点|易错分析)\s*[：:]?\s*$/u.test(mistake) ? '' : mistake;
}
