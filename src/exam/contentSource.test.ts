/*
 * Checks the words that tell a learner where a question or knowledge card comes from, including
 * which mark wins when several are set.
 */
import { expect, it } from 'vitest';
import { publicKnowledgePresentation, questionDisclosure } from './contentSource';

// The first two cases carry a source label as well, and the AI mark still wins.
it.each([
  [
    { sourceType: 'ai_generated', sourceLabel: '人卫题库' },
    { label: 'AI 生成内容', kind: 'generated' },
  ],
  [
    { aiGeneratedExplanation: true, sourceLabel: '人卫题库' },
    { label: '含 AI 辅助内容', kind: 'assisted' },
  ],
  [{ sourceLabel: ' 人卫题库 ' }, { label: '来源：人卫题库', kind: 'source' }],
  [{ sourceLabel: '  ' }, null],
])('names the source of %j', (question, disclosure) => {
  expect(questionDisclosure(question)).toEqual(disclosure);
});

it('says how public knowledge was reviewed', () => {
  const card = { reviewStatus: 'human_reviewed', sourceLabel: '内科学', contentVersion: '第9版' };
  expect(publicKnowledgePresentation(card, true).sourceText).toBe('来源：人工审核静态资料 · 内科学 · 第9版');
  expect(publicKnowledgePresentation(null, true).sourceText).toBe('来源：已发布静态资料');
  // A status the code has no words for falls back on the published flag, false here.
  expect(publicKnowledgePresentation({ reviewStatus: 'draft' }, false)).toEqual({
    sourceText: '来源：AI 辅助整理内容',
    disclosureText:
      '资料说明：这份内容使用 AI 辅助整理，请结合当前教材、考试大纲和正式指南复核；仅供医学学习参考，不用于个案诊疗或用药决策。',
  });
});
