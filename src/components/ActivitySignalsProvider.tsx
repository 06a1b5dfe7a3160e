/*
 * Keeps the unread and pending-plan counts of the signed-in account in a context. For each pair of
 * token and account, one effect creates a watch and refreshes it at once, every 30 seconds, when
 * the app becomes active and when a signal arrives for the same token. The watch reports back
 * through callbacks that write to state, and the render passes that state on only while it belongs
 * to the current token.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { api } from '@/api';
import { subscribeActivitySignals } from '@/api/signals';
import type { ActivityCounts } from '@/contracts/activity';
import { createActivityWatch } from '@/footprint/activityWatch';
import { appState } from '@/native/appState';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';

const EVERY_MS = 30_000;

export type ActivitySignals = ActivityCounts & {
  /** Everything up to this server time has been seen. */
  markRead(serverTime: number): Promise<void>;
  refresh(): void;
};

/**
 * Also stands in while nobody is signed in, so users of the context can call both actions without
 * a check.
 */
const NOTHING: ActivitySignals = { unreadCount: 0, pendingPlanCount: 0, markRead: async () => {}, refresh() {} };

const ActivitySignalsContext = createContext(NOTHING);
export const useActivitySignals = () => useContext(ActivitySignalsContext);

type Watched = { token: string; counts: ActivityCounts; actions: Pick<ActivitySignals, 'markRead' | 'refresh'> };

/** What the dock's badges and the journal's inbox show, for the account that is signed in. */
export function ActivitySignalsProvider({ children }: { children: ReactNode }) {
  const { token, accountId: userId } = useAuth();
  const [watched, setWatched] = useState<Watched | null>(null);

  useEffect(() => {
    if (!token || !userId) return;
    // Merges into what is held; while nothing is held, a report is dropped.
    const show = (change: Partial<ActivityCounts>) =>
      setWatched((held) => held && { ...held, counts: { ...held.counts, ...change } });
    const watch = createActivityWatch({
      userId,
      store: keyValue,
      isForeground: () => appState.current() === 'active',
      fetchActivity: (after) => api.getActivitySignals(token, after ?? undefined),
      onCounts: show,
      onRead: () => show({ unreadCount: 0 }),
    });
    const refresh = () => void watch.refresh();
    // Has to come before the first refresh, or its counts would find nothing to merge into.
    setWatched({ token, counts: NOTHING, actions: { markRead: watch.markRead, refresh } });
    refresh();
    const timer = setInterval(refresh, EVERY_MS);
    const stops = [
      appState.subscribe((state) => state === 'active' && refresh()),
      subscribeActivitySignals((writer) => writer === token && refresh()),
    ];
    return () => {
      watch.dispose();
      clearInterval(timer);
      for (const stop of stops) stop();
      setWatched(null);
    };
  }, [token, userId]);

  // After a change of token, one render still holds the old state before the effect has cleaned
  // up; the comparison keeps those counts from showing under the new account.
  const current = watched?.token === token ? watched : null;
  const { unreadCount, pendingPlanCount } = current?.counts ?? NOTHING;
  const { markRead, refresh } = current?.actions ?? NOTHING;
  // Built from the four parts, so a report with unchanged counts gives users of the context no new
  // value.
  const value = useMemo(
    () => ({ unreadCount, pendingPlanCount, markRead, refresh }),
    [unreadCount, pendingPlanCount, markRead, refresh],
  );
  return <ActivitySignalsContext value={value}>{children}</ActivitySignalsContext>;
}
