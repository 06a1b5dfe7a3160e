/*
 * Gathers what may speak to the user at startup and lets the update prompt, the feature guide and
 * the task notices appear in turn. `useStartupNotices` does the background work: it notes the
 * build, feeds the notice centre with tasks and shown notifications, and runs the usage tracker.
 * Its result is passed to `StartupNotices`, which combines it with what the prompt and the guide
 * report and derives a single phase. The usage reminder stands outside that phase, but holds the
 * task notice back while it is open.
 */
import { useCallback, useEffect, useState } from 'react';
import { useAppConfig, useAppConfigInitialLoadReady } from '@/ai/appConfig';
import { api } from '@/api';
import { useAppDialog } from '@/components/ui';
import type { Task } from '@/contracts/task';
import { appVersion, versionCode } from '@/core/appManifest';
import { useStore } from '@/core/signals';
import { appState } from '@/native/appState';
import { keyValue } from '@/native/keyValue';
import { links } from '@/native/links';
import { notifications } from '@/native/notifications';
import { useForegroundTask } from '@/native/useForegroundTask';
import { navigationRef } from '@/navigation/navigationRef';
import { openDestination, pendingNavigation } from '@/navigation/pendingNavigation';
import { notifyAnnouncement } from '@/notifications/reminderChannel';
import { resolveNotificationDestination } from '@/notifications/routing';
import { FeatureGuideModal } from '@/screens/account/FeatureGuideModal';
import { FEATURE_GUIDE_ROUTES } from '@/screens/account/featureGuide';
import { useAuth } from '@/session/authContext';
import { isReleaseAnnounced } from '@/tasks/releaseNotices';
import { useTaskReminderSync } from '../root/useTaskReminderSync';
import { NoticePopup } from './NoticePopup';
import { createNoticeCentre, type NoticeCentre } from './noticeCentre';
import { resolveProductEntrySessionStage, resolveProductModalPhase } from './noticeQueue';
import { type ReleasePromptPresentation, ReleaseUpdatePrompt } from './ReleaseUpdatePrompt';
import { UsageDialog, type UsageReminder } from './UsageDialog';
import { startUsageTracker } from './usageTracker';

export const LAST_OPENED_BUILD_KEY = 'norvane.productEntry.lastOpenedBuild';
/**
 * Compared with the current route's name, so it has to match the name under which the chat is
 * registered, letter for letter.
 */
export const MIPO_CHAT_ROUTE_NAME = '聊天';

/** Notes which build this start belongs to; the popups wait until that is known. */
function useEntryStage() {
  const [known, setKnown] = useState(false);
  useEffect(() => {
    // Version 1.2.0 with code 45 gives "1.2.0:45", so a new code under the same version still
    // counts as another build. Missing values give "0.0.0:0".
    const currentBuild = `${appVersion ?? '0.0.0'}:${versionCode ?? 0}`;
    async function settle() {
      const lastOpenedBuild = await keyValue.get(LAST_OPENED_BUILD_KEY);
      // `storageReadable` can be a plain true, because a failed read has already thrown and left
      // `settle`.
      const stage = resolveProductEntrySessionStage({ currentBuild, lastOpenedBuild, storageReadable: true });
      if (stage === 'installed_build_entry') await keyValue.set(LAST_OPENED_BUILD_KEY, currentBuild);
    }
    // A storage failure is dropped and `known` turns true regardless; otherwise one bad read would
    // hold back the popups for the whole session.
    settle()
      .catch(() => undefined)
      .then(() => setKnown(true));
  }, []);
  return known;
}

/** A task that the phone has shown in a notification is not announced again. */
function noteShown(centre: NoticeCentre, data: unknown) {
  const destination = resolveNotificationDestination(data);
  if (destination.kind === 'task') void centre.markNotificationShown(destination.taskId);
}

/** Notices from the account's tasks, and what the phone has shown of them already. */
function useNoticeCentre(token: string | null, userId: string | null) {
  // The initialiser runs once, so the same centre survives sign-in and sign-out; the effect below
  // empties it when the token goes.
  const [centre] = useState(() => createNoticeCentre({ store: keyValue, notify: notifyAnnouncement }));
  useEffect(() => void centre.load(), [centre]);
  useTaskReminderSync(token, userId, centre.takeTasks);

  useEffect(() => {
    if (!token) {
      centre.reset();
      return;
    }
    // Taking the ids also covers tasks opened from a notification, which the user has then seen.
    const takeOpened = () => {
      for (const taskId of pendingNavigation.takeOpenedTaskIds()) void centre.markNotificationShown(taskId);
    };
    // Called once by hand for tasks opened before the subscription existed, such as the one that
    // started the app.
    takeOpened();
    const stops = [
      pendingNavigation.taskOpened.subscribe(takeOpened),
      notifications.onReceived(({ data }) => noteShown(centre, data)),
    ];
    // Runs on a change of token as well as on unmount, so announcements still waiting for one
    // account do not go out under the next.
    return () => {
      for (const stop of stops) stop();
      centre.cancelAnnouncements();
    };
  }, [centre, token]);

  // Catches notifications that arrived while the app was not listening. The list is read
  // asynchronously, so `isCurrent` is asked again before the centre is touched.
  useForegroundTask(async (isCurrent) => {
    const presented = await notifications.presented().catch(() => []);
    if (!isCurrent()) return;
    for (const { data } of presented) noteShown(centre, data);
  }, token);

  return centre;
}

/** How long the user has been at it, and when to say so. */
function useUsageReminders(token: string | null, routeName: string | null) {
  const [reminder, setReminder] = useState<UsageReminder | null>(null);
  const [dependencyWaiting, setDependencyWaiting] = useState(false);

  useEffect(() => {
    if (!token) return;
    const stop = startUsageTracker({
      beat: () => api.usageHeartbeat(token),
      onDurationReminder: (hours) => setReminder({ kind: 'duration', hours }),
      onDependencyNotice: () => setDependencyWaiting(true),
      appState,
    });
    // Clears both states too, so that a reminder earned under one account is not shown to the
    // next.
    return () => {
      stop();
      setReminder(null);
      setDependencyWaiting(false);
    };
  }, [token]);

  // The notice is about the chat, so it waits until the user is there.
  useEffect(() => {
    // If the notice comes in on another page, it waits until the route is the chat. If a duration
    // reminder is open there, closing it changes `reminder` and runs this effect again, so the two
    // follow each other.
    if (!dependencyWaiting || reminder || routeName !== MIPO_CHAT_ROUTE_NAME) return;
    // Cleared before showing, or closing the dialog would bring the same notice straight back.
    setDependencyWaiting(false);
    setReminder({ kind: 'dependency' });
  }, [dependencyWaiting, reminder, routeName]);

  return { reminder, close: () => setReminder(null) };
}

export type StartupNoticesState = ReturnType<typeof useStartupNotices>;

/** The part that works under every gate. `StartupNotices` draws it once the app itself is shown. */
export function useStartupNotices(routeName: string | null) {
  const { token, accountId: userId } = useAuth();
  return {
    entryKnown: useEntryStage(),
    centre: useNoticeCentre(token, userId),
    usage: useUsageReminders(token, routeName),
  };
}

const NOT_DECIDED: ReleasePromptPresentation = { noticeId: null, resolved: false, visible: false };

/** Everything that wants a word with the user when the app opens, one after another. `quiet` keeps the news for later. */
export function StartupNotices({ entryKnown, centre, usage, quiet }: StartupNoticesState & { quiet: boolean }) {
  const { token, accountId: userId } = useAuth();
  const { appRelease } = useAppConfig();
  const configLoaded = useAppConfigInitialLoadReady();
  const notice = useStore(centre.current);
  const [prompt, setPrompt] = useState(NOT_DECIDED);
  // Starts as pending for nobody. `phase` treats a guide state that belongs to another user id as
  // pending, so a fresh account waits for its own report.
  const [guide, setGuide] = useState<{ userId: string | null; pending: boolean }>({ userId: null, pending: true });
  const { showNotice, dialog } = useAppDialog();

  const releaseApplies = Boolean(appRelease && isReleaseAnnounced(appRelease));
  // The id must match because the prompt reports from an effect, one step behind a new
  // configuration. Without a release the ids are null and undefined and this is false, which does
  // no harm as `releaseApplies` is false as well.
  const promptSettled = prompt.noticeId === appRelease?.noticeId && prompt.resolved && !prompt.visible;
  // An announced release blocks from the moment it is known, before the prompt has decided. Once
  // put off, it reports resolved and not visible, and `updateAvailable` becomes false. The guide
  // does not count as pending while a release applies.
  const phase = resolveProductModalPhase({
    configReady: configLoaded && entryKnown,
    updateAvailable: prompt.visible || (releaseApplies && !promptSettled),
    featureGuidePending: userId !== null && (guide.userId !== userId || guide.pending) && !releaseApplies,
    normalNoticePending: notice.task !== null,
  });

  // Stamps the report with the account it was made for. It is memoised so that its identity
  // changes with the account and not on every render.
  const reportGuide = useCallback((pending: boolean) => setGuide({ userId, pending }), [userId]);

  function dismiss(task: Task, openLink: boolean) {
    // When the centre answers false, neither the link nor the server call follows.
    if (!centre.dismiss(task)) return;
    const { link } = task;
    if (openLink && link) {
      // Not awaited: the task is marked done on the server even if the link fails to open, and the
      // message then gives the address to copy.
      links.open(link).catch(() =>
        showNotice({
          title: '打开链接',
          message: `如果没有自动打开，请在浏览器访问：\n${link}`,
          tone: 'warning',
          icon: 'link-outline',
        }),
      );
    }
    if (!token) return;
    // A failure is only logged; the dismissal in the centre is not taken back.
    api.toggleTask(token, task.id, true).catch((error: unknown) => console.warn('dismiss popup task failed', error));
  }

  return (
    <>
      <ReleaseUpdatePrompt onPresentationStateChange={setPrompt} />
      <FeatureGuideModal
        enabled={userId !== null}
        userId={userId}
        allowPresentation={phase === 'feature_guide'}
        onPendingChange={reportGuide}
        onNavigate={(key) => {
          if (navigationRef.isReady()) openDestination(FEATURE_GUIDE_ROUTES[key]);
        }}
      />
      <UsageDialog reminder={usage.reminder} onClose={usage.close} />
      <NoticePopup
        notice={notice}
        visible={phase === 'normal_notice' && !usage.reminder && !quiet}
        onDismiss={dismiss}
      />
      {dialog}
    </>
  );
}
