import { execFileSync } from 'node:child_process';
import { defineConfig } from '@playwright/test';

function chromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of ['chromium', 'chromium-browser', 'google-chrome']) {
    try {
      return execFileSync('which', [name], { encoding: 'utf8' }).trim();
    } catch {
      // Not this one.
    }
  }
  return undefined;
}

export default defineConfig({
  testDir: 'e2e',
  // Builds and tests run beside the journeys, so a busy machine may take its time.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  // Each journey starts a server of its own, so they can run side by side.
  fullyParallel: true,
  workers: 4,
  // What fails once is tried again, and leaves a trace then.
  retries: 1,
  reporter: [['list'], ['json', { outputFile: '.cache/journeys.json' }]],
  outputDir: 'test-results',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    trace: 'on-first-retry',
    launchOptions: { executablePath: chromium() },
  },
});
