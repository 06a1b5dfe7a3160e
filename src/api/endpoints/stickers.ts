/*
 * Reads the footprint sticker collection and the contributions, and creates or withdraws a
 * contribution. Withdrawing is a POST to a path below the contribution, not a DELETE. None of the
 * answers has a declared type.
 */
import { call, seg } from '../call';

export const stickers = {
  getFootprintStickerCollection: (token: string) => call('GET', '/footprints/stickers/collection', token),
  getFootprintStickerContributions: (token: string) => call('GET', '/footprints/stickers/contributions', token),
  createFootprintStickerContribution: (token: string, contribution: object) =>
    call('POST', '/footprints/stickers/contributions', token, contribution),
  withdrawFootprintStickerContribution: (token: string, contributionId: string) =>
    call('POST', `/footprints/stickers/contributions/${seg(contributionId)}/withdraw`, token, {}),
};
