import {
  PRACTICE_ANSWER_SYNC_PATH,
  type PracticeAnswerSyncInput,
  type PracticeAnswerSyncResult,
  parsePracticeAnswerSyncInput,
} from '@/contracts/practiceAnswer';
import type { JsonRecord } from '@/core/text';
import { isCorrectSelection } from '@/exam/answerSelection';
import { badRequest, notFound } from '../errors';
import { petMessage } from '../exam/petMessages';
import { findQuestion } from '../exam/questionBank';
import type { Family } from '../family';
import { createEvidence, type Evidence, evidenceTables } from '../learning/evidence';
import { createReviews, reviewTables } from '../learning/reviews';
import { bodyHash, requestConflict } from '../receipts';

function readAnswer(body: JsonRecord): PracticeAnswerSyncInput {
  try {
    return parsePracticeAnswerSyncInput(body);
  } catch {
    throw badRequest();
  }
}

/** When memorising, the choice stands for what the user says of their own memory. */
const EVIDENCE = {
  daily: { type: 'question_answered', sourceKind: 'exam_answer', right: 'correct', wrong: 'incorrect' },
  memorize: { type: 'memory_reviewed', sourceKind: 'memorize_answer', right: 'remembered', wrong: 'forgotten' },
} as const satisfies Record<PracticeAnswerSyncInput['mode'], object>;

/** Questions and what becomes of the answers. */
export default {
  name: 'exam',
  migrations: [evidenceTables, reviewTables],
  routes(route, { db, now }) {
    const evidence = createEvidence(db, now);
    const reviews = createReviews(db, now);

    /** Judged here, whatever the phone believes. A phone may send it again after weeks and gets the same reply. */
    function takeAnswer(userId: string, body: JsonRecord): PracticeAnswerSyncResult {
      const answer = readAnswer(body);
      const hash = bodyHash(answer);
      const earlier = evidence.replyTo(userId, answer.clientRequestId);
      if (earlier && earlier.hash !== hash) throw requestConflict();
      if (earlier) return earlier.reply as PracticeAnswerSyncResult;

      const question = findQuestion(answer.questionId);
      if (!question) throw notFound('这道题');
      const right = isCorrectSelection(question, answer.selectedAnswer);
      const { type, sourceKind, ...outcomes } = EVIDENCE[answer.mode];
      const run = right ? evidence.rightInARow(userId) + 1 : 0;
      const reply = { petMessage: petMessage({ right, unsure: answer.answerConfidence === 'unsure', run }) };
      evidence.add(userId, {
        type,
        sourceKind,
        outcome: outcomes[right ? 'right' : 'wrong'],
        itemId: question.id,
        examType: answer.examType,
        subject: question.subject,
        confidence: answer.answerConfidence,
        recommendationId: answer.learningRecommendationId,
        phase: answer.learningPhase,
        request: { id: answer.clientRequestId, hash, reply },
      } satisfies Evidence);
      if (right) reviews.solved(userId, question.id);
      else reviews.missed(userId, question.id, answer.examType);
      return reply;
    }

    route('POST', PRACTICE_ANSWER_SYNC_PATH, ({ userId, body }) => takeAnswer(userId, body), { ownReceipts: true });
  },
} satisfies Family;
