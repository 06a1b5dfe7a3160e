/*
 * Speaks the English word of a question through the shared speech coordinator. A new question is
 * read once without being asked for, and silently gives up if that fails; a reading the learner
 * asked for explains its failure in a notice. Where an offline voice can be downloaded, the notice
 * leads to it, and `packOpen` holds whether that offer is open. Leaving the screen stops the
 * speech.
 */
import { useEffect, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { planSpeechAvailability, SPEECH_REMEDY_LABELS } from '@/speech/remedies';
import { speechCoordinator } from '@/speech/SpeechCoordinator';

/** Reads the word of a question once by itself, and again when asked. `text` is null where there is nothing to hear. */
export function useWordReading(questionId: string | undefined, text: string | null, dialog: AppDialogApi) {
  const { accountId } = useAuth();
  const [packOpen, setPackOpen] = useState(false);
  const speak = (word: string) => speechCoordinator.speakForegroundForAccount(accountId, word, 'en-US');

  const readFirst = useStableCallback(() => {
    // The outcome is ignored on purpose of quiet: nobody pressed anything, so a failure here shows
    // no notice.
    if (text) void speak(text);
  });
  useEffect(() => {
    // Keyed to the question's id and not to the word, so two questions in a row with the same word
    // are both read. Without an id nothing is spoken.
    if (questionId) readFirst();
  }, [questionId, readFirst]);
  // The inner function is the cleanup. With no dependencies it runs when the hook unmounts and not
  // between questions.
  useEffect(() => () => void speechCoordinator.stopForeground(), []);

  async function readAgain() {
    if (!text) return;
    const answer = await speak(text);
    if (answer.accepted) return;
    const { offerOfflineDownload } = await speechCoordinator.readSelectionForAccount(accountId);
    // Made after the attempt has failed. A blocked plan supplies title and message; otherwise the
    // coordinator's own message is used, with a general sentence if that is empty.
    const plan = planSpeechAvailability(speechCoordinator.readDiagnostics());
    dialog.showNotice({
      title: plan.blocked ? plan.title : '暂时不能播放读音',
      message: plan.blocked ? plan.message : answer.message || '这次没能播放读音。',
      tone: 'warning',
      ...(offerOfflineDownload && {
        actionLabel: SPEECH_REMEDY_LABELS.download_offline_pack,
        onPress: () => setPackOpen(true),
      }),
    });
  }

  return {
    readAgain: () => void readAgain(),
    packOpen,
    /** The offer goes once it is taken up. */
    async packChanged() {
      // Asked afresh, because the change may have been something other than a finished download;
      // the offer closes once the coordinator no longer makes it.
      const { offerOfflineDownload } = await speechCoordinator.readSelectionForAccount(accountId);
      if (!offerOfflineDownload) setPackOpen(false);
    },
  };
}
