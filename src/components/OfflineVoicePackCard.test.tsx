/*
 * Runs the card's face and hook against a real OfflineVoicePackManager, with the downloader,
 * installation, manifest and network replaced by fakes. Each test makes its own device, starts a
 * download through the buttons and then decides how it ends. The installed flag and the pending
 * resolver are shared inside the device, so the manager sees the effect of a finished or removed
 * pack.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { LOCAL_ART_HOST } from '@/assetDelivery/assetHosts';
import { sha256Hex } from '@/core/sha256';
import { keyValue } from '@/native/keyValue';
import { lin, renderInSession } from '@/screens/testScreen';
import { readSpeechSettings } from '@/speech/speechSettings';
import { OfflineVoicePackManager } from '@/speech/voicePacks/OfflineVoicePackManager';
import { DEFAULT_VOICE_PACK_ID as packId } from '@/speech/voicePacks/presets';
import type { VoicePackDownloader, VoicePackDownloadResult } from '@/speech/voicePacks/VoicePackDownloader';
import { VoicePackCardFace } from './OfflineVoicePackCard';
import { useVoicePackCard, type VoicePackCardEvents } from './useVoicePackCard';

/** A device whose downloads end when the test says so. */
function device() {
  let installed = false;
  // Does nothing until a download starts, so finish or fail called earlier would settle no
  // promise.
  let end: (result: VoicePackDownloadResult) => void = () => {};
  const downloader = {
    partialBytesFor: async () => 0,
    download: () =>
      new Promise<VoicePackDownloadResult>((resolve) => {
        // A second download replaces the resolver, which lets one device be cancelled first and
        // fail later.
        end = resolve;
      }),
    cancel: () => end({ ok: false, packId, reason: 'cancelled', message: '已取消下载。', attempts: 0 }),
    remove: async () => {
      installed = false;
    },
  } as unknown as VoicePackDownloader;
  const entry = { packId, version: '1.0', url: `https://${LOCAL_ART_HOST}/a`, totalBytes: 9, sha256: sha256Hex('a') };
  const manager = new OfflineVoicePackManager({
    downloader,
    installation: {
      // Answers from the installed flag, and only for this pack; another id is reported as absent.
      evaluate: async (id) =>
        installed && id === packId ? { status: 'installed', packId, version: '1.0' } : { status: 'absent', packId: id },
      modelDirPath: () => null,
    },
    fetchManifest: async () => ({ entries: [{ ...entry, files: ['model.onnx'] }] }),
    // With an unknown network the card asks about mobile data, which is the question that begin()
    // answers.
    probeNetwork: async () => 'unknown',
    now: Date.now,
  });
  const previewForegroundBackend = vi.fn(async () => ({ accepted: true }));
  return {
    services: { manager, coordinator: { readOfflineSupported: async () => true, previewForegroundBackend } },
    previewForegroundBackend,
    finish() {
      // Set before the promise is settled, so that a check made after the download already finds
      // the pack.
      installed = true;
      end({ ok: true, packId, version: '1.0', alreadyInstalled: false });
    },
    fail: () => end({ ok: false, packId, reason: 'network', message: '', attempts: 5 }),
  };
}

type Shown = { phone: ReturnType<typeof device>; events?: VoicePackCardEvents };

/**
 * Hands the device's services to the hook, where OfflineVoicePackCard leaves that argument out.
 */
function Card({ phone, events = {} }: Shown) {
  const card = useVoicePackCard(events, phone.services);
  return card ? <VoicePackCardFace {...card} /> : null;
}

const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
const preference = async () => (await readSpeechSettings(keyValue, lin.id)).backendPreference;

/**
 * Returns once the cancel button is shown, so the caller acts on a running download.
 */
async function begin() {
  await press('下载珀珀语音包');
  await press('就用流量下载');
  await screen.findByRole('button', { name: '取消' });
}

it('asks before it spends mobile data, then downloads, reads a sentence, and is removed at the second press', async () => {
  const phone = device();
  const onStateChanged = vi.fn();
  renderInSession(<Card phone={phone} events={{ onStateChanged }} />);
  await press('下载珀珀语音包');
  // Declining must lead back to the offer, since begin() presses the same download button again.
  await press('连 Wi-Fi 再下');
  await begin();
  phone.finish();
  expect(await screen.findByText('本次实际使用：珀珀离线语音。')).toBeTruthy();
  expect(phone.previewForegroundBackend).toHaveBeenCalledWith('offline', '珀珀准备好陪你学习啦。');
  expect(await preference()).toBe('offline');
  await waitFor(() => expect(onStateChanged).toHaveBeenCalledTimes(1));

  await press('删除释放空间');
  // The first press only asks; the pack stays until 确认删除 is pressed.
  expect(screen.getByText(/随时可以再下/u)).toBeTruthy();
  await press('确认删除');
  await screen.findByRole('button', { name: '下载珀珀语音包' });
  await waitFor(() => expect(onStateChanged).toHaveBeenCalledTimes(2));
  expect(await preference()).toBe('auto');
});

it('can be stopped, and tells what went wrong', async () => {
  const phone = device();
  renderInSession(<Card phone={phone} />);
  await begin();
  await press('取消');
  expect(await screen.findByText(/以后可以接着下/u)).toBeTruthy();
  await begin();
  phone.fail();
  expect(await screen.findByText('网络不太稳')).toBeTruthy();
  await press('知道了');
  await screen.findByRole('button', { name: '下载珀珀语音包' });
});

it('startles nobody who has left meanwhile', async () => {
  const phone = device();
  const { unmount } = renderInSession(<Card phone={phone} />);
  await begin();
  unmount();
  phone.finish();
  // The manager finishes its work without the card; what must not follow is the spoken preview.
  await waitFor(() => expect(phone.services.manager.getPackState().status).toBe('installed'));
  expect(phone.previewForegroundBackend).not.toHaveBeenCalled();
});
