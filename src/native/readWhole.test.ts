/*
 * Checks that the announced length is compared with the bytes received, and that an answer without
 * one is accepted.
 */
import { expect, test } from 'vitest';
import { readWhole } from './readWhole.ts';

const answer = (text: string, headers: HeadersInit = {}) => new Response(text, { headers });

test('an answer that broke off is not taken for a whole one', async () => {
  // Each character takes three bytes in UTF-8, so 6 arrive where 12 were announced.
  await expect(readWhole(answer('四字', { 'Content-Length': '12' }))).rejects.toThrow();
  expect(await readWhole(answer('四字', { 'Content-Length': '6' }))).toHaveLength(6);
  expect(await readWhole(answer('四字'))).toHaveLength(6);
});
