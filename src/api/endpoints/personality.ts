/*
 * Builds the requests for the MBTI questionnaire and for the daily reflection, each of which has
 * an access read and an unlock call. The methods choose verb, path and body and hand them to
 * `call`, and the answers stay untyped. Nothing here makes a caller check access or unlock before
 * it asks for more.
 */
import { call, seg } from '../call';

export const personality = {
  getMbtiQuestionSet: (token: string, edition: string) =>
    call('GET', `/personality/mbti/questions?edition=${seg(edition)}`, token),
  getMbtiAccess: (token: string) => call('GET', '/personality/mbti/access', token),
  unlockMbtiComplete: (token: string) => call('POST', '/personality/mbti/complete/unlock', token, {}),
  // Rebuilds each answer from `questionId` and `choice`, so other properties that an answer object
  // carries at run time are not sent.
  scoreMbtiQuestionSet: (
    token: string,
    {
      questionSetVersion,
      answers,
    }: { questionSetVersion: string; answers: readonly { questionId: string; choice: unknown }[] },
  ) =>
    call('POST', '/personality/mbti/score', token, {
      questionSetVersion,
      answers: answers.map(({ questionId, choice }) => ({ questionId, choice })),
    }),
  getPersonalityDailyAccess: (token: string, kind: string) =>
    call('GET', `/personality/daily-reflection/${seg(kind)}/access`, token),
  unlockPersonalityDailyReflection: (token: string, kind: string) =>
    call('POST', `/personality/daily-reflection/${seg(kind)}/unlock`, token, {}),
};
