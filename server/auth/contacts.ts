/*
 * Brings typed names, emails and phone numbers into one form, and masks addresses for display. The
 * readers throw a 400 for what they cannot accept, values that are not strings included. The masks
 * check nothing and expect what the readers returned.
 */
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { adviseEmail } from '@/utils/emailAdvice';
import { ApiFailure } from '../errors';

/** Domains that people often mistype, offered as a correction. */
export const domainCorrections: Record<string, string> = {
  'qq.co': 'qq.com',
  'qq.con': 'qq.com',
  'qq.cm': 'qq.com',
  '163.co': '163.com',
  '163.con': '163.com',
  '126.con': '126.com',
  'gmial.com': 'gmail.com',
  'gmai.com': 'gmail.com',
  'gmail.con': 'gmail.com',
  'outlok.com': 'outlook.com',
  'outlook.con': 'outlook.com',
  'hotmial.com': 'hotmail.com',
};

export const plainText = (value: string) => value.normalize('NFKC').trim();

export function readEmail(value: unknown): string {
  const { ok, email } = adviseEmail(typeof value === 'string' ? value : '');
  if (!ok) throw new ApiFailure(400, '请填写正确的邮箱地址。', 'invalid_email');
  return email;
}

export function readPhone(value: unknown): string {
  const phone = typeof value === 'string' && normalizeMainlandPhoneInput(value);
  if (!phone) throw new ApiFailure(400, '请输入有效的中国大陆手机号。', 'invalid_phone');
  return phone;
}

/**
 * Counts on eleven digits: the first three and last four stay visible.
 */
export const maskPhone = (phone: string) => `${phone.slice(0, 3)}****${phone.slice(7)}`;

export function maskEmail(email: string): string {
  const [name, domain] = email.split('@');
  // A name of one or two letters shows only its first: "li" gives "l***", "anna" gives "an***".
  return `${name.slice(0, name.length > 2 ? 2 : 1)}***@${domain}`;
}
