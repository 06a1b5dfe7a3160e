/*
 * Runs the companion routes and the safety feedback route over a real test server, as a signed-up
 * user. A new server and account are made before each test and closed after it, so records from
 * one test do not reach the next.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { DEFAULT_COMPANION_ACTION_GROUPS } from '@/contracts/companionActions';
import { startTestServer } from '../testing';

let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
beforeEach(async () => {
  server = await startTestServer();
  ({ token } = await server.signUp());
});
afterEach(() => server.close());
const respond = (action: string, variant: number) =>
  server.call('POST', '/companion/respond', { action, variant }, token);

it('has something whole to say to every tap, and something new each time', async () => {
  const { groups } = (await server.call('GET', '/companion/actions', undefined, token)).body;
  expect(groups).toEqual(DEFAULT_COMPANION_ACTION_GROUPS);
  for (const { id } of DEFAULT_COMPANION_ACTION_GROUPS.flatMap(({ actions }) => actions)) {
    const replies = [];
    // Asked one after the other, so the four variants are compared within the same state of the
    // user's records.
    for (const variant of [0, 1, 2, 3]) replies.push((await respond(id, variant)).body.reply);
    // The id stands in the compared list so that a failure names its action. A set of 4 means no
    // reply repeats, and the pattern catches placeholders left unfilled.
    expect([id, new Set(replies).size, replies.join('')]).toEqual([id, 4, expect.not.stringMatching(/[{}]|undefined/)]);
  }
  expect((await respond('plan_check', 1_000_000)).status).toBe(200);
  // Every plain object inherits a property called constructor, so a careless lookup by name would
  // find something here.
  expect((await respond('constructor', 0)).status).toBe(404);
});

it('speaks of the user’s own records once there are some', async () => {
  await server.call('POST', '/tasks', { description: '背药理第三章' }, token);
  expect((await respond('plan_check', 0)).body.reply).toContain('「背药理第三章」');
});

it('counts whether an answer helped once, and not for whom', async () => {
  const feedback = {
    feedbackId: '3f2b8c1e-0d4a-4b6f-9a1c-5e7d2f8b0c3a',
    surface: 'chat',
    reason: 'medication_or_dose',
    outcome: 'hard_block',
    helpful: true,
  };
  const send = (body: object) => server.call('POST', '/medical-safety/feedback', body, token);
  // Sent twice under one id, both succeed, yet only one row may be there at the end.
  expect([(await send(feedback)).status, (await send(feedback)).status]).toEqual([200, 200]);
  expect((await send({ ...feedback, userId: 'u' })).status).toBe(400);
  const rows = server.db.prepare('SELECT * FROM medical_safety_feedback').all() as object[];
  expect(rows.map((row) => Object.keys(row))).toEqual([
    ['feedback_id', 'surface', 'reason', 'outcome', 'helpful', 'day'],
  ]);
});
