import { onTestFinished, vi } from 'vitest';
import { api } from '@/api';
import type { AppConfig } from '@/contracts/appConfig';
import { getAppConfig, loadAppConfig } from './appConfig';
import { loadByokProfile } from './byokRuntime';

async function adopt(config: AppConfig) {
  const answer = vi.spyOn(api, 'getAppConfig').mockResolvedValue(config);
  await loadAppConfig();
  answer.mockRestore();
}

/** For one test, says what the server has and allows, and whose own key is on the phone. */
export async function allowAi({ platform = false, ownKeys = false, account = null as string | null }) {
  const before = getAppConfig();
  onTestFinished(async () => {
    await adopt(before);
    await loadByokProfile(null);
  });
  const chatMode = platform ? 'model' : 'curated';
  await adopt({ ...before, liveAiDisabled: !platform, byokEnabled: ownKeys, chatMode });
  await loadByokProfile(account);
}
