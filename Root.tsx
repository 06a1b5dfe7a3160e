import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StatusBar } from 'react-native';
import { type Edge, SafeAreaView } from 'react-native-safe-area-context';
import { useAppTheme } from '@/components/ui';
import { pendingNavigation } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { GateLoading } from '@/screens/account/GateLoading';
import { useMissingEmailGate } from '@/screens/account/useMissingEmailGate';
import { useAuth } from '@/session/authContext';
import { useSafetyDialogs } from '@/shell/dialogs/SafetyDialogs';
import { BirthYearGate, ConsentGate, LoginScreen, MissingEmailGate, OnboardingScreen } from '@/shell/lazyGates';
import { ReleaseUpdatePrompt } from '@/shell/notices/ReleaseUpdatePrompt';
import { useStartupNotices } from '@/shell/notices/StartupNotices';
import { useAccountServices } from '@/shell/root/useAccountServices';
import { useFocusHold } from '@/shell/root/useFocusHold';
import { useRootServices } from '@/shell/root/useRootServices';
import { type Exploration, SignedInShell } from '@/shell/SignedInShell';

const SLOW_SERVER = '网络有点慢，珀珀还在等服务器把你的账号接回来…';

/** Decides what the whole screen shows: a gate of the session, or the app. What runs in the background runs under both. */
export function Root() {
  const { token, accountId: userId, loading, pendingConsents, birthYearMissing, needsOnboarding } = useAuth();
  const { blocked } = useMissingEmailGate();
  const [routeName, setRouteName] = useState<string | null>(null);
  const [exploration, setExploration] = useState<Exploration | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: an exploration belongs to one session
  useEffect(() => setExploration(null), [userId, token]);
  useRootServices();
  useAccountServices(token, userId);
  const focus = useFocusHold(token);
  const notices = useStartupNotices(routeName);
  const safety = useSafetyDialogs(token);

  const explore = useCallback(
    (destination: Destination | null) => {
      const worthIt = destination && userId && !('tab' in destination && destination.tab === '宠物');
      setExploration(worthIt ? { userId, destination } : null);
    },
    [userId],
  );

  function finishOnboarding(destination: Destination) {
    pendingNavigation.queueOnboardingDestination(destination);
    explore(destination);
  }

  if (loading) return <GateLoading waitingFor={SLOW_SERVER} />;
  if (!token) {
    return (
      <Gate edges={['top', 'right', 'bottom', 'left']}>
        <LoginScreen />
      </Gate>
    );
  }
  if (pendingConsents.length > 0) {
    return (
      <Gate>
        <ConsentGate />
      </Gate>
    );
  }
  if (birthYearMissing) {
    return (
      <Gate>
        <BirthYearGate />
      </Gate>
    );
  }
  if (blocked) {
    return (
      <Gate>
        <MissingEmailGate />
      </Gate>
    );
  }
  if (needsOnboarding) {
    return (
      <Gate>
        <OnboardingScreen onDone={finishOnboarding} />
      </Gate>
    );
  }
  if (!focus.ready) return <GateLoading waitingFor={SLOW_SERVER} />;
  // Also without an account record: a start without a network opens the app, and the record comes later.
  return (
    <SignedInShell
      userId={userId}
      focus={focus}
      notices={notices}
      safety={safety}
      routeName={routeName}
      onRouteName={setRouteName}
      exploration={exploration}
      onExplore={explore}
    />
  );
}

function Gate({ edges = ['top', 'bottom'], children }: { edges?: Edge[]; children: ReactNode }) {
  const { colors, systemBars } = useAppTheme();
  return (
    <>
      <StatusBar barStyle={systemBars.barStyle} backgroundColor={colors.bg} translucent={systemBars.translucent} />
      <SafeAreaView edges={edges} style={{ flex: 1, backgroundColor: colors.bg }}>
        {children}
      </SafeAreaView>
      <ReleaseUpdatePrompt />
    </>
  );
}
