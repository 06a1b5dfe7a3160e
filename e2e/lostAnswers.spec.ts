/*
 * Plays a save whose answer gets lost on the way back, with a server restart before the second
 * try. The slot carries the pending plan from one call of save to the next, and the fixed
 * clientRequestId marks both sends as one request, so the server must end up with a single plan.
 */
import { createRequest } from '@/api/pipeline';
import { createPendingSlot, executePendingWrite } from '@/core/pendingWrite';
import { createMemoryStore } from '@/core/storage';
import { expect, test } from './app';

test('a write whose answer was lost is sent again and counts once, whatever happened to the server', async ({
  server,
}) => {
  const { token } = await server.signUp();
  const url = server.address;
  let lineBreaks = true;
  const request = createRequest({
    baseUrls: { current: () => url, toTry: () => [url], adopt: async () => {} },
    appVersion: 'journey',
    async fetch(...sent) {
      const answer = await fetch(...sent);
      // Thrown only after the real answer has come in, so the server has handled the request
      // although the client sees a failure.
      if (lineBreaks) throw new TypeError('connection lost');
      return answer;
    },
  });
  const slot = createPendingSlot<{ description: string; clientRequestId: string }, number>({
    store: createMemoryStore(),
    key: 'plan',
    decode: JSON.parse,
  });
  const save = () =>
    executePendingWrite({
      slot,
      request: { description: '读一章生理', clientRequestId: 'plan-1' },
      send: (plan) => request<unknown[]>('POST', '/tasks', token, plan),
      receiptOf: (plans) => plans.length,
    });

  await expect(save()).rejects.toThrow('暂时无法连接服务器');
  await server.kill();
  await server.start();
  lineBreaks = false;
  await save();
  expect(await request('GET', '/tasks', token)).toMatchObject([{ description: '读一章生理' }]);
  // An empty slot means that nothing is left to be sent again.
  expect(await slot.load()).toBeNull();
});
