/*
 * Signs in with an account name and password, or registers a new account over two steps of the
 * shared form. Each request goes through `attempt`: its first function checks the input and
 * returns what the second one sends, and the third, given for registration, handles a failure.
 * Preferences are stored only after the server call has succeeded.
 */
import { errorCodeOf } from '@/api/errors';
import { demand } from '@/components/useAttempt';
import { isWholeCode } from '@/components/VerificationCodeField';
import { useAuth } from '@/session/authContext';
import { canonicalEmail } from '@/utils/emailAdvice';
import { persistLoginPrefs } from './loginPrefs';
import { checkedConsents, concernsFirstStep, usesUpCode } from './signInRules';
import type { AccountField } from './useAccountField';
import type { SharedForm } from './useSignInForm';

/** In with a password, and the two steps to a new account that has one. */
export function usePasswordSignIn({ form, update, prove, attempt, capabilities }: SharedForm, field: AccountField) {
  const auth = useAuth();
  const { account, password, nickname, stayLoggedIn } = form;
  const { emailCode, checkedEmail, takeSuggestion } = field;
  const isAddress = account.includes('@');

  /** What the new account will be known by: its address, or a user name, which needs no advice and gets no code. */
  function checkedNewAccount(): string {
    demand(account.trim() && password.trim(), '请填写邮箱和密码');
    const name = isAddress ? checkedEmail() : account.trim();
    // Length is counted without outer spaces, so ` 12345 ` is refused as five characters, yet the
    // password is later sent exactly as typed.
    demand(password.trim().length >= 6, '密码至少需要6位');
    demand(nickname.trim(), '请填写显示名称');
    // A missing code counts only for an address on a server that asks for one; with a plain user
    // name, or `emailCodeRequired` false, this is false.
    const codeMissing = isAddress && capabilities.emailCodeRequired && !isWholeCode(emailCode.code);
    demand(!codeMissing, '请填写发到邮箱里的 6 位验证码');
    return name;
  }

  return {
    login() {
      attempt(
        () => {
          demand(account.trim() && password.trim(), '请填写账号和密码');
          return isAddress ? canonicalEmail(account) : account.trim();
        },
        async (name) => {
          await auth.login(name, password);
          await persistLoginPrefs(stayLoggedIn, name);
        },
      );
    },
    goToStep2() {
      if (prove(checkedNewAccount)) update({ registerStep: 2 });
    },
    register() {
      attempt(
        () => ({ name: checkedNewAccount(), details: checkedConsents(form) }),
        async ({ name, details }) => {
          const { displayName, agreedToTerms, consents, birthYear, birthMonth } = details;
          // An empty code is left out as undefined; `checkedNewAccount` has already refused it
          // where one is required.
          const code = emailCode.code || undefined;
          await auth.register(name, password, displayName, agreedToTerms, consents, birthYear, birthMonth, code);
          await persistLoginPrefs(stayLoggedIn, name);
        },
        (error) => {
          const code = errorCodeOf(error);
          if (usesUpCode(code)) emailCode.clearCode();
          if (concernsFirstStep(code)) update({ registerStep: 1 });
          takeSuggestion(error);
        },
      );
    },
  };
}
