import { offlineTts, speech } from '@/native/speech';
import type { VoicePackState } from './backendSelection';
import { createOfflineSpeechBackend, type OfflineSpeechBackend } from './offlineBackend';
import type { SpeechBackend } from './requests';
import { createSystemSpeechBackend } from './systemBackend';

/** The installed voices. There are none yet: no pack can be had. */
export const voicePacks = {
  getPackState: (): VoicePackState => ({ status: 'absent' }),
  modelDirPath: (_packId: string): string | null => null,
  refresh: async () => undefined,
};

let registry: { system: SpeechBackend; offline: OfflineSpeechBackend } | null = null;

/** The two ways to read aloud, the same two on every call. */
export function speechBackends() {
  registry ??= {
    system: createSystemSpeechBackend(speech),
    offline: createOfflineSpeechBackend(offlineTts, voicePacks),
  };
  return registry;
}
