/*
 * Runs the real coordinator and the real backends against a fake phone whose engine calls end up
 * as lines of text in one log. Each test builds its own fake with `phone()`, asks the coordinator
 * for something, and compares the drained log with the calls expected, so both the choice of voice
 * and the order of calls are checked. The fake's fields are read at the moment of a call, which
 * lets a test break an engine or change a pack halfway through. Settings are written for the
 * account 'lin'; a null account has none.
 */
import { expect, it } from 'vitest';
import { createEmitter } from '@/core/signals';
import { createMemoryStore } from '@/core/storage';
import type { AppStateValue } from '@/native/appState.types';
import type { MipoOfflineTts, MipoSpeech, SpeechState } from '@/native/speech.types';
import type { VoicePackState } from './backendSelection';
import { createOfflineSpeechBackend } from './offlineBackend';
import { SpeechCoordinator } from './SpeechCoordinator';
import { type SpeechSettings, updateSpeechSettings } from './speechSettings';
import { stopSpeech } from './stopSpeech';
import { createSystemSpeechBackend } from './systemBackend';

const IDLE: SpeechState = { mode: 'idle', playing: false, index: 0, count: 0 };
/**
 * These members must answer that they accepted. The coordinator makes a backend the active one
 * only after an accepted reading, so without this the pause and resume lines would go to the wrong
 * engine.
 */
const READING = ['speak', 'speakSequence', 'startPlaylist'];
const MODEL: VoicePackState = { status: 'installed', packId: 'zh-en-melo', version: '1' };

/** A phone whose engines only take notes: "system speak 你好 zh-CN 1". */
function phone({ pack = MODEL, offline = true }: { pack?: VoicePackState; offline?: boolean } = {}) {
  // Both engines write to the same log, so the order between them can be checked, such as one
  // being stopped before the other speaks.
  const log: string[] = [];
  const state: SpeechState = { ...IDLE };
  // With an offline engine the pack starts out unfound and appears only after `refresh`. Without
  // one, `found` is true from the beginning.
  const phone = { state, pack, load: { loaded: true } as { loaded: boolean; message?: string }, found: !offline };
  const engine = (name: string, own: object) =>
    new Proxy(own, {
      // A member given in `own` wins and leaves no line of its own accord; any other name becomes
      // a function that notes its call.
      get: (target, member: string) =>
        Reflect.get(target, member) ??
        ((...args: unknown[]) => {
          // Joining turns undefined into nothing and a list into a comma-separated one. A missing
          // voice name at the end therefore leaves just a space, which `trimEnd` removes.
          log.push([name, member, ...args].join(' ').trimEnd());
          return READING.includes(member) ? { accepted: true } : undefined;
        }),
    });
  const speech = engine('system', { getState: () => phone.state }) as MipoSpeech;
  let loaded: string | null = null;
  const voices = engine('offline', {
    isSupported: () => true,
    // Reports an audiobook whatever was begun, so `stopForeground` on the coordinator would leave
    // this engine alone.
    getState: () => ({ ...IDLE, mode: 'audiobook' }),
    loadedPackId: () => loaded,
    unload: () => {
      loaded = null;
    },
    // Notes a bare 'load' and keeps the pack's id only on success, so a later reading of the same
    // pack skips loading.
    load: async ({ packId }: { packId: string }) => {
      log.push('load');
      if (phone.load.loaded) loaded = packId;
      return phone.load;
    },
  }) as MipoOfflineTts;
  const packs = {
    // Known only once somebody has looked for it.
    getPackState: () => (phone.found ? phone.pack : ({ status: 'absent' } as const)),
    modelDirPath: () => '/packs',
    refresh: async () => {
      phone.found = true;
    },
  };
  // A null engine stands for a build without the offline voice, and the probe then answers
  // `backend_not_bundled`.
  const backends = {
    system: createSystemSpeechBackend(speech),
    offline: createOfflineSpeechBackend(offline ? voices : null, packs),
  };
  const front = createEmitter<AppStateValue>();
  const store = createMemoryStore();
  const coordinator = new SpeechCoordinator({
    speech,
    packs,
    store,
    backends: () => backends,
    appState: { current: () => 'active', subscribe: front.subscribe },
  });
  return {
    phone,
    coordinator,
    offline: backends.offline,
    leaveApp: () => front.emit('background'),
    set: (change: Partial<SpeechSettings>) => updateSpeechSettings(store, 'lin', change),
    /** What happened since the last look. */
    seen: () => log.splice(0),
  };
}

it('reads a text in the language and voice of the account', async () => {
  const { coordinator, set, seen } = phone();
  // The line break is folded to a space and the ends are trimmed. Without an account the rate is 1
  // and no voice is named.
  expect(await coordinator.speakForegroundForAccount(null, ' 你\n好 ')).toEqual({ accepted: true, backend: 'system' });
  expect(seen()).toEqual(['system stopForeground', 'system speak 你 好 zh-CN 1']);

  // Reads one English and one Chinese text plus a blank one, which has to be dropped, and returns
  // the last engine call.
  const languages = async (language: SpeechSettings['language'], hint?: string) => {
    await set({ language, rate: 0.9, voiceName: 'v' });
    const texts = ['dose', '剂量'].map((text) => ({ text, language: hint }));
    await coordinator.speakForegroundSequenceForAccount('lin', [...texts, { text: ' ' }]);
    return seen().pop();
  };
  // Without a hint the text decides: 'dose' is pure ASCII and gets en-US, '剂量' gets zh-CN.
  expect(await languages('auto')).toBe('system speakSequence dose,剂量 en-US,zh-CN 0.9 900 v');
  // A hint beats the look of the text, so even '剂量' is read as en-US.
  expect(await languages('auto', 'en-US')).toContain(' en-US,en-US ');
  // The account's English replaces en-US for 'dose', while the Chinese text stays Chinese.
  // Choosing zh-CN, as below, takes both.
  expect(await languages('en-GB')).toContain(' en-GB,zh-CN ');
  expect(await languages('zh-CN')).toContain(' zh-CN,zh-CN ');

  await coordinator.speakForeground('字'.repeat(5000));
  // The sample line has an empty text between its two spaces, so the difference is the text
  // itself: of 5000 characters 900 reach the engine, fewer than the 3800 the coordinator lets
  // through.
  expect(seen().pop()).toHaveLength('system speak  zh-CN 1'.length + 900);
  expect(await coordinator.speakForeground(' \n')).toEqual({ accepted: false, message: '没有可朗读的文字。' });
  expect(seen()).toEqual([]);
});

it('reads cards by itself only for who wants it, and plays in the background only where that is allowed', async () => {
  const { coordinator, set, seen } = phone();
  await coordinator.autoReadCard('lin', '卡片');
  // An account that chose nothing and a missing account both get no automatic reading.
  await coordinator.autoReadSequenceForAccount(null, [{ text: '卡片' }]);
  expect(seen()).toEqual([]);
  await set({ autoReadCards: true, backgroundAudiobook: false });
  await coordinator.autoReadCard('lin', '卡片');
  expect(seen()).toContain('system speak 卡片 zh-CN 1');
  const refused = await coordinator.startListenBackForAccount('lin', '', [{ text: '卡片' }]);
  expect(refused.message).toContain('听背才能显示系统播放控制');
  expect(await coordinator.startAudiobookForAccount('lin', '', '书')).toMatchObject({ accepted: false });
  expect(seen()).toEqual([]);
  // The refusal needs an explicit false in the settings. A null account has no settings and may
  // play.
  await coordinator.startListenBackForAccount(null, ' ', [{ text: '卡片' }]);
  await coordinator.startAudiobookForAccount(null, '笔记', '# 一。\n\n二。');
  // The blank title is replaced by the standard one. Cards have a pause of 900 between them, the
  // two paragraphs of the book 0.
  expect(seen()).toEqual([
    'system startPlaylist 珀珀陪你听背 卡片 zh-CN 1 900',
    'system startPlaylist 笔记 一。,二。 zh-CN,zh-CN 1 0',
  ]);
});

it('ends foreground speech with the app, keeps playlists, and ends all with the session', async () => {
  const { coordinator, leaveApp, seen } = phone({ offline: false });
  await coordinator.speakForeground('一');
  seen();
  leaveApp();
  expect(seen()).toEqual(['system stopForeground']);
  // An accepted playlist clears the mark for foreground speech, so leaving the app sends no stop.
  await coordinator.startAudiobook('', ['一']);
  seen();
  leaveApp();
  expect(seen()).toEqual([]);
  // The first request installed the coordinator, which put its `stopAll` behind this hook. The
  // null offline engine adds no line.
  await stopSpeech.call();
  expect(seen()).toEqual(['system stopAll']);
});

it('begins nothing that was stopped before its voice was chosen', async () => {
  const { coordinator, seen } = phone();
  // Neither call is awaited, so both are still waiting for their settings when the stop comes. It
  // outdates the card's check, while the book is counted separately and still begins.
  const card = coordinator.speakForegroundForAccount('lin', '卡片');
  const book = coordinator.startAudiobookForAccount('lin', '书', '正文');
  await coordinator.stopForeground();
  await Promise.all([card, book]);
  expect(seen()).toEqual(['system stopForeground', 'system startPlaylist 书 正文 zh-CN 1 0']);
});

it('finds an installed voice by itself after a start, and takes over from it in order', async () => {
  const { coordinator, phone: device, set, seen } = phone();
  await set({ backendPreference: 'offline' });
  expect(await coordinator.speakForegroundForAccount('lin', '卡片')).toEqual({ accepted: true, backend: 'offline' });
  // The last 0 is the speaker. The system's voice is stopped before the model is loaded, because
  // the active backend changes.
  expect(seen()).toEqual(['system stopAll', 'load', 'offline stopForeground', 'offline speak 卡片 zh-CN 1 0']);
  coordinator.pauseAudiobook();
  // An audiobook is chosen for by itself, so the system's voice reads it while it works.
  await coordinator.startAudiobookForAccount('lin', '书', '正文');
  // The controls follow the last accepted backend, which by now is the system's.
  coordinator.resumeAudiobook();
  expect(seen()).toEqual([
    'offline pauseAudiobook',
    'offline stopAll',
    'system startPlaylist 书 正文 zh-CN 1 0',
    'system resumeAudiobook',
  ]);
  device.state = { ...IDLE, errorCode: 'engine_init_failed' };
  await coordinator.startAudiobook('书', '正文');
  // No 'load' appears: stopping the offline voice left its model loaded. The numbers are rate 1,
  // pause 0 and speaker 0.
  expect(seen()).toEqual(['system stopAll', 'offline startPlaylist 书 正文 zh-CN 1 0 0']);
});

it('tries a voice that would not load again only after a new download', async () => {
  const { coordinator, phone: device, offline, seen } = phone();
  // A preview skips the choice of a voice and with it the `refresh`, so the pack has to be known
  // beforehand.
  device.found = true;
  device.load = { loaded: false, message: '内存不够' };
  const preview = async () => (await coordinator.previewForegroundBackend('offline', '试听')).message;
  expect(await preview()).toBe('内存不够');
  // The failed load is remembered, so the second try is refused on readiness alone and the engine
  // is not asked again.
  expect(await preview()).toContain('重新下载');
  expect(seen().filter((step) => step === 'load')).toHaveLength(1);
  device.load = { loaded: true };
  offline.packReplaced();
  expect(await preview()).toBeUndefined();
});

it('says why it is silent', async () => {
  const broken = { ...IDLE, errorCode: 'no_engine_installed' };
  const withOffer = phone({ pack: { status: 'absent' } });
  withOffer.phone.state = broken;
  expect((await withOffer.coordinator.speakForeground('一')).message).toContain('可以下载珀珀语音包');
  // The pack counts as installed here, but without an engine there is nothing to offer, so the
  // advice is about the system settings.
  const without = phone({ offline: false });
  without.phone.state = broken;
  expect((await without.coordinator.speakForeground('一')).message).toContain('请在系统设置中安装语音引擎');
  expect(await without.coordinator.previewForegroundBackend('offline', '一')).toEqual({
    accepted: false,
    message: '当前版本还没有内置离线语音引擎。',
    backend: 'offline',
  });
  expect(await without.coordinator.applyRemedy('download_offline_pack')).toBe(false);
  expect(await without.coordinator.applyRemedy('retry')).toBe(true);
});
