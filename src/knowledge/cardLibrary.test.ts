/*
 * Follows a subject's cards from opening through later growth to their relations, with one-letter
 * cards so that an order reads as a word. Plain libraries keep the whole list, while a round of
 * the coach is cut to its target.
 */
import { expect, test } from 'vitest';
import { grownLibrary, openedLibrary, relatedCards } from './cardLibrary';

const card = (id: string) => ({ id, title: id, content: id, reviewStatus: 'human_reviewed' });
const edge = (fromId: string, toId: string) => ({ fromId, toId, relation: '鉴别' });
const cards = [...'abcdefgh'].map(card);
/**
 * Both edges touch g, once as target and once as source.
 */
const edges = [edge('f', 'g'), edge('g', 'b')];
const opened = { examType: 'physician', subject: '内科学', list: [], edges: [], idx: 0, generating: true };
const names = (list: readonly { id: string }[]) => list.map(({ id }) => id).join('');

test('a subject opens at the wanted card, a round of the coach begins with it and keeps to its target', () => {
  const library = openedLibrary(opened, { cards, edges }, 'f');
  expect([names(library.list), library.idx, library.edges.length, library.generating]).toEqual([
    'abcdefgh',
    5,
    2,
    false,
  ]);
  // An id that is not found gives -1, which is raised to the first card.
  expect(openedLibrary(opened, { cards, edges }, 'gone').idx).toBe(0);

  const round = openedLibrary({ ...opened, coachSessionTarget: 3 }, { cards, edges }, 'f');
  // The round starts at f and is cut to three, so the edge from g to b drops out; the count still
  // tells all eight.
  expect([names(round.list), round.idx, round.edges, round.availableCardCount]).toEqual(['fgh', 0, [edges[0]], 8]);
});

test('cards that are written meanwhile join at the end, and nothing moves under the reader', () => {
  const waiting = openedLibrary(opened, { generating: true }, null);
  expect([waiting.list, waiting.generating]).toEqual([[], true]);
  // Starting at b, the two cards become 'ba', and idx 1 looks at a.
  const round = { ...openedLibrary({ ...opened, coachSessionTarget: 3 }, { cards: cards.slice(0, 2) }, 'b'), idx: 1 };
  const grown = grownLibrary(round, { cards, edges: [], generating: true });
  // The reader's order 'ba' stays and c takes the one free place. It is still generating because
  // no edges have come.
  expect([names(grown.list), grown.idx, grown.generating]).toEqual(['bac', 1, true]);
  // An answer without cards keeps those that are held.
  expect(grownLibrary(round, { generating: false })).toMatchObject({ list: round.list, generating: false });
});

test('an edge leads from either of its cards to the other', () => {
  const library = openedLibrary(opened, { cards, edges }, null);
  expect(relatedCards(library, 'g').map(({ title }) => title)).toEqual(['f', 'b']);
  expect(relatedCards(library, 'a')).toEqual([]);
});
