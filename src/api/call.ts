import { type RequestMethod, request } from './request';

export { form, query, seg, whenSet } from '@/core/query';

export type CallOptions = {
  /** Budget hint in milliseconds. */
  hint?: number;
  /** Only the current address may get this request: a second delivery would do harm. */
  noFallback?: boolean;
  signal?: AbortSignal;
  headers?: Readonly<Record<string, string>>;
};

/**
 * One line per endpoint:
 * `getBook: (token: string, id: string) => call<Book>('GET', `/books/${seg(id)}`, token)`
 */
export function call<T = unknown>(
  method: RequestMethod,
  path: string,
  token?: string | null,
  body?: unknown,
  { hint, noFallback, signal, headers }: CallOptions = {},
): Promise<T> {
  const allowFallback = noFallback ? false : undefined;
  return request<T>(method, path, token, body, hint, headers, { signal, allowFallback });
}
