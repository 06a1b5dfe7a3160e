/*
 * Turns what pages want read into speech requests, picks a voice and hands the request to that
 * voice's backend. Account methods first note the current stop count, then read the settings,
 * build a request and pass it to `dispatch`, which chooses the backend and lets
 * `dispatchToBackend` silence the other one and speak. A preview goes straight to the last step.
 * The stop counts, the active backend and the foreground mark are shared by all of this, so the
 * app must use a single instance. A stop count has to be noted before the first await, or a stop
 * during the wait goes unnoticed.
 */
import type { KeyValueStore } from '@/core/storage';
import { oneLine, takeUnits } from '@/core/text';
import { appState } from '@/native/appState';
import type { AppStateSource } from '@/native/appState.types';
import { keyValue } from '@/native/keyValue';
import { speech } from '@/native/speech';
import type { MipoSpeech } from '@/native/speech.types';
import { type SpeechBackendSelection, selectSpeechBackend, type VoicePackState } from './backendSelection';
import type { SpeechRemedy } from './remedies';
import {
  IDLE_SPEECH_SNAPSHOT,
  LISTEN_BACK_TITLE,
  NOTHING_TO_READ,
  playlistTitle,
  type SpeechBackend,
  type SpeechBackendId,
  type SpeechDiagnostics,
  type SpeechRequest,
  type SpeechResult,
  type SpeechSegment,
  type SpeechSnapshot,
} from './requests';
import { speechBackends } from './speechBackends';
import { readSpeechSettings, type SpeechSettings } from './speechSettings';
import { stopSpeech } from './stopSpeech';
import { AUDIOBOOK_SEGMENTS, extractSpeechSegments } from './studyText';
import { orElse, quietly } from './systemBackend';
import { offlineVoicePackManager } from './voicePacks/OfflineVoicePackManager';

/**
 * Limit for a single foreground text. Sequences and audiobooks are not cut by it.
 */
const FOREGROUND_LENGTH = 3800;

type UserId = string | null | undefined;
/** Whoever gives no language leaves it to the text. */
type Utterance = { text: string; language?: string | null };
/**
 * Null when nobody is signed in. Then the language follows the text, the rate is 1, the pause
 * between cards is 900, background playing is allowed and cards are not read automatically.
 */
type AccountSettings = SpeechSettings | null;

type SpeechPorts = {
  speech: MipoSpeech;
  /**
   * Called at each use rather than in the constructor, so creating the coordinator does not yet
   * ask for the backends.
   */
  backends(): Record<SpeechBackendId, SpeechBackend>;
  packs: { getPackState(): VoicePackState; refresh(): Promise<unknown> };
  store: KeyValueStore;
  appState: AppStateSource;
};

const refuse = (message: string): SpeechResult => ({ accepted: false, message });

/** The account's choice decides who reads English; a Chinese text stays Chinese unless all is read in Chinese. */
function accountLanguage(text: string, hint: string | null | undefined, settings: AccountSettings): string {
  // An empty hint counts as none. A text of ASCII and white space alone is taken for English: '5
  // mg' gives en-US, '5 毫克' gives zh-CN.
  const found = hint || (/^[\s\p{ASCII}]+$/u.test(text) ? 'en-US' : 'zh-CN');
  const chosen = settings?.language ?? 'auto';
  if (chosen === 'auto') return found;
  // With en-GB chosen, a text found to be en-US is read as en-GB and one found to be zh-CN stays
  // so. With zh-CN chosen, both are read as zh-CN.
  return found.startsWith('en') || chosen === 'zh-CN' ? chosen : found;
}

const voiceOf = (settings: AccountSettings) => ({
  rate: settings?.rate ?? 1,
  voiceName: settings?.voiceName ?? undefined,
});

/**
 * Reads aloud for the whole app, one thing at a time. Each request goes to the system's voice or to the offline one;
 * nothing is queued here. No operation refuses by failing: the answer has a sentence for the user.
 */
export class SpeechCoordinator {
  private installed = false;
  /**
   * Set by the last accepted request and cleared by a stop. It stays true when a reading comes to
   * its end by itself, so it means that foreground speech may be running.
   */
  private foregroundActive = false;
  /**
   * The backend that last accepted a request. Playback controls and `getState` go to it, and a
   * stop does not change it.
   */
  private activeBackend: SpeechBackendId = 'system';
  private offlineSupportedCache: boolean | null = null;
  /**
   * One promise shared by all requests, so those that arrive together wait for the same look at
   * the packs.
   */
  private packsRead: Promise<unknown> | null = null;
  /** How often each kind of reading was stopped. What was asked for before a stop must not begin after it. */
  private readonly stops = { foreground: 0, background: 0 };

  constructor(private readonly ports: SpeechPorts) {}

  /** Foreground speech ends when the app leaves the foreground, everything when the user signs out. */
  install() {
    // Requests come through here again and again; without this guard each would add another
    // subscription.
    if (this.installed) return;
    this.installed = true;
    stopSpeech.set(() => this.stopAll());
    this.ports.appState.subscribe((state) => {
      if (state === 'active') return;
      // Counted even while nothing is being read, because a request may still be waiting for its
      // settings or its voice. `stopForeground` may count once more, which does no harm: the check
      // only asks whether the number is still the same.
      this.stops.foreground += 1;
      if (this.foregroundActive) void this.stopForeground();
    });
  }

  readOfflineSupported(): Promise<boolean> {
    return this.offlineSupported();
  }

  /**
   * Whether the offline voice can work on this device at all, with or without a pack. The first
   * answer is kept for the life of the coordinator, and a failed probe counts as no.
   */
  async offlineSupported(): Promise<boolean> {
    if (this.offlineSupportedCache !== null) return this.offlineSupportedCache;
    const readiness = await this.ports
      .backends()
      .offline.probeReadiness()
      .catch(() => null);
    // Only a missing engine or an unfit device rules the voice out. A pack that is absent,
    // downloading or corrupt does not, since the selection must still be able to offer the
    // download.
    const impossible =
      !readiness ||
      (readiness.state === 'unavailable' &&
        (readiness.reason === 'backend_not_bundled' || readiness.reason === 'unsupported_device'));
    this.offlineSupportedCache = !impossible;
    return !impossible;
  }

  async readSelection(settings: AccountSettings): Promise<SpeechBackendSelection> {
    const { packs } = this.ports;
    const offlineSupported = await this.offlineSupported();
    if (offlineSupported) {
      // Nothing else looks for an installed pack after a start.
      this.packsRead ??= packs.refresh().catch(() => undefined);
      // This has to come before `getPackState`, or the first request after a start would take an
      // installed pack for absent. A failed look is not repeated.
      await this.packsRead;
    }
    // The diagnostics are read after the waits above, so the choice rests on the engine's state as
    // it is now.
    return selectSpeechBackend({
      systemDiagnostics: this.readDiagnostics(),
      offline: packs.getPackState(),
      preference: settings?.backendPreference ?? 'auto',
      offlineSupported,
    });
  }

  async readSelectionForAccount(userId: UserId): Promise<SpeechBackendSelection> {
    return this.readSelection(await this.settingsOf(userId));
  }

  /**
   * The default for `isWanted` is made at the moment of the call. A caller that has already
   * awaited something must pass a check made earlier, or a stop in between is lost.
   */
  async dispatch(
    request: SpeechRequest,
    settings: AccountSettings,
    emptyMessage: string,
    isWanted = this.untilStopped(request.background),
  ): Promise<SpeechResult> {
    this.install();
    // Comes before the choice of a voice, so a request without text leaves a running reading
    // undisturbed.
    if (request.segments.length === 0) return refuse(emptyMessage);
    const { backend, offerOfflineDownload } = await this.readSelection(settings);
    // The page that asked was left meanwhile. Nobody waits for a word about it.
    if (!isWanted()) return { accepted: true };
    if (backend !== 'none') return this.dispatchToBackend(request, backend);
    return refuse(
      offerOfflineDownload
        ? '这台手机的系统语音引擎起不来，可以下载珀珀语音包让它出声。'
        : '系统朗读服务暂不可用，请在系统设置中安装语音引擎。',
    );
  }

  async dispatchToBackend(request: SpeechRequest, target: SpeechBackendId): Promise<SpeechResult> {
    const backends = this.ports.backends();
    // On a change of voice the old one is stopped first, so that the two do not talk over each
    // other. If that fails, the new one speaks all the same.
    if (this.activeBackend !== target) await backends[this.activeBackend].stop().catch(() => undefined);
    const result = await backends[target].speak(request);
    // After a refusal the marks stay as they were, and the controls still reach the backend that
    // last accepted.
    if (result.accepted) {
      this.activeBackend = target;
      this.foregroundActive = !request.background;
    }
    return { ...result, backend: target };
  }

  /**
   * Each segment gets its own language, so one sequence can change between English and Chinese.
   * Blank segments are dropped, and if none is left `dispatch` refuses.
   */
  toUtterances(segments: readonly Utterance[], settings: AccountSettings): SpeechSegment[] {
    return segments
      .filter(({ text }) => text.trim() !== '')
      .map(({ text, language }) => ({ text, language: accountLanguage(text, language, settings) }));
  }

  /**
   * Takes the language as given, without the account's choice, and lets the voice be chosen as if
   * there were no preference.
   */
  async speakForeground(text: string, language = 'zh-CN', rate = 1, voiceName?: string | null): Promise<SpeechResult> {
    return this.dispatch(this.foregroundRequest(text, language, rate, voiceName), null, NOTHING_TO_READ);
  }

  /** Lets the user hear exactly this backend, whatever would be chosen. */
  async previewForegroundBackend(
    backend: SpeechBackendId,
    text: string,
    language = 'zh-CN',
    rate = 1,
    voiceName?: string | null,
  ): Promise<SpeechResult> {
    const request = this.foregroundRequest(text, language, rate, voiceName);
    // `dispatch` is skipped here, so the check for empty text and the installation have to be
    // repeated.
    if (request.segments.length === 0) return { ...refuse(NOTHING_TO_READ), backend };
    this.install();
    return this.dispatchToBackend(request, backend);
  }

  async speakForegroundForAccount(userId: UserId, text: string, language?: string | null): Promise<SpeechResult> {
    // Made before the settings are read. If the page closes during that read, the count goes from
    // 0 to 1, the check fails and `dispatch` returns without a sound.
    const isWanted = this.untilStopped(false);
    return this.readText(await this.settingsOf(userId), text, language, isWanted);
  }

  async autoReadCard(userId: UserId, text: string, language?: string | null): Promise<void> {
    const isWanted = this.untilStopped(false);
    const settings = await this.settingsOf(userId);
    // Without settings or without the wish nothing is read. The result is dropped as well, since
    // the user did not ask and needs no message.
    if (settings?.autoReadCards) await this.readText(settings, text, language, isWanted);
  }

  async speakForegroundSequenceForAccount(userId: UserId, segments: readonly Utterance[]): Promise<SpeechResult> {
    const isWanted = this.untilStopped(false);
    return this.readSequence(await this.settingsOf(userId), segments, isWanted);
  }

  async autoReadSequenceForAccount(userId: UserId, segments: readonly Utterance[]): Promise<void> {
    const isWanted = this.untilStopped(false);
    const settings = await this.settingsOf(userId);
    if (settings?.autoReadCards) await this.readSequence(settings, segments, isWanted);
  }

  async startListenBackForAccount(
    userId: UserId,
    title: string,
    segments: readonly Utterance[],
  ): Promise<SpeechResult> {
    // Uses the background count, so closing a page with `stopForeground` does not call off a
    // playlist that is about to begin.
    const isWanted = this.untilStopped(true);
    const settings = await this.settingsOf(userId);
    // Compared with false on purpose: without an account the value is undefined, and playing is
    // allowed.
    if (settings?.backgroundAudiobook === false) {
      return refuse('请先在「朗读设置」中开启后台听书，听背才能显示系统播放控制。');
    }
    // The spread comes first because it brings `background: false`, which the line after it has to
    // override.
    const request = {
      ...this.sequenceRequest(settings, segments),
      background: true,
      title: playlistTitle(title) || LISTEN_BACK_TITLE,
    };
    return this.dispatch(request, settings, '没有可听背的卡片内容。', isWanted);
  }

  /** A text is parted and freed of its marks; paragraphs are read as they are. */
  async startAudiobook(
    title: string,
    content: string | readonly string[],
    language = 'zh-CN',
    rate = 1,
    voiceName?: string | null,
    isWanted = this.untilStopped(true),
  ): Promise<SpeechResult> {
    const texts =
      typeof content === 'string'
        ? extractSpeechSegments(content)
        : content
            .map((paragraph) => paragraph.trim())
            .filter((paragraph) => paragraph !== '')
            .slice(0, AUDIOBOOK_SEGMENTS);
    const request: SpeechRequest = {
      segments: texts.map((text) => ({ text, language })),
      rate,
      pauseMs: 0,
      voiceName: voiceName ?? undefined,
      background: true,
      title: playlistTitle(title) || '珀珀听书',
    };
    // The null settings mean that an account's preferred backend does not count for audiobooks.
    // The system's voice reads them while it works.
    return this.dispatch(request, null, '这份内容没有可朗读的正文。', isWanted);
  }

  async startAudiobookForAccount(
    userId: UserId,
    title: string,
    content: string | readonly string[],
    language?: string | null,
  ): Promise<SpeechResult> {
    const isWanted = this.untilStopped(true);
    const settings = await this.settingsOf(userId);
    if (settings?.backgroundAudiobook === false) return refuse('请先在「朗读设置」中开启后台听书。');
    // A book gets one language for all its paragraphs. Joined, ['Dose', '剂量'] is no longer pure
    // ASCII, so without a hint it is zh-CN throughout.
    const whole = typeof content === 'string' ? content : content.join(' ');
    const { rate, voiceName } = voiceOf(settings);
    return this.startAudiobook(title, content, accountLanguage(whole, language, settings), rate, voiceName, isWanted);
  }

  getState(): SpeechSnapshot {
    const { speech: phone, backends } = this.ports;
    const ask = () => (this.activeBackend === 'offline' ? backends().offline.getState() : phone.getState());
    return orElse(ask, IDLE_SPEECH_SNAPSHOT);
  }

  /** Always of the system's engine. */
  readDiagnostics(): SpeechDiagnostics {
    return orElse<SpeechDiagnostics>(() => {
      const { errorCode, error, engineCount } = this.ports.speech.getState();
      return { errorCode, error, engineCount };
    }, {});
  }

  /** Whether it could be begun. The offline voice is offered by the page itself. */
  async applyRemedy(remedy: SpeechRemedy): Promise<boolean> {
    const phone = this.ports.speech;
    if (remedy === 'download_offline_pack') return false;
    return orElse(() => {
      if (remedy === 'open_speech_settings') return phone.openSpeechSettings().accepted;
      if (remedy === 'install_voice_data') return phone.installVoiceData().accepted;
      // Reached by whatever remedy is left, such as 'retry'. It silences the system's engine and
      // begins no new reading.
      phone.stopAll();
      return true;
    }, false);
  }

  async listSpeechEngines(): Promise<unknown[]> {
    return orElse(() => this.ports.speech.listEngines(), []);
  }

  listInstalledVoices() {
    return this.ports.backends().system.listVoices();
  }

  /** For pages that close. Playlists go on. */
  async stopForeground(): Promise<void> {
    // Raised before anything else and without waiting, so requests that are still choosing a voice
    // are dropped too.
    this.stops.foreground += 1;
    this.foregroundActive = false;
    quietly(() => this.ports.speech.stopForeground());
    if (this.activeBackend !== 'offline') return;
    const { offline } = this.ports.backends();
    // The offline backend has just one stop, which ends playlists as well. Its mode must be looked
    // at first, or closing a page would end an audiobook.
    if (offline.getState().mode !== 'audiobook') await offline.stop().catch(() => undefined);
  }

  async stopAll(): Promise<void> {
    // Both counts go up, so neither a card nor a playlist asked for earlier can begin afterwards.
    this.stops.foreground += 1;
    this.stops.background += 1;
    this.foregroundActive = false;
    quietly(() => this.ports.speech.stopAll());
    // Stopped whichever backend is the active one.
    await this.ports
      .backends()
      .offline.stop()
      .catch(() => undefined);
  }

  pauseAudiobook() {
    this.control('pause');
  }

  resumeAudiobook() {
    this.control('resume');
  }

  nextAudiobook() {
    this.control('next');
  }

  previousAudiobook() {
    this.control('previous');
  }

  control(what: 'pause' | 'resume' | 'next' | 'previous') {
    quietly(() => this.ports.backends()[this.activeBackend][what]());
  }

  private async settingsOf(userId: UserId): Promise<AccountSettings> {
    return userId ? readSpeechSettings(this.ports.store, userId) : null;
  }

  private untilStopped(background: boolean): () => boolean {
    const kind = background ? 'background' : 'foreground';
    // Counts only rise, so once a check has failed it stays failed. Taken at 2, it holds until the
    // next stop of the same kind makes it 3.
    const before = this.stops[kind];
    return () => this.stops[kind] === before;
  }

  private foregroundRequest(
    text: string,
    language: string,
    rate: number,
    voiceName: string | null | undefined,
  ): SpeechRequest {
    // Folded before it is cut, so line breaks and blank ends do not use up the limit. A blank text
    // becomes an empty list, which callers answer with a refusal.
    const folded = takeUnits(oneLine(text), FOREGROUND_LENGTH);
    const segments = folded === '' ? [] : [{ text: folded, language }];
    return { segments, rate, pauseMs: 0, voiceName: voiceName ?? undefined, background: false };
  }

  private readText(
    settings: AccountSettings,
    text: string,
    hint: string | null | undefined,
    isWanted: () => boolean,
  ): Promise<SpeechResult> {
    const { rate, voiceName } = voiceOf(settings);
    const request = this.foregroundRequest(text, accountLanguage(text, hint, settings), rate, voiceName);
    return this.dispatch(request, settings, NOTHING_TO_READ, isWanted);
  }

  private sequenceRequest(settings: AccountSettings, segments: readonly Utterance[]): SpeechRequest {
    // Describes foreground reading; `startListenBackForAccount` turns it into a playlist.
    return {
      segments: this.toUtterances(segments, settings),
      ...voiceOf(settings),
      pauseMs: settings?.playlistPauseMs ?? 900,
      background: false,
    };
  }

  private readSequence(settings: AccountSettings, segments: readonly Utterance[], isWanted: () => boolean) {
    return this.dispatch(this.sequenceRequest(settings, segments), settings, NOTHING_TO_READ, isWanted);
  }
}

/**
 * The one instance for the app. A second would have its own counts and active backend, and would
 * not notice what was stopped through this one.
 */
export const speechCoordinator = new SpeechCoordinator({
  speech,
  backends: speechBackends,
  packs: offlineVoicePackManager(),
  store: keyValue,
  appState,
});
