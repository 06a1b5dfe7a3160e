import type { KnowledgeCard } from '@/contracts/knowledgeCard';

/** Where the cards of the library come from, in the order of its tabs. */
export const KNOWLEDGE_CARD_LIBRARY_SOURCES = [
  { value: 'system', label: '系统卡' },
  { value: 'imported', label: '我的导入' },
  { value: 'community', label: '共创题库' },
] as const;
export type KnowledgeCardLibrarySource = (typeof KNOWLEDGE_CARD_LIBRARY_SOURCES)[number]['value'];

const normalized = (text: string) => text.trim().toLocaleLowerCase('zh-CN').replace(/\s+/gu, ' ');

/** The places of the cards that hold the query, anywhere in their text. */
export function knowledgeCardSearchIndexes(cards: readonly KnowledgeCard[], query: string): number[] {
  const wanted = normalized(query);
  return cards.flatMap(({ title, content, sourceLabel = '', contentSections = [] }, index) => {
    const sections = contentSections.flatMap(({ heading, body }) => [heading, body]);
    return normalized([title, content, sourceLabel, ...sections].join(' ')).includes(wanted) ? [index] : [];
  });
}

/** From a place that is no match the way leads to the first one. */
export function adjacentKnowledgeCardIndex(
  indexes: readonly number[],
  currentIndex: number,
  direction: 'next' | 'previous',
): number | null {
  const at = indexes.indexOf(currentIndex);
  if (at < 0) return indexes[0] ?? null;
  return indexes[at + (direction === 'next' ? 1 : -1)] ?? null;
}

/** "①", or "2." where a point begins. "2.5 mg" is a dose, no point. */
const MARKER = /[①-⑩]|(?<=^|[\s：:；;，,。.、])\d{1,2}(?:[、)]|\.(?!\d))/gu;

/** The points of a card that is one running text, or else its lines. */
export function splitKnowledgeCardParagraphs(text: string): string[] {
  const whole = text.trim();
  if (!whole) return [];
  const markers = [...whole.matchAll(MARKER)];
  if (markers.length >= 2) {
    const before = whole.slice(0, markers[0].index).trim();
    const points = markers.flatMap((marker, at) => {
      const body = whole.slice(marker.index + marker[0].length, markers[at + 1]?.index).trim();
      return body ? [`${marker[0]} ${body}`] : [];
    });
    const parts = before ? [before, ...points] : points;
    if (parts.length >= 2) return parts;
  }
  const lines = whole
    .split(/\n+/u)
    .map((line) => line.trim())
    .filter(Boolean);
  return lines.length >= 2 ? lines : [whole];
}

/** A card as it is shown, read aloud and recalled. */
export const knowledgeCardBlocks = ({
  content,
  contentSections,
}: KnowledgeCard): { heading?: string; text: string }[] =>
  contentSections?.length
    ? contentSections.map(({ heading, body }) => ({ heading, text: body }))
    : splitKnowledgeCardParagraphs(content).map((text) => ({ text }));
