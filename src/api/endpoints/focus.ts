import type { FocusStatsResponse } from '@/contracts/focus';
import { call, query, seg, whenSet } from '../call';

export const focus = {
  getFocusStats: (token: string) => call<FocusStatsResponse>('GET', '/focus/stats', token),
  getFocusHistory: (token: string, limit = 30) => call('GET', `/focus/history?limit=${seg(limit)}`, token),
  getMipoGardenRoot: (token: string) => call('GET', '/mipo-garden/native/v1', token),
  selectMipoGardenSpecies: (token: string, selection: object) =>
    call('POST', '/mipo-garden/native/v1/select', token, selection),

  getMipoGardenPlants: (token: string, { cursor, limit }: { cursor?: string; limit?: number } = {}) =>
    call('GET', `/mipo-garden/native/v1/plants${query({ cursor: whenSet(cursor), limit: whenSet(limit) })}`, token),
};
