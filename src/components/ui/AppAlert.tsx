import { useEffect, useState, useSyncExternalStore } from 'react';
import { AppDialog } from './AppDialog';
import { type AppAlertEntry, finishAppAlert, getAppAlert, subscribeAppAlerts } from './alertQueue';
import type { AppDialogAction } from './dialogModel';

export { AppAlert, type AppAlertButton, type AppAlertOptions } from './alertQueue';

const CLOSE_MS = 200;

/** Of several hosts only the one mounted last draws: the theme's takes over from the one that greets before it. */
const hosts: object[] = [];

type Closing = { entry: AppAlertEntry; choice: AppDialogAction | null };

/** Draws the queued alerts, one at a time. An answer's work runs once its alert has gone. */
export function AppAlertHost() {
  const alert = useSyncExternalStore(subscribeAppAlerts, getAppAlert, getAppAlert);
  const [closing, setClosing] = useState<Closing | null>(null);
  const [host] = useState(() => ({}));
  useEffect(() => {
    hosts.push(host);
    return () => void hosts.splice(hosts.indexOf(host), 1);
  }, [host]);

  useEffect(() => {
    if (!closing) return;
    const { entry, choice } = closing;
    const timer = setTimeout(() => finishAppAlert(entry, choice?.onPress, choice === null), CLOSE_MS);
    return () => clearTimeout(timer);
  }, [closing]);

  const leaving = alert !== null && closing?.entry === alert;
  const mine = hosts.length === 0 || hosts.at(-1) === host;
  return (
    <AppDialog
      request={alert?.request ?? null}
      visible={alert !== null && !leaving && mine}
      onDismiss={(choice) => {
        if (alert && !leaving) setClosing({ entry: alert, choice });
      }}
    />
  );
}
