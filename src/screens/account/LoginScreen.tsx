/*
 * Lays out signing in, registering and password recovery on one screen. The state of the form
 * lives in useSignIn, whose signIn object is handed to the tabs, the fields and the main button,
 * so they all work on the same form. This component only derives from the form which part to show
 * and where the button stands. Recovery runs in a sheet of its own and writes its result back into
 * that form.
 */
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { SocialFollowLinks } from '@/components/SocialFollowLinks';
import { createThemedStyles, spacing, useAppDialog, useAppTheme } from '@/components/ui';
import { AccountSignIn } from './signIn/AccountSignIn';
import { AppFilingLink } from './signIn/AppFilingLink';
import { CodeRegistration } from './signIn/CodeRegistration';
import { MainAction } from './signIn/MainAction';
import { MethodTabs } from './signIn/MethodTabs';
import { MipoWydeWelcome } from './signIn/MipoWydeWelcome';
import { PhoneSignIn } from './signIn/PhoneSignIn';
import { RecoverySheet } from './signIn/RecoverySheet';
import { useLowWindow } from './signIn/useLowWindow';
import { useRecovery } from './signIn/useRecovery';
import { useSignIn } from './signIn/useSignIn';

export { STAY_LOGGED_IN_KEY } from '@/session/tokenStore';

/** The one screen for everyone without a session. It never navigates: a session that begins replaces it. */
export function LoginScreen() {
  useAppTheme();
  const signIn = useSignIn();
  const { showDialog, showNotice, dialog } = useAppDialog();
  // After a reset the new credentials are put into the form first, then the notice is shown;
  // signing in is left to the user.
  const recovery = useRecovery(({ email, password, notice }) => {
    signIn.edit({ account: email, password });
    showNotice(notice);
  });
  const { mode, method, otpStep, registerStep, account } = signIn.form;
  // The consent step is checked before the method below, so an accepted code leads to the same
  // registration part from phone and email alike.
  const proved = otpStep === 'consent';
  const registering = mode === 'register' && method === 'password';
  // Also decides the key of the scroll view. When it flips, for example as registerStep goes from
  // 1 to 2, the view is mounted anew and starts at the top.
  const consenting = proved || (registering && registerStep === 2);
  // Where the fields need the whole window, the button keeps its place below them instead of scrolling away.
  const pinned = useLowWindow() || (registering && registerStep === 1);
  // One element with two possible places: inline is null whenever the bar below shows it, so the
  // button never appears twice.
  const action = <MainAction signIn={signIn} />;
  const inline = pinned ? null : action;

  return (
    <KeyboardAvoidingView behavior="padding" style={styles.screen}>
      <ScrollView
        // Each step begins at its top.
        key={consenting ? 'consents' : 'fields'}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.column, styles.content]}
        onStartShouldSetResponderCapture={() => {
          // Reports the touch while it is still on its way down. Returning false leaves it to the
          // field or button under the finger; true would claim it for the scroll content.
          signIn.touch();
          return false;
        }}
      >
        <MipoWydeWelcome compact={consenting} />
        <View style={styles.body}>
          <MethodTabs signIn={signIn} />
          {proved ? (
            <CodeRegistration signIn={signIn} action={inline} />
          ) : method === 'phone' ? (
            <PhoneSignIn signIn={signIn} action={inline} />
          ) : (
            <AccountSignIn signIn={signIn} action={inline} onForgotten={() => recovery.openRecovery(account)} />
          )}
        </View>
        <View style={styles.foot}>
          {proved || registering ? null : <SocialFollowLinks showHeading={false} />}
          <AppFilingLink />
        </View>
      </ScrollView>
      {pinned ? (
        <View style={styles.bar}>
          <View style={[styles.column, styles.pinned]}>{action}</View>
        </View>
      ) : null}
      <RecoverySheet recovery={recovery} capabilities={signIn.capabilities} showDialog={showDialog} />
      {dialog}
    </KeyboardAvoidingView>
  );
}

/**
 * The content grows to at least the window's height, and the automatic margin of the foot takes up
 * what is left, so the links rest at the bottom under a short form.
 */
const styles = createThemedStyles((colors) => ({
  screen: { flex: 1, backgroundColor: colors.bg },
  column: { width: '100%', maxWidth: 580, alignSelf: 'center', paddingHorizontal: spacing.xl },
  content: { flexGrow: 1, paddingVertical: spacing.md },
  body: { gap: spacing.md },
  bar: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.glassLine },
  pinned: { gap: spacing.sm, paddingVertical: spacing.sm },
  foot: { marginTop: 'auto', paddingTop: spacing.sm },
}));
