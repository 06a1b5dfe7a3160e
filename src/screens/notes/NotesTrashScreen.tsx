/*
 * Lists deleted notes and offers to restore each or to delete it for good. `useServerData` holds
 * the list and `useNoteMoves` carries out both actions, with one `moving` value that says which
 * note is being worked on and how. A handled note can be dropped from the held list without a new
 * request, so the list may run empty on the device while the server's state is not yet known
 * again. The refresh button and the two empty texts are there for that case.
 */
import { useNavigation } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  Card,
  createThemedStyles,
  EmptyState,
  ErrorLine,
  font,
  GlassHeaderScreen,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { DataList } from '@/components/ui/DataList';
import { useServerData } from '@/components/useServerData';
import type { TrashedNoteRow } from '@/contracts/notes';
import { useBusyAction } from '@/core/react';
import { type NoteMove, useNoteMoves } from './useNoteMoves';

/** Deleted notes, which can come back from here or go for good. */
export function NotesTrashScreen() {
  useAppTheme();
  const { goBack } = useNavigation();
  const dialog = useAppDialog();
  const page = useServerData({ ask: api.listNoteTrash, failed: '回收站没有加载出来，请重试。' });
  const { data, error, reload, adopt } = page;
  // Kept apart from the page's own loading, so the button spins for a refresh it started and not
  // for the first load.
  const refresh = useBusyAction();
  // `drop` builds the answer anew from its notes, the one part this screen reads. An id that is no
  // longer listed changes nothing, as the filter then keeps every row.
  const { moving, restore, purge } = useNoteMoves(
    { drop: (id) => adopt(({ notes }) => ({ notes: notes.filter((note) => note.id !== id) })), reload },
    dialog,
  );

  // Purging asks first because it cannot be undone. Restoring runs straight from its button, since
  // the note can be put in the trash again.
  const askToPurge = (note: TrashedNoteRow) =>
    dialog.showDialog({
      title: `彻底删除「${note.title || '无标题'}」？`,
      message: '这篇笔记的标题和正文会永久删除，之后无法从回收站恢复。',
      tone: 'danger',
      actions: [
        { label: '取消', cancel: true },
        { label: '彻底删除', tone: 'danger', onPress: () => void purge(note) },
      ],
    });

  // Used with different labels in the header above a filled list and in the empty state after an
  // error. Both share one `refresh`, so they agree on being busy. It is disabled while a note is
  // being moved, so that no reload is started from here in the middle of a move.
  const refreshButton = (label: string) => (
    <Button
      label={label}
      accessibilityLabel="刷新回收站"
      variant="ghost"
      size="sm"
      disabled={moving !== null}
      loading={refresh.busy}
      onPress={() => void refresh.run(async () => reload())}
    />
  );

  // An error shows in one of two places. With notes in the list it stands in the header above
  // them. If the last note is dropped while an error is held, the list is empty without proof that
  // the trash is, so the empty state offers a reload instead of calling it empty. Only an empty
  // list without an error is named so.
  return (
    <GlassHeaderScreen eyebrow="珀珀笔记" title="回收站" onBack={goBack}>
      <DataList
        page={page}
        rows={data?.notes}
        extraData={moving}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <TrashedNote
            note={item}
            move={moving?.id === item.id ? moving.move : null}
            disabled={moving !== null}
            onRestore={() => void restore(item)}
            onPurge={() => askToPurge(item)}
          />
        )}
        header={
          data?.notes.length ? (
            <View style={styles.head}>
              <ErrorLine text={error} />
              <View style={styles.row}>
                <Text style={styles.hint}>可恢复笔记；彻底删除后无法找回。</Text>
                {refreshButton('刷新')}
              </View>
            </View>
          ) : null
        }
        empty={
          error ? (
            <EmptyState
              icon="trash-outline"
              title="当前列表已处理完，刷新后可确认是否还有其他笔记。"
              action={refreshButton('重新加载')}
            />
          ) : (
            <EmptyState icon="trash-outline" title="回收站是空的。" hint="删除的笔记会保留在这里，随时可以恢复。" />
          )
        }
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type TrashedNoteProps = {
  note: TrashedNoteRow;
  /** What is being done with it. */
  move: NoteMove | null;
  /** Something is being done with one of the notes. */
  disabled: boolean;
  /**
   * Starts at once, whereas `onPurge` below merely opens the question.
   */
  onRestore(): void;
  onPurge(): void;
};

/**
 * `disabled` and `move` differ on purpose. While note A of A and B is being purged, the buttons of
 * both are disabled, but only A has a `move`, so only A is marked busy and shows the progress
 * label. This keeps a second action from being started through the rows before the first has
 * ended.
 */
function TrashedNote({ note, move, disabled, onRestore, onPurge }: TrashedNoteProps) {
  useAppTheme();
  // Also goes into the spoken labels of the buttons, so that the same two buttons on each card can
  // be told apart by ear.
  const title = note.title || '无标题';
  return (
    <Card tone="solid" padding={spacing.md}>
      <View aria-busy={move !== null} style={styles.note}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        {note.excerpt ? (
          <Text numberOfLines={1} style={styles.excerpt}>
            {note.excerpt}
          </Text>
        ) : null}
        <View style={styles.buttons}>
          <Button
            label={move === 'restore' ? '恢复中…' : '恢复'}
            accessibilityLabel={`恢复笔记 ${title}`}
            variant="secondary"
            size="sm"
            icon="arrow-undo-outline"
            disabled={disabled}
            onPress={onRestore}
          />
          <Button
            label={move === 'purge' ? '删除中…' : '彻底删除'}
            accessibilityLabel={`彻底删除笔记 ${title}`}
            variant="danger"
            size="sm"
            disabled={disabled}
            onPress={onPurge}
          />
        </View>
      </View>
    </Card>
  );
}

/**
 * `hint` takes the free width of its row and so pushes the refresh button to the end; the buttons
 * of a card are set to the end by `justifyContent`.
 */
const styles = createThemedStyles((colors) => ({
  head: { gap: spacing.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  hint: { flex: 1, fontSize: font.small, lineHeight: 20, color: colors.muted },
  note: { gap: spacing.xs },
  title: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  excerpt: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: spacing.sm, marginTop: spacing.sm },
}));
