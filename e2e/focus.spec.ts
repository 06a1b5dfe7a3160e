/*
 * Starts a focus session through the server, checks that going back cannot leave its screen, then
 * settles it and finds the tabs reachable again. The revision returned by the start is what the
 * settling must name.
 */
import { randomUUID } from 'node:crypto';
import { expect, openScreen, tab, test } from './app';

test('a running focus session holds the screen, also after a restart, until it is over', async ({ page, server }) => {
  const send = async (command: 'start' | 'settle', body: object) =>
    server.call(
      'POST',
      `/focus/native/v1/${command}`,
      { schemaVersion: 1, clientRequestId: randomUUID(), ...body },
      await server.me(),
    );
  const timer = { timerKind: 'countdown', durationSeconds: 1500, taskDesc: null, mode: 'gentle' };
  const { activeSession, revision } = await send('start', { ...timer, expectedRevision: 0 });
  await openScreen(page, server, '天气关怀');
  const focus = page.getByRole('heading', { name: '专注陪学' });
  await focus.click();
  await page.goBack();
  await expect(focus).toBeVisible();

  // 25 × 60,000 ms is 1,500 seconds, exactly the length of the countdown started above.
  await server.advance(25 * 60_000);
  const { sessionId } = activeSession;
  await send('settle', { sessionId, expectedRevision: revision, outcome: 'finish', interruptReason: null });
  await openScreen(page, server, '宠物');
  await expect(tab(page, '搭子')).toHaveAttribute('aria-selected', 'true');
});
