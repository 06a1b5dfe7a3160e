import type { Achievement } from '@/contracts/achievements';
import { ownEntry } from '@/core/text';
import { LEARNING_MEDALS } from './medalPictures';

const GROUP = 'achievement-medals';

/** The picture that was made for an achievement. What has none is simply not in the manifest. */
export const achievementArtworkAssetKey = (id: string | null | undefined): string | null =>
  id ? `${GROUP}/${id.replace(/^domestic_/, '').replaceAll('_', '-')}` : null;

/** A packaged picture for steps through a wordbook, until its own has come. */
export function resolveLearningAchievementMedal(id: string) {
  if (id === 'medical_english_graduate') return LEARNING_MEDALS[id.replaceAll('_', '-')];
  const [, step] = /^(?:wordbook_\w+|medical_english)_(25|50|graduate)$/.exec(id) ?? [];
  return step ? LEARNING_MEDALS[`wordbook-${step === 'graduate' ? '100' : step}`] : null;
}

/** Medals of a year stand free, before a turning light. */
export const FREE_STANDING: Readonly<Record<string, { aura: string; art: number; light: number }>> = {
  first_wyde_companion_2026: { aura: 'homecoming-starlight', art: 0.94, light: 1.3 },
  domestic_homecoming_witness_2026: { aura: 'homecoming-starlight', art: 0.86, light: 1.45 },
  physician_day_2026: { aura: 'healer-lantern', art: 0.92, light: 1.08 },
};

const GENERIC = '🏅';
const BY_CATEGORY: Readonly<Record<string, string>> = {
  study: '📖',
  growth: '🌿',
  companionship: '🐾',
  bookkeeping: '💰',
  schedule: '🗓️',
};

/** Stands in for a picture that has not come yet. */
export const achievementEmoji = (achievement: Pick<Achievement, 'category' | 'icon'> | null | undefined): string =>
  achievement?.icon || (achievement && ownEntry(BY_CATEGORY, achievement.category)) || GENERIC;
