/*
 * Posts a query to generate a drug card, with `noFallback` set.
 */
import { call } from '../call';

export const drugCards = {
  generateDrugCard: (token: string, query: string) =>
    call('POST', '/drug-cards/generate', token, { query }, { noFallback: true }),
};
