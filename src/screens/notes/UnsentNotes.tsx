/*
 * Keeps the list of new notes that still wait on this device and draws them as rows that open the
 * editor. The hook reads and sends the drafts; the component only draws the notes it is given.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { type AppDialogApi, NavRow, RowGroup, useAppTheme } from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { oneLine } from '@/core/text';
import { COPIED_NOTICE } from '@/notes/noteWriter';
import { type UnsentNote, unsentNotes } from '@/notes/unsentNotes';
import { useAuth } from '@/session/authContext';

/**
 * Base version 0 alone is not enough: a title of two spaces with an empty body trims to nothing
 * and is left out.
 */
const isNew = ({ place, title, body }: UnsentNote) => place.baseVersion === 0 && Boolean(title.trim() || body.trim());

/** What was written here and has not reached the server. `send` brings it there; new notes that still wait are `left`. */
export function useUnsentNotes(dialog: AppDialogApi) {
  const { accountId } = useAuth();
  const [left, setLeft] = useState<UnsentNote[]>([]);

  // Looks before sending, so waiting notes show at once, and again afterwards to drop those that
  // went. If sending throws, the second look is skipped and the first list stays.
  const send = useStableCallback(async (token: string) => {
    if (!accountId) return;
    const look = async () => setLeft((await unsentNotes.list(accountId)).map(({ note }) => note).filter(isNew));
    try {
      await look();
      const { copies } = await unsentNotes.sendAll(accountId, () => token);
      await look();
      if (copies > 0) dialog.showNotice(COPIED_NOTICE);
    } catch (error) {
      console.warn('[notes] drafts not read', error);
    }
  });
  return { left, send };
}

/**
 * A note without a title is named by its body, cut down by `oneLine` with 40.
 */
export function UnsentNotes({ notes }: { notes: readonly UnsentNote[] }) {
  useAppTheme();
  const navigation = useNavigation();
  if (notes.length === 0) return null;
  return (
    <RowGroup>
      {notes.map(({ place, title, body }, at) => (
        <NavRow
          key={place.noteId}
          icon="cloud-offline-outline"
          title={title.trim() || oneLine(body, 40)}
          subtitle="存在这台设备上，联网后自动保存"
          last={at === notes.length - 1}
          onPress={() => navigation.navigate('澄屿笔记编辑', { noteId: place.noteId })}
        />
      ))}
    </RowGroup>
  );
}
