import { expect, it } from 'vitest';
import type { AppConfig } from '@/contracts/appConfig';
import { createAppConfigStore } from './appConfig';

const live: AppConfig = { liveAiDisabled: false, byokEnabled: true, chatMode: 'model', chatInputEnabled: true };

it('is careful until the server has answered, and keeps its last answer while it is silent', async () => {
  const answers = [null, live, null];
  let asked = 0;
  const store = createAppConfigStore(async () => {
    const answer = answers[asked++];
    if (!answer) throw new Error('no answer');
    return answer;
  });
  await Promise.all([store.load(), store.load()]);
  expect(asked).toBe(1);
  expect(store.get()).toMatchObject({ initialLoadReady: true, config: { liveAiDisabled: true, byokEnabled: false } });
  await store.load();
  await store.load();
  expect(store.get().config).toBe(live);
});
