import type { KnowledgeCard } from '@/contracts/knowledgeCard';
import { knowledgeCardBlocks } from './cardText';

/** A phrase that can be hidden, to be answered from memory. Places are those of its block's text. */
export type KnowledgeCardRecallMask = {
  /** Made of its place and text, so that a stored choice holds as long as the card says the same. */
  id: string;
  blockId: string;
  blockLabel: string;
  start: number;
  end: number;
  text: string;
  kind: 'number' | 'term' | 'relation' | 'clause';
  score: number;
};

export type KnowledgeCardRecallBlock = {
  id: string;
  heading?: string;
  text: string;
  masks: KnowledgeCardRecallMask[];
};

export type KnowledgeCardRecallPlan = {
  cardId: string;
  blocks: KnowledgeCardRecallBlock[];
  masks: KnowledgeCardRecallMask[];
  recommendedMaskIds: string[];
};

export type KnowledgeCardRecallSegment = {
  key: string;
  text: string;
  /** Only of a phrase that was chosen. */
  maskId?: string;
  hidden?: boolean;
  revealed?: boolean;
};

type Candidate = Pick<KnowledgeCardRecallMask, 'start' | 'end' | 'text' | 'kind' | 'score'>;

const MASKS_OF_A_BLOCK = 12;
const RECOMMENDED = 6;
const SHORTEST = 2;
const LONGEST = 28;
const FEW = 3;

// "5 min" is no "5 m": behind a unit no letter follows.
const NUMBER =
  /\d+(?:\.\d+)?\s*(?:[%％℃]|°C|mg|g|kg|μg|ug|mL|L|mmol\/L|mmHg|kPa|cm|mm|m|岁|年|月|周|天|小时|分钟|秒|次\/分|次|期|级|型)(?![a-z])/giu;
const QUOTED = /[「“《]([^」”》]{2,20})[」”》]/gu;
const RELATION =
  /(?:是|为|包括|分为|表现为|提示|主要有|常见于|可导致|首选|禁忌|定义为|特点是|依据是)[：:]?\s*([^。；;，,、\n]{2,24})/gu;
const CLAUSE = /(?:^|[。；;，,：:\n])\s*([^。；;，,：:\n]{4,18})/gu;
const LIST_END = /[、；;。]/u;

const EDGES = /^[，、：:；;\s]+|[，、：:；;\s]+$/gu;
const HEDGE = /^(?:即|主要|常见|一般|通常)\s*/u;
const cleaned = (raw: string) => raw.replace(EDGES, '').replace(HEDGE, '').trim();

function candidateAt(raw: string, at: number, kind: Candidate['kind'], score: number): Candidate[] {
  const text = cleaned(raw);
  if (text.length < SHORTEST || text.length > LONGEST) return [];
  const start = at + raw.indexOf(text);
  return [{ start, end: start + text.length, text, kind, score }];
}

/** What the last group of each match holds, which ends the match but for `after` characters. */
const findAll = (text: string, pattern: RegExp, kind: Candidate['kind'], score: number, after = 0) =>
  [...text.matchAll(pattern)].flatMap((match) => {
    const raw = match.at(-1) ?? '';
    return candidateAt(raw, match.index + match[0].length - after - raw.length, kind, score);
  });

/** Behind the last colon there is often a list. */
function listItems(text: string): Candidate[] {
  const colon = Math.max(text.indexOf('：'), text.indexOf(':'));
  if (colon < 0 || colon >= text.length - 2) return [];
  let cursor = colon + 1;
  return text
    .slice(cursor)
    .split(LIST_END)
    .flatMap((item) => {
      const at = text.indexOf(item, cursor);
      cursor = at + item.length;
      return candidateAt(item, at, 'term', 60);
    });
}

function extractCandidates(text: string): Candidate[] {
  const found = [
    ...findAll(text, NUMBER, 'number', 100),
    ...findAll(text, QUOTED, 'term', 90, 1),
    ...findAll(text, RELATION, 'relation', 70),
    ...listItems(text),
  ];
  return found.length < FEW ? [...found, ...findAll(text, CLAUSE, 'clause', 20)] : found;
}

const byWorth = (a: Candidate, b: Candidate) => b.score - a.score || a.start - b.start;

/** The best phrases of a text that don't overlap, in the order of the text. */
function pickCandidates(text: string): Candidate[] {
  const taken: Candidate[] = [];
  for (const candidate of extractCandidates(text).sort(byWorth)) {
    if (taken.length === MASKS_OF_A_BLOCK) break;
    if (taken.every(({ start, end }) => candidate.end <= start || end <= candidate.start)) taken.push(candidate);
  }
  return taken.sort((a, b) => a.start - b.start);
}

/** The two best of the card, then the best of each further block, then whatever is best. */
function recommend(masks: readonly KnowledgeCardRecallMask[], blocks: number): string[] {
  const ranked = [...masks].sort(byWorth);
  const spread = Math.min(RECOMMENDED, Math.max(3, blocks + 1));
  const taken: KnowledgeCardRecallMask[] = [];
  for (const mask of ranked) {
    if (taken.length === spread) break;
    if (taken.length < 2 || taken.every(({ blockId }) => blockId !== mask.blockId)) taken.push(mask);
  }
  const rest = ranked.filter((mask) => !taken.includes(mask));
  return [...taken, ...rest].slice(0, RECOMMENDED).map(({ id }) => id);
}

/** Finds what of a card is worth recalling: by rules on the phone, without a model. */
export function buildKnowledgeCardRecallPlan(card: KnowledgeCard): KnowledgeCardRecallPlan {
  const blocks = knowledgeCardBlocks(card).map(({ heading, text }, at): KnowledgeCardRecallBlock => {
    const id = `block-${at + 1}`;
    const blockLabel = heading?.trim() || `第 ${at + 1} 段`;
    const masks = pickCandidates(text).map((candidate) => ({
      ...candidate,
      id: `${id}:${candidate.start}:${candidate.end}:${encodeURIComponent(candidate.text.toWellFormed())}`,
      blockId: id,
      blockLabel,
    }));
    return { id, heading, text, masks };
  });
  const masks = blocks.flatMap((block) => block.masks);
  return { cardId: card.id, blocks, masks, recommendedMaskIds: recommend(masks, blocks.length) };
}

const blanks = (text: string) => '＿'.repeat(Math.min(8, Math.max(3, [...text].length)));

/** Cuts the text of a block into what is shown and what was chosen to be recalled. */
export function buildKnowledgeCardRecallSegments(
  text: string,
  masks: readonly KnowledgeCardRecallMask[],
  selectedIds: ReadonlySet<string>,
  revealedIds: ReadonlySet<string>,
): KnowledgeCardRecallSegment[] {
  const chosen = masks.filter(({ id }) => selectedIds.has(id)).sort((a, b) => a.start - b.start);
  if (chosen.length === 0) return [{ key: 'plain', text }];
  const segments: KnowledgeCardRecallSegment[] = [];
  let cursor = 0;
  const plainUpTo = (end: number) => {
    if (end > cursor) segments.push({ key: `plain-${cursor}`, text: text.slice(cursor, end) });
  };
  for (const mask of chosen) {
    plainUpTo(mask.start);
    const revealed = revealedIds.has(mask.id);
    const shown = revealed ? mask.text : blanks(mask.text);
    segments.push({ key: mask.id, text: shown, maskId: mask.id, hidden: !revealed, revealed });
    cursor = mask.end;
  }
  plainUpTo(text.length);
  return segments;
}
