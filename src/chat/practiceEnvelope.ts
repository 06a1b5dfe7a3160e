/*
 * Turns questions made by a model into practice cards under one envelope. Each question is first
 * reduced to its usable options, with its answers renumbered to match; one that cannot be answered
 * yields no card. Cards and envelope share the same source label, which is built from the
 * requested topic or a general name.
 */
import type { ChatGeneratedQuestion, ChatQuestionsAnswer } from '@/contracts/chat';
import type {
  ChatPracticeQuestion,
  ChatSkillCard,
  ChatSkillEnvelope,
  ChatSkillSource,
} from '@/contracts/skillEnvelope';

const MOST_CARDS = 3;
const MOST_OPTIONS = 5;

function practiceOf(
  { options, answer, answerMode, correctAnswers = [], ...question }: ChatGeneratedQuestion,
  subject: string,
  id: string,
  questionType?: string,
): ChatPracticeQuestion | null {
  const texts = options.slice(0, MOST_OPTIONS).map((option) => String(option).trim());
  const kept = texts.filter(Boolean);
  const multiple = answerMode === 'multiple';
  // Answers arrive as places in the full list and leave as places among the kept options. With
  // options "A", "", "B" and answer 2, "B" is kept at place 1, so the answer becomes 1. An index
  // that points at a blank or past the fifth option is dropped.
  const right = [...new Set(multiple ? correctAnswers : [answer])]
    // An option that is left out moves those behind it.
    .flatMap((index) => (texts[index] ? kept.indexOf(texts[index]) : []))
    .sort((a, b) => a - b);
  // There must be two options to choose from, and a multiple question needs two right ones.
  if (kept.length < 2 || right.length < (multiple ? 2 : 1)) return null;
  return {
    questionId: id,
    examType: 'chat_ai',
    subject,
    questionType: question.questionType ?? questionType ?? (multiple ? 'X' : 'A1'),
    options: kept,
    answer: right[0],
    answerMode: multiple ? 'multiple' : 'single',
    correctAnswers: right,
    explanation: question.explanation,
    recordAnswer: false,
  };
}

/** Questions that a model has just made, as cards of a reply. Null when none of them can be answered. */
export function buildAiGeneratedPracticeEnvelope(
  questions: readonly ChatGeneratedQuestion[],
  request?: ChatQuestionsAnswer['request'],
): ChatSkillEnvelope | null {
  const subject = request?.topic?.trim() || '指定知识点';
  const source: ChatSkillSource = { label: `${subject} · 本轮即时生成`, version: 'live', provenance: 'ai_generated' };
  const now = Date.now();
  // The cut comes before the check, so a fourth question does not replace one that is dropped. The
  // index keeps ids apart within the same millisecond.
  const cards = questions.slice(0, MOST_CARDS).flatMap((question, index): ChatSkillCard[] => {
    const practiceQuestion = practiceOf(question, subject, `ai-practice-${now}-${index}`, request?.questionType);
    if (!practiceQuestion) return [];
    return [
      {
        id: `ai-practice-card-${now}-${index}`,
        type: 'list',
        title: question.question,
        badge: `${practiceQuestion.questionType} · AI 即时生成`,
        source,
        practiceQuestion,
      },
    ];
  });
  if (cards.length === 0) return null;
  return {
    schemaVersion: 1,
    disclosure: 'AI 即时生成内容，仅供医学考试学习参考，请以权威教材和最新考试大纲为准。',
    intent: {
      id: 'ai_generated_practice',
      label: '按指定范围即时出题',
      risk: 'read_only',
      matchedRule: 'pool-miss-ai-fallback',
    },
    cards,
    actions: [],
    source,
  };
}
