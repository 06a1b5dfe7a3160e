/*
 * Discovers, lists, reads, updates and deletes ocean letters, and reads or sets the preference for
 * them.
 */
import { call, form, seg, whenSet } from '../call';

/**
 * Keeps the page size a whole number from 1 to 50: 7.9 gives 7, 0 gives 1 and 80 gives 50. NaN and
 * the infinities give 20.
 */
const oceanPage = (limit: number) => (Number.isFinite(limit) ? Math.min(50, Math.max(1, Math.trunc(limit))) : 20);

export const oceanLetters = {
  discoverFootprintOceanLetter: (token: string, surface: string) =>
    call('POST', '/footprints/ocean-letters/discover', token, { surface }),
  getFootprintOceanLetterAvailability: (token: string) => call('GET', '/footprints/ocean-letters/availability', token),
  getFootprintOceanLetter: (token: string, letterId: string) =>
    call('GET', `/footprints/ocean-letters/${seg(letterId)}`, token),
  // The action becomes the last part of the path, and the body stays empty.
  updateFootprintOceanLetter: (token: string, letterId: string, action: string) =>
    call('POST', `/footprints/ocean-letters/${seg(letterId)}/${seg(action)}`, token, {}),
  permanentlyDeleteFootprintOceanLetter: (token: string, letterId: string) =>
    call('DELETE', `/footprints/ocean-letters/${seg(letterId)}`, token),
  getFootprintOceanLetterPreference: (token: string) => call('GET', '/footprints/ocean-letters/preference', token),
  setFootprintOceanLetterPreference: (token: string, enabled: boolean) =>
    call('PUT', '/footprints/ocean-letters/preference', token, { enabled }),
  // A null cursor is turned into `undefined` before `whenSet`, so the first page can be asked for
  // with either. The limit is always sent.
  listFootprintOceanLetters: (token: string, box: string, cursor?: string | null, limit = 20) =>
    call(
      'GET',
      `/footprints/ocean-letters?${form({ box, cursor: whenSet(cursor ?? undefined), limit: oceanPage(limit) })}`,
      token,
    ),
};
