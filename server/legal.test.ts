/*
 * Fetches the legal texts from a test server, expecting four documents, then asks again with the
 * ETag from the first answer and expects status 304 with an empty body.
 */
import { expect, test } from 'vitest';
import { parseLegalDocumentsResponse } from '@/legal/format';
import { startTestServer } from './testing';

test('the legal texts are sent once and confirmed after that', async () => {
  const server = await startTestServer();
  const { body, headers } = await server.call('GET', '/legal/documents');
  expect(parseLegalDocumentsResponse(body).documents).toHaveLength(4);
  const again = await fetch(`${server.url}/legal/documents`, {
    headers: { 'If-None-Match': headers.get('etag') ?? '' },
  });
  expect([again.status, await again.text()]).toEqual([304, '']);
  await server.close();
});
