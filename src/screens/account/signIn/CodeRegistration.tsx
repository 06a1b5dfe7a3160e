import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { TextField, TextLink, useAppTheme } from '@/components/ui';
import { RegistrationConsents } from './RegistrationConsents';
import { signInStyles } from './signInStyles';
import type { SignIn } from './useSignIn';

/** The one step to a new account once its address or number is proved. */
export function CodeRegistration({ signIn, action }: { signIn: SignIn; action: ReactNode }) {
  useAppTheme();
  const { form, edit, registration } = signIn;
  const target = form.method === 'email_code' ? '邮箱' : '手机号';
  return (
    <>
      <View style={signInStyles.card}>
        <View>
          <Text style={signInStyles.cardTitle}>{`${target}已验证`}</Text>
          <Text style={signInStyles.hint}>{registration.provedTarget}</Text>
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
      {action}
      <TextLink label={`← 更换${target}`} onPress={signIn.goBack} />
    </>
  );
}
