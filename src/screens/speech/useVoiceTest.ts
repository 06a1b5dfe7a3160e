/*
 * Plays a short sample with the present settings and remembers which backend accepted it. When the
 * sample is refused, it refreshes the offline state, works out a remedy and offers that in a
 * notice.
 */
import { useEffect, useState } from 'react';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { planSpeechAvailability, SPEECH_REMEDY_LABELS, withOfflineDownloadOffer } from '@/speech/remedies';
import type { SpeechBackendId } from '@/speech/requests';
import { speechCoordinator } from '@/speech/SpeechCoordinator';
import type { SpeechSettings } from '@/speech/speechSettings';

type VoiceTest = {
  settings: SpeechSettings;
  dialog: AppDialogApi;
  offline: {
    /** Whether the offline voice could help where the phone's own is silent. */
    refresh(): Promise<boolean>;
    reveal(): void;
  };
};

/** Lets the user hear the present choice, and says what can be done where there is nothing to hear. */
export function useVoiceTest({ settings, dialog, offline }: VoiceTest) {
  const { busy, run } = useBusyAction();
  const [used, setUsed] = useState<SpeechBackendId | null>(null);
  // The inner function is the cleanup, so the foreground speech is stopped when the page goes
  // away, not when it opens.
  useEffect(() => () => void speechCoordinator.stopForeground(), []);

  async function explain(message: string | undefined) {
    const offered = await offline.refresh();
    const plan = withOfflineDownloadOffer(planSpeechAvailability(speechCoordinator.readDiagnostics()), offered);
    // Only the first remedy is offered; with an empty list the notice has no action label and
    // pressing it does nothing.
    const [remedy] = plan.actions;
    dialog.showNotice({
      tone: 'warning',
      title: plan.blocked ? plan.title : '暂时不能朗读',
      message: plan.blocked ? plan.message : userFacingErrorMessage(message, '这次没能开始朗读。'),
      actionLabel: remedy && SPEECH_REMEDY_LABELS[remedy],
      onPress: () => {
        // The download remedy is handled on this page by revealing the offline section; the others
        // go to the coordinator.
        if (remedy === 'download_offline_pack') offline.reveal();
        else if (remedy) void speechCoordinator.applyRemedy(remedy);
      },
    });
  }

  async function listen() {
    setUsed(null);
    const { rate, voiceName } = settings;
    // A preview needs a concrete language: 'auto' becomes 'zh-CN' and gets the Chinese sentence,
    // while 'en-GB' stays and gets the English one.
    const language = settings.language === 'auto' ? 'zh-CN' : settings.language;
    const text = language.startsWith('en') ? 'Mipo is ready to study with you.' : '珀珀准备好陪你学习啦。';
    // 'auto' is tried as the system voice.
    const wanted = settings.backendPreference === 'offline' ? 'offline' : 'system';
    const answer = await speechCoordinator.previewForegroundBackend(wanted, text, language, rate, voiceName);
    if (answer.accepted) setUsed(wanted);
    else await explain(answer.message);
  }

  return { busy, used, listen: () => void run(listen), forget: () => setUsed(null) };
}
