import type { EmailAdvice } from '@/utils/emailAdvice';
import type { SignInForm } from './signInForm';

const MIN_AGE = 18;
const UNDERAGE = '当前内测出于未成年人保护与审慎运营考虑，仅向年满 18 周岁的用户提供。';

/** Whole years. Without the day of birth, the month of birth itself counts as not reached. */
export function ageInYears(birthYear: number, birthMonth: number, today = new Date()): number {
  return today.getFullYear() - birthYear - (today.getMonth() + 1 <= birthMonth ? 1 : 0);
}

// Each of the following gives the first thing that is missing, as a sentence, or null.

export function loginProblem({ account, password }: SignInForm): string | null {
  return account.trim() && password.trim() ? null : '请填写账号和密码';
}

/** `advice` is null for a user name. */
export function accountProblem(
  { account, password, nickname }: SignInForm,
  { advice, codeMissing }: { advice: EmailAdvice | null; codeMissing: boolean },
): string | null {
  if (!account.trim() || !password.trim()) return '请填写邮箱和密码';
  if (advice && !advice.ok) return advice.message;
  if (password.trim().length < 6) return '密码至少需要6位';
  if (!nickname.trim()) return '请填写显示名称';
  return advice && codeMissing ? '请填写发到邮箱里的 6 位验证码' : null;
}

function birthProblem({ birthYear, birthMonth }: SignInForm, today?: Date): string | null {
  if (!birthYear || !birthMonth) return '请选择你的出生年月';
  return ageInYears(birthYear, birthMonth, today) < MIN_AGE ? UNDERAGE : null;
}

export function consentProblem(form: SignInForm, today?: Date): string | null {
  const problem = birthProblem(form, today);
  if (problem) return problem;
  if (!form.agreedToTerms) return '请阅读并勾选同意《用户协议》《隐私政策》';
  return form.adult ? null : '请勾选「我已年满 18 周岁」确认项';
}

/** The consent step after a code asks for the nickname too. */
export function codeRegistrationProblem(form: SignInForm, today?: Date): string | null {
  if (!form.nickname.trim()) return '请填写昵称';
  const problem = birthProblem(form, today);
  if (problem) return problem;
  return form.agreedToTerms && form.adult ? null : '请完成注册所需的协议与成年确认';
}

/** Refusals that concern what was filled in at the first step of a registration. */
export const concernsFirstStep = (code: string | undefined) =>
  ['invalid_code', 'code_expired', 'too_many_attempts', 'email_code_required', 'invalid_email', 'email_taken'].includes(
    code ?? '',
  );

/** The code that was typed is of no more use. */
export const usesUpCode = (code: string | undefined) =>
  ['code_expired', 'email_code_required', 'too_many_attempts'].includes(code ?? '');

/** The proof of the address or number has run out: a new code must be asked for. */
export const endsRegistrationTicket = (code: string | undefined) =>
  /^(?:email|phone)_registration_ticket_(?:expired|invalid)$/u.test(code ?? '');

export type ResetForm = { email: string; code: string; password: string; repeated: string };

export const looksLikeEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/u.test(text);

export function resetProblem({ email, code, password, repeated }: ResetForm): string | null {
  if (!looksLikeEmail(email.trim())) return '请填写注册时用的邮箱。';
  if (!/^\d{6}$/u.test(code)) return '请填写发到邮箱里的 6 位验证码。';
  if (password.length < 8) return '新密码至少需要 8 位。';
  return password === repeated ? null : '两次输入的新密码不一致。';
}
