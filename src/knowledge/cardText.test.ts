/*
 * Covers searching cards, stepping between the matches and splitting running text into points,
 * with the edge cases as table rows.
 */
import { expect, test } from 'vitest';
import { adjacentKnowledgeCardIndex, knowledgeCardSearchIndexes, splitKnowledgeCardParagraphs } from './cardText';

const card = (title: string, content: string) => ({ id: title, title, content, reviewStatus: 'human_reviewed' });

// The third query matches across source and heading, because all the parts are joined by spaces
// before the search. A blank query finds every card.
test.each<[string, number[]]>([
  ['  Hb  ', [0, 1]],
  ['心 衰', [2]],
  ['实验诊断 血红', [3]],
  [' ', [0, 1, 2, 3]],
  ['胰岛素', []],
])('a search for "%s" looks through title, text, source and sections', (query, found) => {
  const cards = [
    card('贫血', '查 hb'),
    card('HB 减少', '-'),
    card('循环', '心\n衰'),
    { ...card('红细胞', '-'), sourceLabel: '实验诊断', contentSections: [{ heading: '血红蛋白', body: '携氧' }] },
  ];
  expect(knowledgeCardSearchIndexes(cards, query)).toEqual(found);
});

// Past the last match there is no wrapping round. Card 4 is no match, so even 'previous' leads to
// the first one, 2.
test.each<[number, 'next' | 'previous', number | null]>([
  [5, 'next', 9],
  [5, 'previous', 2],
  [9, 'next', null],
  [4, 'previous', 2],
])('from card %i the %s match', (from, direction, to) => {
  expect(adjacentKnowledgeCardIndex([2, 5, 9], from, direction)).toBe(to);
});

// A dot before a digit marks no point, which keeps 1.5 mg whole. A single ① is not enough for a
// list either, so that text is split by lines.
test.each<[string, string[]]>([
  ['病因：①感染②中毒③遗传', ['病因：', '① 感染', '② 中毒', '③ 遗传']],
  ['1.发热 2.咳嗽', ['1. 发热', '2. 咳嗽']],
  ['剂量：1.5 mg，必要时 2.5 mg', ['剂量：1.5 mg，必要时 2.5 mg']],
  ['① 只有一点\n另一行', ['① 只有一点', '另一行']],
  ['  ', []],
])('the points of "%s"', (text, parts) => {
  expect(splitKnowledgeCardParagraphs(text)).toEqual(parts);
});
