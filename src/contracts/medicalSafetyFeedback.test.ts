/*
 * Pins how strict the feedback contract is in each direction. The chat parser tolerates extra
 * fields but answers null to an unknown value, while the request guard refuses even one extra
 * field. The id maker gets fixed bytes, so its exact output can be compared.
 */
import { describe, expect, it } from 'vitest';
import {
  createMedicalSafetyFeedbackId,
  isMedicalSafetyFeedbackRequest,
  parseChatMedicalSafetyFeedback,
} from './medicalSafetyFeedback';

const feedback = { surface: 'chat', reason: 'medication_or_dose', outcome: 'advisory' };
const request = { feedbackId: '3f2b8c1e-0d4a-4b6f-9a1c-5e7d2f8b0c3a', ...feedback, helpful: true };

it('reads only what it fully understands, and drops the rest of it', () => {
  expect(parseChatMedicalSafetyFeedback({ ...feedback, more: 1 })).toEqual(feedback);
  // Near misses: a capital, a trailing space and a value outside the list show that nothing is
  // trimmed or folded.
  const faulty = [
    null,
    'chat',
    [feedback],
    { ...feedback, surface: 'Chat' },
    { ...feedback, reason: 'medication_or_dose ' },
    { ...feedback, outcome: 'block' },
  ];
  expect(faulty.map(parseChatMedicalSafetyFeedback)).toEqual(faulty.map(() => null));
});

describe('a request', () => {
  it('has exactly its five fields', () => {
    expect(isMedicalSafetyFeedbackRequest(request)).toBe(true);
  });
  // The last row changes only the version digit, since replace touches the first match: "-4b6f"
  // becomes "-1b6f".
  it.each([
    ['a field more', { ...request, userId: 'u' }],
    ['a field less', feedback],
    ['a text for the answer', { ...request, helpful: 'true' }],
    ['capitals in its id', { ...request, feedbackId: request.feedbackId.toUpperCase() }],
    ['an id of version 1', { ...request, feedbackId: request.feedbackId.replace('-4', '-1') }],
  ])('is refused with %s', (_what, value) => {
    expect(isMedicalSafetyFeedbackRequest(value)).toBe(false);
  });
});

it('makes ids of version 4', () => {
  // Byte 6 turns from ff into 4f and byte 8 into bf; all zeros give 40 and 80.
  expect(createMedicalSafetyFeedbackId((bytes) => bytes.fill(255))).toBe('ffffffff-ffff-4fff-bfff-ffffffffffff');
  expect(createMedicalSafetyFeedbackId((bytes) => bytes.fill(0))).toBe('00000000-0000-4000-8000-000000000000');
  expect(isMedicalSafetyFeedbackRequest({ ...request, feedbackId: createMedicalSafetyFeedbackId() })).toBe(true);
});
