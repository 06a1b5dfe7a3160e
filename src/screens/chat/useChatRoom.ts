import { useNavigation } from '@react-navigation/native';
import { type RefObject, useRef, useState } from 'react';
import { useAppConfig } from '@/ai/appConfig';
import { accessChatSentImages } from '@/chat/sentImages';
import type { MedicalFeedbackStatus } from '@/components/chat/MedicalSafetyPrompt';
import { type AppDialogApi, useAppDialog, useToast } from '@/components/ui';
import type { ChatMessage, PracticeAnswerState } from '@/contracts/chat';
import type { MedicalSafetyFeedbackRequest } from '@/contracts/medicalSafetyFeedback';
import { createGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { greetingRow } from './chatScreenShared';
import { useChatSessionDraft } from './useChatSessionDraft';
import { useKeyedStates } from './useKeyedStates';

export type TokenState = 'busy' | 'confirmed' | 'cancelled';
export type MedicalFeedbackState = { request: MedicalSafetyFeedbackRequest; status: MedicalFeedbackStatus };

/** The key of a reply's rating: its first id, which stays when the server gives it another. */
export const feedbackKeyOf = ({ medicalSafetyFeedbackKey, id }: ChatMessage) => medicalSafetyFeedbackKey ?? id;

export const confirmationTokensIn = (rows: readonly ChatMessage[]): string[] =>
  rows.flatMap(({ skill }) =>
    (skill?.actions ?? []).flatMap((action) => ('confirmationToken' in action ? action.confirmationToken : [])),
  );

/**
 * The conversation of one account while its page is open: its rows, what was done with their cards, and who may change
 * them. One operation at a time does, a send or a deletion; a history that was asked for before it no longer counts.
 */
export function useChatRoom() {
  const { token, user, accountId } = useAuth();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const { showToast, toast } = useToast();
  const draft = useChatSessionDraft(accountId || null);
  const curated = useAppConfig().chatMode === 'curated';

  const [messages, draw] = useState<readonly ChatMessage[]>(() => [greetingRow()]);
  const rows = useRef(messages);
  const setMessages = useStableCallback((change: (held: readonly ChatMessage[]) => readonly ChatMessage[]) => {
    const next = change(rows.current);
    rows.current = next;
    draw(next);
  });

  const [awaitingReply, setAwaitingReply] = useState(false);
  const [deleting, setDeleting] = useState(false);
  const working = useRef(false);
  const [histories] = useState(createGeneration);
  const images = useRef(accessChatSentImages(accountId || null));
  const sentImages = useStableCallback(() => {
    if (!images.current.current()) images.current = accessChatSentImages(accountId || null);
    return images.current;
  });

  const moods = useKeyedStates<string>();
  const tokenStates = useKeyedStates<TokenState>();
  const practiceAnswers = useKeyedStates<PracticeAnswerState>();
  const ratings = useKeyedStates<MedicalFeedbackState>();
  const openSources = useKeyedStates<true>();
  /** Since the pet last thought about what to remember. */
  const unremembered = useRef(0);

  /** After rows went: what was known of them goes, too. */
  const forgetAllBut = useStableCallback((kept: readonly ChatMessage[]) => {
    const ids = kept.map(({ id }) => id);
    const questions = kept.flatMap(({ skill }) => skill?.cards ?? []).map((card) => card.practiceQuestion?.questionId);
    moods.keepOnly(ids);
    openSources.keepOnly(ids);
    tokenStates.keepOnly(confirmationTokensIn(kept));
    practiceAnswers.keepOnly(questions.filter((id) => id !== undefined));
    ratings.keepOnly(kept.filter((row) => row.medicalSafetyFeedback).map(feedbackKeyOf));
    unremembered.current = 0;
  });

  return {
    token,
    user,
    accountId,
    navigation,
    dialog,
    showToast,
    toast,
    draft,
    curated,
    messages,
    /** As they are now, for operations that go on while the page draws. */
    rows: rows as RefObject<readonly ChatMessage[]>,
    setMessages,
    awaitingReply,
    setAwaitingReply,
    deleting,
    setDeleting,
    /** A send or a deletion runs. It is set before anything is waited for. */
    working,
    histories,
    sentImages,
    moods,
    tokenStates,
    practiceAnswers,
    ratings,
    openSources,
    unremembered,
    forgetAllBut,
  };
}

export type ChatRoom = ReturnType<typeof useChatRoom>;
export type ShowDialog = AppDialogApi['showDialog'];
