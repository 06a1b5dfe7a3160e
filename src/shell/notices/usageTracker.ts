/*
 * Turns changes of the app state into a running total of time in front. Becoming active starts a
 * timer whose ticks add the time since the last one, check for a reminder and send a heartbeat;
 * any other state stops the timer. The total and the hours already announced belong to one start
 * and last until the returned function ends it.
 */
import type { AppStateSource } from '@/native/appState.types';

const PING_MS = 60_000;
const ACTIVATION_GAP_MS = 5_000;
const MOST_PER_PING_MS = 120_000;
const BLOCK_HOURS = 2;
const BLOCK_MS = BLOCK_HOURS * 60 * 60 * 1000;

export type UsageHeartbeat = {
  shouldRemindDuration?: boolean;
  continuousHours?: number;
  dependencyNotice?: boolean;
};

export type UsageTrackerPorts = {
  beat(): Promise<UsageHeartbeat>;
  onDurationReminder(continuousHours: number): void;
  onDependencyNotice(): void;
  appState: AppStateSource;
  now?(): number;
};

/** Counts how long the app has been in front, tells the server, and says when it is time for a break. */
export function startUsageTracker({
  beat,
  onDurationReminder,
  onDependencyNotice,
  appState,
  now = Date.now,
}: UsageTrackerPorts): () => void {
  // Shared by the local count and the server's answer, so the same number of hours is announced
  // once, whichever comes first.
  const reminded = new Set<number>();
  let used = 0;
  let lastTick: number | null = null;
  let lastActivation = Number.NEGATIVE_INFINITY;
  let timer: ReturnType<typeof setInterval> | undefined;
  let stopped = false;

  function remind(hours: number) {
    if (!(hours > 0) || reminded.has(hours)) return;
    reminded.add(hours);
    onDurationReminder(hours);
  }

  async function ping() {
    // A clock that was set back adds 0, and a tick that comes ten minutes late adds only two.
    if (lastTick !== null) used += Math.min(Math.max(0, now() - lastTick), MOST_PER_PING_MS);
    lastTick = now();
    // 4.5 hours hold two full blocks and give 4; under two hours the result is 0, which remind
    // ignores.
    remind(BLOCK_HOURS * Math.floor(used / BLOCK_MS));
    const answer = await beat().catch(() => null);
    if (stopped || !answer) return;
    if (answer.shouldRemindDuration) remind(answer.continuousHours ?? 0);
    else if (answer.dependencyNotice) onDependencyNotice();
  }

  function pause() {
    clearInterval(timer);
    timer = undefined;
    lastTick = null;
  }

  function resume() {
    // A repeated 'active' must not start a second timer, since pause could clear only the latest
    // one.
    if (timer !== undefined) return;
    lastTick = now();
    if (now() - lastActivation >= ACTIVATION_GAP_MS) {
      lastActivation = now();
      void ping();
    }
    timer = setInterval(ping, PING_MS);
  }

  const follow = (state: string) => (state === 'active' ? resume() : pause());
  const unsubscribe = appState.subscribe(follow);
  follow(appState.current());
  return () => {
    stopped = true;
    unsubscribe();
    pause();
  };
}
