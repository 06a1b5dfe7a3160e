/*
 * Reads and configures footprint companions, syncs them, and posts or likes comments on a
 * footprint.
 */
import { call, seg } from '../call';

export const companions = {
  getFootprintCompanions: (token: string) => call('GET', '/footprints/companions', token),
  // Pages through a profile by offset; the default 0 starts at the beginning.
  getFootprintCompanionProfile: (token: string, companionId: string, offset = 0) =>
    call('GET', `/footprints/companions/${seg(companionId)}/profile?offset=${seg(offset)}`, token),
  updateFootprintCompanions: (token: string, settings: object) =>
    call('PUT', '/footprints/companions/settings', token, settings),
  // The caller makes the request id, so it decides whether a repeat carries the same one.
  syncFootprintCompanions: (token: string, clientRequestId: string) =>
    call('POST', '/footprints/companions/sync', token, { clientRequestId }),
  addFootprintCompanionComment: (token: string, footprintId: string, comment: object) =>
    call('POST', `/footprints/${seg(footprintId)}/companions/comments`, token, comment),
  // Sends the wanted state instead of a toggle, so `false` takes a like back.
  likeFootprintCompanionComment: (token: string, footprintId: string, commentId: string, liked: boolean) =>
    call('PUT', `/footprints/${seg(footprintId)}/companions/comments/${seg(commentId)}/like`, token, { liked }),
};
