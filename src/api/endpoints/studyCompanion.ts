/*
 * Starts a companion sync and reads or sets its `enabled` switch. The sync is a POST without any
 * body.
 */
import { call } from '../call';

export const studyCompanion = {
  syncCompanion: (token: string) => call('POST', '/exam/companion/sync', token),
  getCompanionSettings: (token: string) => call<{ enabled: boolean }>('GET', '/exam/companion/settings', token),
  setCompanionSettings: (token: string, enabled: boolean) =>
    call('POST', '/exam/companion/settings', token, { enabled }),
};
