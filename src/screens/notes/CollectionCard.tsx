/*
 * Draws one collected item as a card from which it can be read, saved as a note, traced to its
 * source or removed. The card keeps no state: each press hands the whole item to a callback, and
 * the owner of the list decides what follows. It is memoised, so it is spared a render from its
 * parent as long as the item and the four callbacks keep their identity.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { kindLook } from '@/collections/kinds';
import { collectionPreview } from '@/collections/reading';
import {
  Card,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  RoundButton,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import type { CollectionItem } from '@/contracts/collections';
import { shortDateLabel, timeLabel } from '@/core/days';

type CollectionCardProps = {
  item: CollectionItem;
  onRead(item: CollectionItem): void;
  onSave(item: CollectionItem): void;
  onOpenSource(item: CollectionItem): void;
  /**
   * Called on the press itself. Any question before the removal is up to the receiver.
   */
  onRemove(item: CollectionItem): void;
};

export const CollectionCard = memo(function CollectionCard({
  item,
  onRead,
  onSave,
  onOpenSource,
  onRemove,
}: CollectionCardProps) {
  const { colors } = useAppTheme();
  const { title, summary, kind, updatedAt } = item;
  const { label, icon } = kindLook(kind);
  // The labels for reading and removing carry the title, so that a screen reader can tell one
  // card's buttons from the next one's. An empty summary leaves out its whole text element, and
  // with it the gap it would cause.
  return (
    <Card tone="solid" padding={spacing.md}>
      <View style={[styles.row, styles.top]}>
        <Icon name={icon} size={iconSize.md} color={colors.brand} />
        <Text style={styles.kind}>{label}</Text>
        <RoundButton
          label={`取消收藏：${title}`}
          icon="ellipsis-horizontal"
          color={colors.muted}
          onPress={() => onRemove(item)}
        />
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`阅读全文：${title}`}
        onPress={() => onRead(item)}
        style={({ pressed }) => [styles.text, pressed && styles.pressed]}
      >
        <Text numberOfLines={2} style={styles.title}>
          {title}
        </Text>
        {summary ? (
          <Text numberOfLines={4} style={styles.summary}>
            {collectionPreview(summary)}
          </Text>
        ) : null}
        <Text style={styles.more}>阅读全文 ›</Text>
      </Pressable>
      <View style={[styles.row, styles.bottom]}>
        <Text style={styles.time}>{`${shortDateLabel(updatedAt)} ${timeLabel(updatedAt)}`}</Text>
        <TextLink label="查看来源" onPress={() => onOpenSource(item)} />
        <TextLink label="存到笔记" onPress={() => onSave(item)} />
      </View>
    </Card>
  );
});

/**
 * With the line limits above, a title takes at most 2 × 23 = 46 units of height and a summary 4 ×
 * 22 = 88, before the system's text size scales them.
 */
const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  // What is pressed has more room around its words than the eye needs.
  top: { marginTop: -spacing.sm, marginRight: -spacing.sm },
  bottom: { marginBottom: -spacing.sm, marginRight: -spacing.md },
  kind: { flex: 1, fontSize: font.small, fontWeight: font.w_medium, color: colors.inkSoft },
  text: { gap: spacing.xs },
  title: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  summary: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  more: { fontSize: font.small, lineHeight: 22, fontWeight: font.w_medium, color: colors.brand },
  time: { flex: 1, fontSize: font.tiny, color: colors.muted },
  pressed: { opacity: 0.6 },
}));
