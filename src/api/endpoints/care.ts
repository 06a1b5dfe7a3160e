/*
 * Gathers the calls for weather, wellbeing, personality tests and the communication board. The
 * methods are independent and stateless: each puts its values into a path or body and hands over
 * to `call`. Ids and query values go through `seg` before they enter a path, and this has to hold
 * for new methods too, as a raw slash or ampersand would change the address.
 */
import { call, seg } from '../call';

export const care = {
  getWeatherProviderStatus: (token: string) => call('GET', '/weather/provider-status', token),
  searchWeatherCities: (token: string, query: string) => call('GET', `/weather/cities?q=${seg(query)}`, token),
  getWeatherPreferences: (token: string) => call('GET', '/weather/preferences', token),
  // The preferences go out as given; their shape isn't checked here, and the same holds for the
  // two other updates below.
  updateWeatherPreferences: (token: string, prefs: object) => call('PUT', '/weather/preferences', token, prefs),
  getOptionalProfile: (token: string) => call('GET', '/me/wellbeing-profile', token),
  updateOptionalProfile: (token: string, profile: object) => call('PUT', '/me/wellbeing-profile', token, profile),
  getWellbeingCare: (token: string) => call('GET', '/me/wellbeing-care', token),
  updateWellbeingCare: (token: string, prefs: object) => call('PUT', '/me/wellbeing-care', token, prefs),
  getMbtiQuestionSet: (token: string, edition: string) =>
    call('GET', `/personality/mbti/questions?edition=${seg(edition)}`, token),
  getMbtiAccess: (token: string) => call('GET', '/personality/mbti/access', token),
  unlockMbtiComplete: (token: string) => call('POST', '/personality/mbti/complete/unlock', token, {}),
  // Sends the version along with the answers, so that both refer to the same question set. Each
  // answer is rebuilt with just its two fields, so extra properties on the caller's objects aren't
  // sent.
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
  // `kind` selects the reflection in the path; the unlock below must be given the same value to
  // concern the same one.
  getPersonalityDailyAccess: (token: string, kind: string) =>
    call('GET', `/personality/daily-reflection/${seg(kind)}/access`, token),
  unlockPersonalityDailyReflection: (token: string, kind: string) =>
    call('POST', `/personality/daily-reflection/${seg(kind)}/unlock`, token, {}),
  getCommunicationBoardCatalog: (token: string) => call('GET', '/communication-board/catalog', token),
  saveCommunicationBoardTemplate: (token: string, template: object) =>
    call('POST', '/communication-board/templates', token, template),
  // Differs from the permanent deletion below only by the path's ending, so the two are easily
  // confused. Restoring has a call of its own.
  deleteCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('DELETE', `/communication-board/templates/${seg(templateId)}`, token),
  restoreCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/restore`, token, {}),
  permanentlyDeleteCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('DELETE', `/communication-board/templates/${seg(templateId)}/permanent`, token),
  submitCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/submit`, token, {}),
  withdrawCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/withdraw`, token, {}),
  recordCommunicationBoardTemplateUse: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/use`, token, {}),

  // Without a city, or with an empty one, the query is left off entirely: `/weather/forecast`
  // rather than `/weather/forecast?city=`.
  getWeatherForecast: (token: string, city?: string) =>
    call('GET', `/weather/forecast${city ? `?city=${seg(city)}` : ''}`, token),
};
