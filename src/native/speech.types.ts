export type SpeechAnswer = {
  accepted: boolean;
  /** A sentence for the user when not accepted. */
  message?: string;
};

export type SpeechState = {
  mode: 'idle' | 'foreground' | 'audiobook';
  playing: boolean;
  index: number;
  count: number;
  errorCode?: string;
  error?: string;
  engineCount?: number;
};

export type SpeechVoice = { name: string; language: string; displayName: string; networkRequired: boolean };

type Later<T> = T | Promise<T>;

/**
 * A voice that reads. Texts and languages are parallel lists. A playlist goes on in the background while foreground
 * speech comes and goes. `Speaker` says whose voice it is.
 */
interface ReadingVoice<Speaker> {
  speak(text: string, language: string, rate: number, speaker: Speaker): Later<SpeechAnswer>;
  speakSequence(
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    speaker: Speaker,
  ): Later<SpeechAnswer>;
  startPlaylist(
    title: string,
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    speaker: Speaker,
  ): Later<SpeechAnswer>;
  stopForeground(): void;
  stopAll(): void;
  pauseAudiobook(): void;
  resumeAudiobook(): void;
  nextAudiobook(): void;
  previousAudiobook(): void;
  getState(): SpeechState;
  listVoices(): Promise<SpeechVoice[]>;
}

/** The system's voices, by name; an empty name means the usual one. */
export interface MipoSpeech extends ReadingVoice<string> {
  listEngines(): unknown[];
  openSpeechSettings(): { accepted: boolean };
  installVoiceData(): { accepted: boolean };
}

export type OfflineVoicePack = {
  packId: string;
  /** Plain path or address of the pack's folder; the file names are relative to it. */
  modelDir: string;
  modelFile: string;
  lexiconFile: string;
  tokensFile: string;
  dictDir?: string;
  ruleFsts: string[];
};

/** The voices of a downloaded pack, by number. */
export interface MipoOfflineTts extends ReadingVoice<number> {
  isSupported(): boolean;
  /** Must refuse an archive with absolute paths, `..` or links: nothing may land outside the destination. */
  unpackArchive(archivePath: string, destinationDir: string): Promise<{ ok: boolean; message?: string }>;
  loadedPackId(): string | null;
  load(pack: OfflineVoicePack): Promise<{ loaded: boolean; message?: string }>;
  unload(): void;
}
