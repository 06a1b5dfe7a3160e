import { optionalModule } from './optionalModule';

/** Plans that were marked done on the phone's own alarm screens. */
export type PlanAlarm = {
  /** Completion ids that were not yet acknowledged; a list of texts. */
  drainPendingDone(): Promise<unknown>;
  /** Missing in older builds. */
  ackPendingDone?(ids: string[]): Promise<unknown>;
  /** Removes alarms of an earlier kind and tells how many there were. Missing in older builds. */
  retireLegacyAlarms?(): Promise<unknown>;
};

/** Null in a build without the module. */
export const planAlarm = optionalModule<PlanAlarm>('PlanAlarm');
