/*
 * Sends whether a medical reply helped and records the progress per message in the room's ratings.
 * The request stays in the rating, so another attempt after a failure sends the same feedback id.
 */
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import type { ChatMessage } from '@/contracts/chat';
import { createMedicalSafetyFeedbackId } from '@/contracts/medicalSafetyFeedback';
import { type ChatRoom, feedbackKeyOf } from './useChatRoom';

/**
 * Both outcomes, 'unavailable' and 'failed', leave the way open for another try.
 */
const isMissing = (error: unknown) =>
  error instanceof ApiError &&
  ([404, 503].includes(error.status) || error.code === 'medical_safety_feedback_unavailable');

/** Whether a medical reply helped. The answer goes without a name, and once: a repeat carries the same number. */
export function useChatMedicalFeedback({ token, ratings, showToast }: ChatRoom) {
  return async function submitMedicalFeedback(message: ChatMessage, helpful?: boolean) {
    const { medicalSafetyFeedback: feedback } = message;
    const key = feedbackKeyOf(message);
    const before = ratings.get(key);
    if (!token || !feedback || before?.status === 'submitting' || before?.status === 'submitted') return;
    let request = before?.request;
    // A kept request wins over the argument: a retry may leave out `helpful`, and a different
    // value would have no effect.
    if (!request) {
      if (helpful === undefined) return;
      try {
        request = { feedbackId: createMedicalSafetyFeedbackId(), ...feedback, helpful };
      } catch {
        return showToast('当前设备无法安全生成匿名反馈编号');
      }
    }
    // Set before the wait, so a second tap finds 'submitting' and returns.
    ratings.set(key, { request, status: 'submitting' });
    try {
      await api.submitMedicalSafetyFeedback(token, request);
      ratings.set(key, { request, status: 'submitted' });
    } catch (error) {
      ratings.set(key, { request, status: isMissing(error) ? 'unavailable' : 'failed' });
    }
  };
}
