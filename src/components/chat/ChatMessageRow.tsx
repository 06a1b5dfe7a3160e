/*
 * Draws one chat message, on the right for the user and on the left for the pet. The memoised row
 * compares a fixed list of props and then hands over to one of two layouts by role. A user's text
 * is parsed to choose between a screenshot card, a picture card and a plain bubble, while a reply
 * goes into the pet's bubble with its actions and, where it applies, a medical feedback prompt.
 * Apart from the parsed text nothing is kept here: expansion, feedback status and actions belong
 * to the parent.
 */
import { memo, useMemo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { parseChatVisionContextMessage } from '@/chat/chatVisionDraft';
import type { MipoChatAvatar } from '@/chat/mipoChatAvatar';
import { parseScreenshotAssistantDisplayMessage } from '@/chat/screenshotMessage';
import { AssistantMessageText } from '@/components/AssistantMessageText';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { ChatMessage } from '@/contracts/chat';
import type { AppImageSource } from '@/native/AppImage';
import { ChatMessageImages } from './ChatMessageImages';
import { type MedicalFeedbackStatus, MedicalSafetyPrompt } from './MedicalSafetyPrompt';
import { MipoAvatar, UserAvatar } from './MipoAvatar';
import { PetBubble } from './PetBubble';

/**
 * A new prop that changes the look must also be added to the list of drawn props below. The type
 * check there catches a misspelt name but not a forgotten one, and a forgotten one leaves the row
 * showing its old state.
 */
export type ChatMessageRowProps = {
  /**
   * Compared by identity, so a changed message has to arrive as a new object. One that is altered
   * in place is not drawn again.
   */
  msg: ChatMessage;
  /** Whether the text that was read from a screenshot is shown whole. */
  screenshotExpanded: boolean;
  /**
   * Also compared by identity: an equal avatar built anew on each render of the parent would
   * redraw each row.
   */
  mipoAvatar: MipoChatAvatar;
  mood?: string;
  meSource: AppImageSource | null;
  meLetter: string;
  /**
   * Handed on with the reply's text to the component that draws it; the row itself does not read
   * it.
   */
  assistantUserId: string;
  /**
   * The status of the feedback for this one message. Going from sending to failed needs a new
   * object, since the comparison does not look inside.
   */
  medicalFeedback?: { status: MedicalFeedbackStatus };
  /**
   * This and the handlers below are not compared. A handler that has captured state of the parent
   * may therefore be an old one when it is called, so it should work from its arguments or read
   * current state through something stable.
   */
  onToggleScreenshotSource(messageId: string): void;
  onLongPressMessage(message: ChatMessage): void;
  onOpenSettings(): void;
  onMeasureReply(messageId: string, height: number): void;
  /** Without an answer it sends the one that could not be delivered. */
  onSubmitMedicalFeedback(message: ChatMessage, helpful?: boolean): void;
};

/** What changes the look of a row. Its callbacks stay those of its last drawing. */
const DRAWN = [
  'msg',
  'screenshotExpanded',
  'mipoAvatar',
  'mood',
  'meSource',
  'meLetter',
  'assistantUserId',
  'medicalFeedback',
] as const satisfies readonly (keyof ChatMessageRowProps)[];

/** One message of the chat. A list of thousands draws only the rows anew whose message has changed. */
export const ChatMessageRow = memo(ChatMessageRowInner, (before, after) =>
  DRAWN.every((key) => Object.is(before[key], after[key])),
);

/**
 * The row without the memo, which draws whenever its parent does. Any role other than 'user' gets
 * the pet's layout.
 */
export function ChatMessageRowInner(props: ChatMessageRowProps) {
  return props.msg.role === 'user' ? <UserRow {...props} /> : <AssistantRow {...props} />;
}

/** Rows come from outside: whatever stands where the text belongs, the row is drawn. */
const textOf = ({ content }: ChatMessage): string => (typeof content === 'string' ? content : '');

// ── The user ─────────────────────────────────────────────────────────────────────────────────────────────────────────

function UserRow({ meSource, meLetter, onOpenSettings, ...message }: ChatMessageRowProps) {
  useAppTheme();
  // The bubble comes before the avatar, and the row is pushed to the right end, so the user's
  // avatar stands at the outer edge.
  return (
    <View style={[styles.row, styles.mine]}>
      <UserBubble {...message} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="我的设置"
        hitSlop={6}
        onPress={onOpenSettings}
        style={styles.avatar}
      >
        <UserAvatar source={meSource} letter={meLetter} />
      </Pressable>
    </View>
  );
}

/**
 * What remains after the user's row has taken out the three props for its avatar. The rest is
 * passed on unnamed, so a new row prop reaches the bubble by itself.
 */
type BubbleProps = Omit<ChatMessageRowProps, 'meSource' | 'meLetter' | 'onOpenSettings'>;

/**
 * Chooses one of three looks by trying the screenshot format first, then the picture format, and
 * taking the plain bubble when neither parser recognises the text.
 */
function UserBubble({ msg, screenshotExpanded, onToggleScreenshotSource, onLongPressMessage }: BubbleProps) {
  const { colors } = useAppTheme();
  const content = textOf(msg);
  // Both parsers run before the first return, because hooks must be called in the same order on
  // each render. They depend on the text alone, so expanding a screenshot does not parse it again.
  const screenshot = useMemo(() => parseScreenshotAssistantDisplayMessage(content), [content]);
  const picture = useMemo(() => parseChatVisionContextMessage(content), [content]);
  // Shared by all three looks, so that a long press takes equally long and opens the same actions
  // everywhere. The thumbnails use the same 300 milliseconds.
  const hold = { delayLongPress: 300, onLongPress: () => onLongPressMessage(msg) };

  // A tap only reports the message id. The parent changes the expanded flag, which is a drawn
  // prop, and so the row comes back in its other state.
  if (screenshot) {
    return (
      <Pressable
        {...hold}
        accessibilityRole="button"
        accessibilityLabel="截图识别，本机提取"
        accessibilityHint="点击展开或收起识别文字，长按打开消息操作"
        aria-expanded={screenshotExpanded}
        onPress={() => onToggleScreenshotSource(msg.id)}
        style={[styles.source, styles.screenshot]}
      >
        <ScreenshotSource {...screenshot} expanded={screenshotExpanded} />
      </Pressable>
    );
  }
  // Only the question is drawn from the parsed text; the model's description stays hidden. The
  // card is not one accessible element, since that would hide the picture buttons inside it from a
  // screen reader. The thumbnails get the long press too, because an inner pressable takes the
  // touch and the card would not notice it.
  if (picture) {
    return (
      <Pressable
        {...hold}
        accessible={false}
        accessibilityLabel={`图片提问，${picture.question}`}
        accessibilityHint="长按可复制、重新编辑或删除后续对话"
        style={[styles.source, styles.picture]}
      >
        <ChatMessageImages imageUris={msg.imageUris} onLongPress={hold.onLongPress} />
        <View style={styles.label}>
          <Icon name="eye-outline" size={iconSize.xs} color={colors.brandDark} />
          <Text style={styles.labelText}>珀珀看图</Text>
        </View>
        <Text style={styles.question}>{picture.question}</Text>
      </Pressable>
    );
  }
  // Here the text appears exactly as it was stored, including text that resembles one of the
  // formats above but was not accepted by its parser.
  return (
    <Pressable
      {...hold}
      accessibilityHint="长按可复制、重新编辑、再次发送或删除后续对话"
      style={({ pressed }) => [styles.bubble, pressed && styles.held]}
    >
      <Text style={styles.myText}>{content}</Text>
    </Pressable>
  );
}

/**
 * A null or empty question means that the screenshot was sent without one; a fixed line then takes
 * the place of the question box.
 */
type ScreenshotSourceProps = { question: string | null; ocrText: string; expanded: boolean };

/**
 * Holds no state of its own. Folded, the read text is cut to three lines by the text element;
 * expanded, the limit is undefined, which means none. The chevron and the line at the bottom
 * follow the same flag.
 */
function ScreenshotSource({ question, ocrText, expanded }: ScreenshotSourceProps) {
  const { colors } = useAppTheme();
  return (
    <>
      <View style={styles.head}>
        <View style={styles.scan}>
          <Icon name="scan-outline" size={iconSize.sm} color={colors.brandDark} />
        </View>
        <View style={styles.headings}>
          <Text style={styles.sourceTitle}>截图识别 · 本机提取</Text>
          <Text style={styles.sourceNote}>原图未上传，仅发送识别文字</Text>
        </View>
        <Icon name={expanded ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.muted} />
      </View>
      {question ? (
        <View style={styles.asked}>
          <Text style={styles.labelText}>我的问题</Text>
          <Text style={styles.question}>{question}</Text>
        </View>
      ) : (
        <Text style={styles.question}>请珀珀直接解读</Text>
      )}
      <Text numberOfLines={expanded ? undefined : 3} style={styles.read}>
        {ocrText}
      </Text>
      <Text style={styles.toggle}>{expanded ? '收起识别文字' : '展开识别文字'}</Text>
    </>
  );
}

// ── The pet ──────────────────────────────────────────────────────────────────────────────────────────────────────────

function AssistantRow({
  msg,
  mipoAvatar,
  mood,
  assistantUserId,
  medicalFeedback,
  onLongPressMessage,
  onOpenSettings,
  onMeasureReply,
  onSubmitMedicalFeedback,
}: ChatMessageRowProps) {
  // The reply's text is selectable and has no long press of its own, so the button below it opens
  // the actions that a long press opens on a user's message. The feedback prompt needs both the
  // feedback data and a message that is not marked as a crisis. An answer is passed on as true or
  // false, a retry without any value.
  const { colors } = useAppTheme();
  // The height is that of the whole row, margins excluded. It is reported again whenever the
  // layout changes, for instance when the feedback prompt appears and makes the row taller.
  return (
    <View style={styles.row} onLayout={({ nativeEvent }) => onMeasureReply(msg.id, nativeEvent.layout.height)}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="珀珀设置"
        hitSlop={6}
        onPress={onOpenSettings}
        style={styles.avatar}
      >
        <MipoAvatar avatar={mipoAvatar} mood={mood} />
      </Pressable>
      <View style={styles.reply}>
        <PetBubble>
          <AssistantMessageText selectable content={textOf(msg)} userId={assistantUserId} style={styles.petText} />
        </PetBubble>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="更多消息操作"
          accessibilityHint="复制整条、收藏、保存或基于这条回复继续创作"
          hitSlop={7}
          onPress={() => onLongPressMessage(msg)}
          style={({ pressed }) => [styles.more, pressed && styles.held]}
        >
          <Icon name="ellipsis-horizontal" size={iconSize.xs} color={colors.muted} />
          <Text style={styles.moreText}>更多</Text>
        </Pressable>
        {msg.medicalSafetyFeedback && !msg.isCrisis ? (
          <MedicalSafetyPrompt
            status={medicalFeedback?.status}
            onAnswer={(helpful) => onSubmitMedicalFeedback(msg, helpful)}
            onRetry={() => onSubmitMedicalFeedback(msg)}
          />
        ) : null}
      </View>
    </View>
  );
}

/**
 * Bubbles and cards stop at 82% of the row, which leaves room for the avatar. The screenshot card
 * wants 330, so that limit takes over once the row is narrower than about 402; at 360 the card is
 * about 295 wide. The least height of the user's bubble, 41, is one line of 23 with 9 above and
 * below.
 */
const styles = createThemedStyles((colors) => ({
  row: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    alignItems: 'flex-start',
    width: '100%',
    maxWidth: 640,
    marginVertical: spacing.sm,
  },
  mine: { alignSelf: 'flex-end', justifyContent: 'flex-end' },
  avatar: { flexShrink: 0 },

  held: { opacity: 0.8 },
  bubble: {
    flexShrink: 1,
    minWidth: 42,
    minHeight: 41,
    maxWidth: '82%',
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderRadius: radius.lg,
    backgroundColor: colors.brand,
  },
  myText: { fontSize: font.h3, lineHeight: 23, color: colors.onBrand },
  reply: { flexShrink: 1, maxWidth: '82%', alignItems: 'flex-start' },
  petText: { fontSize: font.h3, lineHeight: 24, color: colors.ink },
  more: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    minHeight: 30,
    paddingHorizontal: spacing.sm,
    borderRadius: radius.pill,
  },
  moreText: { fontSize: font.tiny, color: colors.muted },
  source: {
    flexShrink: 1,
    maxWidth: '82%',
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.brandSoft,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  screenshot: { width: 330 },
  picture: { width: 248 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  scan: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: colors.brandTint,
  },
  headings: { flex: 1 },
  sourceTitle: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold, color: colors.ink },
  sourceNote: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  asked: { gap: 2, padding: spacing.sm, borderRadius: radius.sm, backgroundColor: colors.brandTint },
  label: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  labelText: { fontSize: font.tiny, lineHeight: 16, fontWeight: font.w_semibold, color: colors.brandDark },
  question: { fontSize: font.body, lineHeight: 21, color: colors.ink },
  read: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  toggle: { alignSelf: 'flex-end', fontSize: font.tiny, fontWeight: font.w_semibold, color: colors.brandDark },
}));
