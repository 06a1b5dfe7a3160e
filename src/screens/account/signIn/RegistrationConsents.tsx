import { Text, View } from 'react-native';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { CheckRow, createThemedStyles, font, useAppTheme } from '@/components/ui';
import { openAppLegalDocument } from '@/legal/documents';
import { YearMonthPicker } from '../YearMonthPicker';
import { signInStyles } from './signInStyles';
import type { SignIn } from './useSignIn';

type Props = { signIn: SignIn; birthTitle: string; birthNote: string };

/** What every new account is asked, whichever way it came. */
export function RegistrationConsents({ signIn: { form, edit }, birthTitle, birthNote }: Props) {
  useAppTheme();
  const aiDisabled = useLiveAiDisabled();
  return (
    <>
      <View style={signInStyles.card}>
        <Text style={signInStyles.cardTitle}>{birthTitle}</Text>
        <Text style={signInStyles.hint}>{birthNote}</Text>
        <YearMonthPicker
          year={form.birthYear}
          month={form.birthMonth}
          onChange={(birthYear, birthMonth) => edit({ birthYear, birthMonth })}
        />
      </View>
      <View style={[signInStyles.card, signInStyles.endsInRow, styles.rows]}>
        <Text style={signInStyles.cardTitle}>注册所需</Text>
        <CheckRow
          label="我已阅读并同意《用户协议》《隐私政策》"
          checked={form.agreedToTerms}
          onChange={(agreedToTerms) => edit({ agreedToTerms })}
        >
          <Text>
            我已阅读并同意
            <Text accessibilityRole="link" style={styles.link} onPress={() => openAppLegalDocument('terms')}>
              《用户协议》
            </Text>
            <Text accessibilityRole="link" style={styles.link} onPress={() => openAppLegalDocument('privacy')}>
              《隐私政策》
            </Text>
          </Text>
        </CheckRow>
        <CheckRow label="我已年满 18 周岁" checked={form.adult} onChange={(adult) => edit({ adult })} />
      </View>
      {aiDisabled ? null : (
        <CheckRow
          label="可选：开启 AI 智能服务（也可首次使用时再开）"
          checked={form.thirdPartyAi}
          onChange={(thirdPartyAi) => edit({ thirdPartyAi })}
        />
      )}
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  rows: { gap: 0 },
  link: { color: colors.brand, fontWeight: font.w_medium },
}));
