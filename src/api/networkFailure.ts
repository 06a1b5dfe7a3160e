export type NetworkFailureKind = 'timeout' | 'unreachable';

/** Transports name a wait that was cut short in many ways; all else means that nobody answered. */
export function classifyNetworkFailure(error: unknown, attemptAborted = false): NetworkFailureKind {
  if (attemptAborted) return 'timeout';
  if (!(error instanceof Error)) return 'unreachable';
  const cutShort = error.name === 'AbortError' || /\b(?:timeout|aborted|abort|timed?\s*out)\b/iu.test(error.message);
  return cutShort ? 'timeout' : 'unreachable';
}

export function networkFailureMessage(kind: NetworkFailureKind): string {
  return kind === 'timeout' ? '连接服务器超时，请稍后重试。' : '暂时无法连接服务器，请检查网络后重试。';
}

/** What a request fails with once its caller has given it up. */
export function requestCancelled(): Error {
  return Object.assign(new Error('request_cancelled'), { name: 'AbortError' });
}
