/*
 * Reads and changes footprints along with their follow-ups, reflections, likes, profile, review
 * drafts and activity. Requests go through `call`, while the image and cover methods only build
 * addresses on the current base URL. Optional filters are first turned into `undefined`, which
 * `query` leaves out, so an unset filter does not appear in the address.
 */
import type { ActivityAnswer } from '@/contracts/activity';
import { getApiBaseUrl } from '../baseUrls';
import { call, query, seg, whenSet } from '../call';

/**
 * All fields are optional and combine freely. The three booleans can only be switched on, because
 * `flag` treats false like a missing value.
 */
export type FootprintFilter = {
  limit?: number;
  before?: number;
  type?: string;
  mood?: string;
  tag?: string;
  favorite?: boolean;
  pinned?: boolean;
  compactImages?: boolean;
  q?: string;
};

/**
 * False and `undefined` both give `undefined`, so `favorite: false` means no filter on favourites,
 * not a request for those that are none.
 */
const flag = (set: boolean | undefined) => (set ? 1 : undefined);
/**
 * Gives the whole query part, question mark included, or an empty string, so it can be appended
 * straight to a path.
 */
const compact = (options?: { compactImages?: boolean }) => query({ compactImages: flag(options?.compactImages) });

export const footprints = {
  getFootprintSnapshot: (token: string) => call('GET', '/footprints/snapshot', token),
  confirmFootprintCreationResult: (token: string, confirmation: object) =>
    call('POST', '/footprints/creation-result', token, confirmation),
  editFootprint: (token: string, footprintId: string, changes: object) =>
    call('PATCH', `/footprints/${seg(footprintId)}`, token, changes),
  deleteFootprint: (token: string, footprintId: string) => call('DELETE', `/footprints/${seg(footprintId)}`, token),
  regenerateFootprintComment: (token: string, footprintId: string) =>
    call('POST', `/footprints/${seg(footprintId)}/comment/regenerate`, token, {}),
  getFootprintFollowups: (token: string, footprintId: string) =>
    call('GET', `/footprints/${seg(footprintId)}/followups`, token),
  // The caller supplies `clientRequestId`, so a repeated call can carry the id of the first one.
  // The same holds for `addFootprintReflection`.
  addFootprintFollowup: (token: string, footprintId: string, content: string, clientRequestId: string) =>
    call('POST', `/footprints/${seg(footprintId)}/followups`, token, { content, clientRequestId }),
  addFootprintReflection: (token: string, footprintId: string, content: string, clientRequestId: string) =>
    call('POST', `/footprints/${seg(footprintId)}/reflections`, token, { content, clientRequestId }),
  // Sends the wanted state instead of a toggle: `liked: false` takes the like back.
  likeFootprint: (token: string, footprintId: string, liked: boolean) =>
    call('PUT', `/footprints/${seg(footprintId)}/like`, token, { liked }),
  requestFootprintEchoReflection: (token: string, footprintId: string) =>
    call('POST', `/footprints/${seg(footprintId)}/echo-reflection`, token, {}),
  getFootprintProfile: (token: string) => call('GET', '/footprints/profile', token),
  updateFootprintProfile: (token: string, changes: object) => call('PATCH', '/footprints/profile', token, changes),
  getWeeklyReviewDraft: (token: string) => call('GET', '/footprints/weekly-review/draft', token),
  getMonthlyReviewDraft: (token: string) => call('GET', '/footprints/monthly-review/draft', token),
  ensureMipoPost: (token: string) => call('POST', '/footprints/mipo-post/ensure', token, {}),
  // The caller's `AbortSignal` is handed on to `call` as an option.
  getFootprintRecap: (token: string, request: object, signal?: AbortSignal) =>
    call('POST', '/footprints/recap', token, request, { signal }),
  // `q` is trimmed before `whenSet` sees it, so a search of blanks drops out: `{ favorite: false,
  // q: '  ' }` asks for plain `/footprints`.
  getFootprints: (token: string, filter: FootprintFilter = {}) =>
    call(
      'GET',
      `/footprints${query({
        limit: whenSet(filter.limit),
        before: whenSet(filter.before),
        type: whenSet(filter.type),
        mood: whenSet(filter.mood),
        tag: whenSet(filter.tag),
        favorite: flag(filter.favorite),
        pinned: flag(filter.pinned),
        compactImages: flag(filter.compactImages),
        q: whenSet(filter.q?.trim()),
      })}`,
      token,
    ),
  getFootprint: (token: string, footprintId: string, options?: { compactImages?: boolean }) =>
    call('GET', `/footprints/${seg(footprintId)}${compact(options)}`, token),
  getFootprintEcho: (token: string, options?: { compactImages?: boolean }) =>
    call('GET', `/footprints/echo${compact(options)}`, token),
  // The address is put together by hand, and the tests pin its odd forms: no arguments give `?`,
  // and `after` 5 alone gives `?&after=5`. `after` is compared with `undefined`, so 0 is still
  // sent, while an empty cursor is left out.
  getActivitySignals: (token: string, after?: number, cursor?: string) =>
    call<ActivityAnswer>(
      'GET',
      `/footprints/activity?${cursor ? `cursor=${seg(cursor)}` : ''}${after === undefined ? '' : `&after=${after}`}`,
      token,
    ),
  /** Addresses for pictures, which are loaded with the authenticated headers. They send nothing themselves. */
  getFootprintImageUrl: (footprintId: string, index: number) =>
    `${getApiBaseUrl()}/footprints/${seg(footprintId)}/images/${index}`,
  // The version is rounded down and kept from going below zero: 2.9 gives `v=2` and -3 gives
  // `v=0`.
  getFootprintCoverUrl: (version: number) =>
    `${getApiBaseUrl()}/footprints/profile/cover?v=${Math.max(0, Math.floor(version))}`,
};
