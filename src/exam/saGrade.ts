import type { SaGrade } from '@/contracts/practice';
import { isRecord } from '@/core/text';

/** From here on a short answer counts as passed. */
export const SA_PASS_PERCENT = 60;

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const stringList = (value: unknown) =>
  Array.isArray(value) ? value.filter((entry): entry is string => typeof entry === 'string') : [];

/** A grade without a score is none; whatever else is missing is only not shown. */
export function parseSaGrade(value: unknown): SaGrade {
  const grade = isRecord(value) ? value : {};
  const { scorePercent } = grade;
  if (typeof scorePercent !== 'number' || !(scorePercent >= 0 && scorePercent <= 100)) {
    throw new Error('AI 阅卷结果异常，请稍后重试（你的作答没有丢，可原样再提交）。');
  }
  return {
    scorePercent: Math.round(scorePercent),
    feedback: textOf(grade.feedback),
    keyPointsHit: stringList(grade.keyPointsHit),
    keyPointsMissed: stringList(grade.keyPointsMissed),
    referenceAnswer: textOf(grade.referenceAnswer),
    explanation: textOf(grade.explanation),
    ...(grade.cached === true && { cached: true }),
  };
}
