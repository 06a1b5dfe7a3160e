import { expect, it } from 'vitest';
import type { Achievement } from '@/contracts/achievements';
import { achievementMatchesFilters, compareAchievementsForDisplay, resolveAchievementRarity } from './rarity';

it.each([
  [{ rarity: 'epic', progressTarget: 5000 }, 'epic'],
  [{ rarity: 'mythic', progressTarget: 3000 }, 'legendary'],
  [{ rewardCoins: 500 }, 'legendary'],
  [{ progressTarget: 100, rewardExp: 100 }, 'epic'],
  [{ progressTarget: 99, rewardCoins: 100 }, 'rare'],
  [{ progressTarget: null, rewardCoins: 30 }, 'uncommon'],
  [{ progressTarget: 19 }, 'common'],
])('%o is %s', (achievement, rarity) => {
  expect(resolveAchievementRarity(achievement)).toBe(rarity);
});

it('shows the rarest first, then limited, unlocked and nearest ones, and filters by the rarity that is shown', () => {
  const make = (name: string, more: Partial<Achievement> = {}): Achievement => ({
    id: name,
    name,
    description: '',
    category: 'study',
    kind: 'badge',
    unlocked: false,
    ...more,
  });
  const wall = [
    make('远', { progressPercent: 10 }),
    make('近', { progressPercent: 90 }),
    make('到', { unlocked: true }),
    make('限', { limited: true }),
    make('大', { progressTarget: 600 }),
  ];
  expect(wall.sort(compareAchievementsForDisplay).map(({ name }) => name)).toEqual(['大', '限', '到', '近', '远']);
  expect(wall.filter((achievement) => achievementMatchesFilters(achievement, 'all', 'epic'))).toHaveLength(1);
  expect(wall.filter((achievement) => achievementMatchesFilters(achievement, 'growth', 'all'))).toEqual([]);
});
