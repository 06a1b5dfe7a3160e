/*
 * Holds which of the two care sheets is open on the home page, and turns a press on a care action
 * into either a sheet or an action sent at once. Presses, recovery dialogs and route parameters
 * all end in the same `open` state, which is replaced as a whole, so a chooser and a sheet can't
 * both be set. Until the home has loaded, `openCare` and `recover` do nothing, and requests by
 * route wait.
 */
import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { useRouteRequest } from '@/core/react';
import { activityStops, type PetAction, petActions } from '@/home/petActions';
import {
  type ActivityRequest,
  activityRecovery,
  type CareAction,
  type CareRecoveryTarget,
  isCareRecoveryTarget,
  mipoActiveActivity,
  recoveryDialog,
} from '@/pet/careRecovery';
import type { ActivityPanel } from './care/ActivitySheet';
import type { ActivityKind } from './care/MipoActivityChooser';
import type { Home } from './useHomePet';

type Open = { chooser: ActivityKind | null; sheet: ActivityPanel | null };
const CLOSED: Open = { chooser: null, sheet: null };

/** The two sheets of care: what the pet could do, and what it does. Never both. */
export function useCareSheets(
  home: Home | null,
  act: (title: string, action: PetAction) => Promise<void>,
  dialog: AppDialogApi,
) {
  const [open, setOpen] = useState(CLOSED);

  function openCare(key: CareAction['key']) {
    if (!home) return;
    // The same button starts and stops: while study runs, 'study' sends its stop action at once.
    // Rest has nothing to choose, so it starts without a chooser.
    const running = mipoActiveActivity(home.pet);
    if (running?.key === key) void act(...activityStops[running.key]);
    else if (key === 'rest') void act('休息', petActions.restStart);
    else setOpen({ chooser: key, sheet: null });
  }

  /** Leads to the care that is needed first. */
  function recover(wanted: CareRecoveryTarget) {
    if (!home) return;
    const { pet, catalog } = home;
    // A wish to play is checked against the pet first: if its recovery names 'feed', the feed
    // chooser opens instead; with nothing in the way it stays 'play'.
    const target = wanted === 'play' ? (activityRecovery(catalog, pet, { kind: 'play' })?.target ?? 'play') : wanted;
    // Any target left besides rest shows the activity that is running; if none runs, both fields
    // are null and the sheets close.
    if (target === 'feed' || target === 'play') setOpen({ chooser: target, sheet: null });
    else setOpen({ chooser: null, sheet: target === 'rest' ? 'rest' : (mipoActiveActivity(pet)?.key ?? null) });
  }

  function explainRecovery(kind: ActivityRequest['kind'], staminaRequired?: number): boolean {
    const recovery = home && activityRecovery(home.catalog, home.pet, { kind, staminaRequired });
    if (recovery) dialog.showDialog(recoveryDialog('先照顾一下珀珀', recovery, recover));
    // Without a home this is null too, so the answer is false and no dialog has been shown.
    return recovery !== null;
  }

  useCareRequest(home !== null, recover);
  return {
    ...open,
    openCare,
    openStudy: () => setOpen({ chooser: 'study', sheet: null }),
    recover,
    explainRecovery,
    close: () => setOpen(CLOSED),
  };
}

/** Other pages send the user here to look after the pet, once per request. */
function useCareRequest(ready: boolean, recover: (target: CareRecoveryTarget) => void) {
  const navigation = useNavigation();
  const focused = useIsFocused();
  const { careRecoveryTarget: target, careRecoveryRequestId: id } = (useRoute().params ?? {}) as Record<
    string,
    unknown
  >;
  useRouteRequest(ready && focused && target ? String(id ?? target) : null, () => {
    // The parameters are cleared before acting, so the route no longer carries a request that was
    // taken up. An unknown target is cleared as well, but leads nowhere.
    navigation.setParams({ careRecoveryTarget: undefined, careRecoveryRequestId: undefined } as never);
    if (isCareRecoveryTarget(target)) recover(target);
  });
}
