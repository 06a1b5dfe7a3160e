/*
 * Turns the care preferences into a list of reminders and hands that list to the phone as the
 * complete care set. Building the plan has no side effects: the cycle gives up to two one-time
 * reminders, the partner setting one weekly reminder. Syncing builds the plan first, then prepares
 * the channel and permission, and replaces the set last. Without a plan or without permission the
 * set is replaced by an empty one, and the result tells the two cases apart.
 */
import type { CycleCare, WellbeingCarePreferences } from '@/contracts/wellbeingCare';
import { isTimeOfDay } from '@/core/days';
import { reminderAccount } from '@/notifications/reminderAccount';
import {
  ensureAndroidChannel,
  getNotificationPermissionGranted,
  requestNotificationPermissionInteractive,
} from '@/notifications/reminderChannel';
import { LATEST_MS, type Reminder, replaceReminders } from '@/notifications/reminderSets';
import { nextCycleCareOccurrence } from './cycle';

export const WELLBEING_NOTIFICATION_IDS = {
  cycleAdvance: 'wellbeing-cycle-advance-v1',
  cycleDay: 'wellbeing-cycle-day-v1',
  partner: 'wellbeing-partner-care-v1',
} as const;

/** A tap only opens the app. */
const data = { destination: 'reminder-settings', wellbeingCare: true };

/**
 * Stands in for both cycle texts in discreet mode. The titles are the same in either mode, so they
 * must not mention the period either.
 */
const DISCREET = '你设置的关怀日期快到了，点开澄屿看看珀珀为你准备的提醒。';
const DAY_OF =
  '按你填写的周期估算，今天可能接近生理期。注意保暖、补水和适当休息；明显或持续不适请及时就医。这不是诊断或保证。';
const PARTNER =
  '可以主动问问伴侣：身体舒服吗、需要热水、休息、陪伴或代买用品吗？先倾听和尊重选择，不用生理期解释情绪。';
const advanceText = (days: number) =>
  `按你填写的周期估算，可能还有 ${days} 天接近生理期。可以提前准备常用用品、规律作息；这只是估算。`;

function cycleReminders(cycle: CycleCare, now: number): Reminder[] {
  const next = nextCycleCareOccurrence(cycle, now);
  if (!next) return [];
  const { advanceDays, discreetMode } = cycle;
  const { advanceReminderAt, dayOfReminderAt } = next;
  const dayOf: Reminder = {
    id: WELLBEING_NOTIFICATION_IDS.cycleDay,
    title: '今天也照顾好自己',
    body: discreetMode ? DISCREET : DAY_OF,
    data,
    trigger: { kind: 'at', time: dayOfReminderAt },
  };
  // With three days of notice and a start on 29 August at 20:00, the early reminder is due on 26
  // August at 20:00; from that moment on only the one for the day itself is planned.
  if (advanceDays <= 0 || advanceReminderAt <= now) return [dayOf];
  const advance: Reminder = {
    id: WELLBEING_NOTIFICATION_IDS.cycleAdvance,
    title: '珀珀的温柔提醒',
    body: discreetMode ? DISCREET : advanceText(advanceDays),
    data,
    trigger: { kind: 'at', time: advanceReminderAt },
  };
  return [advance, dayOf];
}

/** The next care reminders. They come when the user has said, quiet hours or not. */
export function buildWellbeingNotificationPlan(
  { cycle, partner }: Pick<WellbeingCarePreferences, 'cycle' | 'partner'>,
  now = Date.now(),
): Reminder[] {
  const reminders = cycleReminders(cycle, now);
  // A partner time that is not a valid time of day leaves the weekly reminder out without an
  // error.
  if (!partner.enabled || !isTimeOfDay(partner.reminderTime)) return reminders;
  const [hour, minute] = partner.reminderTime.split(':').map(Number);
  const weekly: Reminder = {
    id: WELLBEING_NOTIFICATION_IDS.partner,
    title: '珀珀的小小关心',
    body: PARTNER,
    data,
    // The phone counts from 1, also with Sunday.
    trigger: { kind: 'weekly', weekday: partner.weekday + 1, hour, minute },
  };
  return [...reminders, weekly];
}

/** Brings the phone in line with the care record. Fails when a reminder could not be set. */
export async function syncWellbeingCareNotifications(
  preferences: Pick<WellbeingCarePreferences, 'cycle' | 'partner'>,
  { requestPermission }: { requestPermission: boolean },
): Promise<'disabled' | 'permission_required' | 'scheduled'> {
  // Taken before the first await, so the account is the one this call began with, however long a
  // permission dialog stays open.
  const { isCurrent } = reminderAccount.bindTo(reminderAccount.current());
  const failures: unknown[] = [];
  const replace = (reminders: Reminder[]) =>
    replaceReminders('care', reminders, { isCurrent, failed: (_, error) => failures.push(error) });

  // Planning from LATEST_MS ago keeps a reminder whose moment has only just passed, where the
  // present time would already move on to the next cycle.
  const plan = buildWellbeingNotificationPlan(preferences, Date.now() - LATEST_MS);
  if (plan.length === 0) {
    await replace([]);
    return 'disabled';
  }
  await ensureAndroidChannel();
  // The dialog is a last resort: it appears only if permission is missing and the caller allows
  // asking.
  const permitted =
    (await getNotificationPermissionGranted()) ||
    (requestPermission && (await requestNotificationPermissionInteractive()) === 'granted');
  await replace(permitted ? plan : []);
  // Thrown only after the replacement has finished, so one failed reminder does not keep the
  // others from being tried.
  if (failures.length > 0) throw failures[0];
  return permitted ? 'scheduled' : 'permission_required';
}
