/*
 * Turns the origin marks of a question or knowledge record into the text shown with it. Questions
 * get one label by precedence, AI marks before a named source, or none. Knowledge records get a
 * source line and a usage note, both built from the same status lookup so that they agree.
 */
import type { ExamQuestion } from '@/contracts/examQuestion';

/** Where study content comes from, in the words that stand beside it. */
export type QuestionDisclosure = { label: string; kind: 'generated' | 'assisted' | 'source' };

type Disclosed = Pick<ExamQuestion, 'sourceType' | 'aiGeneratedAnswer' | 'aiGeneratedExplanation' | 'sourceLabel'>;

export function questionDisclosure(question: Disclosed): QuestionDisclosure | null {
  const { sourceType, aiGeneratedAnswer, aiGeneratedExplanation, sourceLabel } = question;
  // A reviewed question is still labelled as generated; review doesn't remove the mark.
  if (sourceType === 'ai_generated' || sourceType === 'ai_generated_reviewed') {
    return { label: 'AI 生成内容', kind: 'generated' };
  }
  if (aiGeneratedAnswer || aiGeneratedExplanation) return { label: '含 AI 辅助内容', kind: 'assisted' };
  // A label of mere spaces trims to an empty string and counts as no source.
  const source = sourceLabel?.trim();
  return source ? { label: `来源：${source}`, kind: 'source' } : null;
}

type PublicKnowledge = { reviewStatus?: string | null; sourceLabel?: string | null; contentVersion?: string | null };

const ONLY_FOR_STUDY = '仅供医学学习参考，不用于个案诊疗或用药决策。';

function describe(reviewStatus: string | null | undefined, publishedStatic: boolean) {
  if (reviewStatus === 'human_reviewed') {
    return { label: '人工审核静态资料', note: '这份静态资料已完成人工审核，仍请以当前考试大纲、教材和正式指南为准' };
  }
  if (reviewStatus === 'ai_assisted_editorial') {
    return {
      label: 'AI 辅助整理静态资料',
      note: '这份静态资料使用 AI 辅助整理，请以当前考试大纲、教材和正式指南复核',
    };
  }
  // Reached for a missing or unknown status, where the published flag alone decides.
  return publishedStatic
    ? { label: '已发布静态资料', note: '这是已发布的静态资料，请以当前考试大纲、教材和正式指南复核' }
    : { label: 'AI 辅助整理内容', note: '这份内容使用 AI 辅助整理，请结合当前教材、考试大纲和正式指南复核' };
}

/** The source line and the usage note of a knowledge card or tree. */
export function publicKnowledgePresentation(record: PublicKnowledge | null | undefined, publishedStatic: boolean) {
  const { label, note } = describe(record?.reviewStatus, publishedStatic);
  // Missing and blank parts drop out, so no separator is left dangling.
  const parts = [label, record?.sourceLabel?.trim(), record?.contentVersion?.trim()].filter(Boolean);
  return { sourceText: `来源：${parts.join(' · ')}`, disclosureText: `资料说明：${note}；${ONLY_FOR_STUDY}` };
}
