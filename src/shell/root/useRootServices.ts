import { useEffect } from 'react';
import { loadAppConfig } from '@/ai/appConfig';
import { loadApiBaseUrl } from '@/api/baseUrls';
import { onceUntilFailure } from '@/core/overlap';
import { appState } from '@/native/appState';
import { links } from '@/native/links';
import { notifications } from '@/native/notifications';
import { useForegroundTask } from '@/native/useForegroundTask';
import { pendingNavigation } from '@/navigation/pendingNavigation';
import { ensureAndroidChannel } from '@/notifications/reminderChannel';

const CONFIG_EVERY_MS = 300_000;
const addressLoaded = onceUntilFailure(loadApiBaseUrl);

/** Answers once: after a broken page has made the app begin anew, the link that led there must not open it again. */
let launchUrlTaken = false;
async function takeLaunchUrl() {
  if (launchUrlTaken) return null;
  launchUrlTaken = true;
  return links.launchUrl();
}

/** What runs whoever is signed in: configuration, links and taps from outside. Each part keeps its failures to itself. */
export function useRootServices() {
  useForegroundTask(() => void addressLoaded().then(loadAppConfig));

  useEffect(() => {
    void ensureAndroidChannel();
    const timer = setInterval(() => {
      if (appState.current() === 'active') void loadAppConfig();
    }, CONFIG_EVERY_MS);
    return () => clearInterval(timer);
  }, []);

  useEffect(() => {
    // A link that arrives now is newer than the one that started the app.
    let overtaken = false;
    const unsubscribe = links.subscribe((url) => {
      overtaken = true;
      pendingNavigation.queueAppUrl(url);
    });
    takeLaunchUrl().then(
      (url) => {
        if (!overtaken) pendingNavigation.queueAppUrl(url);
      },
      () => undefined,
    );
    return () => {
      overtaken = true;
      unsubscribe();
    };
  }, []);

  useEffect(() => {
    const take = async (response: Awaited<ReturnType<typeof notifications.lastResponse>>) => {
      if (!response) return;
      pendingNavigation.queueNotificationResponse({ ...response, notificationId: response.id });
      await notifications.clearLastResponse();
    };
    const quietly = (work: Promise<void>) => work.catch(() => undefined);
    void quietly(notifications.lastResponse().then(take));
    return notifications.onResponse((response) => void quietly(take(response)));
  }, []);
}
