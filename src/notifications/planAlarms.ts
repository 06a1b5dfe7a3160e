import { type PlanAlarm, planAlarm } from '@/native/planAlarm';

/** The phone's own alarm screens, where plans can be marked done. Nothing here fails, also in a build without them. */
export function createPlanAlarms(phone: PlanAlarm | null) {
  return {
    /** What was marked done. The phone hands the same ids over again until they are acknowledged. */
    async drainPendingDoneAlarms(): Promise<unknown[]> {
      try {
        const ids = await phone?.drainPendingDone();
        return Array.isArray(ids) ? ids : [];
      } catch {
        return [];
      }
    },
    async ackPendingDoneAlarms(ids: readonly unknown[]): Promise<void> {
      if (ids.length === 0) return;
      try {
        await phone?.ackPendingDone?.(ids as string[]);
      } catch {
        // They come again.
      }
    },
    /** Removes the alarms of an earlier version and tells how many there were. */
    async retireLegacyPlanAlarms(): Promise<number> {
      try {
        const count = Number(await phone?.retireLegacyAlarms?.());
        return Number.isFinite(count) ? Math.max(0, Math.trunc(count)) : 0;
      } catch {
        return 0;
      }
    },
  };
}

export const { drainPendingDoneAlarms, ackPendingDoneAlarms, retireLegacyPlanAlarms } = createPlanAlarms(planAlarm);
