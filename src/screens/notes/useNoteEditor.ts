import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AppDialogApi } from '@/components/ui';
import { useFields, useStableCallback } from '@/core/react';
import { appState } from '@/native/appState';
import { networkBack } from '@/native/networkBack';
import { appendImportedSection, suggestedImportedNoteTitle } from '@/notes/importFormat';
import { createNoteSession, type NoteSession } from '@/notes/noteSession';
import type { NoteDraft, NoteSaveState } from '@/notes/saveQueue';
import { useAuth } from '@/session/authContext';

export type NoteEditorParams = { noteId?: string; folderId?: string | null };
export type NoteEditor = ReturnType<typeof useNoteEditor>;

const isFilled = ({ title, body }: NoteDraft) => Boolean(title.trim() || body.trim());

/** A save that was begun on the way out holds nobody for longer than this: the text is safe on the device. */
const PATIENCE_MS = 3_000;

/** One note on the screen. Another note, folder or account is another editor: give the component a key of the three. */
export function useNoteEditor({ noteId, folderId = null }: NoteEditorParams, dialog: AppDialogApi) {
  const auth = useAuth();
  const [accountId] = useState(auth.accountId ?? '');
  const { load, setLoad, text, setText, reading, setReading, save, setSave } = useFields({
    load: { state: noteId ? 'loading' : 'ready', error: '' } as {
      state: 'loading' | 'ready' | 'failed';
      error: string;
    },
    text: { title: '', body: '' },
    reading: false,
    save: { state: 'idle' as NoteSaveState | 'idle', error: '' },
  });

  const token = useStableCallback(() => (auth.accountId === accountId ? auth.token : null));
  const onState = useStableCallback((state: NoteSaveState, error?: unknown) =>
    setSave({
      state,
      error: state === 'failed' ? userFacingErrorMessage(error, '网络不太顺畅，内容都还在，点击重试保存。') : '',
    }),
  );
  const onCopied = useStableCallback(() =>
    dialog.showNotice({
      title: '云端有更新的版本',
      tone: 'warning',
      message: '这篇笔记在别处被改过。你手里的内容已另存为「本机冲突副本」，两个版本都在书架上。',
    }),
  );
  const [session] = useState(() => createNoteSession({ accountId, noteId, folderId, token, onState, onCopied }));
  const { queue } = session;

  const open = useStableCallback(async () => {
    if (noteId) setLoad({ state: 'loading', error: '' });
    try {
      const draft = await session.open();
      if (!queue.isActive()) return;
      setText(draft);
      setReading(Boolean(noteId) && isFilled(draft));
      setLoad({ state: 'ready', error: '' });
    } catch (error) {
      if (!queue.isActive()) return;
      setLoad({ state: 'failed', error: userFacingErrorMessage(error, '笔记没有成功打开，请重试。') });
    }
  });
  useEffect(() => {
    void open();
    const saveWhat = () => {
      if (queue.isDirty()) void session.save();
    };
    const stops = [
      networkBack.subscribe(saveWhat),
      appState.subscribe((state) => {
        if (state === 'active') return;
        void session.keep();
        saveWhat();
      }),
    ];
    return () => {
      for (const stop of stops) stop();
      session.close();
    };
  }, [open, queue, session]);

  useLeavingSaved(session, Boolean(auth.token) && !['idle', 'saved'].includes(save.state));

  /** Takes in a new text, typed or made by the page. */
  const change = useStableCallback((part: Partial<NoteDraft>) => {
    const draft = { ...queue.draft(), ...part };
    session.edit(draft);
    setText(draft);
  });

  return {
    load,
    ...text,
    save,
    reading,
    isNew: session.isNew(),
    reload: open,
    retrySave: session.save,
    change,
    /** The newest body, which the screen may not have drawn yet. */
    currentBody: () => queue.draft().body,
    isOpen: queue.isActive,
    read() {
      Keyboard.dismiss();
      setReading(true);
    },
    write: () => setReading(false),
    /** Adds study records or recognised texts at the end. */
    append(section: string, count: number) {
      if (!queue.isActive()) return;
      const { title, body } = queue.draft();
      change({
        title: title.trim() ? title : suggestedImportedNoteTitle(section),
        body: appendImportedSection(body, section),
      });
      Keyboard.dismiss();
      setReading(true);
      dialog.showNotice({
        title: '已导入',
        tone: 'success',
        message: `${count} 条内容已追加到正文末尾，可以随意改写。`,
      });
    },
  };
}

/**
 * Whoever leaves with unsaved text waits until it is saved. When that fails they stay and see why, and the next time
 * they may go: the text is on the device and will be sent from there.
 */
function useLeavingSaved({ queue, save, keep }: NoteSession, unsaved: boolean) {
  const navigation = useNavigation();
  const savingSince = useRef<number | null>(null);
  const failed = useRef(false);
  const gone = useRef(false);
  useEffect(() => {
    if (!unsaved) failed.current = false;
  }, [unsaved]);

  usePreventRemove(unsaved, async ({ data: { action } }) => {
    const since = savingSince.current;
    if (since !== null && Date.now() - since < PATIENCE_MS) return;
    gone.current = false;
    const go = () => {
      if (gone.current || !queue.isActive()) return;
      gone.current = true;
      navigation.dispatch(action);
    };
    if ((since !== null || failed.current) && (await keep())) return go();
    savingSince.current = Date.now();
    const saved = await save();
    savingSince.current = null;
    failed.current = !saved;
    if (saved) go();
  });
}
