/*
 * Draws what will be sent along with the next question: the result of a clinical tool, chosen
 * pictures, or a reference to the user's own content. The tool and the reference share one strip
 * layout, and all three use the same round remove button. The attachments belong to the parent,
 * which gets a callback for each removal and passes the new state back in. Only whether the
 * suggested questions are unfolded is kept here.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { CHAT_USER_REFERENCE_LABELS } from '@/chat/chatReferences';
import { CHAT_VISION_MAX_IMAGES } from '@/chat/chatVisionDraft';
import { recommendedQuestionLayout } from '@/chat/clinicalToolContext';
import {
  accentWash,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import type { ChatUserReferenceDraft, ClinicalToolContext } from '@/contracts/chatContext';
import { AppImage } from '@/native/AppImage';
import { REFERENCE_ICONS } from './referenceIcons';

/**
 * The label has to name what is removed, because the button shows nothing but a cross. The circle
 * is 26 wide, and the touch area reaches 8 further on each side, which makes 42.
 */
function Remove({ label, onPress }: { label: string; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
    >
      <Icon name="close" size={iconSize.sm} color={colors.muted} />
    </Pressable>
  );
}

/**
 * With a label the strip is announced as a named group. Without one it gets neither name nor role,
 * and its texts and buttons speak for themselves. The children are placed after the texts, at the
 * end of the line.
 */
type StripProps = { icon: IconName; title: string; text: string; label?: string; children?: ReactNode };

/** One thing that goes along, on a line of its own. */
function Strip({ icon, title, text, label, children }: StripProps) {
  // Title and text are held to one line each, so the strip keeps its height however long a tool's
  // result or a note's title is.
  const { colors } = useAppTheme();
  return (
    <View accessibilityLabel={label} role={label ? 'group' : undefined} style={styles.strip}>
      <View style={styles.bubble}>
        <Icon name={icon} size={iconSize.md} color={colors.brandDark} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text numberOfLines={1} style={styles.text}>
          {text}
        </Text>
      </View>
      {children}
    </View>
  );
}

/**
 * Opening passes the tool's id, removing passes nothing, as there is one tool at a time.
 */
type ComposerToolProps = {
  tool: ClinicalToolContext;
  onOpen(toolId: string): void;
  onRemove(): void;
  /** Puts a question into the field, to be changed before it is sent. */
  onAsk(question: string): void;
};

/** The result of a clinical tool, and what is worth asking about it. */
export function ComposerTool({ tool, onOpen, onRemove, onAsk }: ComposerToolProps) {
  useAppTheme();
  // Belongs to this mounted component and not to the tool: if another tool is passed in without a
  // new key, the list stays as it was, folded or not.
  const [expanded, setExpanded] = useState(false);
  // The layout decides which questions are visible and how many are left for the link to announce.
  // A question's text is also its key, so no text may occur twice among the visible ones.
  const { visible, hiddenCount } = recommendedQuestionLayout(tool, expanded);
  // Absent parts of the result are filtered out before joining. A result with a classification
  // reads 'result · classification', and a result alone has no stray separator.
  return (
    <>
      <Strip
        icon="medkit-outline"
        title={`已带入：${tool.toolName}`}
        text={[tool.resultText, tool.classification].filter(Boolean).join(' · ')}
      >
        <TextLink label="查看原工具" onPress={() => onOpen(tool.toolId)} />
        <Remove label="移除临床工具上下文" onPress={onRemove} />
      </Strip>
      <View style={styles.questionsHead}>
        <Text style={styles.text}>推荐追问</Text>
        <TextLink
          label={expanded ? '收起' : `还有 ${hiddenCount} 个 · 展开`}
          accessibilityLabel={expanded ? '收起推荐追问' : `展开另外 ${hiddenCount} 个推荐追问`}
          onPress={() => setExpanded(!expanded)}
        />
      </View>
      <View style={styles.questions}>
        {visible.map((question) => (
          <Pressable
            key={question}
            accessibilityRole="button"
            onPress={() => onAsk(question)}
            style={({ pressed }) => [styles.question, pressed && styles.pressed]}
          >
            <Text numberOfLines={2} style={styles.questionText}>
              {question}
            </Text>
          </Pressable>
        ))}
      </View>
    </>
  );
}

/**
 * The label of a picture is shown only while it is the only one; with more, the text speaks of
 * their order.
 */
type ComposerImagesProps = { images: readonly { uri: string; label: string }[]; onRemove(index: number): void };

/**
 * Expects at least one picture, since the text for a count of one or less reads the label of the
 * first. The parent leaves the component out when there are none.
 */
export function ComposerImages({ images, onRemove }: ComposerImagesProps) {
  useAppTheme();
  // The index is both the key and what a removal reports, so it means the place at this drawing.
  // With pictures A, B, A, removing index 2 takes the second A, which an address could not tell
  // from the first.
  const count = images.length;
  // Taps are handled while the keyboard is up, so a picture can be removed in the middle of typing
  // without the first tap only closing the keyboard.
  return (
    <View accessibilityLabel={`已添加 ${count} 张图片`} role="group" style={styles.images}>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        style={styles.thumbnails}
        contentContainerStyle={styles.thumbnailRow}
      >
        {images.map(({ uri }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may be chosen twice
          <View key={index}>
            <AppImage source={uri} style={styles.thumbnail} />
            <View style={styles.corner}>
              <Remove label={`移除第 ${index + 1} 张图片`} onPress={() => onRemove(index)} />
            </View>
          </View>
        ))}
      </ScrollView>
      <View style={styles.imageTexts}>
        <Text style={styles.title}>{`已添加图片 ${count}/${CHAT_VISION_MAX_IMAGES}`}</Text>
        <Text style={styles.text}>
          {count > 1
            ? '按这个顺序和问题一起发送，点「+」还能继续加'
            : `${images[0].label} · 和问题一起发送，点「+」可以再加几张`}
        </Text>
      </View>
    </View>
  );
}

type ComposerReferenceProps = { reference: ChatUserReferenceDraft; onRemove(): void };

/**
 * The kind picks both the icon and the word for it. The spoken label and the shown title are
 * written separately, so a change of wording has to be made in both.
 */
export function ComposerReference({ reference: { kind, title }, onRemove }: ComposerReferenceProps) {
  const label = CHAT_USER_REFERENCE_LABELS[kind];
  return (
    <Strip
      icon={REFERENCE_ICONS[kind]}
      label={`已引用${label}：${title}`}
      title={`已引用${label} · ${title}`}
      text="只随这一次提问发送"
    >
      <Remove label="移除引用" onPress={onRemove} />
    </Strip>
  );
}

/**
 * The remove button sits 6 outside its thumbnail, and the scrolled row has a padding of 6 at the
 * top and right so that it is not clipped there. Questions start at 44% of the width, so two fit
 * on a line and a third wraps; growing lets them fill the line, and one left alone takes all of
 * it.
 */
const styles = createThemedStyles((colors) => ({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  bubble: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    backgroundColor: accentWash(colors),
  },
  texts: { flex: 1, minWidth: 0 },
  title: { fontSize: font.small, lineHeight: 19, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  remove: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: colors.cardTint,
  },
  pressed: { opacity: 0.7 },
  // The link is taller than its line.
  questionsHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginVertical: -8 },
  questions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  question: {
    flexGrow: 1,
    flexBasis: '44%',
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  questionText: { fontSize: font.small, lineHeight: 18, color: colors.brandDark },
  images: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  thumbnails: { flexGrow: 0, flexShrink: 1, maxWidth: '60%' },
  thumbnailRow: { gap: spacing.sm, paddingTop: 6, paddingRight: 6 },
  thumbnail: { width: 56, height: 56, borderRadius: radius.sm, backgroundColor: colors.cardTint },
  corner: { position: 'absolute', top: -6, right: -6 },
  imageTexts: { flex: 1, minWidth: 110 },
}));
