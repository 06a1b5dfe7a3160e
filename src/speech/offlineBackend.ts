/*
 * Makes the offline engine usable as a speech backend. A request first passes the readiness check,
 * then the pack's model is loaded if it is not already, and then the engine gets the texts as a
 * playlist, a single text or a sequence. Failures come back as sentences for the user. A load that
 * failed is remembered and blocks further tries with that pack until `packReplaced` is called, so
 * whoever installs a new download has to call it.
 */
import type { MipoOfflineTts } from '@/native/speech.types';
import type { VoicePackState } from './backendSelection';
import {
  IDLE_SPEECH_SNAPSHOT,
  LISTEN_BACK_TITLE,
  NOTHING_TO_READ,
  normalizeSpeechRequest,
  type SpeechBackend,
  type SpeechReadiness,
  type SpeechRequest,
  type SpeechResult,
} from './requests';
import { orElse, quietly } from './systemBackend';
import { DEFAULT_VOICE_PACK_ID, findVoicePackPreset, voicePackModelLayout } from './voicePacks/presets';

export type InstalledVoicePacks = {
  getPackState(): VoicePackState;
  /** The folder of an installed pack. */
  modelDirPath(packId: string): string | null;
};

export type OfflineSpeechBackend = SpeechBackend & {
  /** A pack was downloaded: the next reading loads it, whatever was loaded, or failed to, before. */
  packReplaced(): void;
};

/** Frees the memory of a loaded voice. */
export const releaseOfflineSpeechModel = (phone: MipoOfflineTts | null) => quietly(() => phone?.unload());

export const offlineVoicePackPitch = ({
  displayName,
  downloadBytes,
}: {
  displayName: string;
  /**
   * Shown in whole units of 1024 × 1024 bytes: 163577856 bytes become 156MB.
   */
  downloadBytes: number;
}) => ({
  title: '让珀珀用自己的声音读',
  message: `这台手机的系统语音引擎起不来。可以下载「${displayName}」，约 ${Math.round(downloadBytes / 1024 / 1024)}MB，下载完直接就能读，不用重装 App，也不用去系统设置改任何东西。建议连着 Wi-Fi 下载；不下载也不影响看卡片和释义。`,
  actionLabel: '下载珀珀语音包',
});

const refuse = (message: string): SpeechResult => ({ accepted: false, message });

function messageForUnready(readiness: SpeechReadiness): string {
  if (readiness.state === 'downloading') return '珀珀语音包还在下载，下载完就能读了。';
  if (readiness.state === 'needs_download') return '还没有下载珀珀语音包。';
  const reason = readiness.state === 'unavailable' ? readiness.reason : null;
  if (reason === 'backend_not_bundled') return '当前版本还没有内置离线语音引擎。';
  if (reason === 'unsupported_device') return '这台设备暂时用不了离线语音引擎。';
  // Also the answer for a complete pack whose model would not load, as `readiness` gives both the
  // same reason.
  if (reason === 'pack_corrupt') return '已下载的语音包不完整，请到「管理语音包」里重新下载。';
  return '离线语音引擎暂时不可用。';
}

/** Reads with an installed voice pack, on the phone itself. `phone` is null in a build without the engine. */
export function createOfflineSpeechBackend(
  phone: MipoOfflineTts | null,
  packs: InstalledVoicePacks,
): OfflineSpeechBackend {
  // Keeps a pack that failed from being loaded again at each request. It holds one pack; another
  // id is not held back.
  let failedLoad: { packId: string; detail: string } | null = null;

  // The order matters: the engine and the device come before the pack, so nobody is told to
  // download a voice that cannot run here.
  function readiness(): SpeechReadiness {
    if (!phone) return { state: 'unavailable', reason: 'backend_not_bundled' };
    if (!orElse(() => phone.isSupported(), false)) return { state: 'unavailable', reason: 'unsupported_device' };
    const pack = packs.getPackState();
    if (pack.status === 'downloading') return { state: 'downloading', packId: pack.packId, percent: pack.percent };
    if (pack.status === 'corrupt') return { state: 'unavailable', reason: 'pack_corrupt' };
    if (pack.status === 'absent') {
      const downloadBytes = findVoicePackPreset(DEFAULT_VOICE_PACK_ID)?.approxDownloadBytes ?? 0;
      return { state: 'needs_download', packId: DEFAULT_VOICE_PACK_ID, downloadBytes };
    }
    // Without a failure the left side is undefined and differs from the id, so the pack is ready.
    if (failedLoad?.packId !== pack.packId) return { state: 'ready' };
    const { detail } = failedLoad;
    return { state: 'unavailable', reason: 'pack_corrupt', ...(detail && { detail }) };
  }

  /** Null once the pack's model is loaded, else why it is not. */
  async function ensureLoaded(engine: MipoOfflineTts, packId: string): Promise<string | null> {
    const layout = voicePackModelLayout(packId);
    if (!layout) return '这个安装包不认识已下载的语音包，请更新 App 后重试。';
    try {
      // The model stays loaded between readings, so a second request with the same pack ends here.
      if (engine.loadedPackId() === packId) return null;
    } catch {
      return '离线语音引擎没能启动。';
    }
    const modelDir = packs.modelDirPath(packId);
    if (!modelDir) return '找不到已下载的语音包文件，请到「管理语音包」里重新下载。';
    // The speaker is taken out because it is given with each reading, not with the load. The rest
    // describes the files to the engine.
    const { defaultSpeakerId: _, ruleFsts, ...files } = layout;
    const broken = '离线语音包加载失败，建议删掉重新下载。';
    try {
      const { loaded, message = '' } = await engine.load({ packId, modelDir, ...files, ruleFsts: [...ruleFsts] });
      // A successful load also wipes out an earlier failure.
      failedLoad = loaded ? null : { packId, detail: message };
      return loaded ? null : message || broken;
    } catch (error) {
      // A load that throws blocks the pack just like one that is refused. The error's own words
      // are kept as detail, while the user gets the general sentence.
      failedLoad = { packId, detail: error instanceof Error ? error.message : '' };
      return broken;
    }
  }

  async function read(engine: MipoOfflineTts, request: SpeechRequest, speaker: number): Promise<SpeechResult> {
    const { segments, rate, pauseMs, background, title } = request;
    const texts = segments.map(({ text }) => text);
    const languages = segments.map(({ language }) => language);
    try {
      if (background) {
        return await engine.startPlaylist(title ?? LISTEN_BACK_TITLE, texts, languages, rate, pauseMs, speaker);
      }
      // Ends the foreground reading in progress before the new one begins. Starting a playlist
      // does not make this call.
      engine.stopForeground();
      return texts.length === 1
        ? await engine.speak(texts[0], languages[0], rate, speaker)
        : await engine.speakSequence(texts, languages, rate, pauseMs, speaker);
    } catch {
      return refuse('离线朗读这次没能开始。');
    }
  }

  return {
    id: 'offline',
    displayName: '珀珀离线语音',
    supportsBackgroundPlayback: true,
    probeReadiness: async () => readiness(),
    async speak(asked) {
      const now = readiness();
      const pack = packs.getPackState();
      // The pack's status is checked again beside the readiness because only this tells the
      // compiler that `packId` exists.
      if (!phone || now.state !== 'ready' || pack.status !== 'installed') return refuse(messageForUnready(now));
      const request = normalizeSpeechRequest(asked);
      if (request.segments.length === 0) return refuse(NOTHING_TO_READ);
      // The model is loaded at the first reading rather than at the start of the app, and after
      // the empty check, so a blank request does not cost a load.
      const problem = await ensureLoaded(phone, pack.packId);
      if (problem) return refuse(problem);
      return read(phone, request, voicePackModelLayout(pack.packId)?.defaultSpeakerId ?? 0);
    },
    // Ends playlists too, which is why the coordinator looks at the mode before it stops
    // foreground speech.
    stop: async () => quietly(() => phone?.stopAll()),
    pause: () => quietly(() => phone?.pauseAudiobook()),
    resume: () => quietly(() => phone?.resumeAudiobook()),
    next: () => quietly(() => phone?.nextAudiobook()),
    previous: () => quietly(() => phone?.previousAudiobook()),
    // A missing engine gives undefined and a failing one falls back to it; both are shown as idle.
    getState: () => orElse(() => phone?.getState(), undefined) ?? IDLE_SPEECH_SNAPSHOT,
    async listVoices() {
      if (!phone || readiness().state !== 'ready') return [];
      try {
        // Voices that need the network are left out, since this backend reads on the phone itself.
        return (await phone.listVoices()).filter(({ networkRequired }) => !networkRequired);
      } catch {
        return [];
      }
    },
    packReplaced() {
      // Both steps are needed. Clearing the failure makes the pack ready again, and unloading
      // keeps `ensureLoaded` from going on with the old model when the new pack has the same id.
      failedLoad = null;
      releaseOfflineSpeechModel(phone);
    },
  };
}
