/*
 * Grades a short answer to an exam question and records the outcome as learning evidence.
 * `ai.feature` asks a model, and `gradeFrom` makes a grade of its output or falls back to the
 * points of the question. Whichever way a grade comes about, it passes through `keep`, which
 * records it before it is returned. If the model call itself fails, the route grades by the points
 * instead of passing on the error.
 */
import type { SaGrade } from '@/contracts/practice';
import type { JsonRecord } from '@/core/text';
import { createAi, jsonIn } from '../ai';
import { ApiFailure, notFound } from '../errors';
import { findQuestion } from '../exam/questionBank';
import { gradeByPoints, gradingMessages, PASSING_PERCENT, readModelGrade } from '../exam/shortAnswers';
import type { Family } from '../family';
import { text } from '../input';
import { createEvidence } from '../learning/evidence';

const LONGEST_ANSWER = 4_000;

function readAsked(body: JsonRecord) {
  // An unknown id and a question of another type get the same answer, so the grading code can rely
  // on a short-answer question.
  const question = findQuestion(text(body, 'questionId', { max: 300 }));
  if (question?.questionType !== 'SA') throw notFound('这道题');
  return { question, answerText: text(body, 'answerText', { max: LONGEST_ANSWER, name: '回答' }) };
}

function gradeFrom(output: string, { question, answerText }: ReturnType<typeof readAsked>): SaGrade {
  // Output can fail in two ways: reading it throws, as with broken JSON, or it yields no grade.
  // The `catch` and the `??` cover one each, so poor output doesn't fail the request.
  try {
    return readModelGrade(question, jsonIn(output)) ?? gradeByPoints(question, answerText);
  } catch {
    return gradeByPoints(question, answerText);
  }
}

/** Short answers: a model grades them by the points of the question, and the points alone do when it fails. */
export default {
  name: 'short answers',
  routes(route, services) {
    const { db, now } = services;
    const evidence = createEvidence(db, now);
    const ai = createAi(services);

    // Returns the grade unchanged, so callers can hand it straight on. A score exactly at
    // `PASSING_PERCENT` counts as correct.
    function keep(userId: string, { question }: ReturnType<typeof readAsked>, grade: SaGrade): SaGrade {
      evidence.add(userId, {
        type: 'question_answered',
        sourceKind: 'exam_answer',
        outcome: grade.scorePercent >= PASSING_PERCENT ? 'correct' : 'incorrect',
        itemId: question.id,
        examType: question.examType,
        subject: question.subject,
      });
      return grade;
    }

    const byPoints = (userId: string, asked: ReturnType<typeof readAsked>) =>
      keep(userId, asked, gradeByPoints(asked.question, asked.answerText));

    const grade = ai.feature(route, {
      path: '/exam/sa/answer',
      request: ({ body }) => readAsked(body),
      written: ({ answerText }) => answerText,
      messages: ({ question, answerText }) => gradingMessages(question, answerText),
      json: true,
      temperature: 0,
      maxOutputTokens: 800,
      // Recording happens here, after the grade is settled, so evidence never holds an outcome
      // that differs from the one returned.
      result: (output, asked, { userId }) => keep(userId, asked, gradeFrom(output, asked)),
      rules: (asked, { userId }) => byPoints(userId, asked),
    });

    route(
      'POST',
      '/exam/sa/answer',
      (call) =>
        grade(call).catch((error: unknown) => {
          // Only this one failure is replaced by grading by points. Others, such as a question
          // that doesn't exist, must reach the client as they are.
          if (!(error instanceof ApiFailure) || error.code !== 'ai_failed') throw error;
          // The failed call hands nothing over, so the body is read a second time.
          return byPoints(call.userId, readAsked(call.body));
        }),
      { waits: true },
    );
  },
} satisfies Family;
