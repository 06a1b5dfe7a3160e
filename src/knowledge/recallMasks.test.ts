/*
 * Checks which phrases a recall plan picks from Chinese medical text, how many it offers and
 * recommends, and how chosen ones are blanked. `planOf` turns each body into a section of one
 * card, and the tests read the blocks or the flat mask list of the plan. The last test passes a
 * block's masks on to the segment builder and joins the pieces again.
 */
import { expect, test } from 'vitest';
import { buildKnowledgeCardRecallPlan, buildKnowledgeCardRecallSegments } from './recallMasks';

const planOf = (...bodies: string[]) =>
  buildKnowledgeCardRecallPlan({
    id: 'card',
    title: '卡',
    content: '',
    reviewStatus: 'human_reviewed',
    contentSections: bodies.map((body, at) => ({ heading: `第${at}节`, body })),
  });

// In the fourth row the hedge is stripped once only: 即 goes, but 主要 stays in the phrase.
test.each<[string, string[]]>([
  [
    '高血压的诊断标准为收缩压≥140 mmHg和（或）舒张压≥90 mmHg。首选药物包括「ACEI」、利尿剂。',
    ['140 mmHg', '90 mmHg', 'ACEI'],
  ],
  ['临床表现：发热、咳嗽、咳痰；严重者呼吸困难。', ['发热', '咳嗽', '咳痰', '严重者呼吸困难']],
  ['心力衰竭常见诱因为感染，其次是心律失常，治疗以利尿为主', ['感染', '心律失常', '治疗以利尿为主']],
  ['即主要症状，为发热', ['主要症状', '发热']],
  ['血钾为 5.5 mmol/L，心率 120 次/分', ['5.5 mmol/L', '120 次/分']],
  ['休息 5 min，再给 10 mmol', ['休息 5 min', '再给 10 mmol']],
])('what is worth recalling of "%s"', (text, phrases) => {
  const [block] = planOf(text).blocks;
  expect(block.masks.map((mask) => mask.text)).toEqual(phrases);
  // Cleaning a phrase can move its start, so the offsets are checked against the uncut text.
  for (const { start, end, text: phrase } of block.masks) expect(text.slice(start, end)).toBe(phrase);
});

test('a long block offers its first twelve phrases, and the recommended ones are spread over the card', () => {
  // Each part holds two number phrases, such as "0次" and "10 mg", so 40 compete for 12 places.
  const long = Array.from({ length: 20 }, (_, at) => `第${at}次 ${at + 10} mg`).join('；');
  expect(planOf(long).masks).toHaveLength(12);

  const others = ['「甲乙」', '「丙丁」', '「戊己」', '「庚辛」', '「壬癸」'];
  const plan = planOf('先 10 mg，再 20 mg，后 30 mg', ...others);
  const recommended = plan.masks.filter(({ id }) => plan.recommendedMaskIds.includes(id)).map(({ text }) => text);
  // "30 mg" scores higher than the quoted words but shares a block with two taken phrases, so the
  // other blocks go first and fill the six places.
  expect(recommended).toEqual(['10 mg', '20 mg', '甲乙', '丙丁', '戊己', '庚辛']);
});

test('what was chosen is blank until it is revealed', () => {
  const [{ text, masks }] = planOf('首选「青霉素」，每天 2 次。').blocks;
  const ids = new Set(masks.map(({ id }) => id));
  const [first] = ids;
  const line = (revealed: string[]) =>
    buildKnowledgeCardRecallSegments(text, masks, ids, new Set(revealed))
      .map((segment) => segment.text)
      .join('');
  // Both phrases are three characters long, the space in "2 次" included, so each gets three
  // blanks.
  expect(line([])).toBe('首选「＿＿＿」，每天 ＿＿＿。');
  expect(line([first])).toBe('首选「青霉素」，每天 ＿＿＿。');
  expect(buildKnowledgeCardRecallSegments(text, masks, new Set(), ids)).toEqual([{ key: 'plain', text }]);
});
