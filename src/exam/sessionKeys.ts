import type { AccountData } from '@/core/account';

const owner = (userId?: string | null) => userId || 'anonymous';

export const examSaveKey = (userId?: string | null) => `exam_saved_state_${owner(userId)}`;
export const examLastConfigKey = (userId?: string | null) => `exam_last_config_${owner(userId)}`;

/** "1" once the practice notice need not be shown again on this device. */
export const EXAM_CONSENTED_KEY = 'exam_consented';

export const examSessionData: AccountData = {
  name: 'practice sessions',
  keys: (accountId) => [examSaveKey(accountId), examLastConfigKey(accountId)],
};
