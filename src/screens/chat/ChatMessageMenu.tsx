/*
 * Presents the actions for one chat message in a bottom sheet, as titled groups of icon tiles.
 * Opening is controlled from outside through the menu prop; the sheet then derives its groups anew
 * on each render from the message, the user text before it and the present chat state. Nothing is
 * kept here: every press goes out through a callback, and busy flags come back in as props. Some
 * tiles close the menu before they act, others leave that to their handler.
 */
import { Pressable, ScrollView, Text, type TextStyle, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { parseChatVisionContextMessage } from '@/chat/chatVisionDraft';
import { detectChatScene } from '@/chat/quickActions';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ChatMessage } from '@/contracts/chat';
import { isBuilt } from '@/navigation/notHereYet';

/** The message whose menu is open, and what the user had said before it. */
export type MessageMenuState = { message: ChatMessage; contextUserText: string };
export type MessageCreateKind = 'flowchart' | 'diagram' | 'document' | 'disease-mindmap' | 'quiz';
/**
 * Names the one save that is running. A single value is enough because the tiles for all three are
 * disabled while any of them is busy.
 */
export type QuickBusy = 'collection' | 'memory' | 'review' | null;

/**
 * Copying, editing, resending, deleting and creating are called without closing the menu first, so
 * it stays open unless their handler closes it. The remaining actions run after closeMessageMenu.
 */
type MenuActions = {
  closeMessageMenu(): void;
  copyMessage(text: string): void;
  editUserMessage(message: ChatMessage): void;
  resendUserMessage(text: string): void;
  confirmDeleteMessage(message: ChatMessage): void;
  handleSaveCollection(message: ChatMessage, contextText: string): void;
  openChatNoteCapture(message: ChatMessage, contextText: string): void;
  handleSaveMemory(text: string): void;
  handleReexplain(): void;
  handleAddReview(text: string): void;
  reportMessage(content: string): void;
  runMessageCreateAction(kind: MessageCreateKind): void;
  /** Turns a reply into pictures. */
  onShareReply(message: ChatMessage): void;
};

type ChatNow = {
  awaitingReply: boolean;
  deleteBusy: boolean;
  quickBusy: QuickBusy;
  curatedMode: boolean;
  lastAssistantId: string | null | undefined;
};

export type ChatMessageMenuProps = MenuActions &
  ChatNow & {
    /**
     * Null means closed.
     */
    menu: MessageMenuState | null;
    itemWidth: number;
  };

/**
 * A tile's icon is also its React key, so two tiles in one section must not share an icon. The
 * label is what is seen; spoken replaces it for screen readers when the short label says too
 * little.
 */
type Tile = {
  icon: IconName;
  label: string;
  spoken?: string;
  hint?: string;
  danger?: boolean;
  disabled?: boolean;
  press(): void;
};
type Section = { title: string; tiles: Tile[] };

/**
 * The scenes in which a reply counts as study material and may be added to the review reminders.
 */
const STUDY_SCENES = ['medical_learning', 'exam_study'];

/**
 * The optional last entry names the page a creation needs. An entry without one, such as the quiz,
 * passes the isBuilt filter unconditionally.
 */
const CREATIONS: readonly (readonly [MessageCreateKind, IconName, label: string, spoken: string, page?: string])[] = [
  ['flowchart', 'git-branch-outline', '流程图', '创建流程图', '图示工坊'],
  ['diagram', 'shapes-outline', '通用图示', '创建通用图示', '图示工坊'],
  ['document', 'document-text-outline', '文档', '创建文档', '文档工坊'],
  ['disease-mindmap', 'git-network-outline', '疾病导图', '创建疾病思维导图', '疾病思维导图'],
  ['quiz', 'help-circle-outline', '生成题目', '根据这段对话生成题目'],
];

/** What can be done with a message. Which of it is offered depends on who said it and on how it went. */
function sectionsOf({ message, contextUserText }: MessageMenuState, now: ChatNow, act: MenuActions): Section[] {
  const { content, isError, isCrisis } = message;
  const isPet = message.role === 'assistant';
  // Failed and crisis messages can still be copied, but they cannot be saved, shared, remembered
  // or built upon.
  const usable = !isError && !isCrisis;
  const usableReply = isPet && usable;
  // Only user messages are parsed, so a reply that happens to look like a picture question is
  // still treated as plain text.
  const picture = isPet ? null : parseChatVisionContextMessage(content);
  // Any running save blocks all three saving tiles, while only the one at work changes its label.
  const saving = now.quickBusy !== null;
  // Gives a list of one tile or none, so that spreading the results keeps the written order and
  // leaves no gaps for tiles that do not apply.
  const offer = (shown: boolean, tile: Tile): Tile[] => (shown ? [tile] : []);
  /** The menu is gone before what was chosen begins. */
  const leaving = (action: () => void) => () => {
    act.closeMessageMenu();
    action();
  };

  // Resending is shown but disabled while a reply is awaited, whereas sharing as a picture is
  // hidden then, and also when the reply is blank.
  const common = [
    ...offer(true, {
      icon: 'copy-outline',
      label: '复制',
      spoken: '复制整条',
      // Plain messages are copied as stored, with their bold marks. For a picture question only
      // the question is taken, since the content also holds the picture's description.
      press: () => act.copyMessage(picture ? `图片提问：${picture.question}` : content),
    }),
    ...offer(!isPet, { icon: 'create-outline', label: '重新编辑', press: () => act.editUserMessage(message) }),
    ...offer(!isPet && !picture, {
      icon: 'arrow-redo-outline',
      label: '再次发送',
      disabled: now.awaitingReply,
      press: () => act.resendUserMessage(content),
    }),
    ...offer(usable, {
      icon: 'bookmark-outline',
      label: now.quickBusy === 'collection' ? '收藏中…' : '收藏',
      spoken: '收藏到收藏夹',
      disabled: saving,
      press: leaving(() => act.handleSaveCollection(message, contextUserText)),
    }),
    ...offer(usableReply && !now.awaitingReply && content.trim() !== '', {
      icon: 'image-outline',
      label: '分享图片',
      spoken: '以图片分享这条回复',
      press: leaving(() => act.onShareReply(message)),
    }),
  ];

  // The filter has to come before the map, because the page name is dropped from the tile.
  const creations = CREATIONS.filter(([, , , , page]) => !page || isBuilt(page)).map(([kind, icon, label, spoken]) => ({
    icon,
    label,
    spoken,
    press: () => act.runMessageCreateAction(kind),
  }));

  // Answering differently is offered only on the last reply and only while nothing is awaited. For
  // the review tile it is the user's preceding text, not the reply, that decides the scene; an
  // unrecognised scene becomes an empty string, which is in no study list.
  const keepers = [
    ...offer(usable, {
      icon: 'reader-outline',
      label: '存为笔记',
      spoken: '保存到珀珀笔记',
      press: leaving(() => act.openChatNoteCapture(message, contextUserText)),
    }),
    ...offer(usableReply, {
      icon: 'heart-outline',
      label: now.quickBusy === 'memory' ? '记忆中…' : '记住这条',
      spoken: '让珀珀记住',
      disabled: saving,
      press: leaving(() => act.handleSaveMemory(content)),
    }),
    ...offer(usableReply && message.id === now.lastAssistantId && !now.awaitingReply, {
      icon: 'refresh-outline',
      label: '换种回答',
      spoken: '换个方式回答',
      press: leaving(act.handleReexplain),
    }),
    ...offer(usableReply && STUDY_SCENES.includes(detectChatScene(contextUserText) ?? ''), {
      icon: 'alarm-outline',
      label: now.quickBusy === 'review' ? '添加中…' : '加入复习',
      spoken: '加入复习提醒',
      disabled: saving,
      press: leaving(() => act.handleAddReview(content)),
    }),
  ];

  // Reporting is for replies only. The greeting cannot be deleted, and deleting is disabled while
  // another deletion or a reply is under way.
  const manage = [
    ...offer(isPet, {
      icon: 'flag-outline',
      label: '举报回复',
      spoken: '举报此回复',
      danger: true,
      press: leaving(() => act.reportMessage(content)),
    }),
    ...offer(message.id !== 'greeting', {
      icon: 'trash-outline',
      label: '删除这一轮及之后',
      hint: '会先二次确认，并删除所选消息所属完整一轮以及它之后的聊天',
      danger: true,
      disabled: now.deleteBusy || now.awaitingReply,
      press: () => act.confirmDeleteMessage(message),
    }),
  ];

  // When creations are offered, the keeping tiles move into the second group with them; otherwise
  // they join the first, so no group is left with only a title. A crisis reply, for example, gives
  // copy alone in the first group, no second group, then report and delete. A failed reply loses
  // the last group too and keeps only copy.
  const creates = usableReply && !now.curatedMode;
  return [
    { title: '常用操作', tiles: creates ? common : [...common, ...keepers] },
    ...(creates ? [{ title: '基于这条消息与此前对话', tiles: [...creations, ...keepers] }] : []),
    ...(isError ? [] : [{ title: '管理这条消息', tiles: manage }]),
  ];
}

/** The sheet that a long press on a question or "更多" below a reply opens. */
export function ChatMessageMenu({ menu, itemWidth, ...rest }: ChatMessageMenuProps) {
  useAppTheme();
  // With no menu open the role is undefined and the title falls to the user's wording, which does
  // not matter while the layer is hidden.
  const title = menu?.message.role === 'assistant' ? '珀珀的消息' : '我的消息';
  return (
    <ModalLayer
      visible={menu !== null}
      onRequestClose={rest.closeMessageMenu}
      animation="rise"
      label={title}
      backdropLabel="关闭消息菜单"
      style={styles.place}
    >
      {menu ? <MenuSheet title={title} menu={menu} itemWidth={itemWidth} {...rest} /> : null}
    </ModalLayer>
  );
}

type MenuSheetProps = ChatMessageMenuProps & { title: string; menu: MessageMenuState };

/**
 * Mounted only while a menu is set, so the message can be read here without a null check.
 */
function MenuSheet({ title, menu, itemWidth, ...rest }: MenuSheetProps) {
  useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { role, content } = menu.message;
  const picture = role === 'user' ? parseChatVisionContextMessage(content) : null;
  // Removes paired bold marks for the two-line preview: '先**休息**' becomes '先休息'. A lone pair of
  // stars without a partner stays as it is. The stored content is not changed.
  const preview = picture ? `图片提问：${picture.question}` : content.replace(/\*\*([^*]+)\*\*/gu, '$1');
  // The bottom padding is the larger of the safe area inset and the normal spacing, not their sum,
  // so devices without an inset still keep some room below the cancel button. The remaining props
  // are passed to sectionsOf twice because they hold both the chat state and the actions.
  return (
    <View style={[styles.sheet, { paddingBottom: Math.max(bottom, spacing.md) }]}>
      <View style={styles.grabber} />
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text numberOfLines={2} style={styles.preview}>
        {preview}
      </Text>
      <ScrollView showsVerticalScrollIndicator={false} style={styles.scroller} contentContainerStyle={styles.sections}>
        {sectionsOf(menu, rest, rest).map((section) => (
          <View key={section.title}>
            <Text style={styles.section}>{section.title}</Text>
            <View style={styles.grid}>
              {section.tiles.map((tile) => (
                <MenuTile key={tile.icon} width={itemWidth} {...tile} />
              ))}
            </View>
          </View>
        ))}
      </ScrollView>
      <Button full label="取消" variant="secondary" onPress={rest.closeMessageMenu} style={styles.cancel} />
    </View>
  );
}

/**
 * Danger only changes the colours; any confirmation is up to the action. The width comes from the
 * caller, which thereby decides how many tiles fit in a row before the grid wraps.
 */
function MenuTile({ width, icon, label, spoken = label, hint, danger, disabled, press }: Tile & { width: number }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken}
      accessibilityHint={hint}
      accessibilityState={{ disabled: !!disabled }}
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => [styles.tile, { width }, disabled && styles.off, pressed && styles.pressed]}
    >
      <View style={[styles.glyph, danger && styles.dangerGlyph]}>
        <Icon name={icon} size={22} color={danger ? colors.dangerText : colors.brandDark} />
      </View>
      <Text textBreakStrategy="balanced" style={[styles.label, danger && styles.dangerLabel]}>
        {label}
      </Text>
    </Pressable>
  );
}

/** Two lines of about the same length, rather than one character alone on the second. */
const balanced = { textWrap: 'balance' } as TextStyle;

/**
 * The scroller may shrink but not grow: a short menu makes a low sheet, and once the sheet reaches
 * 88% of the height only the tiles scroll, while the title and the cancel button stay in view.
 */
const styles = createThemedStyles((colors) => ({
  place: { justifyContent: 'flex-end', alignItems: 'center' },
  sheet: {
    width: '100%',
    maxWidth: 640,
    maxHeight: '88%',
    paddingHorizontal: spacing.lg,
    borderTopLeftRadius: radius.xl,
    borderTopRightRadius: radius.xl,
    backgroundColor: colors.bgSolid,
    ...shadow.float,
  },
  grabber: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginVertical: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: colors.line,
  },
  title: { fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold, color: colors.ink },
  preview: { marginTop: 2, fontSize: font.small, lineHeight: 19, color: colors.muted },
  scroller: { flexGrow: 0, flexShrink: 1, marginTop: spacing.sm },
  sections: { paddingBottom: spacing.sm },
  section: {
    marginTop: spacing.md,
    marginBottom: spacing.sm,
    fontSize: font.tiny,
    lineHeight: 16,
    fontWeight: font.w_semibold,
    color: colors.muted,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.sm, rowGap: spacing.md },
  tile: { alignItems: 'center', gap: 6 },
  glyph: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.lg,
    backgroundColor: accentWash(colors),
  },
  dangerGlyph: { backgroundColor: colors.dangerTint },
  label: { fontSize: font.tiny, lineHeight: 16, textAlign: 'center', color: colors.inkSoft, ...balanced },
  dangerLabel: { color: colors.dangerText },
  off: { opacity: 0.4 },
  pressed: { opacity: 0.7 },
  cancel: { marginTop: spacing.md },
}));
