import type { AppThemeItem } from '@/contracts/pet';
import { unlockDateLine } from './unlockDate';

/** How a theme was or can be unlocked; null when there is nothing to say. */
export function unlockDetails({ owned, unlockLabel, lockedReason, priceCoins = 0 }: AppThemeItem): string | null {
  const label = unlockLabel?.trim();
  const condition = label ? `解锁条件：${label}` : null;
  if (!owned) return lockedReason?.trim() || condition;
  return condition ?? (priceCoins > 0 ? `解锁方式：${priceCoins} 金币` : '解锁方式：默认主题');
}

/** Why and when an owned theme was unlocked. */
export function ownedThemeHistory({ unlockLabel, priceCoins = 0, unlockedAt }: AppThemeItem): string {
  const reason = unlockLabel?.trim() || (priceCoins > 0 ? `${priceCoins} 金币解锁` : '默认主题');
  return `解锁原因：${reason}\n${unlockDateLine(unlockedAt, '历史记录暂未保存')}`;
}
