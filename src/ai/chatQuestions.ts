/*
 * Checks quiz questions that a model wrote as JSON, and asks the user's own model for them. The
 * generator hands the parser to the feature runner as its parseResult, and the parser is exported
 * for other callers too. A malformed question is dropped by itself, so one bad entry does not cost
 * the user the rest, and unusable JSON ends as an empty list.
 */
import type { ChatGeneratedQuestion, ChatQuestionsAnswer, ChatTurnMessage } from '@/contracts/chat';
import { isRecord } from '@/core/text';
import { BYOK_FEATURE_PATHS, runByokFeatureWithLocalKey } from './byokFeature';

/**
 * The test trims but the result does not: " A1 " keeps its spaces, while "  " becomes undefined.
 */
const textOf = (value: unknown) => (typeof value === 'string' && value.trim() !== '' ? value : undefined);

/** A question as a model has written it, or nothing when it could not be answered. */
function questionIn(value: unknown): ChatGeneratedQuestion | null {
  if (!isRecord(value) || !textOf(value.question) || !Array.isArray(value.options)) return null;
  const { options, answer, sourceType } = value;
  // An index must be a real integer within options: with three options 2 passes, while 3, -1 and
  // "2" fail.
  const isOption = (index: unknown): index is number =>
    Number.isSafeInteger(index) && Number(index) >= 0 && Number(index) < options.length;
  if (options.length < 2 || !options.every((option) => typeof option === 'string') || !isOption(answer)) return null;
  const correctAnswers = Array.isArray(value.correctAnswers) ? value.correctAnswers.filter(isOption) : undefined;
  const answerMode = value.answerMode === 'multiple' ? 'multiple' : 'single';
  // Counted after the filter above, so [0, 7] with four options leaves one correct answer and the
  // question is dropped.
  if (answerMode === 'multiple' && (correctAnswers?.length ?? 0) < 2) return null;
  return {
    question: String(value.question),
    options,
    answer,
    answerMode,
    correctAnswers,
    explanation: typeof value.explanation === 'string' ? value.explanation : '',
    sourceType: sourceType === 'exam_question_pool' || sourceType === 'ai_generated' ? sourceType : undefined,
    questionType: textOf(value.questionType),
    sourceQuestionId: textOf(value.sourceQuestionId),
    sourceLabel: textOf(value.sourceLabel),
    examType: textOf(value.examType),
    subject: textOf(value.subject),
  };
}

export function parseChatQuestions(json: unknown): ChatQuestionsAnswer {
  const { questions, request } = isRecord(json) ? json : {};
  // An empty array from flatMap removes a rejected question. The request key is absent, not
  // undefined, when the JSON has no request record.
  return {
    questions: Array.isArray(questions) ? questions.flatMap((question) => questionIn(question) ?? []) : [],
    ...(isRecord(request) && {
      request: {
        topic: typeof request.topic === 'string' ? request.topic : null,
        questionType: textOf(request.questionType) ?? 'A1',
      },
    }),
  };
}

type Wanted = {
  token: string;
  userId: string;
  signal: AbortSignal;
  messages: readonly ChatTurnMessage[];
  count: number;
};

/** Questions about a conversation, made by the user's own model. */
export const generateChatQuestionsWithLocalKey = ({ messages, count, ...run }: Wanted) =>
  runByokFeatureWithLocalKey({
    ...run,
    paths: BYOK_FEATURE_PATHS.chatQuestions,
    request: { messages, count },
    parseResult: parseChatQuestions,
  });
