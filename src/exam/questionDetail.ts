import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import type { QuestionDetail } from '@/contracts/practice';
import { ownEntry } from '@/core/text';

/** The detailed explanation that was opened last; it is shown only beside its own question. */
export type QuestionDetailState = Omit<QuestionDetail, 'status'> & {
  qId: string;
  status: 'loading' | 'generating' | 'ready' | 'failed';
};

/** The explanation, or the news that the server has begun to write one. */
export async function prepareQuestionDetail(token: string, questionId: string, attemptId?: string) {
  const held = await api.getQuestionDetail(token, questionId, attemptId);
  if (held.status !== 'none' && held.status !== 'failed') return held;
  return api.requestQuestionDetail(token, questionId, attemptId);
}

export function questionDetailState(qId: string, { status, ...detail }: QuestionDetail): QuestionDetailState {
  return status === 'none' ? { qId, status: 'failed', failureReason: 'unavailable' } : { ...detail, qId, status };
}

export const failedQuestionDetail = (qId: string, error: unknown): QuestionDetailState => ({
  qId,
  status: 'failed',
  failureReason: error instanceof NetworkError ? 'network' : 'unavailable',
});

const FAILURES: Record<string, string> = {
  timeout: '⏱️ 本次详细解析生成超时，点我重试',
  invalid_output: '🔄 本次解析没有整理完整，点我重试',
  provider_unavailable: '🔄 服务暂时忙，点我重试',
  network: '🔄 暂时没连上服务器，点我重试',
  unavailable: '🔄 详细解析暂时不可用，点我重试',
};

/** For the button that tries again. */
export const questionDetailFailureLabel = (failureReason: string | undefined): string =>
  ownEntry(FAILURES, failureReason ?? '') ?? '🔄 详细解析生成失败，点我重试';
