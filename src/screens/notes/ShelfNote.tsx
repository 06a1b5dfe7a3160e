/*
 * Draws one note as a card in which the text and the round button are two separate press targets.
 * Tapping the text hands the whole `note` to `onOpen`; a long press on it and a tap on the button
 * both lead to `onMore`. The card holds no state of its own, so the parent decides through
 * `moving` and `disabled` when it is busy or blocked.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Card, createThemedStyles, font, RoundButton, radius, spacing, useAppTheme } from '@/components/ui';
import type { NoteRow } from '@/contracts/notes';
import { localDayKey, timeLabel } from '@/core/days';

type ShelfNoteProps = {
  note: NoteRow;
  folder?: string;
  /**
   * This very note is the one on its way: it shows as busy, while `disabled` alone blocks the
   * presses.
   */
  moving: boolean;
  /** Some note is being moved. */
  disabled: boolean;
  /**
   * `memo` compares props shallowly, so a parent that passes a new function each time has every
   * card drawn again.
   */
  onOpen(note: NoteRow): void;
  onMore(note: NoteRow): void;
};

/** One note of the shelf. */
export const ShelfNote = memo(function ShelfNote({ note, folder, moving, disabled, onOpen, onMore }: ShelfNoteProps) {
  const { colors } = useAppTheme();
  const title = note.title || '无标题';
  // A missing or empty folder and a source other than `study_save` fall out here. With folder '内科'
  // and a study excerpt there are two tags; with neither the list is empty and the row of tags is
  // left out.
  const tags = [folder, note.source === 'study_save' && '学习摘录'].filter(Boolean);
  return (
    <Card tone="solid" padding={0} style={styles.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`打开笔记 ${title}`}
        accessibilityHint="长按打开笔记操作"
        accessibilityState={{ disabled, busy: moving }}
        aria-busy={moving}
        disabled={disabled}
        onPress={() => onOpen(note)}
        onLongPress={() => onMore(note)}
        style={({ pressed }) => [styles.note, pressed && styles.pressed]}
      >
        <View style={styles.head}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          <Text style={styles.time}>{formatUpdatedAt(note.updatedAt)}</Text>
        </View>
        {note.excerpt ? (
          <Text numberOfLines={2} style={styles.excerpt}>
            {note.excerpt}
          </Text>
        ) : null}
        {tags.length > 0 ? (
          <View style={styles.tags}>
            {tags.map((tag) => (
              <Text key={tag || ''} numberOfLines={1} style={styles.tag}>
                {tag}
              </Text>
            ))}
          </View>
        ) : null}
      </Pressable>
      <RoundButton
        label={`笔记操作 ${title}`}
        icon="ellipsis-horizontal"
        color={colors.muted}
        busy={moving}
        disabled={disabled}
        onPress={() => onMore(note)}
      />
    </Card>
  );
});

/**
 * Compares day keys, not elapsed hours: a note from 23:50 shows its bare day key ten minutes
 * later, once midnight has passed.
 */
function formatUpdatedAt(at: number): string {
  return localDayKey(at) === localDayKey() ? `今天 ${timeLabel(at)}` : localDayKey(at);
}

const styles = createThemedStyles((colors) => ({
  card: { flexDirection: 'row', alignItems: 'flex-start' },
  note: { flex: 1, gap: spacing.xs, paddingLeft: spacing.lg, paddingVertical: spacing.md },
  head: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.sm },
  title: { flex: 1, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  time: { fontSize: font.tiny, color: colors.muted },
  excerpt: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.xs },
  tag: {
    maxWidth: '100%',
    paddingHorizontal: spacing.sm,
    borderRadius: radius.sm,
    fontSize: font.tiny,
    lineHeight: 20,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
    overflow: 'hidden',
  },
  pressed: { opacity: 0.6 },
}));
