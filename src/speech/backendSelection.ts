/*
 * Decides from the system's diagnostics, the state of the offline pack, the user's preference and
 * the abilities of the device which voice reads. It asks no engine and remembers nothing, so the
 * caller has to bring current facts. `reason` names the branch that was taken.
 */
import { isSystemSpeechBroken } from './remedies';
import type { SpeechBackendId, SpeechDiagnostics } from './requests';
import type { SpeechBackendPreference } from './speechSettings';

/** What there is of the offline voice on this device. */
export type VoicePackState =
  | { status: 'absent' }
  | { status: 'downloading'; packId: string; percent: number }
  | { status: 'installed'; packId: string; version: string }
  /** Files are missing. */
  | { status: 'corrupt'; packId: string };

export type SpeechBackendSelection = {
  /**
   * With 'none' nobody can read at the moment, and the coordinator answers with a sentence
   * instead.
   */
  backend: SpeechBackendId | 'none';
  /** The offline voice could be offered. */
  offerOfflineDownload: boolean;
  reason:
    | 'user_forced_offline'
    | 'user_forced_offline_unavailable'
    | 'user_forced_system'
    | 'system_healthy'
    | 'system_broken_offline_ready'
    | 'system_broken_offline_downloading'
    | 'system_broken_offline_missing'
    | 'system_broken_offline_unsupported';
};

type Circumstances = {
  systemDiagnostics: SpeechDiagnostics;
  offline: VoicePackState;
  preference: SpeechBackendPreference;
  offlineSupported: boolean;
};

/** Which voice reads. The user's wish comes first, then the system's voice as long as it works. */
export function selectSpeechBackend(now: Circumstances): SpeechBackendSelection {
  const { preference, offlineSupported } = now;
  const { status } = now.offline;
  // This and the next two need a supported device, so without support the download is not offered.
  const ready = offlineSupported && status === 'installed';
  const downloading = offlineSupported && status === 'downloading';
  // A corrupt pack counts as missing, because a new download is the remedy for both.
  const missing = offlineSupported && (status === 'absent' || status === 'corrupt');
  const system = isSystemSpeechBroken(now.systemDiagnostics) ? 'none' : 'system';
  const choose = (
    backend: SpeechBackendSelection['backend'],
    reason: SpeechBackendSelection['reason'],
    offerOfflineDownload = false,
  ) => ({ backend, offerOfflineDownload, reason });

  // Until the pack is ready the system's voice steps in if it works. The download is offered even
  // then, since the user asked for this voice.
  if (preference === 'offline') {
    return ready
      ? choose('offline', 'user_forced_offline')
      : choose(system, 'user_forced_offline_unavailable', missing);
  }
  // The wish for the system's voice is kept even when it is broken: an installed pack does not
  // step in, and the result is 'none'.
  if (preference === 'system') return choose(system, 'user_forced_system', system === 'none' && missing);
  // Past this line the system's voice is broken and the pack alone decides.
  if (system === 'system') return choose('system', 'system_healthy');
  if (ready) return choose('offline', 'system_broken_offline_ready');
  if (downloading) return choose('none', 'system_broken_offline_downloading');
  if (missing) return choose('none', 'system_broken_offline_missing', true);
  return choose('none', 'system_broken_offline_unsupported');
}
