/*
 * Drives the speech coordinator for a flashcard session and turns its answers into feedback,
 * remedies and a busy flag. A request goes through attempt, which either shows the words for
 * success or leaves explain to say what blocks the voice. After that nothing is pushed back: while
 * doing is set, a timer calls look, which reads the coordinator's state and notices pauses,
 * progress and the end. Effects silence the old card, read a revealed answer and stop foreground
 * speech on unmount.
 */
import { useEffect, useRef, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import type { MemoryCard } from '@/contracts/flashcards';
import { useBusyAction, useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import {
  planSpeechAvailability,
  type SpeechAvailabilityPlan,
  type SpeechRemedy,
  withOfflineDownloadOffer,
} from '@/speech/remedies';
import type { SpeechResult } from '@/speech/requests';
import { speechCoordinator } from '@/speech/SpeechCoordinator';
import { cardCueSegments, cardSpeechSegments } from './cardSpeech';

const LISTEN_BACK_CARDS = 10;
const LOOK_MS = 600;

type CardSpeech = {
  title: string;
  /** From the present card on. */
  upcoming: readonly MemoryCard[];
  revealed: boolean;
  showNotice: AppDialogApi['showNotice'];
};

/** Reads the present card, or the next ones while the phone is in a pocket, and says why where nothing is heard. */
export function useCardSpeech({ title, upcoming, revealed, showNotice }: CardSpeech) {
  const { accountId } = useAuth();
  const { busy, run } = useBusyAction();
  // Stays null while a revealed answer is read automatically, so no timer follows that reading and
  // a refusal of it shows no message.
  const [doing, setDoing] = useState<'reading' | 'listening' | null>(null);
  const [feedback, setFeedback] = useState<string | null>(null);
  const [remedy, setRemedy] = useState<SpeechAvailabilityPlan | null>(null);
  const [packOpen, setPackOpen] = useState(false);
  const offered = useRef(false);
  const [card] = upcoming;
  const cardId = card?.id;
  const listening = doing === 'listening';

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new card silences the one before
  useEffect(() => {
    // Listen-back runs on through its own list, so a change of card must not stop anything while
    // it plays.
    if (!listening) void speechCoordinator.stopForeground();
  }, [cardId, listening]);
  // Also what is not heard yet, since the phone may still be looking for its voices.
  useEffect(() => () => void speechCoordinator.stopForeground(), []);

  const readAnswer = useStableCallback(() => {
    // A paused listen-back still has the mode 'audiobook'. Pausing makes listening false and runs
    // the effect below, which without this test would read the card over the paused list.
    if (card && speechCoordinator.getState().mode !== 'audiobook')
      void speechCoordinator.autoReadSequenceForAccount(accountId, cardSpeechSegments(card));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another card or account is read anew
  useEffect(() => {
    // Effects run in the order they are declared, so on a new card the stop above is requested
    // before this reading. Swapped, it would be aimed at the new one.
    if (revealed && !listening) readAnswer();
  }, [revealed, listening, cardId, accountId, readAnswer]);

  async function findRemedy() {
    const plan = planSpeechAvailability(speechCoordinator.readDiagnostics());
    // The selection is read only when speech is blocked. The result is kept in a ref because
    // stopped needs it later without awaiting.
    offered.current = plan.blocked && (await speechCoordinator.readSelectionForAccount(accountId)).offerOfflineDownload;
    return withOfflineDownloadOffer(plan, offered.current);
  }

  async function explain(refusal: SpeechResult, what: '朗读' | '听背') {
    const plan = await findRemedy();
    // A blocked plan's message comes before the coordinator's own, and the general sentence is the
    // last resort.
    const message = plan.blocked ? plan.message : refusal.message || `这次没能开始${what}。`;
    setRemedy(plan.blocked ? plan : null);
    setFeedback(message);
    showNotice({ title: plan.blocked ? plan.title : `暂时不能${what}`, tone: 'warning', message });
  }

  /** `start` answers with the words for its success, or null after it has explained why there is none. */
  const attempt = (what: '朗读' | '听背', preparing: string, start: () => Promise<string | null>) =>
    run(async () => {
      setFeedback(preparing);
      try {
        const started = await start();
        // Null means explain has already set feedback and remedy, so neither may be overwritten
        // here.
        if (started === null) return;
        setRemedy(null);
        setFeedback(started);
      } catch {
        setFeedback(`这次没能开始${what}。`);
      }
    });

  const read = () =>
    attempt('朗读', '珀珀正在准备朗读…', async () => {
      if (!card) return null;
      const segments = revealed ? cardSpeechSegments(card) : cardCueSegments(card);
      const answer = await speechCoordinator.speakForegroundSequenceForAccount(accountId, segments);
      setDoing(answer.accepted ? 'reading' : null);
      if (answer.accepted) return '珀珀正在朗读当前卡片';
      await explain(answer, '朗读');
      return null;
    });

  const startListening = () =>
    attempt('听背', '珀珀正在整理接下来的 10 张卡…', async () => {
      // Starts at the present card and takes what is there: with 3 cards left, 3 are read. Backs
      // are included even if the present card is not revealed.
      const segments = upcoming.slice(0, LISTEN_BACK_CARDS).flatMap(cardSpeechSegments);
      const answer = await speechCoordinator.startListenBackForAccount(accountId, `${title} · 珀珀听背`, segments);
      if (answer.accepted) {
        setDoing('listening');
        return '听背已开始 · 下拉系统通知也能暂停或继续';
      }
      await explain(answer, '听背');
      return null;
    });

  function toggleListenBack() {
    const { mode, count } = speechCoordinator.getState();
    if (listening) {
      speechCoordinator.pauseAudiobook();
      setDoing(null);
      setFeedback('听背已暂停，可在这里或系统播放面板继续');
    } else if (mode === 'audiobook' && count > 0) {
      speechCoordinator.resumeAudiobook();
      setDoing('listening');
      setFeedback(`珀珀继续陪你听背 · ${placeInList()}`);
    } else void startListening();
  }

  const look = useStableCallback(() => {
    const { mode, playing, error } = speechCoordinator.getState();
    // The order matters. Any audiobook state is progress or a pause; if the mode has changed while
    // listening is still set, the list has ended; what remains is a single card that has finished.
    if (mode === 'audiobook') {
      setFeedback(`${playing ? '珀珀正在听背' : '听背已暂停'} · ${placeInList()}`);
      setDoing(playing ? 'listening' : null);
      if (playing) setRemedy(null);
    } else if (listening) {
      setDoing(null);
      stopped(error);
    } else if (mode !== 'foreground' || !playing) {
      setDoing(null);
      setFeedback(error || '当前卡片朗读完成');
    }
  });
  // An end without an error is a normal finish and closes the pack card. With one, a blocked
  // plan's message replaces the raw error text.
  function stopped(error: string | null | undefined) {
    const plan = error ? planSpeechAvailability(speechCoordinator.readDiagnostics()) : null;
    const blocked = plan?.blocked ? withOfflineDownloadOffer(plan, offered.current) : null;
    setRemedy(blocked);
    if (!error) setPackOpen(false);
    setFeedback(error ? (blocked?.message ?? error) : '这一轮听背放完了');
  }
  useEffect(() => {
    if (!doing) return undefined;
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, [doing, look]);

  async function applyRemedy(chosen: SpeechRemedy) {
    if (chosen === 'download_offline_pack') return setPackOpen(true);
    if (!(await speechCoordinator.applyRemedy(chosen))) {
      showNotice({
        title: '这台设备打不开这个入口',
        tone: 'warning',
        message:
          '请手动进入手机的「设置 → 无障碍 / 语言和输入法 → 文字转语音输出」，选一个语音引擎并下载中英文语音包。',
      });
    } else if (chosen === 'retry') {
      setRemedy(null);
      setFeedback(null);
      // Reads the present card, also when the refusal came from listen-back.
      void read();
    }
  }

  async function packChanged() {
    const plan = await findRemedy();
    setRemedy(plan.blocked ? plan : null);
    // Once a voice is available the remedy and the pack card go; the feedback text stays until
    // something else sets it.
    if (!plan.blocked) setPackOpen(false);
  }

  return {
    busy,
    listening,
    read: () => void read(),
    toggleListenBack,
    companion: { feedback, remedy, packOpen, busy, applyRemedy, packChanged },
  };
}

export type SpeechCompanion = ReturnType<typeof useCardSpeech>['companion'];

function placeInList() {
  const { index, count } = speechCoordinator.getState();
  // The index counts from 0, so 2 of 10 shows as "3 / 10". The cap keeps an index of 10 from
  // showing as 11.
  return `${Math.min(index + 1, count)} / ${count}`;
}
