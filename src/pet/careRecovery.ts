import type { PetCatalog, PetJob, PetProfile } from '@/contracts/pet';
import { isRecord, ownEntry } from '@/core/text';
import { chinaCareDayKey } from './careCalendar';
import { resolveCareRules } from './careRules';
import { canPlay, PET_PLAY_STAMINA_REQUIRED } from './catalogPolicy';

/*
 * The pet does one thing at a time and needs its strength for it. Where it cannot do what the user asks for, these rules
 * say what is missing and which one step of care helps.
 */

const TARGETS = ['feed', 'rest', 'play', 'current'] as const;
export type CareRecoveryTarget = (typeof TARGETS)[number];
export type CareRecovery = { message: string; target: CareRecoveryTarget; label: string };

/** For targets that arrive as a route's parameter. */
export const isCareRecoveryTarget = (value: unknown): value is CareRecoveryTarget =>
  (TARGETS as readonly unknown[]).includes(value);

export type MipoActiveActivity = { key: 'rest' | 'study' | 'work'; label: string; endsAt: number };

export function mipoActiveActivity(pet: PetProfile): MipoActiveActivity | null {
  if (pet.isResting) return { key: 'rest', label: '休息', endsAt: pet.restEndsAt };
  if (pet.isStudying) return { key: 'study', label: '学习', endsAt: pet.studyEndsAt };
  if (pet.isWorking) return { key: 'work', label: '打工', endsAt: pet.workEndsAt };
  return null;
}

export type ActivityRequest = {
  kind: 'rest' | 'study' | 'work' | 'play';
  /** What the chosen lesson or job costs. */
  staminaRequired?: number;
};

const LABELS: Record<CareRecoveryTarget, string> = {
  rest: '去休息',
  feed: '去喂食',
  play: '去陪玩',
  current: '查看当前活动',
};
const advise = (target: CareRecoveryTarget, message: string): CareRecovery => ({
  message,
  target,
  label: LABELS[target],
});

/** Whether playing would still lift the pet's spirits today. */
function playCheersUp(catalog: PetCatalog, pet: PetProfile, now: number): boolean {
  if (!canPlay(catalog, pet)) return false;
  const { playMoodDailyLimit } = resolveCareRules(catalog);
  const plays = pet.careDate === chinaCareDayKey(now) ? (pet.playsToday ?? playMoodDailyLimit) : 0;
  return plays < playMoodDailyLimit || catalog.toys.some(({ id, spirit }) => spirit > 0 && (pet.toys[id] ?? 0) > 0);
}

/** What helps before the activity can begin; null when it can. */
export function activityRecovery(
  catalog: PetCatalog,
  pet: PetProfile,
  { kind, staminaRequired }: ActivityRequest,
  now = Date.now(),
): CareRecovery | null {
  const running = mipoActiveActivity(pet);
  if (running) {
    return advise('current', `珀珀正在${running.label}。可以查看进度，等它结束，或自行选择结束后再继续。`);
  }
  if (kind === 'rest') return null;
  const { policy } = catalog;
  const play = kind === 'play';
  const needs = {
    精力: [pet.stamina, play ? PET_PLAY_STAMINA_REQUIRED : staminaRequired],
    心情: [pet.spirit, play ? undefined : policy?.minActivitySpirit],
    饱腹度: [pet.satiety, play ? policy?.minPlaySatiety : policy?.minActivitySatiety],
  } as const;
  const short = Object.entries(needs).filter(([, [value, need]]) => need !== undefined && value < need);
  if (short.length === 0) return null;

  const reason = `${short.map(([name, [value, need]]) => `${name}不足：当前 ${value}，需要 ${need}`).join('；')}。`;
  const isShort = (name: keyof typeof needs) => short.some(([found]) => found === name);
  if (isShort('精力')) return advise('rest', `${reason}先休息恢复精力，再继续。`);
  if (isShort('饱腹度')) return advise('feed', `${reason}先看看已有食物，喂食后再继续。`);
  return playCheersUp(catalog, pet, now)
    ? advise('play', `${reason}可以陪珀珀玩一会儿，恢复心情。`)
    : advise('rest', `${reason}休息也能逐步恢复心情；当前先休息更合适。`);
}

/** The advice as a question for the app's dialog. */
export const recoveryDialog = (
  title: string,
  { message, label, target }: CareRecovery,
  onPick: (target: CareRecoveryTarget) => void,
) => ({
  title,
  message,
  tone: 'warning' as const,
  actions: [
    { label: '取消', cancel: true },
    { label, onPress: () => onPick(target) },
  ],
});

const REFUSALS: Record<string, { target: CareRecoveryTarget; message?: string }> = {
  '珀珀有点累，先休息一下吧。': { target: 'rest' },
  '珀珀有点饿，先喂点零食吧。': { target: 'feed' },
  '珀珀正在忙（休息/学习/打工），先停下再来玩吧。': {
    target: 'current',
    message: '珀珀正在进行另一项活动。可以查看进度，结束后再来玩。',
  },
};

/** The same advice for a game that the server would not begin; null for any other failure. */
export function gameRecovery(error: unknown): CareRecovery | null {
  if (!isRecord(error) || error.status !== 409) return null;
  const { rawPayload, message } = error;
  const told = isRecord(rawPayload) && typeof rawPayload.error === 'string' ? rawPayload.error : message;
  if (typeof told !== 'string') return null;
  const known = ownEntry(REFUSALS, told);
  return known ? advise(known.target, known.message ?? told) : null;
}

export type CareAction = {
  key: 'feed' | 'rest' | 'study' | 'work' | 'play';
  title: string;
  detail: string;
  /** It is running, and a press ends it. */
  active: boolean;
  disabled: boolean;
  /** Something else has to end first. */
  locked: boolean;
  countdownTargetMs?: number;
};

type CareState = { pet: PetProfile; catalog: PetCatalog; catalogReadOnly: boolean; busy: boolean };

/** The five buttons of care. What runs can always be ended; everything else but feeding waits for it. */
export function buildMipoCareActions({ pet, catalog, catalogReadOnly, busy }: CareState): CareAction[] {
  const running = mipoActiveActivity(pet);
  const defaultJob: PetJob | undefined = catalog.jobs.find(({ minLevel }) => minLevel <= pet.level) ?? catalog.jobs[0];
  const currentJob = catalog.jobs.find(({ id }) => id === pet.workingJobId);
  const lock = running && `先结束${running.label}`;

  function timed(
    key: MipoActiveActivity['key'],
    name: string,
    { doing, idle, impossible = false }: { doing: string; idle: string; impossible?: boolean },
  ): CareAction {
    const active = running?.key === key;
    const locked = running !== null && !active;
    return {
      key,
      title: active ? `结束${name}` : name,
      detail: active ? doing : (lock ?? idle),
      active,
      disabled: busy || (!active && (catalogReadOnly || locked || impossible)),
      locked,
      ...(active && { countdownTargetMs: running.endsAt }),
    };
  }

  return [
    {
      key: 'feed',
      title: '喂食',
      detail: catalog.foods.some(({ id }) => (pet.foods[id] ?? 0) > 0) ? '补充饱腹' : '购买食物',
      active: false,
      disabled: busy || catalogReadOnly,
      locked: false,
    },
    timed('rest', '休息', { doing: '恢复精力中', idle: '恢复精力' }),
    timed('study', '学习', { doing: '积累经验中', idle: '积累经验' }),
    timed('work', '打工', {
      doing: `${currentJob?.name || '当前职业'}进行中`,
      idle: defaultJob?.name ?? '赚取金币',
      impossible: !defaultJob,
    }),
    {
      key: 'play',
      title: '陪它玩',
      detail: lock ?? '改善心情',
      active: false,
      disabled: busy || catalogReadOnly || running !== null,
      locked: running !== null,
    },
  ];
}
