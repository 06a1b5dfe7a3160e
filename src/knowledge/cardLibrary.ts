import type { KnowledgeCard, KnowledgeCardEdge, KnowledgeGraphResponse } from '@/contracts/knowledgeCard';

/** The cards of one subject, and the one that is looked at. */
export type KnowledgeCardLibraryState = {
  examType: string;
  subject: string;
  list: KnowledgeCard[];
  edges: KnowledgeCardEdge[];
  idx: number;
  /** The server is still writing them. */
  generating: boolean;
  /** A round that the coach has set holds at most so many. */
  coachSessionTarget?: number;
  /** How many the subject has. */
  availableCardCount?: number;
};

const edgesWithin = (edges: readonly KnowledgeCardEdge[], cards: readonly KnowledgeCard[]) => {
  const ids = new Set(cards.map(({ id }) => id));
  return edges.filter(({ fromId, toId }) => ids.has(fromId) && ids.has(toId));
};

/** The subject's cards, from the wanted one on. A round of the coach begins with it and ends at its target. */
export function openedLibrary(
  opened: KnowledgeCardLibraryState,
  { cards = [], edges = [], generating = false }: KnowledgeGraphResponse,
  startCardId: string | null,
): KnowledgeCardLibraryState {
  const start = Math.max(0, startCardId === null ? 0 : cards.findIndex(({ id }) => id === startCardId));
  const answered = { ...opened, generating: generating && cards.length === 0, availableCardCount: cards.length };
  const target = opened.coachSessionTarget;
  if (!target) return { ...answered, list: cards, edges, idx: start };
  const list = [...cards.slice(start), ...cards.slice(0, start)].slice(0, target);
  return { ...answered, list, edges: edgesWithin(edges, list), idx: 0 };
}

/** Takes in what has been written since, without moving what is looked at. */
export function grownLibrary(
  held: KnowledgeCardLibraryState,
  { cards = held.list, edges = held.edges, generating = false }: KnowledgeGraphResponse,
): KnowledgeCardLibraryState {
  const answered = {
    ...held,
    generating: generating && (cards.length === 0 || edges.length === 0),
    availableCardCount: cards.length,
  };
  const target = held.coachSessionTarget;
  if (!target) return { ...answered, list: cards, edges };
  const byId = new Map(cards.map((card) => [card.id, card]));
  const kept = held.list.flatMap(({ id }) => byId.get(id) ?? []);
  const list = [...kept, ...cards.filter((card) => !kept.includes(card))].slice(0, target);
  return { ...answered, list, edges: edgesWithin(edges, list) };
}

/** The cards that hang together with this one, each with what joins them. */
export const relatedCards = ({ list, edges }: KnowledgeCardLibraryState, cardId: string) =>
  edges.flatMap(({ fromId, toId, relation, note }) => {
    if (fromId !== cardId && toId !== cardId) return [];
    const idx = list.findIndex(({ id }) => id === (fromId === cardId ? toId : fromId));
    return idx < 0 ? [] : [{ idx, title: list[idx].title, relation, note }];
  });
