import { useEffect, useState } from 'react';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { useStore } from '@/core/signals';
import { keyValue } from '@/native/keyValue';
import { useClock } from '@/native/useClock';
import { useAuth } from '@/session/authContext';
import { speechCoordinator } from '@/speech/SpeechCoordinator';
import { type SpeechBackendPreference, updateSpeechSettings } from '@/speech/speechSettings';
import {
  describeVoicePackCard,
  planVoicePackCardInput,
  type VoicePackAction,
  type VoicePackCardView,
  voicePackCardPackId,
} from '@/speech/voicePacks/card';
import { setVoicePackAuthToken } from '@/speech/voicePacks/manifest';
import { offlineVoicePackManager } from '@/speech/voicePacks/OfflineVoicePackManager';

const PREVIEW_TEXT = '珀珀准备好陪你学习啦。';

export type VoicePackCardEvents = {
  /** A pack was installed and tried, or removed. */
  onStateChanged?(): void;
  /** Already stored. */
  onBackendPreferenceChanged?(preference: SpeechBackendPreference): void;
};

type Services = {
  manager: ReturnType<typeof offlineVoicePackManager>;
  coordinator: Pick<typeof speechCoordinator, 'readOfflineSupported' | 'previewForegroundBackend'>;
};

const ownServices = (): Services => ({ manager: offlineVoicePackManager(), coordinator: speechCoordinator });

export type VoicePackCardState = {
  view: VoicePackCardView;
  note: string | null;
  /** The question whether mobile data may be used. */
  question: { message: string; accept(): void; decline(): void } | null;
  busy: boolean;
  cancelling: boolean;
  /** The next press removes the pack. */
  removing: boolean;
  press(action: VoicePackAction): void;
};

/** The offline voice as its card shows it, and what the buttons do. Null until it is known whether one can run here. */
export function useVoicePackCard(
  { onStateChanged, onBackendPreferenceChanged }: VoicePackCardEvents,
  services?: Services,
): VoicePackCardState | null {
  const [{ manager, coordinator }] = useState(() => services ?? ownServices());
  const { accountId, token } = useAuth();
  const snapshot = useStore({ get: manager.getSnapshot, subscribe: manager.subscribe });
  const { busy, run } = useBusyAction();
  const visits = useGeneration(accountId);
  const [engineSupported, setEngineSupported] = useState<boolean | null>(null);
  const [question, setQuestion] = useState<{ packId: string; message: string } | null>(null);
  const [note, setNote] = useState<string | null>(null);
  const [removing, setRemoving] = useState(false);
  const [cancelling, setCancelling] = useState(false);
  const downloading = snapshot.state.status === 'downloading';
  const nowMs = useClock(downloading && snapshot.phase !== 'downloading' ? Number.POSITIVE_INFINITY : 0);

  useEffect(() => {
    setVoicePackAuthToken(token);
    return () => setVoicePackAuthToken(null);
  }, [token]);

  useEffect(() => {
    let open = true;
    void manager.refresh();
    void coordinator.readOfflineSupported().then((supported) => {
      if (!open) return;
      setEngineSupported(supported);
      if (supported) void manager.loadManifest();
    });
    return () => {
      open = false;
    };
  }, [coordinator, manager]);

  async function prefer(preference: SpeechBackendPreference) {
    if (!accountId) return;
    await updateSpeechSettings(keyValue, accountId, { backendPreference: preference });
    onBackendPreferenceChanged?.(preference);
  }

  async function preview() {
    const answer = await coordinator.previewForegroundBackend('offline', PREVIEW_TEXT);
    setNote(answer.accepted ? '本次实际使用：珀珀离线语音。' : answer.message || '离线语音这次没能开始。');
  }

  async function download(packId: string) {
    const isHere = visits.next();
    setCancelling(false);
    setQuestion(null);
    const result = await manager.startDownload(packId);
    // Minutes may have passed. Whoever has left the page is not startled by a voice.
    if (!result.ok || !isHere()) return;
    await prefer('offline');
    setNote('装好了，正在试读一句…');
    await preview();
    onStateChanged?.();
  }

  async function askForDownload(packId: string) {
    manager.dismissFailure();
    const gate = await manager.planNetworkGate(packId, false);
    if (gate.action === 'proceed') return download(packId);
    setQuestion(gate.action === 'confirm_metered' ? { packId, message: gate.message } : null);
    if (gate.action === 'blocked') setNote(gate.message);
  }

  async function remove(packId: string) {
    await manager.remove(packId);
    await prefer('auto');
    onStateChanged?.();
  }

  function press(action: VoicePackAction) {
    const packId = voicePackCardPackId(snapshot);
    setNote(null);
    setRemoving(action === 'remove' && !removing);
    if (action === 'download' || action === 'retry') void run(() => askForDownload(packId));
    else if (action === 'preview') void run(preview);
    else if (action === 'dismiss') manager.dismissFailure();
    else if (action === 'cancel') {
      setCancelling(true);
      setNote('正在停止下载，已经下好的部分会保留。以后可以接着下。');
      manager.cancel(packId);
    } else if (removing) void run(() => remove(packId));
  }

  if (engineSupported === null) return null;
  return {
    view: describeVoicePackCard(
      planVoicePackCardInput({ engineSupported, catalog: snapshot.catalog, snapshot, nowMs }),
    ),
    note: removing ? '删掉之后珀珀会回到系统语音；随时可以再下。' : note,
    question: question && {
      message: question.message,
      accept: () => void run(() => download(question.packId)),
      decline: () => setQuestion(null),
    },
    busy,
    cancelling: cancelling && downloading,
    removing,
    press,
  };
}
