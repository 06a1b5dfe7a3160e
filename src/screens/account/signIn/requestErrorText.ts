import { ApiError, NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';

/** What to tell of a request that failed. Only the server and the network speak in words that are meant for people. */
export function requestErrorText(error: unknown, fallback = '连接失败，请稍后重试'): string {
  const told = error instanceof ApiError || error instanceof NetworkError;
  return told ? userFacingErrorMessage(error, fallback) : fallback;
}
