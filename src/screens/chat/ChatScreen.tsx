/*
 * Builds the chat page for the signed-in account and decides what becomes of typed text. One room
 * object holds the messages, the draft and the busy flags, and the hooks for sending, images,
 * questions, skills and menus all work on it. Typed text passes through handleSend, which checks
 * it step by step and hands it to sendMessage or to question generation, or holds it back. State
 * that belongs to the page alone, such as the open crisis dialog, the shared reply and the pending
 * reference suggestion, is kept in Conversation and passed down to the parts that draw it.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { api } from '@/api';
import type { PrivateReferenceSuggestion } from '@/chat/chatReferences';
import { chatUserReferenceInputContext, detectPrivateReferenceSuggestion } from '@/chat/chatReferences';
import { resolveMipoChatAvatar } from '@/chat/mipoChatAvatar';
import {
  isExplicitPracticeRequest,
  requestedPracticeCount,
  shouldRedirectOptionReplyToCard,
} from '@/chat/practiceRequests';
import { ChatReplyShareModal } from '@/components/ChatReplyShareModal';
import type { ChatComposerHandle } from '@/components/chat/ChatComposer';
import { type Crisis, CrisisDialog } from '@/components/dialogs/CrisisDialog';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import { useServerData } from '@/components/useServerData';
import type { ChatMessage } from '@/contracts/chat';
import type { ClinicalToolContext } from '@/contracts/chatContext';
import { useStableCallback } from '@/core/react';
import { isRecord } from '@/core/text';
import { useAuth } from '@/session/authContext';
import { ChatComposerStage } from './ChatComposerStage';
import { ChatHeader } from './ChatHeader';
import { ChatMessageMenu } from './ChatMessageMenu';
import { ChatMessages } from './ChatMessages';
import { ChatQuestionsModal } from './ChatQuestionsModal';
import { rowAsNow } from './chatScreenShared';
import { useChatHistory } from './useChatHistory';
import { useChatImageAttachments } from './useChatImageAttachments';
import { useChatMedicalFeedback } from './useChatMedicalFeedback';
import { useChatMessageMenu } from './useChatMessageMenu';
import { useChatQuestionSession } from './useChatQuestionSession';
import { useChatQuickActions } from './useChatQuickActions';
import { type ChatRoom, useChatRoom } from './useChatRoom';
import { useChatSend } from './useChatSend';
import { useReplyAnchor } from './useReplyAnchor';
import { useSkillActions } from './useSkillActions';

/**
 * Shown when the user opens help from the header. A crisis found during a chat turn arrives
 * through showCrisis instead and uses the same dialog.
 */
const HELP: Crisis = {
  asked: true,
  acute: false,
  hotlines: [
    { name: '全国统一心理援助热线', tel: '12356' },
    { name: '医疗急救', tel: '120' },
    { name: '报警求助', tel: '110' },
  ],
};

/**
 * Has no entry for the phase 'sending', which therefore has to be excluded before the lookup.
 */
const DOING = { preparing: '正在准备图片…', reading: '珀珀正在结合上下文看图…' } as const;

/** Talking with the pet. Another account gets another conversation, with nothing of the last one. */
export function ChatScreen() {
  // React mounts a new Conversation when the key changes, so its state and refs, such as the set
  // of reworded suggestions, start empty.
  return <Conversation key={useAuth().accountId} />;
}

/** A result that a clinical tool hands over is taken once. */
function useToolHandoff({ draft }: ChatRoom) {
  const navigation = useNavigation();
  const given = (useRoute().params as { toolContext?: unknown } | undefined)?.toolContext;
  useEffect(() => {
    // Route params are untyped at run time, so both the shape and the source are checked before
    // the value goes into the draft.
    if (!isRecord(given) || given.source !== 'clinical_tool') return;
    draft.setToolContext(given as ClinicalToolContext);
    // Clearing the param makes the effect run once more and stop at the check above. If it stayed,
    // a later mount on the same route would put the old result into the draft again.
    navigation.setParams({ toolContext: undefined } as never);
  }, [given, draft, navigation]);
}

function Conversation() {
  const room = useChatRoom();
  const { token, accountId, draft, dialog, showToast, setMessages, working } = room;
  // Empty until the composer is mounted, so it is read at the moment of use and not passed on by
  // value.
  const composer = useRef<ChatComposerHandle>(null);
  const scroll = useReplyAnchor();
  const [crisis, setCrisis] = useState<Crisis | null>(null);
  const [shared, setShared] = useState<ChatMessage | null>(null);
  const [suggestion, setSuggestion] = useState<PrivateReferenceSuggestion | null>(null);
  // Keys of private references for which the user has chosen to reword. It is a ref because adding
  // a key needs no new render; handleSend reads it at the next sending.
  const reworded = useRef(new Set<string>());
  useChatHistory(room);
  useToolHandoff(room);

  const acceptPet = useAcceptPet();
  const petPage = useServerData({ ask: api.getPet, accepted: acceptPet, failed: '' });
  const pet = petPage.data;
  // Falls back on an empty name too, not only while the pet is still loading.
  const petName = pet?.petName || '珀珀';
  const petAvatar = resolveMipoChatAvatar(pet?.mipoAvatarUrl, pet?.equippedSkinId);

  const chat = useChatSend(room, {
    pet,
    refreshPet: petPage.reload,
    scrollToLatest: scroll.scrollToLatest,
    scrollToReplyStart: scroll.scrollToReplyStart,
    showCrisis: setCrisis,
  });
  const { sendMessage } = chat;
  const questions = useChatQuestionSession(room, chat.requestChatQuestions);
  const images = useChatImageAttachments(room, () => composer.current?.focus(), sendMessage);
  const handleSkillAction = useSkillActions(room, sendMessage);
  const submitMedicalFeedback = useChatMedicalFeedback(room);
  const quick = useChatQuickActions(room, sendMessage, questions.handleGenerateQuestions);

  /** What was typed: quoted, asked about something private, meant for a card, a wish for questions, or plain talk. */
  async function handleSend(typed: string, onQueued?: () => void): Promise<boolean> {
    const text = typed.trim();
    // False tells the caller that the text was not sent. This happens for an outdated draft, for
    // blank text and while another turn is running.
    if (!draft.isCurrent() || !text || working.current) return false;
    // Read from the draft at the moment of sending, so a reference picked after the last render
    // counts. Quoted text skips the checks further down.
    const { reference } = draft.access.read();
    if (reference) {
      const sent = await sendMessage(text, { inputContext: chatUserReferenceInputContext(reference), onQueued });
      // Acknowledged only after success. A failed turn keeps its reference for the next attempt.
      if (sent) draft.acknowledgeReference(reference);
      return sent;
    }
    const pointed = detectPrivateReferenceSuggestion(text);
    // For a key already marked for rewording, a toast replaces the suggestion. If the new wording
    // points to something with another key, the suggestion comes up as usual.
    if (pointed && reworded.current.has(pointed.normalizedKey)) {
      showToast('这句话指向你的私人内容。请选择一条引用，或改写成不依赖私人内容的问题。');
      return false;
    }
    // Also clears an older suggestion when the new text points to nothing private.
    setSuggestion(pointed);
    if (pointed) return false;
    // Needs the current rows and the answers given so far to tell an answer meant for an open
    // question card from ordinary text.
    if (shouldRedirectOptionReplyToCard(text, room.rows.current, room.practiceAnswers.table)) {
      showToast('请直接在题卡上选择答案；多选题选完后再点提交');
      return false;
    }
    if (!isExplicitPracticeRequest(text)) return sendMessage(text, { onQueued });
    // This path does not go through sendMessage, so the user's own line is added here before the
    // questions are requested.
    setMessages((held) => [...held, chat.newRow('user', 'user', text)]);
    scroll.scrollToLatest();
    return questions.handleGenerateQuestions(room.rows.current, requestedPracticeCount(text));
  }
  const menu = useChatMessageMenu(room, () => composer.current, handleSend);

  // Lets the share modal check its reply again while it is open. The reply must still be in the
  // current rows with the same content and be neither an error nor a crisis message. It throws
  // instead of returning false, so the share stops with a message.
  const checkShared = () => {
    const there = shared && rowAsNow(room.rows.current, shared);
    if (!draft.isCurrent() || !there || there.content !== shared?.content || there.isError || there.isCrisis) {
      throw new Error('这条回复已变化，请重新打开分享。');
    }
  };
  // Gives the status line for preparing and reading only. During 'sending' there is no line, yet
  // the composer still counts as busy because the phase is not null.
  const phase = images.phase && images.phase !== 'sending' ? DOING[images.phase] : null;

  return (
    <View style={{ flex: 1 }}>
      <ChatHeader petName={petName} onHelp={() => setCrisis(HELP)} />
      <ChatComposerStage
        messages={room.messages}
        token={token}
        userId={accountId}
        petName={petName}
        draft={draft}
        composerRef={composer}
        sending={room.awaitingReply || images.phase !== null}
        attachmentSheetOpen={images.attachmentSheetOpen}
        setAttachmentSheetOpen={images.setAttachmentSheetOpen}
        openComposerAddMenu={images.openComposerAddMenu}
        closeAttachmentSheetAndRun={images.closeAttachmentSheetAndRun}
        pickImageForVision={images.pickImageForVision}
        handleSend={handleSend}
        sendChatImageDraft={images.sendChatImageDraft}
        privateReferenceSuggestion={suggestion}
        setPrivateReferenceSuggestion={setSuggestion}
        dismissedPrivateReferenceSuggestionsRef={reworded}
        rename={{
          proposal: chat.rename.proposal,
          cost: pet?.renameCostNext ?? 0,
          onDismiss: chat.rename.dismiss,
          onRenamed: ({ petName: name, renameCostNext }) => {
            // Merges the new name into the pet data already held, without another request. A
            // missing renameCostNext keeps the old cost, while a cost of 0 is taken over, since
            // only undefined is left out.
            petPage.adopt((held) => ({
              ...held,
              petName: name,
              ...(renameCostNext !== undefined && { renameCostNext }),
            }));
            // The proposal has been fulfilled and must not be offered again.
            chat.rename.dismiss();
          },
        }}
        toast={room.toast}
        showToast={showToast}
        showNotice={dialog.showNotice}
      >
        <ChatMessages
          room={room}
          scroll={scroll}
          petName={petName}
          petAvatar={petAvatar}
          doing={phase}
          onLongPressMessage={useStableCallback(menu.openMessageMenu)}
          onTouch={() => {
            // A touch on the messages takes precedence over a pending automatic scroll.
            scroll.cancel();
            images.setAttachmentSheetOpen(false);
          }}
          onAction={(action) => void handleSkillAction(action)}
          onPracticeSelect={questions.selectSkillPracticeOption}
          onPracticeSubmit={(question) => void questions.submitSkillPracticeAnswer(question)}
          onSubmitMedicalFeedback={useStableCallback(
            (message, helpful) => void submitMedicalFeedback(message, helpful),
          )}
        />
      </ChatComposerStage>
      <ChatMessageMenu
        {...quick}
        {...menu}
        awaitingReply={room.awaitingReply}
        deleteBusy={room.deleting}
        curatedMode={room.curated}
        copyMessage={(text) => void menu.copyMessage(text)}
        runMessageCreateAction={(kind) => {
          // Taken before the menu closes, because the action below still needs to know which
          // message it was opened for.
          const message = menu.menu?.message;
          menu.closeMessageMenu();
          if (message) quick.runMessageCreateAction(kind, message);
        }}
        onShareReply={setShared}
      />
      {shared && accountId ? (
        <ChatReplyShareModal
          key={shared.id}
          content={shared.content}
          userId={accountId}
          assertCurrent={checkShared}
          onClose={() => setShared(null)}
        />
      ) : null}
      <SaveToMipoNotesModal
        visible={quick.noteCapture !== null}
        token={token}
        source={quick.noteCapture}
        onClose={quick.closeNoteCapture}
        onSaved={() => showToast('已保存到珀珀笔记')}
      />
      <CrisisDialog crisis={crisis} self={room.curated ? undefined : ' AI 程序'} onClose={() => setCrisis(null)} />
      <ChatQuestionsModal session={questions} />
      {dialog.dialog}
    </View>
  );
}
