import { COMPANY } from './company.ts';
import { CONTRIBUTION } from './contribution.ts';
import { GROWTH } from './growth.ts';
import { BOOKKEEPING, SCHEDULE } from './order.ts';
import { STUDY } from './study.ts';

/** By achievement: one drawing each, which no other has. */
export const SYMBOLS: Readonly<Record<string, string>> = {
  ...STUDY,
  ...GROWTH,
  ...COMPANY,
  ...SCHEDULE,
  ...BOOKKEEPING,
  ...CONTRIBUTION,
};
