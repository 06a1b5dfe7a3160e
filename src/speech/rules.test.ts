/*
 * Pins down the rules by which reading aloud is set up: how stored settings are decoded and
 * changed, how a request is cut to size, which backend is chosen and which remedies are offered.
 * Settings run against a store in memory, and the other cases call functions with plain values, so
 * no engine is needed.
 */
import { expect, it } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { selectSpeechBackend, type VoicePackState } from './backendSelection';
import { planSpeechAvailability, withOfflineDownloadOffer } from './remedies';
import { normalizeSpeechRequest, type SpeechRequest } from './requests';
import {
  clearSpeechSettings,
  DEFAULT_SPEECH_SETTINGS,
  readSpeechSettings,
  updateSpeechSettings,
} from './speechSettings';

/**
 * Written out rather than built, so that a changed key, which would leave stored settings unfound,
 * fails here. The account 'a/b c' is encoded: its slash becomes %2F and its blank %20.
 */
const KEY = '@norvane/mipo-speech/settings/v1/a%2Fb%20c';

it('reads stored settings field by field', async () => {
  const read = (text: string) => readSpeechSettings(createMemoryStore({ [KEY]: text }), 'a/b c');
  // Empty text, broken JSON and values that are no settings record all lead to the defaults
  // instead of an error.
  for (const nothing of ['', 'no json', '[]', 'null', '{}'])
    expect(await read(nothing)).toEqual(DEFAULT_SPEECH_SETTINGS);
  // Every value here is wrong in its own way. A rate of 1.5 is fine for a request but is not one
  // of the rates a user can choose, and the text 'true' is not the boolean.
  const odd = { language: 'fr', voiceName: '  ', rate: 1.5, playlistPauseMs: 300, autoReadCards: 'true' };
  expect(await read(JSON.stringify(odd))).toEqual(DEFAULT_SPEECH_SETTINGS);
  const kept = { language: 'en-GB', rate: 0.8, playlistPauseMs: 450, autoReadCards: true, backgroundAudiobook: false };
  // The leading blank goes before the name is cut, so 180 letters remain and not 179.
  expect(
    await read(JSON.stringify({ ...kept, voiceName: ` ${'v'.repeat(200)}`, backendPreference: 'offline' })),
  ).toEqual({ ...kept, voiceName: 'v'.repeat(180), backendPreference: 'offline' });
});

it('keeps two changes that are made at once, each for its own account', async () => {
  const store = createMemoryStore();
  // Both changes start before either is awaited. If each wrote back a whole record it had read
  // earlier, the later write would undo the other's field.
  await Promise.all([
    updateSpeechSettings(store, '甲', { rate: 1.15 }),
    updateSpeechSettings(store, '甲', { backendPreference: 'offline' }),
  ]);
  expect(await readSpeechSettings(store, '甲')).toMatchObject({ rate: 1.15, backendPreference: 'offline' });
  expect(await readSpeechSettings(store, '乙')).toEqual(DEFAULT_SPEECH_SETTINGS);
  // Without an account nothing is removed. The one key left is that of 甲, since reading for 乙
  // stored nothing.
  await clearSpeechSettings(store, null);
  expect(await store.keys()).toHaveLength(1);
});

it('gives an engine only what it can take', () => {
  // 92 segments go in. The blank second one is dropped before the limit is applied, so 80 of the
  // remaining 91 are kept.
  const request: SpeechRequest = {
    segments: [
      { text: ' 一\n 二 ', language: '' },
      { text: ' \n', language: 'en-US' },
    ].concat(Array.from({ length: 90 }, () => ({ text: '字'.repeat(1000), language: 'en-GB' }))),
    rate: 3,
    pauseMs: 450.6,
    background: true,
    title: '  ',
  };
  const { segments, ...rest } = normalizeSpeechRequest(request);
  expect(rest).toEqual({ rate: 1.5, pauseMs: 451, background: true, title: undefined });
  expect(segments).toHaveLength(80);
  expect(segments[0]).toEqual({ text: '一 二', language: 'zh-CN' });
  // This is the first of the long segments, moved up by the dropped one, and its 1000 characters
  // are cut to 900.
  expect(segments[1].text).toHaveLength(900);
  // Numbers that are not finite take the default and not the nearest bound: an infinite pause
  // becomes 0, not 2000.
  const numbers = { ...request, rate: Number.NaN, pauseMs: Number.POSITIVE_INFINITY };
  expect(normalizeSpeechRequest(numbers)).toMatchObject({ rate: 1, pauseMs: 0 });
});

const installed: VoicePackState = { status: 'installed', packId: 'p', version: '1' };
const downloading: VoicePackState = { status: 'downloading', packId: 'p', percent: 42 };
const absent: VoicePackState = { status: 'absent' };
const corrupt: VoicePackState = { status: 'corrupt', packId: 'p' };

// The columns are the preference, the offline pack, the system's condition, the expected backend
// and whether a download is offered. A corrupt pack is offered again while the system reads in its
// place; one that is downloading is not offered.
it.each([
  ['offline', installed, 'works', 'offline', false],
  ['offline', corrupt, 'works', 'system', true],
  ['offline', downloading, 'broken', 'none', false],
  ['system', installed, 'works', 'system', false],
  ['system', absent, 'broken', 'none', true],
  ['auto', installed, 'works', 'system', false],
  ['auto', installed, 'broken', 'offline', false],
  ['auto', downloading, 'broken', 'none', false],
  ['auto', absent, 'broken', 'none', true],
] as const)(
  'preferring %s with %j while the system %s: %s, offer %s',
  (preference, offline, system, backend, offer) => {
    // The code of one blank stands for a working engine, so the choice must trim it as the
    // remedies do.
    const systemDiagnostics = system === 'works' ? { errorCode: ' ' } : { errorCode: 'engine_init_failed' };
    const choice = selectSpeechBackend({ preference, offline, systemDiagnostics, offlineSupported: true });
    expect(choice).toMatchObject({ backend, offerOfflineDownload: offer });
    // Where no offline voice can run, there is only the system's, and nothing to offer.
    const without = selectSpeechBackend({ preference, offline, systemDiagnostics, offlineSupported: false });
    expect(without).toMatchObject({ backend: system === 'works' ? 'system' : 'none', offerOfflineDownload: false });
  },
);

it('offers what helps against each failure, the offline voice first', () => {
  const plan = (errorCode: string, more = {}) => planSpeechAvailability({ errorCode, ...more });
  expect(plan(' ')).toEqual({ blocked: false, title: '', message: '', actions: [] });
  // No engine at all outweighs the reported code, so the title is not the one about missing
  // language data.
  expect(plan('language_unavailable', { engineCount: 0 }).title).toBe('珀珀还不能出声');
  expect(plan('odd').message).toBe('朗读服务这次没能启动。');
  expect(plan('odd', { error: ' 引擎忙 ' }).message).toBe('引擎忙');
  const offered = withOfflineDownloadOffer(plan('language_unavailable'), true);
  expect(offered.actions).toEqual(['download_offline_pack', 'install_voice_data', 'open_speech_settings', 'retry']);
  // Compares identity: a plan that already has the offer comes back as the same object.
  expect(withOfflineDownloadOffer(offered, true)).toBe(offered);
  expect(withOfflineDownloadOffer(plan(''), true).actions).toEqual([]);
});
