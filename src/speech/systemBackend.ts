/*
 * Wraps the native speech port as a backend whose refusals are answers, not errors. A request is
 * normalized first, then goes to the port as a playlist, a single text or a sequence. State and
 * readiness are asked of the port on each call, so the backend keeps none of its own.
 */
import type { MipoSpeech } from '@/native/speech.types';
import { systemSpeechFailure } from './remedies';
import {
  IDLE_SPEECH_SNAPSHOT,
  LISTEN_BACK_TITLE,
  NOTHING_TO_READ,
  normalizeSpeechRequest,
  type SpeechBackend,
  type SpeechReadiness,
  type SpeechSnapshot,
} from './requests';

/** The answer of an engine that may be missing or broken. */
export function orElse<T>(ask: () => T, fallback: T): T {
  // Catches only what is thrown during the call. A promise that rejects later passes through,
  // which is why speak and listVoices await inside their own try.
  try {
    return ask();
  } catch {
    return fallback;
  }
}

/** A command whose failure nobody needs to know of. */
export const quietly = (command: () => void) => orElse(command, undefined);

export type SystemSpeechPort = Omit<MipoSpeech, 'listEngines' | 'openSpeechSettings' | 'installVoiceData'>;

const NAMED_PROBLEMS = ['no_engine_installed', 'engine_init_failed', 'language_unavailable'] as const;

function readinessOf(state: SpeechSnapshot): SpeechReadiness {
  const { code, text } = systemSpeechFailure(state);
  // Without a code or text the engine counts as ready, whatever its engine count says.
  if (!code && !text) return { state: 'ready' };
  // A code outside the list becomes 'unknown'. The count of zero then outranks either, in the same
  // order as in planSpeechAvailability.
  const named = NAMED_PROBLEMS.find((problem) => problem === code) ?? 'unknown';
  const reason = state.engineCount === 0 ? 'no_engine_installed' : named;
  // An empty text spreads to nothing, so the field detail is absent rather than empty.
  return { state: 'unavailable', reason, ...(text && { detail: text }) };
}

/** Reads with the phone's own engine. */
export function createSystemSpeechBackend(port: SystemSpeechPort): SpeechBackend {
  return {
    id: 'system',
    displayName: '系统语音引擎',
    supportsBackgroundPlayback: true,
    // A port that throws when asked for its state is reported as not bundled, apart from the
    // failures an engine reports itself.
    probeReadiness: async () =>
      orElse(() => readinessOf(port.getState()), { state: 'unavailable', reason: 'backend_not_bundled' }),
    async speak(request) {
      const { segments, rate, pauseMs, voiceName = '', background, title } = normalizeSpeechRequest(request);
      // Blank segments are gone by now. The answer comes before the port is touched, so a request
      // without words interrupts nothing.
      if (segments.length === 0) return { accepted: false, message: NOTHING_TO_READ };
      const texts = segments.map(({ text }) => text);
      const languages = segments.map(({ language }) => language);
      try {
        if (background) {
          // The await keeps a rejected start inside this try, where it becomes a refusal. A blank
          // title is already undefined here, so ?? is enough to bring in the default.
          return await port.startPlaylist(title ?? LISTEN_BACK_TITLE, texts, languages, rate, pauseMs, voiceName);
        }
        // Comes before the new text is handed over, and only for reading that is not a playlist.
        port.stopForeground();
        return texts.length === 1
          ? await port.speak(texts[0], languages[0], rate, voiceName)
          : await port.speakSequence(texts, languages, rate, pauseMs, voiceName);
      } catch {
        return { accepted: false, message: '系统朗读服务暂不可用，请在系统设置中安装语音引擎。' };
      }
    },
    stop: async () => quietly(() => port.stopAll()),
    pause: () => quietly(() => port.pauseAudiobook()),
    resume: () => quietly(() => port.resumeAudiobook()),
    next: () => quietly(() => port.nextAudiobook()),
    previous: () => quietly(() => port.previousAudiobook()),
    getState: () => orElse(() => port.getState(), IDLE_SPEECH_SNAPSHOT),
    async listVoices() {
      try {
        // Drops voices that need a network, as the interface promises. A listing that fails gives
        // an empty list.
        return (await port.listVoices()).filter(({ networkRequired }) => !networkRequired);
      } catch {
        return [];
      }
    },
  };
}
