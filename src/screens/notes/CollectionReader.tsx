/*
 * Shows one collected item in a modal card: a spinner at first, then its text, or a notice with a
 * retry button. It loads nothing itself; the `reading` from the parent says how far things are,
 * and the buttons report back through callbacks. While the card closes, `reading` is already null,
 * so the content is drawn from the last one that was not. Visibility still follows the prop
 * itself.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import { kindLook } from '@/collections/kinds';
import { askedBefore } from '@/collections/reading';
import { AssistantMessageText } from '@/components/AssistantMessageText';
import { Button, createThemedStyles, font, radius, ScrollableModalCard, spacing, useAppTheme } from '@/components/ui';
import type { CollectionDetail, CollectionItem } from '@/contracts/collections';
import { useLast } from '@/core/react';
import { useAuth } from '@/session/authContext';
import type { Reading } from './useCollectionReader';

type CollectionReaderProps = {
  /** Null closes the card, which goes on to show what it did until it is gone. */
  reading: Reading | null;
  onClose(): void;
  /**
   * Gets the whole reading, not just the item, so that the parent can repeat the attempt with the
   * same purpose.
   */
  onRetry(reading: Reading): void;
  onOpenSource(item: CollectionItem): void;
  /**
   * Takes the loaded detail, which is why the footer waits until there is one.
   */
  onSave(detail: CollectionDetail): void;
};

/** One collected item with its whole text. */
export function CollectionReader({ reading, onClose, onRetry, onOpenSource, onSave }: CollectionReaderProps) {
  const { colors } = useAppTheme();
  const { last } = useLast(reading);
  // Nothing has been opened yet, so there is no title to show and no card to mount.
  if (!last) return null;
  const { item, detail, failed } = last;
  // `failed` is tested before `detail`, so a failure is shown even if a text is at hand. With
  // neither of them the item is still loading.
  return (
    <ScrollableModalCard
      visible={reading !== null}
      title={item.title}
      subtitle={kindLook(item.kind).label}
      onClose={onClose}
      footer={
        detail ? (
          <View style={styles.buttons}>
            <Button label="查看来源" variant="secondary" style={styles.button} onPress={() => onOpenSource(item)} />
            <Button label="存到笔记" style={styles.button} onPress={() => onSave(detail)} />
          </View>
        ) : undefined
      }
    >
      {failed ? (
        <View style={styles.waiting}>
          <Text role="alert" style={styles.failed}>
            内容暂时没有加载好，可能已被移除，请重试。
          </Text>
          <Button label="重新加载" variant="secondary" size="sm" icon="refresh" onPress={() => onRetry(last)} />
        </View>
      ) : detail ? (
        <Content {...detail} />
      ) : (
        <ActivityIndicator accessibilityLabel="正在读取" color={colors.brandSoft} style={styles.waiting} />
      )}
    </ScrollableModalCard>
  );
}

/**
 * The three parts are decided separately. An incomplete item without text shows both the warning
 * and the line that says there is none, and the context still follows if it exists.
 */
function Content({ content, context, incomplete }: CollectionDetail) {
  useAppTheme();
  const { accountId } = useAuth();
  return (
    <View style={styles.content}>
      {incomplete ? <Text style={styles.note}>原聊天已不可用，以下为当时保留的收藏摘要，可能不完整。</Text> : null}
      {content ? (
        <AssistantMessageText content={content} selectable userId={accountId ?? ''} style={styles.text} />
      ) : (
        <Text style={styles.nothing}>这条收藏没有文字内容。</Text>
      )}
      {context ? (
        <Text selectable style={styles.context}>
          {askedBefore(context)}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * `waiting` serves the spinner as well as the failure, so a change to its padding moves both.
 */
const styles = createThemedStyles((colors) => ({
  waiting: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xxl },
  failed: { fontSize: font.body, lineHeight: 22, textAlign: 'center', color: colors.dangerText },
  content: { gap: spacing.md },
  note: {
    padding: spacing.md,
    borderRadius: radius.md,
    fontSize: font.small,
    lineHeight: 20,
    color: colors.inkSoft,
    backgroundColor: colors.warningTint,
  },
  text: { fontSize: font.body, lineHeight: 23, color: colors.ink },
  nothing: { fontSize: font.body, lineHeight: 22, color: colors.muted },
  context: {
    padding: spacing.md,
    borderRadius: radius.md,
    fontSize: font.small,
    lineHeight: 20,
    color: colors.inkSoft,
    backgroundColor: colors.cardTint,
  },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
}));
