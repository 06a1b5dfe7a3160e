/*
 * Runs loads against a two-value clock, so that the limits of 50 ms and 60 seconds can be tested
 * without waiting.
 */
import { expect, it } from 'vitest';
import { getModuleLoadTimingsText, measureModuleLoad } from './moduleLoads';

async function load(module: number, ms: number, fail = false) {
  const times = [0, ms];
  await measureModuleLoad(
    module,
    async () => {
      if (fail) throw new Error('broken');
    },
    () => times.shift() ?? 0,
  ).catch(() => undefined);
}

it('keeps the last sixteen slow loads, failed ones included', async () => {
  await load(1, 49);
  expect(getModuleLoadTimingsText()).toBe('');
  await load(2, 75_000, true);
  expect(getModuleLoadTimingsText()).toMatch(/module=2 ms=60000 failed=true$/u);
  // Modules 2 to 18 are 17 slow loads; module 2 drops out, leaving a heading and 16 lines.
  for (let module = 3; module < 19; module++) await load(module, 50);
  const lines = getModuleLoadTimingsText().split('\n');
  expect(lines).toHaveLength(17);
  expect(lines[1]).toContain('module=3 ');
});
