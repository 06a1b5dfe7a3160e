import { useState } from 'react';
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { NoteRow, TrashedNoteRow } from '@/contracts/notes';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { forgetShelfSnapshot } from '@/notes/shelfSnapshot';
import { useAuth } from '@/session/authContext';

const IN_TRASH = {
  unconfirmed: '笔记操作没有确认完成，请刷新后再试。',
  fallback: '笔记仍保留在列表中，请刷新后重试。',
};

type Move = {
  name: 'trash' | 'restore' | 'purge';
  send(token: string): Promise<{ ok?: boolean }>;
  /** What is told when the server's answer does not say that it is done. */
  unconfirmed: string;
  failed: string;
  fallback: string;
};
export type NoteMove = Move['name'];

type Listed = {
  /** Takes the note out of the list on the screen. */
  drop(id: string): void;
  reload(): unknown;
};

/** Moves notes into the trash, back from it and away for good: one at a time, and only what the server confirms counts. */
export function useNoteMoves({ drop, reload }: Listed, dialog: AppDialogApi) {
  const { token, accountId } = useAuth();
  const visit = useGeneration(token);
  const { run } = useBusyAction();
  const [moving, setMoving] = useState<{ id: string; move: NoteMove } | null>(null);

  const moveNote = (id: string, { name, send, unconfirmed, failed, fallback }: Move) =>
    run(async () => {
      if (!token) return;
      const isCurrent = visit.next();
      setMoving({ id, move: name });
      try {
        const { ok } = await send(token);
        if (ok !== true) throw new Error(unconfirmed);
        // Even when the page has closed: the shelf would begin with a list that is no longer true.
        await forgetShelfSnapshot(accountId);
        if (isCurrent()) drop(id);
      } catch (error) {
        if (!isCurrent()) return;
        dialog.showNotice({ title: failed, tone: 'danger', message: userFacingErrorMessage(error, fallback) });
      } finally {
        setMoving(null);
        // After a failure, too: an answer that was lost may have been a yes.
        if (isCurrent()) void reload();
      }
    });

  return {
    moving,
    trash: ({ id, version }: NoteRow) =>
      moveNote(id, {
        name: 'trash',
        send: (token) => api.deleteNote(token, id, version),
        unconfirmed: '笔记没有移入回收站，请重试。',
        failed: '没有删除成功',
        fallback: '请稍后再试。',
      }),
    restore: ({ id, version, deletedAt }: TrashedNoteRow) =>
      moveNote(id, {
        ...IN_TRASH,
        name: 'restore',
        send: (token) => api.restoreNote(token, id, { baseVersion: version, deletedAt }),
        failed: '没有恢复成功',
      }),
    purge: ({ id, version, deletedAt }: TrashedNoteRow) =>
      moveNote(id, {
        ...IN_TRASH,
        name: 'purge',
        async send(token) {
          const answer = await api.permanentlyDeleteNote(token, id, { baseVersion: version, deletedAt });
          return { ok: answer.ok && answer.id === id };
        },
        failed: '没有彻底删除',
      }),
  };
}
