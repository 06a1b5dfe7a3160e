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
 * The system's reading voice. Texts and languages are parallel lists; an empty voice name means the usual voice. A
 * playlist goes on in the background while foreground speech comes and goes.
 */
export interface MipoSpeech {
  speak(text: string, language: string, rate: number, voiceName: string): Later<SpeechAnswer>;
  speakSequence(
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    voiceName: string,
  ): Later<SpeechAnswer>;
  startPlaylist(
    title: string,
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    voiceName: string,
  ): Later<SpeechAnswer>;
  stopForeground(): void;
  stopAll(): void;
  pauseAudiobook(): void;
  resumeAudiobook(): void;
  nextAudiobook(): void;
  previousAudiobook(): void;
  getState(): SpeechState;
  listVoices(): Promise<SpeechVoice[]>;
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

/** The reading voice of a downloaded pack. As `MipoSpeech`, with the number of a speaker in place of the voice's name. */
export interface MipoOfflineTts {
  isSupported(): boolean;
  unpackArchive(archivePath: string, destinationDir: string): Promise<{ ok: boolean; message?: string }>;
  loadedPackId(): string | null;
  load(pack: OfflineVoicePack): Promise<{ loaded: boolean; message?: string }>;
  unload(): void;
  speak(text: string, language: string, rate: number, speakerId: number): Later<SpeechAnswer>;
  speakSequence(
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    speakerId: number,
  ): Later<SpeechAnswer>;
  startPlaylist(
    title: string,
    texts: string[],
    languages: string[],
    rate: number,
    pauseMs: number,
    speakerId: number,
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
