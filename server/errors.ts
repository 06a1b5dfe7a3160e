import { ACCOUNT_DELETED } from '@/contracts/account';
import { isRecord, type JsonRecord } from '@/core/text';

/** A refusal that the caller is told about: a Chinese sentence, and a code where the app acts on it. */
export class ApiFailure extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly code?: string,
    readonly more: JsonRecord = {},
  ) {
    super(message);
    this.name = 'ApiFailure';
  }

  /** `exactBody` in `more` stands for the whole body, for contracts that have an error record of their own. */
  get body(): JsonRecord {
    return isRecord(this.more.exactBody)
      ? this.more.exactBody
      : { error: this.message, ...(this.code && { code: this.code }), ...this.more };
  }
}

/** An answer in the place of the endpoint's own; what the endpoint has begun is undone. */
export const insteadOfAnswer = (body: JsonRecord) => new ApiFailure(200, '', undefined, { exactBody: body });

export const unauthorized = () => new ApiFailure(401, 'unauthorized');
export const accountDeleted = () => new ApiFailure(401, '这个账号已经注销。', ACCOUNT_DELETED);
export const notFound = (what = '这条内容') => new ApiFailure(404, `没有找到${what}，可能已经被删除。`, 'not_found');
export const badRequest = (message = '提交的内容不完整或格式不对，请检查后重试。', code = 'invalid_request') =>
  new ApiFailure(400, message, code);

/** Only what was deleted before can be deleted for good. */
export const notDeletedYet = () =>
  new ApiFailure(409, '只有「最近删除」里的内容才能永久删除，请刷新后重试。', 'not_recently_deleted');

export const consentRequired = () =>
  new ApiFailure(403, '使用 AI 功能前，需要先同意 AI 服务授权。', 'consent_required');
export const aiBudgetExceeded = () =>
  new ApiFailure(429, '今天的 AI 额度用完了，明天 0 点恢复。', 'ai_budget_exceeded');

const SENTENCES: Record<number, string> = {
  404: '这个接口还没有开放。',
  413: '提交的内容太大了，请精简后重试。',
  415: '服务器读不懂这种格式的内容。',
};

/** What a failure looks like from outside. Anything unexpected stays inside and is named only by its request id. */
export function failureAnswer(error: unknown): { status: number; body: JsonRecord } {
  if (error instanceof ApiFailure) return { status: error.status, body: error.body };
  const status = (error as { statusCode?: unknown }).statusCode;
  if (typeof status === 'number' && status >= 400 && status < 500) {
    return { status, body: { error: SENTENCES[status] ?? badRequest().message } };
  }
  return { status: 500, body: { error: '服务器出了点问题，请稍后再试。' } };
}
