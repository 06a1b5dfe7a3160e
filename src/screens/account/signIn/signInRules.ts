import { demand } from '@/components/useAttempt';
import type { RegistrationDetails } from '@/contracts/account';
import { ageInYears, MIN_AGE, UNDERAGE_MESSAGE } from '@/contracts/age';
import type { SignInForm } from './signInForm';

// Each of the following gives what can be sent, or throws the first problem.

function checkedBirth({ birthYear, birthMonth }: SignInForm, today = new Date()) {
  demand(birthYear && birthMonth, '请选择你的出生年月');
  const thisMonth = { year: today.getFullYear(), month: today.getMonth() + 1 };
  demand(ageInYears(birthYear, birthMonth, thisMonth) >= MIN_AGE, UNDERAGE_MESSAGE);
  return { birthYear, birthMonth };
}

type Birth = ReturnType<typeof checkedBirth>;

const detailsOf = (
  { nickname, agreedToTerms, thirdPartyAi, adult }: SignInForm,
  birth: Birth,
): RegistrationDetails => ({
  displayName: nickname.trim(),
  agreedToTerms,
  consents: { thirdPartyAi, adult },
  ...birth,
});

/** The second step of a registration with a password. */
export function checkedConsents(form: SignInForm, today?: Date): RegistrationDetails {
  const birth = checkedBirth(form, today);
  demand(form.agreedToTerms, '请阅读并勾选同意《用户协议》《隐私政策》');
  demand(form.adult, '请勾选「我已年满 18 周岁」确认项');
  return detailsOf(form, birth);
}

/** The one step after a code, which asks for the nickname too. */
export function checkedCodeRegistration(form: SignInForm, today?: Date): RegistrationDetails {
  demand(form.nickname.trim(), '请填写昵称');
  const birth = checkedBirth(form, today);
  demand(form.agreedToTerms && form.adult, '请完成注册所需的协议与成年确认');
  return detailsOf(form, birth);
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
