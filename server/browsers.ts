/**
 * Origins whose pages may read answers, beside the pages that this server sends itself: `https://app.example`, or
 * `http://localhost:*` for any port.
 */
export const readOrigins = (setting = '') => setting.split(/[\s,]+/u).filter(Boolean);

export const isOwnOrigin = (own: readonly string[], origin: string) =>
  own.some((each) => each === origin || (each.endsWith(':*') && each.slice(0, -1) === origin.replace(/\d+$/u, '')));

/** What a page of this server may load and do in a browser. */
export function pagePolicy(own: readonly string[]): string {
  const rules: Record<string, string[]> = {
    'default-src': ["'self'"],
    // Pages that the app shows in a locked frame stand under this policy too, and bring scripts of their own.
    'script-src': ["'self'", "'unsafe-inline'"],
    'style-src': ["'self'", "'unsafe-inline'"],
    'font-src': ["'self'", 'data:'],
    'img-src': ["'self'", 'data:', 'blob:', 'https:', ...own],
    'media-src': ["'self'", 'data:', 'blob:', 'https:', ...own],
    'frame-src': ["'self'", 'data:', 'blob:'],
    'worker-src': ["'self'", 'blob:'],
    // A user's own AI key is used straight with its provider.
    'connect-src': ["'self'", 'data:', 'blob:', 'https:', ...own],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'self'"],
    'frame-ancestors': ["'none'"],
  };
  return Object.entries(rules)
    .map(([rule, sources]) => `${rule} ${sources.join(' ')}`)
    .join('; ');
}
