/*
 * Starts a small HTTP server in a worker, sends it requests first by `fetch` and then through
 * `createRequest`, and prints the median time and the change in heap for both. All of it runs on
 * import. The worker keeps the server's work off the measuring thread and its objects out of
 * `heapUsed`, which covers the current thread alone.
 */
import { performance } from 'node:perf_hooks';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { Worker } from 'node:worker_threads';
import { createRequest } from '@/api/pipeline';

// What the app's road to the server costs on top of a bare `fetch`: time per request, and memory that stays afterwards.

const REQUESTS = 10_000;

const SERVER = `
  const { createServer } = require('node:http');
  const answer = JSON.stringify({ notes: Array.from({ length: 20 }, (_, id) => ({ id, title: '肝硬化的并发症' })) });
  const server = createServer((request, response) => {
    response.writeHead(200, { 'Content-Type': 'application/json', 'X-Request-Id': 'req-bench' }).end(answer);
  });
  server.listen(0, '127.0.0.1', () => require('node:worker_threads').parentPort.postMessage(server.address().port));
`;

// The flag has to be set before the new context is made, since `gc` exists only in contexts
// created after it.
setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

async function heapKb(): Promise<number> {
  // What hangs on closed connections and on signals is let go in several rounds.
  for (let round = 0; round < 5; round++) {
    collectGarbage();
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  return process.memoryUsage().heapUsed / 1024;
}

async function measure(send: (path: string) => Promise<unknown>, count = REQUESTS) {
  const before = await heapKb();
  const times = new Float64Array(count);
  for (let each = 0; each < count; each++) {
    const startedAt = performance.now();
    await send(`/notes/${each}`);
    times[each] = performance.now() - startedAt;
  }
  // A typed array sorts by number without a comparer; of 10000 times this takes the one at index
  // 5000.
  const medianMs = times.sort()[count >> 1];
  return { medianMs, grownKb: (await heapKb()) - before };
}

const server = new Worker(SERVER, { eval: true });
/**
 * Port 0 lets the system choose a free port, which the worker sends back as its one message.
 */
const port = await new Promise<number>((resolve) => server.once('message', resolve));
const url = `http://127.0.0.1:${port}`;
const baseUrls = { current: () => url, toTry: () => [url], adopt: async () => {} };
const request = createRequest({ baseUrls, appVersion: 'bench' });

const bare = async (path: string) => (await fetch(url + path)).json();
const viaApi = (path: string) => request('GET', path, 'token');

// These results are dropped: the rounds let compilation and connections settle, so that whichever
// way is measured first does not bear that cost.
for (const warmUp of [bare, viaApi]) await measure(warmUp, 2_000);
const without = await measure(bare);
const withApi = await measure(viaApi);
await server.terminate();

const line = (name: string, { medianMs, grownKb }: typeof without) =>
  `${name.padEnd(24)} median ${medianMs.toFixed(3)} ms   heap ${grownKb >= 0 ? '+' : ''}${grownKb.toFixed(0)} KB`;
console.log(`${REQUESTS} requests to a local server, one after another`);
console.log(line('bare fetch', without));
console.log(line('through the API client', withApi));
console.log(`The client adds ${(withApi.medianMs - without.medianMs).toFixed(3)} ms per request.`);
