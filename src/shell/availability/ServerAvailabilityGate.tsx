/*
 * Keeps one availability watch for as long as the gate is mounted and ties it to the app. Request
 * signals, the return to the foreground and a timer make it look; its state comes out as the
 * notice and, through the context, as `recoverySequence`. The two bridges are rendered further in
 * and report back through the same context who is signed in and which theme applies. A rise of
 * `recoverySequence` is the cue to emit `networkBack` and to load an account that is still
 * missing.
 */
import { type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';
import { maintenanceRefreshIntervalMs } from '@/api/maintenance';
import { setServerAvailabilityHandler } from '@/api/signals';
import { ServerAvailabilityContext, useServerAvailabilityExperience } from '@/components/serverAvailability';
import { useAppTheme } from '@/components/ui';
import { DEFAULT_THEME_ID } from '@/components/ui/skins';
import { useBusyAction } from '@/core/react';
import { useStore } from '@/core/signals';
import { appState } from '@/native/appState';
import { networkBack } from '@/native/networkBack';
import { useAppState } from '@/native/useAppState';
import { currentEffectiveMipoSkinId, reportEffectiveMipoSkinId } from '@/pet/effectiveSkin';
import { useAuth } from '@/session/authContext';
import { AvailabilityNotice } from './AvailabilityNotice';
import { type AvailabilityState, createAvailabilityWatch } from './availabilityWatch';
import { probeApiHealth, probeMaintenanceStatus } from './probes';

const ACCOUNT_RETRY_MS = 5_000;

/** How long until the next look, or null while there is nothing to wait for. */
function nextLookMs({ notice, offlineMaintenance }: AvailabilityState): number | null {
  if (notice?.kind === 'maintenance') {
    const { status, retryAfterSeconds } = notice;
    return maintenanceRefreshIntervalMs({ expectedEndAt: status.expectedEndAt, retryAfterSeconds });
  }
  // Has to come before the test for a missing notice: under an offline maintenance `notice` is
  // null, and returning null would stop the looks that discover its end.
  if (offlineMaintenance) {
    return maintenanceRefreshIntervalMs({ expectedEndAt: offlineMaintenance.expectedEndAt, minimized: true });
  }
  if (!notice) return null;
  return notice.kind === 'network' ? 15_000 : 5_000;
}

/** Lays a notice over the app while its server cannot be reached. What lies below stays mounted and keeps its state. */
export function ServerAvailabilityGate({ children }: { children: ReactNode }) {
  // The initialiser runs once, which matters because the watch remembers snoozes and the last
  // probe in its closure; a new one per render would forget them.
  const [watch] = useState(() =>
    createAvailabilityWatch({ probeMaintenance: probeMaintenanceStatus, probeHealth: probeApiHealth, now: Date.now }),
  );
  const state = useStore(watch.state);
  const inBackground = useAppState() === 'background';
  const checking = useBusyAction();
  const [signedIn, setSignedIn] = useState(false);
  const [mipoSkinId, setMipoSkinId] = useState(currentEffectiveMipoSkinId);
  const [themeId, setThemeId] = useState<string>(DEFAULT_THEME_ID);

  useEffect(() => {
    setServerAvailabilityHandler(watch.handleSignal);
    // Asks for no network fallback, so a failed look at the start shows nothing by itself. A
    // maintenance is shown at once.
    void watch.refresh({ force: true });
    const unsubscribe = appState.subscribe((next) => {
      if (next !== 'active') return;
      // The timer rests in the background, so coming back looks immediately instead of waiting out
      // a whole interval.
      void watch.refresh({ force: true, showNetworkFallback: watch.state.get().notice?.kind === 'network' });
    });
    return () => {
      setServerAvailabilityHandler(null);
      unsubscribe();
    };
  }, [watch]);

  useEffect(() => {
    // Worked out again for each new state, so a fresh maintenance status also sets a fresh
    // interval.
    const wait = inBackground ? null : nextLookMs(state);
    if (wait === null) return;
    const timer = setInterval(() => void watch.refresh({ force: true, showNetworkFallback: true }), wait);
    return () => clearInterval(timer);
  }, [inBackground, state, watch]);

  const reportMipoSkinId = useCallback((skinId: string | null | undefined) => {
    setMipoSkinId(reportEffectiveMipoSkinId(skinId));
  }, []);
  const reportThemeId = useCallback((id: string | null | undefined) => {
    // ' Ocean ' becomes 'ocean'. `||` rather than `??` lets a blank id fall back to the default as
    // well.
    setThemeId(id?.trim().toLowerCase() || DEFAULT_THEME_ID);
  }, []);
  const reportSignedIn = useCallback(
    (next: boolean) => {
      setSignedIn(next);
      // Signing out also resets skin and theme, so a notice shown afterwards does not wear the
      // last user's colours.
      if (next) return;
      reportMipoSkinId(null);
      reportThemeId(null);
    },
    [reportMipoSkinId, reportThemeId],
  );

  const { recoverySequence } = state;
  useEffect(() => {
    // The sequence starts at 0, so mounting emits nothing; each later rise emits once.
    if (recoverySequence > 0) networkBack.emit();
  }, [recoverySequence]);
  const experience = useMemo(
    () => ({
      signedIn,
      mipoSkinId,
      themeId,
      recoverySequence,
      reportSignedIn,
      reportMipoSkinId,
      reportThemeId,
    }),
    [signedIn, mipoSkinId, themeId, recoverySequence, reportSignedIn, reportMipoSkinId, reportThemeId],
  );

  return (
    <ServerAvailabilityContext value={experience}>
      {children}
      <AvailabilityNotice
        notice={state.notice}
        signedIn={signedIn}
        themeId={themeId}
        checking={checking.busy}
        onCheck={() => checking.run(() => watch.refresh({ force: true, showNetworkFallback: true }))}
        onDismiss={watch.dismissNetworkNotice}
        onContinueOffline={watch.continueOffline}
      />
    </ServerAvailabilityContext>
  );
}

/** Tells the gate who is signed in, and loads the account that a failing server kept from being loaded. */
export function ServerAvailabilitySessionBridge() {
  const { token, user, loading, refreshSession } = useAuth();
  const { recoverySequence, reportSignedIn } = useServerAvailabilityExperience();
  // Without the account's record, too: offline the stored token opens the app.
  const signedIn = token !== null;
  // Starts at the present count, so a bridge that mounts after earlier recoveries does not take
  // them for new ones.
  const [seen, setSeen] = useState(recoverySequence);

  useEffect(() => reportSignedIn(signedIn), [reportSignedIn, signedIn]);
  // Kept apart from the effect above, because this report belongs to unmounting alone and not to
  // each change of `signedIn`.
  useEffect(() => () => reportSignedIn(false), [reportSignedIn]);
  useEffect(() => {
    if (recoverySequence <= seen) return;
    // Marked as seen before the refresh, so when `user` or `token` changes and the effect runs
    // again, the same recovery does not load the account twice.
    setSeen(recoverySequence);
    if (token && !user) refreshSession().catch(() => undefined);
  }, [recoverySequence, refreshSession, seen, token, user]);
  // Who puts the notice away gets no recovery. The probe tells nobody when it fails, so the notice stays away.
  const accountMissing = Boolean(token && !user && !loading);
  useEffect(() => {
    if (!accountMissing) return;
    const retry = async () => {
      // The session is refreshed only once the health probe gets through. A failure is dropped,
      // and the next round tries again.
      if ((await probeApiHealth()) === 'reachable') await refreshSession().catch(() => undefined);
    };
    const timer = setInterval(retry, ACCOUNT_RETRY_MS);
    return () => clearInterval(timer);
  }, [accountMissing, refreshSession]);
  return null;
}

/**
 * Has to be rendered inside both the theme provider and the gate, as it reads from the one and
 * reports to the other.
 */
export function ServerAvailabilityThemeBridge() {
  const { themeId } = useAppTheme();
  const { reportThemeId } = useServerAvailabilityExperience();
  useEffect(() => reportThemeId(themeId), [reportThemeId, themeId]);
  return null;
}
