/*
 * Reads the garden and its plants and posts a species selection. The plant list can be called
 * without options; cursor and limit then stay out of the address.
 */
import { call, query, whenSet } from '../call';

export const garden = {
  getMipoGardenRoot: (token: string) => call('GET', '/mipo-garden/native/v1', token),
  selectMipoGardenSpecies: (token: string, selection: object) =>
    call('POST', '/mipo-garden/native/v1/select', token, selection),
  getMipoGardenPlants: (token: string, { cursor, limit }: { cursor?: string; limit?: number } = {}) =>
    call('GET', `/mipo-garden/native/v1/plants${query({ cursor: whenSet(cursor), limit: whenSet(limit) })}`, token),
};
