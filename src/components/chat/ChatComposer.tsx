/*
 * Lets the user write a chat message and send it, alone or beside pictures or a quotation. The
 * text lives in the draft behind draftAccess, not in the component: typing, the menu and a tool's
 * question all patch it there, and a subscription brings the change back to the field. Submitting
 * picks the question and runs onSend through the draft submitter, while a busy state holds off a
 * second one. Attachments belong to the caller, who is told of removals by callback.
 */
import {
  memo,
  type Ref,
  type SetStateAction,
  useCallback,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useSyncExternalStore,
} from 'react';
import { ActivityIndicator, Pressable, Text, type TextInput, View } from 'react-native';
import { chatVisionDefaultQuestion } from '@/chat/chatVisionDraft';
import { defaultToolDraft } from '@/chat/clinicalToolContext';
import type { ChatDraftAccess } from '@/chat/draft';
import { createChatDraftSubmitter } from '@/chat/draftSubmitter';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, TextField, useAppTheme } from '@/components/ui';
import type { ChatUserReferenceDraft, ClinicalToolContext } from '@/contracts/chatContext';
import { useBusyAction, useStableCallback } from '@/core/react';
import { ComposerImages, ComposerReference, ComposerTool } from './ComposerContext';

const MAX_TEXT = 4000;
/** A field that just appeared, or comes up behind a closing menu, takes the focus a moment later. */
const FOCUS_DELAY_MS = 220;
/**
 * Sent when a quotation goes without any words or pictures.
 */
const REFERENCE_QUESTION = '请结合我引用的这条内容和我聊聊。';

export type ChatComposerHandle = {
  focus(): void;
  /** Replaces what was typed. */
  setDraft(text: string): void;
};

export type ChatComposerProps = {
  /**
   * Should stay the same object between renders, as another one renews both the subscription and
   * the submitter.
   */
  draftAccess: ChatDraftAccess;
  petName: string;
  /** A reply is awaited, or pictures are being read. */
  sending: boolean;
  toolContext: ClinicalToolContext | null;
  onOpenTool(toolId: string): void;
  onRemoveTool(): void;
  onAddPress(): void;
  onInputFocus(): void;
  imageDrafts: readonly { uri: string; label: string }[];
  onRemoveImage(index: number): void;
  referenceDraft: ChatUserReferenceDraft | null;
  onRemoveReference(): void;
  /** Answers whether the message went through. `onQueued` is called once it stands in the chat. */
  onSend(text: string, onQueued: () => void): Promise<boolean>;
  ref?: Ref<ChatComposerHandle>;
};

/** The text of the draft, whoever changes it, and the one way to change it here. */
function useDraftText(access: ChatDraftAccess) {
  // Must keep its identity: useSyncExternalStore subscribes anew whenever it is given another
  // function, which would be on each render without useCallback.
  const subscribe = useCallback((listener: () => void) => access.subscribe('editor', listener), [access]);
  const text = useSyncExternalStore(subscribe, () => access.read().text);
  const change = useCallback(
    (next: SetStateAction<string>) => {
      // An updater gets the text straight from the draft and not from the last render, so two
      // changes in a row build on each other.
      access.patch({ text: typeof next === 'function' ? next(access.read().text) : next });
    },
    [access],
  );
  return [text, change] as const;
}

/**
 * Pictures take precedence over a quotation, in the same order as the question that is sent when
 * nothing was typed.
 */
function placeholderOf({ imageDrafts, referenceDraft, petName }: ChatComposerProps): string {
  if (imageDrafts.length > 0) return imageDrafts.length > 1 ? '针对这几张图提问…' : '针对这张图提问…';
  return referenceDraft ? '想结合这条内容问什么？' : `跟${petName}说点什么…`;
}

/** Where the next question is written, with what goes along with it above. */
export const ChatComposer = memo(function ChatComposer(props: ChatComposerProps) {
  const { draftAccess, sending, toolContext, imageDrafts, referenceDraft, onSend, ref } = props;
  const { colors } = useAppTheme();
  const [text, setText] = useDraftText(draftAccess);
  const input = useRef<TextInput>(null);
  // A ref and not state, because code that goes on after an awaited send needs the value of that
  // moment.
  const mounted = useRef(false);
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { busy, run } = useBusyAction();
  const submitter = useMemo(() => createChatDraftSubmitter(draftAccess, () => mounted.current), [draftAccess]);

  useEffect(() => {
    // Set in the effect and not just as a starting value: StrictMode runs the cleanup and the
    // effect once more in development, which would otherwise leave it false.
    mounted.current = true;
    return () => {
      mounted.current = false;
      clearTimeout(focusTimer.current);
    };
  }, []);
  useEffect(() => {
    // Only a blank field takes the tool's question, so words already typed survive a change of
    // tool. Spaces alone count as blank.
    if (toolContext) setText((held) => (held.trim() ? held : defaultToolDraft(toolContext)));
  }, [toolContext, setText]);
  useImperativeHandle(
    ref,
    () => ({
      focus: () => input.current?.focus(),
      setDraft(next) {
        setText(next);
        // Drops a focus still pending from an earlier call, so that quick calls in a row end in
        // one focus.
        clearTimeout(focusTimer.current);
        focusTimer.current = setTimeout(() => input.current?.focus(), FOCUS_DELAY_MS);
      },
    }),
    [setText],
  );

  const typed = text.trim();
  // Pictures or a quotation can go without words. A tool can't, but it puts its question into an
  // empty field.
  const hasContent = typed !== '' || imageDrafts.length > 0 || referenceDraft !== null;
  const waiting = sending || busy;

  const submit = useStableCallback(() => {
    // The keyboard's send key gets here without passing the button, so the button's disabled state
    // isn't enough.
    if (!hasContent || waiting) return;
    // Typed words win, then the question for pictures, then the one for a quotation. Two pictures
    // with a quotation and no text thus ask about the pictures.
    const question =
      typed || (imageDrafts.length > 0 ? chatVisionDefaultQuestion(imageDrafts.length) : REFERENCE_QUESTION);
    // A failure is turned into false, so the focus returns to the field after it as well. By the
    // next frame the composer may be gone or the draft no longer current, hence both checks there.
    void run(async () => {
      // What went wrong has been told where it was sent.
      await submitter((onQueued) => onSend(question, onQueued)).catch(() => false);
      requestAnimationFrame(() => {
        if (mounted.current && draftAccess.current()) input.current?.focus();
      });
    });
  });

  // The send button stays while waiting even if the field is empty, since the text can be cleared
  // as soon as the message stands in the chat; the plus would otherwise show up in the middle of
  // sending. The key gives each tool a ComposerTool of its own, with no state left from the one
  // before.
  return (
    <View style={styles.composer}>
      {toolContext ? (
        <ComposerTool
          key={toolContext.toolId}
          tool={toolContext}
          onOpen={props.onOpenTool}
          onRemove={props.onRemoveTool}
          onAsk={setText}
        />
      ) : null}
      {imageDrafts.length > 0 ? <ComposerImages images={imageDrafts} onRemove={props.onRemoveImage} /> : null}
      {referenceDraft ? <ComposerReference reference={referenceDraft} onRemove={props.onRemoveReference} /> : null}
      <View style={styles.line}>
        <TextField
          ref={input}
          bare
          accessibilityLabel="聊天输入框"
          placeholder={placeholderOf(props)}
          maxLength={MAX_TEXT}
          value={text}
          onChangeText={setText}
          onFocus={props.onInputFocus}
          returnKeyType="send"
          submitBehavior="submit"
          onSubmitEditing={submit}
          style={styles.field}
          boxStyle={styles.box}
        />
        {hasContent || waiting ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="发送"
            accessibilityState={{ disabled: waiting, busy: waiting }}
            aria-busy={waiting}
            disabled={waiting}
            onPress={submit}
            style={({ pressed }) => [styles.send, waiting && styles.waiting, pressed && styles.pressed]}
          >
            {waiting ? (
              <ActivityIndicator size="small" color={colors.onBrand} />
            ) : (
              <Text style={styles.sendText}>发送</Text>
            )}
          </Pressable>
        ) : (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="添加资料或打开更多功能"
            onPress={props.onAddPress}
            style={({ pressed }) => [styles.add, pressed && styles.pressed]}
          >
            <Icon name="add" size={iconSize.xl} color={colors.brandDark} />
          </Pressable>
        )}
      </View>
    </View>
  );
});

/**
 * The field's box and both buttons share the height of 44, so swapping the send button for the
 * plus doesn't shift the line. The radius of 22 is half of that and has to change with it.
 */
const styles = createThemedStyles((colors) => ({
  composer: { gap: spacing.sm, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  field: { flex: 1 },
  box: {
    minHeight: 44,
    paddingHorizontal: spacing.xs,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: 22,
    backgroundColor: colors.surface,
  },
  send: {
    minWidth: 64,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: 22,
    backgroundColor: colors.brand,
  },
  waiting: { opacity: 0.55 },
  pressed: { opacity: 0.8 },
  sendText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.onBrand },
  add: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
  },
}));
