/*
 * Checks the safety verdict that comes with a chat reply, and the request that reports whether the
 * reply helped. The request guard reuses the chat parser for the shared fields, so both accept the
 * same reasons and outcomes. The ids made at the end satisfy the pattern that the guard tests.
 */
import { isRecord } from '@/core/text';

/** How the server judged a medical question, and how it dealt with it. */
export type MedicalSafetyFeedback = {
  surface: 'chat';
  reason: (typeof MEDICAL_SAFETY_FEEDBACK_REASONS)[number];
  outcome: (typeof MEDICAL_SAFETY_FEEDBACK_OUTCOMES)[number];
};

/** Whether the reply helped. Nothing in it names the account. */
export type MedicalSafetyFeedbackRequest = { feedbackId: string } & MedicalSafetyFeedback & { helpful: boolean };

export const MEDICAL_SAFETY_FEEDBACK_REASONS = [
  'clinical_work_product',
  'clinical_draft_request',
  'report_interpretation',
  'medication_or_dose',
  'individual_diagnosis_or_triage',
  'personal_symptom',
  'general_medical_learning',
] as const;

export const MEDICAL_SAFETY_FEEDBACK_OUTCOMES = ['hard_block', 'advisory', 'pass'] as const;

/**
 * Kept by hand in step with the request type; a field added to the type alone would get every
 * request that carries it refused.
 */
const FIELDS = ['feedbackId', 'surface', 'reason', 'outcome', 'helpful'];
const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;

/** Null for anything that is not fully understood. */
export function parseChatMedicalSafetyFeedback(value: unknown): MedicalSafetyFeedback | null {
  if (!isRecord(value) || value.surface !== 'chat') return null;
  // The match comes from the constant list, which gives it its literal type without a cast.
  const reason = MEDICAL_SAFETY_FEEDBACK_REASONS.find((known) => known === value.reason);
  const outcome = MEDICAL_SAFETY_FEEDBACK_OUTCOMES.find((known) => known === value.outcome);
  // Built anew, so unknown fields of the input don't travel on.
  return reason && outcome ? { surface: 'chat', reason, outcome } : null;
}

export function isMedicalSafetyFeedbackRequest(value: unknown): value is MedicalSafetyFeedbackRequest {
  if (!isRecord(value)) return false;
  // Keys are unique, so the right count with only known names means that each field is there once.
  const fields = Object.keys(value);
  return (
    fields.length === FIELDS.length &&
    fields.every((field) => FIELDS.includes(field)) &&
    typeof value.feedbackId === 'string' &&
    UUID_V4.test(value.feedbackId) &&
    parseChatMedicalSafetyFeedback(value) !== null &&
    typeof value.helpful === 'boolean'
  );
}

type FillRandom = (bytes: Uint8Array<ArrayBuffer>) => unknown;

function secureRandom(): FillRandom {
  const { crypto } = globalThis;
  // Thrown while the default argument is evaluated, before any id exists; a caller that passes its
  // own source never gets here.
  if (typeof crypto?.getRandomValues !== 'function') throw new Error('secure_random_unavailable');
  return (bytes) => crypto.getRandomValues(bytes);
}

/** A random UUID of version 4. It fails rather than use a weak source. */
export function createMedicalSafetyFeedbackId(fillRandom: FillRandom = secureRandom()): string {
  const bytes = new Uint8Array(16);
  fillRandom(bytes);
  // The high half of the byte becomes the version, the low half stays random: ab becomes 4b.
  bytes[6] = (bytes[6] & 0x0f) | 0x40;
  // The two top bits become 10, so this group starts with 8, 9, a or b.
  bytes[8] = (bytes[8] & 0x3f) | 0x80;
  // Without the padding a byte of 5 would give one digit, and the groups below would shift.
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
