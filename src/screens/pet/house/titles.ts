import type { PetProfile } from '@/contracts/pet';

export const LIMITED_TITLE = '限定纪念称号';

/** The title on display; a record that does not say shows the first. */
export const shownTitleKey = ({ limitedTitleKeys = [], equippedLimitedTitleKey }: PetProfile): string | null =>
  equippedLimitedTitleKey === undefined ? (limitedTitleKeys[0] ?? null) : equippedLimitedTitleKey;
