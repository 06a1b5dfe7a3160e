import { ByokChatTurnError } from '@/ai/chatTurn';
import { ApiError, NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';

const RETRY = '请稍后重试。你的问题仍保留在聊天中。';

const REFUSALS: Readonly<Record<number, string>> = {
  401: '登录状态已失效，请重新登录后再试。',
  413: '这次发送的内容或附件过大，请减少后重试。',
  426: '请更新澄屿后再试。',
  429: '请求较频繁，请稍等一会再试。',
};

/** What the chat says in place of a reply that did not come. */
export function chatFailureMessage(error: unknown): string {
  const name = error instanceof Error ? error.name : '';
  if (name === 'AiConsentRequiredError') return '需要先确认AI使用授权。完成授权后，可以再次发送这条问题。';
  if (name === 'CrisisInterventionError') return '请先查看已显示的求助提示；如有立即危险，请拨打120或110。';
  if (error instanceof NetworkError) return userFacingErrorMessage(error, '暂时无法连接服务器，请检查网络后重试。');
  if (error instanceof ByokChatTurnError) {
    return userFacingErrorMessage(error, '自带密钥服务暂时未完成回复，请检查AI密钥设置中的连接状态后重试。');
  }
  if (!(error instanceof ApiError)) return `这次回复没有完成，${RETRY}`;
  if (error.status >= 500) return `服务器暂时没能完成这次回复，${RETRY}`;
  return userFacingErrorMessage(error, REFUSALS[error.status] ?? '这次请求没有完成，请检查输入内容后再试。');
}

/** How the send ended, for the diagnostics of this phone. */
export const outcomeOf = (error: unknown) =>
  error instanceof NetworkError ? 'unreachable' : error instanceof ApiError ? 'http_error' : 'error';

/** No answer, half of one, or one that somebody on the way has given: the server may have done it all the same. */
export const isAnswerLost = (error: unknown) =>
  error instanceof ApiError
    ? error.status >= 500
    : error instanceof NetworkError || error instanceof TypeError || error instanceof SyntaxError;
