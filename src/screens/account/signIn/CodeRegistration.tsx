import { Text, View } from 'react-native';
import { TextField } from '@/components/ui/TextField';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { MainAction } from './MainAction';
import { RegistrationConsents } from './RegistrationConsents';
import { signInStyles } from './signInStyles';
import { TextLink } from './TextLink';
import type { SignIn } from './useSignIn';

/** The one step to a new account once its address or number is proved. */
export function CodeRegistration({ signIn }: { signIn: SignIn }) {
  useAppTheme();
  const { form, edit, busy, provedTarget, submitOtpRegistration } = signIn;
  const target = form.method === 'email_code' ? '邮箱' : '手机号';
  return (
    <>
      <View style={signInStyles.card}>
        <View>
          <Text style={signInStyles.cardTitle}>{`${target}已验证`}</Text>
          <Text style={signInStyles.hint}>{provedTarget}</Text>
        </View>
        <TextField
          label="昵称"
          placeholder="珀珀以后怎么称呼你"
          value={form.nickname}
          onChangeText={(nickname) => edit({ nickname })}
          maxLength={12}
        />
      </View>
      <RegistrationConsents
        signIn={signIn}
        birthTitle="出生年月"
        birthNote="仅用于年龄校验；当前内测仅向年满 18 周岁的用户提供。"
      />
      <MainAction label="创建账号" onPress={submitOtpRegistration} loading={busy} error={form.error} />
      <TextLink label={`← 更换${target}`} onPress={() => edit({ otpStep: 'verify', error: null })} />
    </>
  );
}
