import { useRef } from 'react';
import { Pressable, Text, type TextInput, View } from 'react-native';
import { EmailDomainSuggestions } from '@/components/EmailDomainSuggestions';
import { emailInput } from '@/components/emailInput';
import { createThemedStyles, ErrorLine, font, TextField, TextLink, useAppTheme } from '@/components/ui';
import { liveEmailAdvice } from '@/utils/emailAdvice';
import { EmailCodeRow } from './EmailCodeRow';
import { StaySignedIn } from './StaySignedIn';
import { signInStyles } from './signInStyles';
import type { SignIn } from './useSignIn';

type Props = { signIn: SignIn; onForgotten(): void };

/** The account with what proves it: a password, a code by e-mail, or, for a new account, both. */
export function AccountCard({ signIn, onForgotten }: Props) {
  useAppTheme();
  const { form, edit, look, capabilities, account, password: way, handleSubmit } = signIn;
  const registering = form.mode === 'register';
  const byPassword = form.method === 'password';
  const freeText = !registering && byPassword;
  const isAddress = form.account.trim() === '' || form.account.includes('@');
  const asksForCode = capabilities.emailCode && (registering ? isAddress : !byPassword);
  const code = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);
  const nickname = useRef<TextInput>(null);
  const settle = () => look({ adviceStage: 'settled' });

  return (
    <View style={[signInStyles.card, !registering && signInStyles.endsInRow]}>
      <TextField
        label={registering ? '邮箱' : byPassword ? '账号（手机号 / 邮箱）' : '账号邮箱'}
        placeholder={freeText ? '手机号、邮箱或用户名' : '邮箱'}
        value={form.account}
        onChangeText={account.typeAccount}
        {...emailInput}
        keyboardType={freeText ? 'default' : 'email-address'}
        returnKeyType="next"
        submitBehavior="submit"
        onBlur={settle}
        onSubmitEditing={() => {
          settle();
          (code.current ?? password.current)?.focus();
        }}
      />
      {registering ? <AddressAdvice signIn={signIn} /> : null}
      {asksForCode ? (
        <EmailCodeRow
          ref={code}
          signIn={signIn}
          onDone={registering ? () => password.current?.focus() : handleSubmit}
        />
      ) : null}
      {byPassword || capabilities.emailCode ? null : (
        <Text style={signInStyles.hint}>邮箱验证码登录暂不可用，请改用邮箱密码。</Text>
      )}
      {byPassword ? (
        <TextField
          ref={password}
          label={registering ? '密码' : undefined}
          accessibilityLabel="密码"
          placeholder="密码"
          value={form.password}
          onChangeText={(text) => edit({ password: text })}
          secureTextEntry={!form.passwordShown}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="current-password"
          hint={registering ? '至少 6 位，建议字母和数字组合' : undefined}
          right={<ShowPassword shown={form.passwordShown} onChange={(passwordShown) => look({ passwordShown })} />}
          returnKeyType={registering ? 'next' : 'go'}
          submitBehavior={registering ? 'submit' : 'blurAndSubmit'}
          onSubmitEditing={registering ? () => nickname.current?.focus() : handleSubmit}
        />
      ) : null}
      {registering ? (
        <TextField
          ref={nickname}
          label="昵称"
          placeholder="珀珀以后怎么称呼你（以后可改）"
          value={form.nickname}
          onChangeText={(text) => edit({ nickname: text })}
          maxLength={12}
          returnKeyType="next"
          onSubmitEditing={way.goToStep2}
        />
      ) : (
        <View style={styles.choices}>
          {byPassword ? <TextLink label="忘记密码？" onPress={onForgotten} style={styles.forgotten} /> : null}
          <StaySignedIn signIn={signIn} />
        </View>
      )}
    </View>
  );
}

/** Completions and corrections for the address of a new account, and what a user name cannot do. */
function AddressAdvice({ signIn: { form, busy, capabilities, account } }: { signIn: SignIn }) {
  useAppTheme();
  const typed = form.account.trim();
  const isAddress = typed.includes('@');
  const { domainCorrections: corrections } = capabilities;
  const advice = isAddress ? liveEmailAdvice(typed, { stage: form.adviceStage, corrections }) : null;
  const corrected = advice?.suggestion;
  const suggestion = corrected ?? form.suggestion;
  return (
    <>
      <EmailDomainSuggestions value={form.account} onSelect={account.chooseAccount} disabled={busy} />
      {/* Below the completions: it comes when the field is left, and would push them away from under the finger. */}
      <ErrorLine text={advice?.showProblem ? advice.message : null} />
      {suggestion ? (
        <View>
          {corrected && advice.ok ? <Text style={signInStyles.hint}>{`你是不是想写 ${corrected}？`}</Text> : null}
          <TextLink
            label={`改成 ${suggestion}`}
            onPress={() => account.chooseAccount(suggestion)}
            style={styles.correction}
          />
        </View>
      ) : null}
      {typed && !isAddress ? (
        <Text style={signInStyles.hint}>
          没有「@」，将按<Text style={signInStyles.strong}>用户名</Text>
          注册。用户名收不到验证码，以后忘了密码就只能联系人工核验，自己重设不了——建议改用邮箱。
        </Text>
      ) : null}
    </>
  );
}

function ShowPassword({ shown, onChange }: { shown: boolean; onChange(shown: boolean): void }) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={shown ? '隐藏密码' : '显示密码'}
      onPress={() => onChange(!shown)}
      style={({ pressed }) => [styles.show, pressed && signInStyles.pressed]}
    >
      <Text style={styles.showText}>{shown ? '隐藏' : '显示'}</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  correction: { alignSelf: 'flex-start', paddingHorizontal: 0 },
  // The link comes first, and stands at the end.
  choices: { flexDirection: 'row-reverse', justifyContent: 'flex-end' },
  forgotten: { marginLeft: 'auto', paddingHorizontal: 0 },
  show: { minWidth: 52, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  showText: { color: colors.brand, fontSize: font.small, fontWeight: font.w_medium },
}));
