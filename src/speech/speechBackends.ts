/*
 * Builds the system's and the offline backend on the first call and keeps both for the life of the
 * module. As they are created once, the pack manager gets one subscription from here.
 */
import { offlineTts, speech } from '@/native/speech';
import { createOfflineSpeechBackend, type OfflineSpeechBackend } from './offlineBackend';
import type { SpeechBackend } from './requests';
import { createSystemSpeechBackend } from './systemBackend';
import { offlineVoicePackManager } from './voicePacks/OfflineVoicePackManager';

let registry: { system: SpeechBackend; offline: OfflineSpeechBackend } | null = null;

function createOffline(): OfflineSpeechBackend {
  const packs = offlineVoicePackManager();
  const offline = createOfflineSpeechBackend(offlineTts, packs);
  let downloading = false;
  // Only a step from 'downloading' to 'installed' reports a replaced pack. An 'installed' that
  // follows any other status does not.
  packs.subscribe(({ state: { status } }) => {
    if (downloading && status === 'installed') offline.packReplaced();
    downloading = status === 'downloading';
  });
  return offline;
}

/** The two ways to read aloud, the same two on every call. */
export function speechBackends() {
  registry ??= { system: createSystemSpeechBackend(speech), offline: createOffline() };
  return registry;
}
