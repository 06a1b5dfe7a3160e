import { SafeAreaProvider } from 'react-native-safe-area-context';
import { enableFreeze } from 'react-native-screens';
import { ActivitySignalsProvider } from '@/components/ActivitySignalsProvider';
import { DockPreferenceProvider } from '@/components/dock/DockPreferenceProvider';
import { PracticeAnswerSyncBridge } from '@/components/PracticeAnswerSyncBridge';
import { AppAlertHost, AppThemeProvider } from '@/components/ui';
import { ExamLockProvider } from '@/exam/ExamLockProvider';
import { FocusSessionLockProvider } from '@/focus/FocusSessionLockProvider';
import { DockVisibilityProvider } from '@/navigation/DockVisibilityProvider';
import { navigationRef } from '@/navigation/navigationRef';
import { PetReactionProvider } from '@/pet/PetReactionProvider';
import { AppLegalModalHost } from '@/screens/account/LegalModalHost';
import { PrivacyGate } from '@/screens/account/PrivacyGate';
import { WelcomeLetterGate } from '@/screens/account/WelcomeLetterGate';
import { AuthProvider } from '@/session/AuthProvider';
import * as accountData from '@/shell/accountData';
import {
  ServerAvailabilityGate,
  ServerAvailabilitySessionBridge,
  ServerAvailabilityThemeBridge,
} from '@/shell/availability/ServerAvailabilityGate';
import { RootErrorBoundary } from '@/shell/RootErrorBoundary';
import { installJankRecorder } from '@/utils/jankRecorder';
import { installLogCapture } from '@/utils/logBuffer';
import { Root } from './Root';

installLogCapture();
installJankRecorder(() => (navigationRef.isReady() ? (navigationRef.getCurrentRoute()?.name ?? 'unknown') : 'startup'));
enableFreeze(true);

/** Who stands around whom is settled here: a provider knows only those outside it. */
export function App() {
  return (
    <RootErrorBoundary>
      <SafeAreaProvider>
        {/* For the gates before the session; the host inside the theme takes over from it. */}
        <AppAlertHost />
        <AppLegalModalHost>
          <PrivacyGate>
            <ServerAvailabilityGate>
              <WelcomeLetterGate>
                <AuthProvider accountData={Object.values(accountData)}>
                  <ServerAvailabilitySessionBridge />
                  <AppThemeProvider>
                    <ServerAvailabilityThemeBridge />
                    <AppAlertHost />
                    <PetReactionProvider>
                      <ExamLockProvider>
                        <FocusSessionLockProvider>
                          <PracticeAnswerSyncBridge>
                            <ActivitySignalsProvider>
                              <DockVisibilityProvider>
                                <DockPreferenceProvider>
                                  <Root />
                                </DockPreferenceProvider>
                              </DockVisibilityProvider>
                            </ActivitySignalsProvider>
                          </PracticeAnswerSyncBridge>
                        </FocusSessionLockProvider>
                      </ExamLockProvider>
                    </PetReactionProvider>
                  </AppThemeProvider>
                </AuthProvider>
              </WelcomeLetterGate>
            </ServerAvailabilityGate>
          </PrivacyGate>
        </AppLegalModalHost>
      </SafeAreaProvider>
    </RootErrorBoundary>
  );
}
