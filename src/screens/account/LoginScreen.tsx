import { KeyboardAvoidingView, ScrollView, View } from 'react-native';
import { SocialFollowLinks } from '@/components/SocialFollowLinks';
import { useAppDialog } from '@/components/ui';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, spacing } from '@/components/ui/theme';
import { AccountSignIn } from './signIn/AccountSignIn';
import { AppFilingLink } from './signIn/AppFilingLink';
import { CodeRegistration } from './signIn/CodeRegistration';
import { MethodTabs } from './signIn/MethodTabs';
import { MipoWydeWelcome } from './signIn/MipoWydeWelcome';
import { PhoneSignIn } from './signIn/PhoneSignIn';
import { RecoverySheet } from './signIn/RecoverySheet';
import { useRecovery } from './signIn/useRecovery';
import { useSignIn } from './signIn/useSignIn';

export { STAY_LOGGED_IN_KEY } from '@/session/tokenStore';

/** The one screen for everyone without a session. It never navigates: a session that begins replaces it. */
export function LoginScreen() {
  useAppTheme();
  const signIn = useSignIn();
  const { showDialog, showNotice, dialog } = useAppDialog();
  const recovery = useRecovery(({ email, password, notice }) => {
    signIn.edit({ account: email, password });
    showNotice(notice);
  });
  const { mode, method, otpStep, registerStep, account } = signIn.form;
  const proved = otpStep === 'consent';
  const consenting = proved || (mode === 'register' && method === 'password' && registerStep === 2);

  return (
    <KeyboardAvoidingView behavior="padding" style={styles.screen}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.content}
        onStartShouldSetResponderCapture={() => {
          signIn.touch();
          return false;
        }}
      >
        <MipoWydeWelcome compact={consenting} />
        <View style={styles.body}>
          <MethodTabs signIn={signIn} />
          {proved ? (
            <CodeRegistration signIn={signIn} />
          ) : method === 'phone' ? (
            <PhoneSignIn signIn={signIn} />
          ) : (
            <AccountSignIn signIn={signIn} onForgotten={() => recovery.openRecovery(account)} />
          )}
        </View>
        <View style={styles.foot}>
          {proved || (mode === 'register' && method !== 'phone') ? null : <SocialFollowLinks showHeading={false} />}
          <AppFilingLink />
        </View>
      </ScrollView>
      <RecoverySheet recovery={recovery} capabilities={signIn.capabilities} showDialog={showDialog} />
      {dialog}
    </KeyboardAvoidingView>
  );
}

const styles = createThemedStyles((colors) => ({
  screen: { flex: 1, backgroundColor: colors.bg },
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 580,
    alignSelf: 'center',
    paddingHorizontal: spacing.xl,
    paddingVertical: spacing.md,
  },
  body: { gap: spacing.md },
  foot: { marginTop: 'auto', paddingTop: spacing.sm },
}));
