import { voiceFor } from '@/core/voices';
import type { MipoOfflineTts, MipoSpeech, SpeechAnswer, SpeechState } from './speech.types';

export type * from './speech.types';

type Reading = {
  mode: 'foreground' | 'audiobook';
  texts: string[];
  languages: string[];
  rate: number;
  pauseMs: number;
  voiceName: string;
  index: number;
  playing: boolean;
};

const NO_VOICE = '这个浏览器没有可用的本机朗读声音。';
const NOT_READ = '浏览器这次没能读出声音，请再试一次。';
const VOICES_WAIT_MS = 1500;
const FAILURE_KNOWN_MS = 1500;

let reading: Reading | null = null;
/** A playlist that foreground speech has interrupted: it stays, paused. */
let playlist: Reading | null = null;
/** Counts what was begun, so that the end of a cancelled utterance moves nothing on. */
let turn = 0;
let voicesMissing = false;
/** The engine has just given up. Whoever follows the reading learns of it; it does not stand in the way of the next. */
let failed = false;

const engine = () => globalThis.speechSynthesis as SpeechSynthesis | undefined;

/** Only voices that read on this device: what is read aloud must not leave it. */
const localVoices = () =>
  engine()
    ?.getVoices()
    .filter((voice) => voice.localService) ?? [];

/** Browsers know their voices only some time after the start of a page. */
async function loadedVoices(): Promise<SpeechSynthesisVoice[]> {
  const synthesis = engine();
  if (synthesis && synthesis.getVoices().length === 0) {
    await new Promise<void>((resolve) => {
      setTimeout(resolve, VOICES_WAIT_MS);
      synthesis.addEventListener('voiceschanged', () => resolve(), { once: true });
    });
  }
  const voices = localVoices();
  voicesMissing = voices.length === 0;
  return voices;
}

function silence() {
  turn += 1;
  engine()?.cancel();
}

function read(current: Reading) {
  silence();
  const mine = turn;
  reading = current;
  current.playing = true;
  const utterance = new SpeechSynthesisUtterance(current.texts[current.index]);
  utterance.lang = current.languages[current.index] ?? 'zh-CN';
  utterance.rate = current.rate;
  utterance.voice = voiceFor(localVoices(), current.voiceName, utterance.lang) ?? null;
  const next = () => {
    if (mine !== turn) return;
    if (current.index + 1 < current.texts.length) {
      current.index += 1;
      setTimeout(() => mine === turn && read(current), current.pauseMs);
      return;
    }
    reading = null;
    if (current.mode === 'audiobook') playlist = null;
  };
  utterance.onend = next;
  utterance.onerror = (event) => {
    if (mine !== turn) return;
    if (event.error === 'canceled' || event.error === 'interrupted') return next();
    failed = true;
    setTimeout(() => {
      failed = false;
    }, FAILURE_KNOWN_MS);
    current.playing = false;
    reading = null;
  };
  engine()?.speak(utterance);
}

async function begin(wanted: Omit<Reading, 'index' | 'playing'>): Promise<SpeechAnswer> {
  const before = turn;
  const voices = await loadedVoices();
  if (voices.length === 0) return { accepted: false, message: NO_VOICE };
  // Stopped again while the voices were loading.
  if (before !== turn) return { accepted: true };
  if (playlist) playlist.playing = false;
  const current: Reading = { ...wanted, index: 0, playing: true };
  if (current.mode === 'audiobook') playlist = current;
  read(current);
  return { accepted: true };
}

function stopForeground() {
  // Also what still waits for its voices must not begin.
  if (reading?.mode === 'audiobook') return;
  silence();
  reading = null;
}

function moveTo(step: number) {
  if (!playlist) return;
  playlist.index = Math.min(Math.max(playlist.index + step, 0), playlist.texts.length - 1);
  read(playlist);
}

function getState(): SpeechState {
  const current = reading ?? playlist;
  const state: SpeechState = current
    ? { mode: current.mode, playing: current.playing, index: current.index, count: current.texts.length }
    : { mode: 'idle', playing: false, index: 0, count: 0 };
  // They may have come after all.
  const missing = !engine() || (voicesMissing && localVoices().length === 0);
  if (missing) return { ...state, errorCode: 'no_engine_installed', error: NO_VOICE, engineCount: 0 };
  return failed ? { ...state, error: NOT_READ } : state;
}

export const speech: MipoSpeech = {
  speak: (text, language, rate, voiceName) =>
    begin({ mode: 'foreground', texts: [text], languages: [language], rate, pauseMs: 0, voiceName }),
  speakSequence: (texts, languages, rate, pauseMs, voiceName) =>
    begin({ mode: 'foreground', texts, languages, rate, pauseMs, voiceName }),
  startPlaylist: (_title, texts, languages, rate, pauseMs, voiceName) =>
    begin({ mode: 'audiobook', texts, languages, rate, pauseMs, voiceName }),
  stopForeground,
  stopAll() {
    silence();
    reading = null;
    playlist = null;
  },
  pauseAudiobook() {
    if (!playlist?.playing || reading !== playlist) return;
    silence();
    playlist.playing = false;
  },
  // The interrupted text starts over: browsers lose their place in a paused one.
  resumeAudiobook: () => {
    if (playlist && !playlist.playing) read(playlist);
  },
  nextAudiobook: () => moveTo(1),
  previousAudiobook: () => moveTo(-1),
  getState,
  listVoices: async () =>
    (await loadedVoices()).map((voice) => ({
      name: voice.name,
      language: voice.lang,
      displayName: voice.name,
      networkRequired: false,
    })),
  listEngines: () => (getState().engineCount === 0 ? [] : [{ name: 'browser' }]),
  openSpeechSettings: () => ({ accepted: false }),
  installVoiceData: () => ({ accepted: false }),
};

/** Null in a build without the module. */
export const offlineTts: MipoOfflineTts | null = null;
