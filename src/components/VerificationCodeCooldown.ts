/** When the next code may be sent, in epoch milliseconds; 0 for "now". The server says how many seconds to wait. */
export function verificationCooldownUntil(retryAfterSeconds: unknown, now = Date.now()): number {
  const seconds = Number.isFinite(retryAfterSeconds) ? Math.max(0, Math.ceil(retryAfterSeconds as number)) : 0;
  return seconds === 0 ? 0 : now + seconds * 1000;
}

/** The whole seconds that are left to wait. */
export function verificationCooldownSeconds(until: number, now = Date.now()): number {
  return Number.isFinite(until) && until > now ? Math.ceil((until - now) / 1000) : 0;
}
