/*
 * Shows one task's full text, with an optional picture, in a modal card. The modal is open exactly
 * while a notice is passed in, and the card reports back through callbacks, so reading, closing
 * and link handling are decided by the caller. Inside the card, three scroll view events feed one
 * hook, which turns heights and offset into two flags: one draws a line above the footer, the
 * other a hint that more text lies below.
 */
import { useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { BroadcastImageCard } from '@/components/BroadcastImageCard';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { Task } from '@/contracts/task';
import { CAT_META, deriveCategory } from '@/tasks/categories';
import { type NoticeScrollMetrics, noticeBodyOverflows, noticeHasMoreBelow } from '@/tasks/noticeScroll';
import { isOfficialReleasePageLink, taskDetailActionLabel } from '@/tasks/tapAction';

type TaskNoticeProps = {
  /**
   * Null closes the modal, so there is no separate visible flag to keep in step with it.
   */
  notice: Task | null;
  /** Leaves it unread. */
  onClose(): void;
  /**
   * Called by the bottom button, while a request to close the modal goes to onClose instead.
   */
  onAcknowledge(): void;
  onOpenLink(task: Task): void;
};

/** The whole text of a task. */
export function TaskNotice({ notice, onClose, onAcknowledge, onOpenLink }: TaskNoticeProps) {
  useAppTheme();
  return (
    <ModalLayer
      visible={notice !== null}
      onRequestClose={onClose}
      animation="pop"
      label={notice ? CAT_META[deriveCategory(notice)].label : undefined}
      backdropLabel="关闭通知详情"
      style={styles.place}
    >
      {notice ? (
        <NoticeCard key={notice.id} notice={notice} onAcknowledge={onAcknowledge} onOpenLink={onOpenLink} />
      ) : null}
    </ModalLayer>
  );
}

/**
 * Keyed by the task's id in its caller, so a different notice mounts a new card whose measurements
 * start from zero instead of inheriting the last one's scroll position.
 */
function NoticeCard({
  notice,
  onAcknowledge,
  onOpenLink,
}: Pick<TaskNoticeProps, 'onAcknowledge' | 'onOpenLink'> & { notice: Task }) {
  const { colors } = useAppTheme();
  const category = deriveCategory(notice);
  const { icon, accent, label } = CAT_META[category];
  // Without a label there is no link button, and the acknowledge button then becomes the primary
  // one.
  const action = taskDetailActionLabel(notice, category);
  const { overflows, moreBelow, measure } = useNoticeScroll();
  return (
    <View style={styles.card}>
      <View style={styles.tag}>
        <Icon name={icon} size={iconSize.md} color={accent} />
        <Text accessibilityRole="header" style={[styles.tagText, { color: accent }]}>
          {isOfficialReleasePageLink(notice.link) ? '珀珀来信' : label}
        </Text>
      </View>
      <View style={styles.body}>
        <ScrollView
          scrollEventThrottle={32}
          onLayout={({ nativeEvent }) => measure({ viewportHeight: nativeEvent.layout.height })}
          onContentSizeChange={(_, contentHeight) => measure({ contentHeight })}
          onScroll={({ nativeEvent }) => measure({ offsetY: nativeEvent.contentOffset.y })}
          contentContainerStyle={styles.content}
        >
          <Text selectable style={styles.text}>
            {notice.description}
          </Text>
          {notice.imageUrl ? <BroadcastImageCard url={notice.imageUrl} alt={notice.imageAlt} /> : null}
        </ScrollView>
        {moreBelow ? (
          <View pointerEvents="none" style={styles.more}>
            <Icon name="chevron-down" size={iconSize.xs} color={colors.muted} />
            <Text style={styles.moreText}>下面还有内容，向上滑动继续看</Text>
          </View>
        ) : null}
      </View>
      <View style={[styles.footer, overflows && styles.divided]}>
        {action ? <Button full label={action} onPress={() => onOpenLink(notice)} /> : null}
        <Button full label="知道了" variant={action ? 'secondary' : 'primary'} onPress={onAcknowledge} />
      </View>
    </View>
  );
}

/** Whether the text is longer than its window, drawn anew only when that changes. */
function useNoticeScroll() {
  // Kept in a ref because scroll events come often and a write here must not redraw the card.
  const metrics = useRef<NoticeScrollMetrics>({ contentHeight: 0, viewportHeight: 0, offsetY: 0 });
  const [shown, setShown] = useState({ overflows: false, moreBelow: false });
  // Each event knows just its own number, hence the partial change. After a layout of 400 and a
  // content height of 900, scrolling to 120 replaces offsetY and leaves the other two as they
  // were.
  function measure(change: Partial<NoticeScrollMetrics>) {
    Object.assign(metrics.current, change);
    const overflows = noticeBodyOverflows(metrics.current);
    const moreBelow = noticeHasMoreBelow(metrics.current);
    // Handing back the held object lets React skip the redraw. A fresh object with equal flags
    // would count as a change on each scroll event.
    setShown((held) =>
      held.overflows === overflows && held.moreBelow === moreBelow ? held : { overflows, moreBelow },
    );
  }
  return { ...shown, measure };
}

/**
 * The body may shrink, so once the card reaches 80% of the height the text scrolls and the footer
 * keeps its place. The hint floats over the body's lower edge and lets touches through to the
 * text.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  card: {
    width: '100%',
    maxWidth: 480,
    maxHeight: '80%',
    padding: spacing.xl,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  tag: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: spacing.sm },
  tagText: { fontSize: font.small, fontWeight: font.w_semibold },
  body: { flexShrink: 1 },
  content: { gap: spacing.md, paddingVertical: spacing.xs },
  text: { fontSize: font.h3, lineHeight: 26, color: colors.ink },
  more: {
    position: 'absolute',
    bottom: 0,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: spacing.md,
    paddingVertical: 6,
    borderRadius: radius.pill,
    backgroundColor: colors.cardTint,
    ...shadow.soft,
  },
  moreText: { fontSize: font.tiny, color: colors.muted },
  footer: { gap: spacing.sm, marginTop: spacing.md },
  divided: { paddingTop: spacing.md, borderTopWidth: 1, borderTopColor: colors.line },
}));
