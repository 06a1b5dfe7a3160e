/*
 * Lays out the chat below its header: the messages, cards that ask the user something, the
 * composer, and the attachment panel or reference picker. Almost all state comes from the parent
 * through props; only the picker's state is kept here. A send from the composer goes to
 * `sendDraft`, which decides from the draft and the earlier messages whether pictures go along.
 * The rename card, the suggestion card and the composer share one centered column. A suggestion
 * can open the picker, and a reference picked there goes into the draft and removes the
 * suggestion.
 */
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, type RefObject, useMemo, useState } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PrivateReferenceSuggestion } from '@/chat/chatReferences';
import { chatVisionFollowUpImages } from '@/chat/chatVisionDraft';
import type { ChatDraftImage } from '@/chat/draft';
import { ChatComposer, type ChatComposerHandle } from '@/components/chat/ChatComposer';
import { ChatReferencePicker } from '@/components/chat/ChatReferencePicker';
import { PrivateReferenceSuggestionCard } from '@/components/chat/PrivateReferenceSuggestionCard';
import { WxAttachmentPanel } from '@/components/chat/WxAttachmentPanel';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import type { ChatMessage } from '@/contracts/chat';
import type { ChatUserReferenceDraft } from '@/contracts/chatContext';
import { useStableCallback } from '@/core/react';
import { RenameCard, type RenameCardProps } from './RenameCard';
import type { ChatDraft } from './useChatSessionDraft';

/**
 * `Rest` lists what follows the text: `Send<[onQueued: () => void]>` is a function of the text and
 * `onQueued`. In `sendDraft`, false is the answer when nothing was sent.
 */
type Send<Rest extends unknown[]> = (text: string, ...rest: Rest) => Promise<boolean>;

export type ChatComposerStageProps = {
  /** The list of messages. */
  children: ReactNode;
  messages: readonly ChatMessage[];
  token: string | null;
  userId: string | null;
  petName: string;
  draft: ChatDraft;
  composerRef: RefObject<ChatComposerHandle | null>;
  /** A reply is awaited, or pictures are being read. */
  sending: boolean;
  attachmentSheetOpen: boolean;
  setAttachmentSheetOpen(open: boolean): void;
  openComposerAddMenu(): void;
  /** Closes the attachments, then acts. */
  closeAttachmentSheetAndRun(action: () => void): void;
  pickImageForVision(source: 'library' | 'camera'): void;
  handleSend: Send<[onQueued: () => void]>;
  sendChatImageDraft: Send<[images: ChatDraftImage[] | undefined, onQueued: () => void]>;
  privateReferenceSuggestion: PrivateReferenceSuggestion | null;
  setPrivateReferenceSuggestion(suggestion: PrivateReferenceSuggestion | null): void;
  /** Questions that the user would rather put in other words. */
  dismissedPrivateReferenceSuggestionsRef: RefObject<Set<string>>;
  /**
   * The proposal may be null here, while the card is drawn only for a proposal that is not empty.
   * Token and notices are added by the stage.
   */
  rename: Pick<RenameCardProps, 'cost' | 'onRenamed' | 'onDismiss'> & { proposal: string | null };
  /** Of `useToast`; it floats above the composer. */
  toast: ReactNode;
} & Pick<RenameCardProps, 'showToast' | 'showNotice'>;

/** On a wide screen question and answer stay near each other. */
export const CHAT_COLUMN = 780;

const IMAGE_LABELS: Readonly<Record<string, string>> = { camera: '刚刚拍摄', screenshot: '刚刚截屏' };

/** Everything below the header: the messages, what the pet asks in between, and the composer with what opens below. */
export function ChatComposerStage(props: ChatComposerStageProps) {
  const { messages, token, userId, petName, draft, composerRef, attachmentSheetOpen, rename, toast } = props;
  const { privateReferenceSuggestion: suggestion, setPrivateReferenceSuggestion, showToast, showNotice } = props;
  useAppTheme();
  const { navigate } = useNavigation();
  const { width } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const picker = useReferencePicker();
  // The ref is read when the timer fires, not when it is set, so the composer mounted at that
  // moment gets the focus, and none is needed if it has gone.
  const focusSoon = (ms: number) => setTimeout(() => composerRef.current?.focus(), ms);
  // Kept until the images change, so that the composer gets the same array on other renders. A
  // source without an entry, such as 'library', is labeled as coming from the album.
  const imageDrafts = useMemo(
    () => draft.images.map(({ uri, source }) => ({ uri, label: IMAGE_LABELS[source] ?? '来自相册' })),
    [draft.images],
  );

  const send = useStableCallback((text: string, onQueued: () => void) => sendDraft(props, text, onQueued));
  const openTool = useStableCallback((toolId: string) => navigate('临床工具详情', { toolId }));
  // Serves both the area above the panel and the focus of the input, so starting to type also puts
  // the panel away.
  const closeAttachments = useStableCallback(() => props.setAttachmentSheetOpen(false));
  // Works on the images held at the time of the update: removing index 1 from a, b, c leaves a, c.
  const removeImage = useStableCallback((index: number) =>
    draft.setImages((held) => held.filter((_, at) => at !== index)),
  );
  const removeTool = useStableCallback(() => draft.setToolContext(null));
  const removeReference = useStableCallback(() => draft.setReference(null));
  const add = useStableCallback(props.openComposerAddMenu);
  // Each way out of the panel passes through this, so the panel is closed before the album, the
  // camera or the picker opens.
  const attach = useStableCallback(props.closeAttachmentSheetAndRun);
  const pick = useStableCallback(props.pickImageForVision);

  // The hint stays until there is a message from the user, so greetings from the pet alone do not
  // remove it. The invisible button that closes the panel covers only the messages, which leaves
  // the composer usable, and the toast comes after it to be drawn on top. The composer's key joins
  // account and draft epoch, for example "signed-out:3"; when either changes, the composer is
  // mounted anew and drops its own state. The panel keeps at least `spacing.md` below it where the
  // safe area is smaller.
  return (
    <View style={styles.stage}>
      <View style={styles.messages}>
        {props.children}
        {messages.some(({ role }) => role === 'user') ? null : <EmptyHint petName={petName} />}
        {attachmentSheetOpen ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="收起功能面板"
            onPress={closeAttachments}
            style={StyleSheet.absoluteFill}
          />
        ) : null}
        {toast}
      </View>
      <View style={styles.foot}>
        <View style={styles.column}>
          {rename.proposal ? (
            <RenameCard
              {...rename}
              proposal={rename.proposal}
              token={token}
              showToast={showToast}
              showNotice={showNotice}
            />
          ) : null}
          {suggestion ? (
            <PrivateReferenceSuggestionCard
              suggestion={suggestion}
              onChoose={() => picker.open(suggestion.kind)}
              onRewrite={() => {
                // Noted in a ref, which causes no render; it is the next line that takes the card
                // away. The question stays in the composer, which gets the focus for rewriting.
                props.dismissedPrivateReferenceSuggestionsRef.current.add(suggestion.normalizedKey);
                setPrivateReferenceSuggestion(null);
                focusSoon(120);
              }}
            />
          ) : null}
          <ChatComposer
            key={`${userId ?? 'signed-out'}:${draft.access.epoch}`}
            ref={composerRef}
            draftAccess={draft.access}
            petName={petName}
            sending={props.sending}
            toolContext={draft.toolContext}
            imageDrafts={imageDrafts}
            referenceDraft={draft.reference}
            onRemoveImage={removeImage}
            onRemoveReference={removeReference}
            onOpenTool={openTool}
            onRemoveTool={removeTool}
            onAddPress={add}
            onInputFocus={closeAttachments}
            onSend={send}
          />
        </View>
      </View>
      {attachmentSheetOpen ? (
        <WxAttachmentPanel
          panelWidth={width}
          bottomPad={Math.max(bottom, spacing.md)}
          onPickLibrary={() => attach(() => pick('library'))}
          onPickCamera={() => attach(() => pick('camera'))}
          onPickReference={() => attach(() => picker.open(null))}
        />
      ) : null}
      <ChatReferencePicker
        visible={picker.visible}
        initialKind={picker.kind}
        token={token}
        accountId={userId}
        onClose={picker.close}
        onSelect={(reference) => {
          // Only a selection settles the suggestion. Closing the picker without one leaves the
          // card in place. The focus comes last and with a delay, after the picker has been told
          // to close.
          draft.setReference(reference);
          setPrivateReferenceSuggestion(null);
          picker.close();
          focusSoon(180);
        }}
      />
    </View>
  );
}

function useReferencePicker() {
  // Both values sit in one state so that they change together. `open(null)` shows the picker
  // without a preset kind, and closing resets the kind, so one from an earlier suggestion is not
  // left over.
  const [{ visible, kind }, setPicker] = useState<{ visible: boolean; kind: ChatUserReferenceDraft['kind'] | null }>({
    visible: false,
    kind: null,
  });
  return {
    visible,
    kind,
    open: useStableCallback((first: typeof kind) => setPicker({ visible: true, kind: first })),
    close: useStableCallback(() => setPicker({ visible: false, kind: null })),
  };
}

/** A question about pictures, one about those that were just looked at, or a plain one. */
async function sendDraft(
  { draft, messages, sendChatImageDraft, handleSend, showNotice }: ChatComposerStageProps,
  text: string,
  onQueued: () => void,
): Promise<boolean> {
  // Pictures in the draft come first, even when a reference or tool is attached. No list is named
  // here, unlike for the follow-up below.
  if (draft.images.length > 0) return sendChatImageDraft(text, undefined, onQueued);
  // A reference or a tool already says what the question is about, so only a question without
  // either is checked for earlier pictures.
  if (!draft.reference && !draft.toolContext) {
    // There are three answers: nothing at all means that pictures are needed but cannot be had, an
    // empty list means a plain question, and a filled list means a follow-up on those pictures.
    const earlier = chatVisionFollowUpImages(text, messages);
    if (!earlier) {
      showNotice({
        title: '请重新选择图片',
        tone: 'warning',
        message: '本机没有可重读的图片。请点“＋”重新选择图片，再发送当前问题；问题仍保留在输入框中。',
      });
      // Nothing has been sent at this point, and the notice promises that the question stays in
      // the input.
      return false;
    }
    if (earlier.length > 0) {
      // Only addresses come back, so each picture is given the source 'library', wherever it first
      // came from.
      const images = earlier.map((uri) => ({ uri, source: 'library' }));
      return sendChatImageDraft(text, images, onQueued);
    }
  }
  return handleSend(text, onQueued);
}

function EmptyHint({ petName }: { petName: string }) {
  useAppTheme();
  // The hint lies over the messages, so it lets touches through to what is beneath.
  return (
    <View pointerEvents="none" style={styles.hint}>
      <Text style={styles.sprout}>🌱</Text>
      <Text style={styles.hintTitle}>{`和${petName}聊点什么吧`}</Text>
      <Text style={styles.hintText}>学习、值班、心情，或者随便唠两句都行～</Text>
    </View>
  );
}

/**
 * `column` takes the full width up to `CHAT_COLUMN`: 390 on a screen 390 wide, 780 and centered on
 * one 1200 wide.
 */
const styles = createThemedStyles((colors) => ({
  stage: { flex: 1, backgroundColor: colors.bg },
  messages: { flex: 1 },
  foot: { borderTopWidth: 1, borderTopColor: colors.hairline },
  column: { width: '100%', maxWidth: CHAT_COLUMN, alignSelf: 'center' },
  hint: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    padding: spacing.xl,
  },
  sprout: { fontSize: 40, lineHeight: 52 },
  hintTitle: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_bold, textAlign: 'center', color: colors.ink },
  hintText: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
}));
