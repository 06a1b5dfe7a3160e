/*
 * Gathers the state of the settings page and the actions that work on it into one object. Session,
 * dialog functions, fields and capabilities are merged first, and that merged object feeds the
 * three action factories. Their results are wrapped so that a running action is not started twice,
 * then spread over the same object for the page to use. The open functions prepare a sheet's
 * fields and then show it. Account reloads go through a hook that remembers a failed one and tries
 * again when the page regains focus.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { errorCodeOf } from '@/api/errors';
import { useAppDialog } from '@/components/ui';
import { useAuthCapabilities } from '@/components/useAuthCapabilities';
import { useGeneration } from '@/core/generation';
import { runWhenIdle } from '@/core/idle';
import { useFields, useStableCallback } from '@/core/react';
import { isLauncherIconFollowingOutfit } from '@/pet/launcherIcon';
import { useAuth } from '@/session/authContext';
import { createSettingsAccountActions } from './createSettingsAccountActions';
import { createSettingsEmailActions } from './createSettingsEmailActions';
import { createSettingsPhoneActions } from './createSettingsPhoneActions';
import { SETTINGS_FIELDS } from './settingsFields';
import { useSingleRuns } from './useSingleRuns';

/** All that the settings page holds and does; its rows and sheets each take from it what they need. */
export function useSettings() {
  const session = useAuth();
  // The drawn dialog is split from the functions that open it, so the action factories receive
  // only the functions.
  const { dialog, ...dialogs } = useAppDialog();
  const fields = useFields(SETTINGS_FIELDS);
  const capabilities = useCapabilitiesWhenIdle();
  const { setLauncherFollowOutfit } = fields;
  useEffect(() => {
    void isLauncherIconFollowingOutfit().then(setLauncherFollowOutfit);
  }, [setLauncherFollowOutfit]);

  // Order matters: later keys replace earlier ones, so the refreshSession given here takes the
  // place of the one from the session, and the actions get the reload that is retried.
  const known = {
    ...session,
    ...dialogs,
    ...fields,
    capabilities,
    visit: useGeneration(session.token),
    contactChange: useGeneration(),
    refreshSession: useAccountReload(),
    emailDomainCorrections: capabilities.domainCorrections,
    isSuperAdmin: session.user?.role === 'super_admin',
    isNoEmailError: (error: unknown) => errorCodeOf(error) === 'no_email',
  };
  // Kept unwrapped as well, because the launcher switch below must bypass the single-run lock.
  const account = createSettingsAccountActions(known);
  const accountOnce = useSingleRuns(account);
  const email = useSingleRuns(createSettingsEmailActions(known));
  const phone = useSingleRuns(createSettingsPhoneActions(known));
  return {
    ...known,
    ...accountOnce,
    // A switch can be flipped back at once, and the last flip counts.
    onToggleLauncherFollow: account.onToggleLauncherFollow,
    ...email,
    ...phone,
    /** To be drawn last, over everything. */
    dialog,

    openEmailVerify() {
      fields.setEmailVerifyCode('');
      fields.setEmailVerifySentTo('');
      fields.setEmailCodeCooldownUntil(0);
      fields.setEmailVerifyOpen(true);
    },
    openEmailBind() {
      email.closeEmailBind();
      fields.setEmailCodeCooldownUntil(0);
      fields.setEmailBindOpen(true);
    },
    openEmailChange() {
      email.closeEmailChange();
      fields.setEmailChangeOpen(true);
    },
    openPhone() {
      // A verified number goes through the rebind flow first; otherwise the sheet starts at the
      // plain bind step.
      if (session.user?.phoneVerified) phone.startRebind();
      else fields.setPhoneBindFlowStep('bind');
      fields.setPhoneBindOpen(true);
    },
    openRename() {
      fields.setRenameVal('');
      fields.setRenameOpen(true);
    },
  };
}

export type Settings = ReturnType<typeof useSettings>;

/** Which contacts this server can prove, asked for after the first frames. */
function useCapabilitiesWhenIdle() {
  const [idle, setIdle] = useState(false);
  // The cancel function is the effect's cleanup, so leaving the page early drops the pending idle
  // callback.
  useEffect(() => runWhenIdle(() => setIdle(true)).cancel, []);
  return useAuthCapabilities({ wanted: idle, whole: true }).capabilities;
}

/** Reads the account anew after a change. What fails is made up for on the next visit. */
function useAccountReload() {
  const { refreshSession } = useAuth();
  const owed = useRef(false);
  const reload = useStableCallback(async () => {
    // Marked as owed before the call and cleared only after it succeeds. If refreshSession
    // rejects, the last line is skipped, the mark stays, and the next focus tries again.
    owed.current = true;
    await refreshSession();
    owed.current = false;
  });
  // The callback is memoised because useFocusEffect runs its effect again whenever the function
  // changes, not only on focus.
  useFocusEffect(
    useCallback(() => {
      if (owed.current) reload().catch(() => undefined);
    }, [reload]),
  );
  return reload;
}
