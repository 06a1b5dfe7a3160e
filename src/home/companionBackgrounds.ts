/*
 * Joins a fixed table of backdrops with the theme items the server sends, and keeps the one that
 * is chosen in the device's key-value store, under a key for each account. The table's keys give
 * the id type, the list of ids and the order of the catalogue, so a new row brings its entry
 * along. Reading and saving share one key builder and one marker for "no picture".
 */
import type { AppThemeItem } from '@/contracts/pet';
import type { AccountData } from '@/core/account';
import { keyValue } from '@/native/keyValue';

/* The picture behind the pet on its card. The choice stays on the device; what is owned, the server says. */

const BACKGROUNDS = {
  'morning-bloom': ['晨光花镜', '把柔和花影留在珀珀身边。'],
  'starlit-study': ['星夜自习室', '适合安静学习的深蓝星夜。'],
  'deep-sea-lab': ['深海实验室', '清透深海与实验光点。'],
  'cloud-graduation': ['云上毕业季', '轻盈云层与毕业纪念。'],
  'snow-focus': ['雪静专注', '安静、低干扰的雪色空间。'],
} as const;

export type CompanionBackgroundId = keyof typeof BACKGROUNDS;
export const COMPANION_BACKGROUND_IDS = Object.keys(BACKGROUNDS) as readonly CompanionBackgroundId[];
export const COMPANION_BACKGROUND_GROUP_ID = 'companion-backgrounds';

const plainId = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase();

/**
 * Case and outer spaces are dropped for the comparison only; the value itself stays as it came.
 */
export const isCompanionBackgroundId = (value: unknown): value is CompanionBackgroundId =>
  (COMPANION_BACKGROUND_IDS as readonly string[]).includes(plainId(value));

/**
 * The id is normalised again here because the guard lets ' Snow-Focus ' through unchanged; the key
 * becomes 'companion-backgrounds/snow-focus-v1'.
 */
export const companionBackgroundAssetKey = (id: string | null | undefined) =>
  isCompanionBackgroundId(id) ? `${COMPANION_BACKGROUND_GROUP_ID}/${plainId(id)}-v1` : null;

export type CompanionBackgroundItem = {
  id: CompanionBackgroundId;
  name: string;
  description: string;
  assetKey: string;
  owned: boolean;
  unlockLabel: string;
  lockedReason: string | null;
  /** "5/7 天"; null once it is owned, or where nothing is counted. */
  progress: string | null;
};

function progressOf(item: AppThemeItem | undefined): string | null {
  const target = item?.unlockProgressTarget ?? 0;
  if (!item || item.owned || target <= 0) return null;
  // Clamped to 0..target: 9 of 7 shows as 7/7, and -1 as 0/7.
  const current = Math.min(target, Math.max(0, item.unlockProgressCurrent ?? 0));
  return `${current}/${target}${item.unlockProgressUnit ?? ''}`;
}

export const companionBackgroundCatalog = (items: readonly AppThemeItem[] = []): CompanionBackgroundItem[] =>
  COMPANION_BACKGROUND_IDS.map((id) => {
    // The kind has to match too. Without a match the entry is still listed, as not owned and with
    // the default label.
    const item = items.find((candidate) => candidate.kind === 'limited' && candidate.id === id);
    const [name, description] = BACKGROUNDS[id];
    return {
      id,
      name,
      description,
      assetKey: `${COMPANION_BACKGROUND_GROUP_ID}/${id}-v1`,
      owned: item?.owned === true,
      unlockLabel: item?.unlockLabel?.trim() || '完成对应成长成就后解锁',
      lockedReason: item?.lockedReason ?? null,
      progress: progressOf(item),
    };
  });

/**
 * Stored in place of null, so that choosing no picture can be told from never having chosen.
 */
const PLAIN = 'plain';

export const companionBackgroundStorageKey = (accountId: string | number) =>
  `norvane.companion-background.v1.${encodeURIComponent(String(accountId).trim())}`;

export const companionBackgroundData: AccountData = {
  name: 'companion background',
  keys: (accountId) => [companionBackgroundStorageKey(accountId)],
};

export async function readCompanionBackground(accountId: string | number) {
  // A failed read counts as nothing stored, which gives found: false.
  const stored = await keyValue.get(companionBackgroundStorageKey(accountId)).catch(() => null);
  if (isCompanionBackgroundId(stored)) return { found: true, backgroundId: stored as string | null };
  return { found: stored === PLAIN, backgroundId: null };
}

/**
 * A failed write is swallowed: the promise resolves all the same, and the caller is not told.
 */
export const saveCompanionBackground = (accountId: string | number, backgroundId: string | null) =>
  keyValue.set(companionBackgroundStorageKey(accountId), backgroundId ?? PLAIN).catch(() => undefined);
