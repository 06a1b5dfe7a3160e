import { type ReactNode, useRef } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { TextField, useAppTheme } from '@/components/ui';
import { VerificationCodeField } from '@/components/VerificationCodeField';
import { StaySignedIn } from './StaySignedIn';
import { signInStyles } from './signInStyles';
import type { SignIn } from './useSignIn';

/** A mainland mobile number with the code that proves it. */
export function PhoneSignIn({ signIn, action }: { signIn: SignIn; action: ReactNode }) {
  useAppTheme();
  const { form, busy, phone } = signIn;
  const { smsCode, typePhone, sendPhoneCode, verifyPhoneCode } = phone;
  const code = useRef<TextInput>(null);
  return (
    <>
      <View style={[signInStyles.card, signInStyles.endsInRow]}>
        <TextField
          label="手机号"
          placeholder="中国大陆手机号"
          value={form.phone}
          onChangeText={typePhone}
          keyboardType="phone-pad"
          autoComplete="tel"
          maxLength={18}
          editable={!busy}
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => code.current?.focus()}
        />
        <VerificationCodeField
          ref={code}
          label="短信验证码"
          placeholder="6 位验证码"
          entry={smsCode}
          busy={busy}
          editable={!busy}
          onSend={sendPhoneCode}
          idleLabel="获取验证码"
          accessibilityIdleLabel="获取短信验证码"
          accessibilityCooldownSuffix="短信验证码"
          returnKeyType="go"
          submitBehavior="submit"
          onSubmitEditing={verifyPhoneCode}
        />
        {smsCode.sentTo ? (
          <Text style={signInStyles.hint}>{`验证码已发送到 ${smsCode.sentTo}，5 分钟内有效。`}</Text>
        ) : null}
        <StaySignedIn signIn={signIn} />
      </View>
      {action}
      <Text style={signInStyles.hint}>
        验证码只用于登录、注册或账号安全，不会用于营销。新手机号验证通过后只需完成成年与协议确认。
      </Text>
    </>
  );
}
