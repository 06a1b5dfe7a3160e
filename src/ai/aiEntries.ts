import {
  type AiEngineChoice,
  type AiEntryKey,
  type AiEntryResolution,
  type AiEntryRuntime,
  resolveAiEntry,
} from '@/contracts/aiEntryAvailability';
import type { AppConfig } from '@/contracts/appConfig';
import { getAppConfig, useAppConfig } from './appConfig';
import type { ByokProfile } from './byokKeyStore';
import { getAiEngineChoice, getByokProfile, useByokProfile } from './byokRuntime';

const runtimeOf = (
  { liveAiDisabled, byokEnabled }: AppConfig,
  profile: ByokProfile | null,
  preferredEngine: AiEngineChoice,
): AiEntryRuntime => ({
  platformAiAvailable: !liveAiDisabled,
  byokAllowed: byokEnabled,
  byokConfigured: profile !== null,
  byokCapabilities: profile?.capabilities ?? [],
  byokProviderId: profile?.providerId ?? null,
  byokModelId: profile?.modelId ?? null,
  preferredEngine,
});

export const getAiEntryRuntime = () => runtimeOf(getAppConfig(), getByokProfile(), getAiEngineChoice());

/** For an action that starts now; what a page shows comes from `useAiEntry`. */
export const getAiEntry = (entry: AiEntryKey): AiEntryResolution => resolveAiEntry(entry, getAiEntryRuntime());

export function useAiEntry(entry: AiEntryKey): AiEntryResolution {
  const { profile, engineChoice } = useByokProfile();
  return resolveAiEntry(entry, runtimeOf(useAppConfig(), profile, engineChoice));
}
