import { oneLine, takeUnits } from '@/core/text';
import type { SpeechAnswer, SpeechState, SpeechVoice } from '@/native/speech.types';

export type SpeechSegment = { text: string; language: string };

export type SpeechRequest = {
  segments: SpeechSegment[];
  /** 1 is normal. */
  rate: number;
  /** Between two segments. */
  pauseMs: number;
  /** One of the system's voices; without it the engine chooses. */
  voiceName?: string;
  /** A playlist that goes on in the background, under the system's media controls. */
  background: boolean;
  /** Shown with the media controls. */
  title?: string;
};

export type SpeechBackendId = 'system' | 'offline';
export type SpeechResult = SpeechAnswer & { backend?: SpeechBackendId };
export type SpeechSnapshot = SpeechState;
/** What the system's engine says about itself. */
export type SpeechDiagnostics = Pick<SpeechSnapshot, 'errorCode' | 'error' | 'engineCount'>;

export const IDLE_SPEECH_SNAPSHOT: SpeechSnapshot = { mode: 'idle', playing: false, index: 0, count: 0 };
export const NOTHING_TO_READ = '没有可朗读的文字。';
export const LISTEN_BACK_TITLE = '珀珀陪你听背';

export type SpeechReadiness =
  | { state: 'ready' }
  | { state: 'unavailable'; reason: SpeechProblem; detail?: string }
  | { state: 'downloading'; packId: string; percent: number }
  | { state: 'needs_download'; packId: string; downloadBytes: number };

export type SpeechProblem =
  | 'no_engine_installed'
  | 'engine_init_failed'
  | 'language_unavailable'
  | 'unknown'
  | 'backend_not_bundled'
  | 'unsupported_device'
  | 'pack_corrupt';

/** One way to read aloud. None of its operations fails: a refusal is an answer. */
export interface SpeechBackend {
  id: SpeechBackendId;
  displayName: string;
  supportsBackgroundPlayback: boolean;
  probeReadiness(): Promise<SpeechReadiness>;
  speak(request: SpeechRequest): Promise<SpeechResult>;
  /** Stops everything, playlists too. */
  stop(): Promise<void>;
  pause(): void;
  resume(): void;
  next(): void;
  previous(): void;
  getState(): SpeechSnapshot;
  /** Those that read without a network. */
  listVoices(): Promise<SpeechVoice[]>;
}

export const SEGMENT_LENGTH = 900;
const REQUEST_SEGMENTS = 80;
const TITLE_LENGTH = 80;

export const clampSpeechRate = (rate: number) => (Number.isFinite(rate) ? Math.min(1.5, Math.max(0.6, rate)) : 1);

export const clampSpeechPauseMs = (pauseMs: number) =>
  Number.isFinite(pauseMs) ? Math.min(2000, Math.max(0, Math.round(pauseMs))) : 0;

export const playlistTitle = (title: string | undefined) => takeUnits((title ?? '').trim(), TITLE_LENGTH);

/** What an engine may be given of a request. */
export function normalizeSpeechRequest(request: SpeechRequest): SpeechRequest {
  return {
    ...request,
    segments: request.segments
      .map(({ text, language }) => ({ text: takeUnits(oneLine(text), SEGMENT_LENGTH), language: language || 'zh-CN' }))
      .filter(({ text }) => text !== '')
      .slice(0, REQUEST_SEGMENTS),
    rate: clampSpeechRate(request.rate),
    pauseMs: clampSpeechPauseMs(request.pauseMs),
    title: playlistTitle(request.title) || undefined,
  };
}
