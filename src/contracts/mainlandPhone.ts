/** The 11 digits of a mainland mobile number, however it was written, or null. */
export function normalizeMainlandPhoneInput(text: string): string | null {
  const digits = text
    .normalize('NFKC')
    .replace(/[\s()-]/gu, '')
    .replace(/^(?:\+86|0086)/u, '');
  return /^1[3-9]\d{9}$/u.test(digits) ? digits : null;
}
