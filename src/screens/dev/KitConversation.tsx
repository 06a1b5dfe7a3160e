/*
 * Renders the real chat components against fixed messages and local state, with no token and
 * handlers that mostly show a toast. Query parameters, read once when the module loads, choose the
 * skin, the message set and whether the draft is filled in. The draft account is activated and the
 * draft patched before the component first reads it. Presses on cards and menus change local state
 * alone, so a reload brings the starting picture back.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { accessChatSessionDraft, activateChatDraftAccount } from '@/chat/draft';
import { formatTime } from '@/chat/messageTime';
import { resolveMipoChatAvatar } from '@/chat/mipoChatAvatar';
import type { SkillTokenStates } from '@/chat/skillCards';
import { confirmationTokenOf } from '@/chat/skillCards';
import type { ChatComposerHandle } from '@/components/chat/ChatComposer';
import { ChatMessageRow } from '@/components/chat/ChatMessageRow';
import { SkillEnvelopeCard } from '@/components/chat/SkillEnvelopeCard';
import { ThinkingRow, TimeLabel } from '@/components/chat/ThinkingRow';
import { createThemedStyles, spacing, useAppDialog, useAppTheme, useToast } from '@/components/ui';
import { EndList } from '@/components/ui/EndList';
import type { ChatMessage, PracticeAnswerState } from '@/contracts/chat';
import { ChatComposerStage } from '@/screens/chat/ChatComposerStage';
import { ChatMessageMenu, type MessageMenuState } from '@/screens/chat/ChatMessageMenu';
import { useChatSessionDraft } from '@/screens/chat/useChatSessionDraft';
import { KIT_CONVERSATION, KIT_DRAFT, KIT_HOSTILE } from './kitConversation';

const AVATAR = resolveMipoChatAvatar(null, 'sprout');
/**
 * Where there is no location, the search is undefined and the parameters are simply empty, so the
 * defaults apply.
 */
const asked = new URLSearchParams(globalThis.location?.search);
const SKIN = asked.get('skin');
/**
 * Only the presence of the parameter counts: ?hostile works without a value, and so would
 * ?hostile=0.
 */
const MESSAGES = asked.has('hostile') ? KIT_HOSTILE : KIT_CONVERSATION;
// Has to come before the draft access below, so that the patch is made under the 'kit' account.
activateChatDraftAccount('kit');
// Patches the session that useChatSessionDraft('kit') opens later; the two keys must stay equal
// for the draft to appear in the composer.
if (asked.has('draft')) accessChatSessionDraft('kit').patch(KIT_DRAFT);

/** A talk with the pet without a server: every kind of message, card and menu. */
export function KitConversation() {
  const { adoptAuthoritativePetState } = useAppTheme();
  // Changing the theme is a side effect outside this component, so it waits until after the
  // render. Without a skin parameter the current theme is left alone.
  useEffect(() => {
    if (SKIN) adoptAuthoritativePetState({ equippedAppThemeId: SKIN });
  }, [adoptAuthoritativePetState]);
  const draft = useChatSessionDraft('kit');
  const composerRef = useRef<ChatComposerHandle>(null);
  const { toast, showToast } = useToast();
  const { dialog, showNotice } = useAppDialog();
  const [open, setOpen] = useState(false);
  // Null means closed. A long press stores the message, and the menu also gets its id as
  // lastAssistantId, so whichever message is open counts as the latest reply.
  const [menu, setMenu] = useState<MessageMenuState | null>(null);
  const [expanded, setExpanded] = useState(false);
  // Keyed by confirmation token, so settling one card leaves the others as they were.
  const [tokenStates, setTokenStates] = useState<SkillTokenStates>({});
  // Keyed by question id. Choosing an option stores it as already submitted, which is why the
  // submit handler can stay empty.
  const [answers, setAnswers] = useState<Record<string, PracticeAnswerState>>({});
  // Returns a handler instead of calling showToast at once: told('复制') is evaluated during render,
  // and the toast appears on the press.
  const told = (what: string) => () => showToast(what);

  // Reads expanded, tokenStates and answers from the closure while the list data stays the same
  // array. These three are therefore named in extraData too; further state read here belongs there
  // as well.
  const renderItem = ({ item }: { item: ChatMessage }) => (
    <View>
      {item.id === 'kit-0' ? <TimeLabel text={formatTime(item.createdAt)} /> : null}
      <ChatMessageRow
        msg={item}
        screenshotExpanded={expanded}
        mipoAvatar={AVATAR}
        meSource={null}
        meLetter="林"
        assistantUserId="kit"
        onToggleScreenshotSource={() => setExpanded((held) => !held)}
        onLongPressMessage={(message) => setMenu({ message, contextUserText: '心衰' })}
        onOpenSettings={told('设置')}
        onMeasureReply={() => {}}
        onSubmitMedicalFeedback={told('谢谢你的反馈')}
      />
      {item.skill ? (
        <SkillEnvelopeCard
          envelope={item.skill}
          sending={false}
          tokenStates={tokenStates}
          practiceAnswers={answers}
          onAction={(action) => {
            // An action with a token settles immediately: confirm becomes 'confirmed', any other
            // kind 'cancelled'. An action without one, such as a navigation, only shows its label.
            const token = confirmationTokenOf(action);
            if (token)
              setTokenStates({ ...tokenStates, [token]: action.kind === 'confirm' ? 'confirmed' : 'cancelled' });
            else showToast(action.label);
          }}
          onPracticeSelect={({ questionId }, option) =>
            setAnswers({ ...answers, [questionId]: { selected: [option], submitted: true } })
          }
          onPracticeSubmit={() => {}}
        />
      ) : null}
    </View>
  );

  return (
    <>
      <ChatComposerStage
        messages={MESSAGES}
        token={null}
        userId="kit"
        petName="珀珀"
        draft={draft}
        composerRef={composerRef}
        sending={false}
        attachmentSheetOpen={open}
        setAttachmentSheetOpen={setOpen}
        openComposerAddMenu={() => setOpen(!open)}
        closeAttachmentSheetAndRun={(action) => {
          // The sheet is closed before the chosen action runs, in case that action opens something
          // itself.
          setOpen(false);
          action();
        }}
        pickImageForVision={told('选图')}
        handleSend={async () => false}
        sendChatImageDraft={async () => false}
        privateReferenceSuggestion={null}
        setPrivateReferenceSuggestion={() => {}}
        dismissedPrivateReferenceSuggestionsRef={useRef(new Set())}
        rename={{ proposal: null, cost: 0, onRenamed: () => {}, onDismiss: () => {} }}
        showToast={showToast}
        showNotice={showNotice}
        toast={toast}
      >
        <EndList
          data={MESSAGES}
          extraData={[expanded, tokenStates, answers]}
          keyExtractor={({ id }) => id}
          renderItem={renderItem}
          contentContainerStyle={styles.list}
          ListFooterComponent={Thinking}
        />
      </ChatComposerStage>
      <ChatMessageMenu
        menu={menu}
        itemWidth={82}
        awaitingReply={false}
        deleteBusy={false}
        quickBusy={null}
        curatedMode={false}
        lastAssistantId={menu?.message.id}
        closeMessageMenu={() => setMenu(null)}
        copyMessage={told('复制')}
        editUserMessage={told('编辑')}
        resendUserMessage={told('再次发送')}
        confirmDeleteMessage={told('删除')}
        handleSaveCollection={told('收藏')}
        openChatNoteCapture={told('笔记')}
        handleSaveMemory={told('记住')}
        handleReexplain={told('换种回答')}
        handleAddReview={told('复习')}
        reportMessage={told('举报')}
        runMessageCreateAction={told('创建')}
        onShareReply={told('分享')}
      />
      {dialog}
    </>
  );
}

/**
 * Defined outside the component so that its identity is stable: a footer type created during each
 * render would be unmounted and mounted again. It is shown permanently, as awaitingReply is fixed.
 */
const Thinking = () => <ThinkingRow mipoAvatar={AVATAR} awaitingReply petName="珀珀" text="珀珀正在接住这句话…" />;

const styles = createThemedStyles(() => ({ list: { padding: spacing.lg } }));
