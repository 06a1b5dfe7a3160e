import { call } from '../call';

export const preferences = {
  getPreferences: (token: string) => call('GET', '/preferences/medical', token),
  savePreferences: (token: string, preferences: object) => call('POST', '/preferences/medical', token, preferences),
};
