/*
 * Draws one message of the home screen as a bubble, coloured and labelled by its kind. The body
 * reports holding and opening to the caller, while an optional arrow runs the action that belongs
 * to the message. The view keeps no state of its own, so how long a message stays is up to the
 * caller.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, radius, spacing, useAppTheme } from '@/components/ui';
import type { HomeBubble, HomeBubbleKind } from '@/home/chatter';

/**
 * A null accent means the colour comes from the theme. The Record type makes the compiler ask for
 * an entry when a kind is added.
 */
export const BUBBLE_META: Readonly<Record<HomeBubbleKind, { label: string; accent: string | null }>> = {
  companion: { label: '珀珀说', accent: null },
  coach: { label: '学习教练', accent: '#6f5bb3' },
  memory: { label: '记忆提醒', accent: '#546ca8' },
  wrong: { label: '错题回顾', accent: '#b85c5c' },
  plan: { label: '计划提醒', accent: '#a66c21' },
  bookkeeping: { label: '账本回声', accent: '#96713a' },
  status: { label: '状态消息', accent: '#70758e' },
};

type HomeBubbleViewProps = {
  /**
   * Its kind may be missing, in which case the bubble is shown as companion.
   */
  bubble: HomeBubble;
  /** Where the message leads, if anywhere. */
  action: { label: string; run(): void } | null;
  /** A message under a finger stays. */
  onHold(held: boolean): void;
  /**
   * Runs on a press of the body; the arrow calls action.run instead.
   */
  onOpen(): void;
};

export function HomeBubbleView({ bubble, action, onHold, onOpen }: HomeBubbleViewProps) {
  const { colors } = useAppTheme();
  const { label, accent } = BUBBLE_META[bubble.kind ?? 'companion'];
  // For companion the accent is null, so the theme's brandDark colours the edge, dot and label;
  // coach keeps its fixed #6f5bb3.
  const color = accent ?? colors.brandDark;
  // The two press areas are siblings, not nested, so pressing the arrow neither opens the message
  // nor reports a hold. Without an action the arrow is left out and the body takes the whole
  // width.
  return (
    <View style={[styles.bubble, { borderLeftColor: color }]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}：${bubble.text}`}
        accessibilityHint="点按查看完整消息"
        onPressIn={() => onHold(true)}
        onPressOut={() => onHold(false)}
        onPress={onOpen}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <View style={styles.tag}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text style={[styles.label, { color }]}>{label}</Text>
          <Text style={styles.more}>详情</Text>
        </View>
        <Text style={styles.text}>{bubble.text}</Text>
      </Pressable>
      {action ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={action.label}
          onPress={action.run}
          style={({ pressed }) => [styles.arrow, pressed && styles.pressed]}
        >
          <Icon name="arrow-forward" size={20} color={color} />
        </Pressable>
      ) : null}
    </View>
  );
}

/**
 * The body's flex takes the width that the arrow leaves. The arrow keeps 48 by 48 around an icon
 * of 20, so it is easy to hit.
 */
const styles = createThemedStyles((colors) => ({
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    width: '100%',
    maxWidth: 460,
    borderLeftWidth: 3,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  body: { flex: 1, gap: 2, paddingVertical: spacing.sm, paddingHorizontal: spacing.md },
  tag: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  label: { flex: 1, fontSize: 11, fontWeight: font.w_bold },
  more: { fontSize: 11, color: colors.muted },
  text: { fontSize: font.small, lineHeight: 19, color: colors.ink },
  arrow: { width: 48, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.65 },
}));
