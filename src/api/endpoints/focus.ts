/*
 * Reads focus statistics and history; without a given limit the history asks for `limit=30`.
 */
import type { FocusStatsResponse } from '@/contracts/focus';
import { call, seg } from '../call';

export const focus = {
  getFocusStats: (token: string) => call<FocusStatsResponse>('GET', '/focus/stats', token),
  getFocusHistory: (token: string, limit = 30) => call('GET', `/focus/history?limit=${seg(limit)}`, token),
};
