import type { AccountData } from '@/core/account';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord, takeUnits } from '@/core/text';

const LANGUAGES = ['auto', 'zh-CN', 'en-US', 'en-GB'] as const;
const RATES = [0.75, 0.8, 0.9, 1, 1.15] as const;
const PAUSES = [450, 900] as const;
const PREFERENCES = ['auto', 'system', 'offline'] as const;
const VOICE_NAME_LENGTH = 180;

export type SpeechBackendPreference = (typeof PREFERENCES)[number];

export type SpeechSettings = {
  /** Decides whose voice reads English; Chinese stays Chinese. */
  language: (typeof LANGUAGES)[number];
  /** One of the system's voices. Null leaves the choice to the engine. */
  voiceName: string | null;
  rate: (typeof RATES)[number];
  /** Between the items of a sequence. */
  playlistPauseMs: (typeof PAUSES)[number];
  /** Reads a card when it is turned. */
  autoReadCards: boolean;
  /** Playlists may go on while the app is not in front. */
  backgroundAudiobook: boolean;
  backendPreference: SpeechBackendPreference;
};

export const DEFAULT_SPEECH_SETTINGS: SpeechSettings = {
  language: 'auto',
  voiceName: null,
  rate: 1,
  playlistPauseMs: 900,
  autoReadCards: false,
  backgroundAudiobook: true,
  backendPreference: 'auto',
};

const keyOf = (userId: string) => `@norvane/mipo-speech/settings/v1/${encodeURIComponent(userId)}`;

/** Signing out leaves them for the next time. */
export const speechSettingsData: AccountData = { name: 'speech settings', keys: (accountId) => [keyOf(accountId)] };

const oneOf = <T>(values: readonly T[], value: unknown, fallback: T) =>
  values.find((known) => known === value) ?? fallback;

/** Field by field: one that cannot be read falls back alone. */
function decode(json: unknown): SpeechSettings | null {
  if (!isRecord(json)) return null;
  const defaults = DEFAULT_SPEECH_SETTINGS;
  const voiceName = typeof json.voiceName === 'string' ? takeUnits(json.voiceName.trim(), VOICE_NAME_LENGTH) : '';
  return {
    language: oneOf(LANGUAGES, json.language, defaults.language),
    voiceName: voiceName || null,
    rate: oneOf(RATES, json.rate, defaults.rate),
    playlistPauseMs: oneOf(PAUSES, json.playlistPauseMs, defaults.playlistPauseMs),
    autoReadCards: json.autoReadCards === true,
    backgroundAudiobook: json.backgroundAudiobook !== false,
    backendPreference: oneOf(PREFERENCES, json.backendPreference, defaults.backendPreference),
  };
}

const settingsIn = (store: KeyValueStore, userId: string) => createStoredValue(store)({ key: keyOf(userId), decode });

export const readSpeechSettings = async (store: KeyValueStore, userId: string) =>
  (await settingsIn(store, userId).read()) ?? DEFAULT_SPEECH_SETTINGS;

export const writeSpeechSettings = (store: KeyValueStore, userId: string, settings: SpeechSettings) =>
  settingsIn(store, userId).write(settings);

/** Changes single fields. Two places that change different ones at once keep both changes. */
export async function updateSpeechSettings(store: KeyValueStore, userId: string, change: Partial<SpeechSettings>) {
  const kept = await settingsIn(store, userId).update((held) => ({ ...DEFAULT_SPEECH_SETTINGS, ...held, ...change }));
  return kept ?? DEFAULT_SPEECH_SETTINGS;
}

export async function clearSpeechSettings(store: KeyValueStore, userId: string | null | undefined) {
  if (userId) await settingsIn(store, userId).remove();
}
