/*
 * Lists the notes of the signed-in account, narrows them by folder and search words on the device,
 * and leads to the editor and the trash. One answer from the server holds both notes and folders;
 * loading it first sends notes that are still waiting, and deletions or new folders ask for it
 * again. The folder choice and the search words are state of this screen and are applied to the
 * held answer at each render, so filtering needs no request. Moving a note to the trash goes
 * through `useNoteMoves`, which can take the note out of the held list by way of `adopt`.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { api } from '@/api';
import {
  createThemedStyles,
  EmptyState,
  GlassHeaderScreen,
  Icon,
  RoundButton,
  radius,
  SearchField,
  shadow,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
  userFacingErrorMessage,
} from '@/components/ui';
import { DataList } from '@/components/ui/DataList';
import { useServerData } from '@/components/useServerData';
import type { NoteFolder, NoteList, NoteRow } from '@/contracts/notes';
import { useStableCallback } from '@/core/react';
import { shelfSnapshot } from '@/notes/shelfSnapshot';
import { useAuth } from '@/session/authContext';
import { FolderChips, NewFolder } from './NoteFolders';
import { ShelfNote } from './ShelfNote';
import { UnsentNotes, useUnsentNotes } from './UnsentNotes';
import { useNoteMoves } from './useNoteMoves';

/**
 * Used for the button's size and for the space below the list, so that the last note can be
 * scrolled clear of the button; the two stay in step through this one value.
 */
const ADD_SIZE = 58;

/** All notes of an account, to be found by folder and words. */
export function NotesShelfScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const { token } = useAuth();
  const [search, setSearch] = useState('');
  const [chosenFolder, setChosenFolder] = useState<string | null>(null);
  const [naming, setNaming] = useState(false);
  const unsent = useUnsentNotes(dialog);
  // Sending comes first and is awaited, so that notes it delivers can already be part of the list
  // asked for next. The other way round they would be missing until another reload. Should `send`
  // reject, the list is not asked for at all.
  const page = useServerData({
    async ask(session) {
      await unsent.send(session);
      return api.listNotes(session);
    },
    failed: '笔记列表没有加载出来，请下拉重试。',
    snapshot: shelfSnapshot,
  });
  const { data: shelf, error, reload, adopt } = page;
  // `drop` takes one note out of the held answer by its id, and the spread keeps the folders
  // beside it. Without the spread, the chips would vanish along with the note.
  const { moving, trash } = useNoteMoves(
    { drop: (id) => adopt((held) => ({ ...held, notes: held.notes.filter((note) => note.id !== id) })), reload },
    dialog,
  );
  const folders = shelf?.folders ?? [];
  // A folder that was deleted, here or on another device, hides no notes.
  const folderId = folders.some(({ id }) => id === chosenFolder) ? chosenFolder : null;
  // Decides between the two empty texts: nothing matches, or there are no notes yet. It looks at
  // the checked `folderId` and not at `chosenFolder`, so a folder that is gone does not count as a
  // filter.
  const filtered = search !== '' || folderId !== null;
  // An empty list that could not be asked for anew is none.
  const rows = shelf && (shelf.notes.length > 0 || !error) ? visibleNotes(shelf, search, folderId) : null;

  const open = useStableCallback(({ id }: NoteRow) => navigation.navigate('澄屿笔记编辑', { noteId: id }));

  // Nothing is moved until the second action is pressed; `trash` is called from there alone.
  const openNoteActions = useStableCallback((note: NoteRow) =>
    dialog.showDialog({
      title: `删除「${note.title || '无标题'}」？`,
      message: '会移进回收站，可以随时恢复。',
      tone: 'danger',
      actions: [
        { label: '取消', cancel: true },
        { label: '移入回收站', tone: 'danger', onPress: () => void trash(note) },
      ],
    }),
  );

  const askToDelete = (folder: NoteFolder) =>
    dialog.showDialog({
      title: `删除文件夹「${folder.name}」？`,
      message: '只删除分组，里面的笔记会回到「全部」，不会丢失。',
      tone: 'danger',
      actions: [
        { label: '取消', cancel: true },
        { label: '删除分组', tone: 'danger', onPress: () => void deleteFolder(folder) },
      ],
    });

  // Asks for the shelf again after a failure too, since the folder may be gone on the server all
  // the same. `chosenFolder` needs no reset: once the new answer lacks the folder, `folderId`
  // above becomes null and the notes show again.
  async function deleteFolder({ id }: NoteFolder) {
    if (!token) return;
    try {
      await api.deleteNoteFolder(token, id);
    } catch (failure) {
      const message = userFacingErrorMessage(failure, '请稍后再试。');
      dialog.showNotice({ title: '没有删除成功', tone: 'danger', message });
    }
    void reload();
  }

  // `moving` and `folders` shape the rows but are not part of them, so they are passed as
  // `extraData`; otherwise a busy mark or a renamed folder might not reach rows already drawn.
  // While one note is moving the rows are disabled together, and only its own row is marked as
  // moving. The add button passes `folderId` along, so a new note begins in the chosen folder, or
  // in none when it is null.
  return (
    <GlassHeaderScreen
      eyebrow="学习资料"
      title="珀珀笔记"
      onBack={navigation.goBack}
      right={
        <View style={styles.controls}>
          <RoundButton label="打开回收站" icon="trash-outline" onPress={() => navigation.navigate('笔记回收站')} />
          <RoundButton label="新建文件夹" icon="folder-open-outline" onPress={() => setNaming(!naming)} />
        </View>
      }
    >
      <DataList
        page={page}
        rows={rows}
        extraData={[moving, folders]}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <ShelfNote
            note={item}
            folder={folders.find(({ id }) => id === item.folderId)?.name}
            moving={moving?.id === item.id}
            disabled={moving !== null}
            onOpen={open}
            onMore={openNoteActions}
          />
        )}
        bottom={ADD_SIZE + spacing.xxxl + spacing.lg}
        header={
          <View style={styles.head}>
            <SearchField
              value={search}
              onChangeText={setSearch}
              placeholder="搜索笔记标题或内容"
              accessibilityLabel="搜索笔记"
            />
            <UnsentNotes notes={unsent.left} />
            {naming ? <NewFolder dialog={dialog} onClose={() => setNaming(false)} onMade={reload} /> : null}
            {folders.length > 0 ? (
              <FolderChips folders={folders} chosen={folderId} onChoose={setChosenFolder} onDelete={askToDelete} />
            ) : null}
          </View>
        }
        empty={
          filtered ? (
            <EmptyState icon="book-outline" title="没有匹配的笔记。" />
          ) : (
            <EmptyState
              icon="book-outline"
              title="还没有笔记。"
              hint="写下第一篇，或在做题、看知识卡时点「保存到笔记」。"
            />
          )
        }
      />
      <AddButton onPress={() => navigation.navigate('澄屿笔记编辑', { folderId })} />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * Both filters have to hold, while the words may be in the title or in the excerpt. The search
 * looks no further than the excerpt, as that is what it is given here. ` Physics ` is trimmed and
 * lowered to `physics` and finds `PHYSICS notes`. Words left empty match each note, because every
 * string includes the empty one.
 */
function visibleNotes({ notes }: NoteList, search: string, folderId: string | null): NoteRow[] {
  const wanted = search.trim().toLowerCase();
  const holds = (text: string) => text.toLowerCase().includes(wanted);
  return notes.filter(
    (note) => (folderId === null || note.folderId === folderId) && (holds(note.title) || holds(note.excerpt)),
  );
}

function AddButton({ onPress }: { onPress(): void }) {
  const { colors } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { gutter, width, contentMaxWidth } = useResponsiveLayout();
  // Keeps the button at the edge of the centred content rather than of the window. With a width of
  // 1000, a content limit of 800 and a gutter of 16 this gives 16 + 100 = 116; with a width of 400
  // the difference is negative, `Math.max` makes it 0, and the gutter of 16 remains.
  const right = gutter + Math.max(0, (width - contentMaxWidth) / 2);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="新建笔记"
      onPress={onPress}
      style={({ pressed }) => [styles.add, { right, bottom: bottom + spacing.xl }, pressed && styles.pressed]}
    >
      <Icon name="add" size={30} color={colors.onBrand} />
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  controls: { flexDirection: 'row' },
  head: { gap: spacing.md },
  add: {
    position: 'absolute',
    width: ADD_SIZE,
    height: ADD_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.brand,
    ...shadow.float,
  },
  pressed: { opacity: 0.88, transform: [{ scale: 0.96 }] },
}));
