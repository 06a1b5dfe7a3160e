/*
 * Provides the controls for note folders: a text line that creates one, and a row of chips that
 * filters by one or asks for its deletion. `NewFolder` calls the server itself and tells its
 * parent to refresh and to close the line, while `FolderChips` keeps no state and reports each
 * press to the parent that holds the choice.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { api } from '@/api';
import {
  type AppDialogApi,
  Chip,
  RoundButton,
  spacing,
  TextField,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import type { NoteFolder } from '@/contracts/notes';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';

/**
 * `onMade` follows a folder that was created, `onClose` any ending but a failed one. After a
 * success both are called, in that order.
 */
type NewFolderProps = { dialog: AppDialogApi; onClose(): void; onMade(): void };

/** A line in which a folder gets its name. */
export function NewFolder({ dialog, onClose, onMade }: NewFolderProps) {
  useAppTheme();
  const { token } = useAuth();
  const [name, setName] = useState('');
  const { busy, run } = useBusyAction();

  // Run by the return key and by the round button alike. A failure returns before `onClose`, so
  // the line stays open with the typed name, ready for another attempt.
  const submitFolderDraft = () =>
    run(async () => {
      // A name of nothing but spaces is trimmed to nothing and sends no request; the line then
      // simply closes.
      if (token && name.trim()) {
        try {
          await api.createNoteFolder(token, name.trim());
        } catch (error) {
          const message = userFacingErrorMessage(error, '请稍后再试。');
          dialog.showNotice({ title: '没有创建成功', tone: 'danger', message });
          return;
        }
        onMade();
      }
      onClose();
    });

  // `submitBehavior="submit"` sends the name without blurring the field, so the keyboard stays up
  // if the request fails.
  return (
    <TextField
      autoFocus
      value={name}
      onChangeText={setName}
      maxLength={120}
      placeholder="新分组名称，回车创建"
      accessibilityLabel="新分组名称"
      returnKeyType="done"
      submitBehavior="submit"
      onSubmitEditing={() => void submitFolderDraft()}
      right={<RoundButton label="创建分组" icon="checkmark" busy={busy} onPress={() => void submitFolderDraft()} />}
    />
  );
}

type FolderChipsProps = {
  folders: readonly NoteFolder[];
  /**
   * Null stands for no filter and marks the first chip.
   */
  chosen: string | null;
  onChoose(id: string | null): void;
  onDelete(folder: NoteFolder): void;
};

/** Pressed again, a folder lets go of its notes; held, it can be deleted. */
export function FolderChips({ folders, chosen, onChoose, onDelete }: FolderChipsProps) {
  // With folder `a` chosen, pressing `a` reports null and pressing `b` reports `b`, so at most one
  // folder is chosen at a time.
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
      <Chip label="全部" selected={chosen === null} onPress={() => onChoose(null)} />
      {folders.map((folder) => (
        <Chip
          key={folder.id}
          label={folder.name}
          selected={chosen === folder.id}
          onPress={() => onChoose(chosen === folder.id ? null : folder.id)}
          onLongPress={() => onDelete(folder)}
        />
      ))}
    </View>
  );
}
