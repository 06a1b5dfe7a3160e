/*
 * Checks the reader for the server's follow record and the one for the user's update. The first
 * hands back the same object and stops at its first problem; the second builds a new request and
 * has one sentence for its incomplete forms.
 */
import { expect, it } from 'vitest';
import {
  LearningCoachFollowValidationError,
  parseLearningCoachFollowResponse,
  parseLearningCoachFollowUpdateRequest,
} from './coachFollow';

const off = {
  contractVersion: 1,
  enabled: false,
  reminderTime: null,
  taskId: null,
  goalId: null,
  recommendationId: null,
  nextDueAt: null,
  updatedAt: null,
};
/**
 * Holds values that are easily mistaken for missing ones: an empty taskId and a due time of 0 are
 * both valid. The extra key is accepted as well.
 */
const on = { ...off, enabled: true, reminderTime: '08:05', taskId: '', nextDueAt: 0, extra: 1 };

it.each([off, on])('hands on the very record that the server sent', (follow) => {
  expect(parseLearningCoachFollowResponse(follow)).toBe(follow);
});

// Rows with two faults fix the order of the checks: with a wrong version and a wrong enabled, the
// version is told.
it.each<[unknown, string]>([
  [[], 'response must be an object'],
  [{ ...on, contractVersion: 2, enabled: 1 }, 'unsupported contractVersion'],
  [{ ...on, enabled: 1 }, 'enabled must be boolean'],
  ...['8:05', '24:00', '08:60', '08:05:00', '08:05\n', undefined].map<[unknown, string]>((reminderTime) => [
    { ...on, reminderTime },
    'invalid reminderTime',
  ]),
  [{ ...on, taskId: undefined, goalId: 42 }, 'taskId must be string or null'],
  [{ ...on, goalId: 42 }, 'goalId must be string or null'],
  [{ ...on, nextDueAt: 1.5 }, 'nextDueAt must be a timestamp or null'],
  [{ ...on, updatedAt: -1 }, 'updatedAt must be a timestamp or null'],
])('tells the first problem of %o', (follow, problem) => {
  expect(() => parseLearningCoachFollowResponse(follow)).toThrow(new LearningCoachFollowValidationError(problem));
});

it('asks for a confirmed switch with its time', () => {
  const request = { confirmed: true, enabled: false, reminderTime: '20:00' };
  // Unlike the response, the request is rebuilt from its three members, so the extra key is gone.
  expect(parseLearningCoachFollowUpdateRequest({ ...request, extra: 1 })).toEqual(request);
  const incomplete = new LearningCoachFollowValidationError('confirmed, enabled and valid reminderTime are required');
  // Null is a valid time in a response but not in an update.
  expect(() => parseLearningCoachFollowUpdateRequest({ ...request, reminderTime: null })).toThrow(incomplete);
  expect(() => parseLearningCoachFollowUpdateRequest({ ...request, confirmed: undefined })).toThrow(incomplete);
  expect(() => parseLearningCoachFollowUpdateRequest(null)).toThrow('request must be an object');
});
