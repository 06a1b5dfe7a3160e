/*
 * Turns an achievement's raw progress and unlock fields into values ready to display.
 */
import type { Achievement } from '@/contracts/achievements';

/**
 * Being unlocked outweighs the stored number: unlocked with 40 gives 100, locked with 40 gives 40,
 * and locked with none gives 0.
 */
export const achievementPercent = ({ unlocked, progressPercent }: Achievement) =>
  unlocked ? 100 : (progressPercent ?? 0);

/** Null where nothing is counted. */
export const achievementSteps = ({ progressCurrent, progressTarget }: Achievement) =>
  typeof progressCurrent === 'number' && typeof progressTarget === 'number'
    ? { current: progressCurrent, target: progressTarget }
    : null;

export const unlockDateLabel = ({ unlockedAt }: Achievement) =>
  typeof unlockedAt === 'number' && Number.isFinite(unlockedAt)
    ? `解锁于 ${new Date(unlockedAt).toLocaleDateString('zh-CN')}`
    : '解锁日期：历史记录暂未保存';
