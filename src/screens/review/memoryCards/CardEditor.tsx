/*
 * Edits the front, back and hint of a memory card in a sheet. CardEditor decides which card the
 * form is built for, while Form keeps the draft, checks it, sends it and hands the merged card to
 * the parent before closing.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { type AppDialogApi, Button, FormSheet, spacing, TextField } from '@/components/ui';
import type { MemoryCard } from '@/contracts/flashcards';
import { useBusyAction, useFields, useLast } from '@/core/react';
import { useAuth } from '@/session/authContext';

type CardEditorProps = {
  /** Null while nothing is edited. */
  card: MemoryCard | null;
  dialog: AppDialogApi;
  onClose(): void;
  onSaved(card: MemoryCard): void;
};

export function CardEditor({ card, onClose, ...form }: CardEditorProps) {
  // The form is built from last, not from card, which is null whenever the sheet is hidden. Using
  // count as its key makes React mount a new Form when it changes, so the fields start from that
  // card and no old draft carries over.
  const { last, count } = useLast(card);
  return (
    <FormSheet visible={card !== null} title="修改这张卡片" onClose={onClose}>
      {last ? <Form key={count} card={last} onClose={onClose} {...form} /> : null}
    </FormSheet>
  );
}

function Form({ card, dialog, onClose, onSaved }: CardEditorProps & { card: MemoryCard }) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  const [error, setError] = useState<string | null>(null);
  const { front, setFront, back, setBack, hint, setHint } = useFields({
    front: card.front,
    back: card.back,
    hint: card.hint ?? '',
  });

  const save = () =>
    run(async () => {
      if (!token) return;
      // Trimming comes before the check, so a side made up of spaces counts as empty. A blank hint
      // is sent as null, which clears it.
      const changes = { front: front.trim(), back: back.trim(), hint: hint.trim() || null };
      if (!changes.front || !changes.back) {
        setError('正反面都不能空着。正面是问题、背面是答案，两边都要写点内容才能保存。');
        return;
      }
      try {
        const { card: saved } = await api.updateMemoryCard(token, card.id, changes);
        // Later spreads win: the server's fields override the trimmed changes, which override the
        // old card. Fields that the answer leaves out thus keep their latest known value.
        onSaved({ ...card, ...changes, ...saved });
        onClose();
      } catch (failure) {
        // A failure skips onClose, so the sheet stays open with the draft for another try.
        const message = `这张卡没有改动。\n${userFacingErrorMessage(failure, '请检查网络后重试。')}`;
        dialog.showNotice({ title: '没有保存成功', tone: 'danger', message });
      }
    });

  return (
    <>
      <TextField
        label="正面（问题）"
        placeholder="正面内容"
        value={front}
        onChangeText={setFront}
        maxLength={2000}
        multiline
        error={error}
      />
      <TextField
        label="背面（答案）"
        placeholder="背面内容"
        value={back}
        onChangeText={setBack}
        maxLength={8000}
        multiline
      />
      <TextField
        label="提示（可留空）"
        placeholder="没有就留空"
        value={hint}
        onChangeText={setHint}
        maxLength={2000}
        multiline
      />
      <View style={styles.buttons}>
        <Button label="取消" variant="ghost" disabled={busy} onPress={onClose} />
        <Button label="保存" loading={busy} style={styles.save} onPress={() => void save()} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({ buttons: { flexDirection: 'row', gap: spacing.md }, save: { flex: 1 } });
