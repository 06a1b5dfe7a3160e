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
import { COPIED_NOTICE } from '@/notes/noteWriter';
import type { NoteDraft, NoteSaveState } from '@/notes/saveQueue';
import { useAuth } from '@/session/authContext';

export type NoteEditorParams = { noteId?: string; folderId?: string | null };
export type NoteEditor = ReturnType<typeof useNoteEditor>;

/** From here on a field that lays out its whole text with each key is felt to be slow. */
const LONG = 8_000;

const CATCH_UP_MS = 600;

const isFilled = ({ title, body }: NoteDraft) => Boolean(title.trim() || body.trim());

/** A save that was begun on the way out holds nobody for longer than this: the text is safe on the device. */
const PATIENCE_MS = 3_000;

/** One note on the screen. Another note, folder or account is another editor: give the component a key of the three. */
export function useNoteEditor({ noteId, folderId = null }: NoteEditorParams, dialog: AppDialogApi) {
  const auth = useAuth();
  const [accountId] = useState(auth.accountId ?? '');
  const { load, text, long, revision, reading, save, setLoad, setText, setLong, setRevision, setReading, setSave } =
    useFields({
      load: { state: noteId ? 'loading' : 'ready', error: '' } as {
        state: 'loading' | 'ready' | 'failed';
        error: string;
      },
      text: { title: '', body: '' },
      long: false,
      revision: 0,
      reading: false,
      save: { state: 'idle' as NoteSaveState | 'idle', error: '' },
    });

  const token = useStableCallback(() => (auth.accountId === accountId ? auth.token : null));
  const onState = useStableCallback((state: NoteSaveState, cause?: unknown) => {
    const error = state === 'failed' ? userFacingErrorMessage(cause, '网络不太顺畅，内容都还在，点击重试保存。') : '';
    // Told with each key; only what is new has to be drawn.
    setSave((held) => (held.state === state && held.error === error ? held : { state, error }));
  });
  const onCopied = useStableCallback(() => dialog.showNotice(COPIED_NOTICE));
  const [session] = useState(() => createNoteSession({ accountId, noteId, folderId, token, onState, onCopied }));
  const { queue } = session;

  const open = useStableCallback(async () => {
    if (noteId) setLoad({ state: 'loading', error: '' });
    try {
      const draft = await session.open();
      if (!queue.isActive()) return;
      setText(draft);
      setLong(draft.body.length > LONG);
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

  const catchUp = useRef<ReturnType<typeof setTimeout>>(undefined);
  const showDraft = useStableCallback(() => {
    clearTimeout(catchUp.current);
    setText(queue.draft());
  });
  useEffect(() => () => clearTimeout(catchUp.current), []);

  const type = useStableCallback((part: Partial<NoteDraft>) => {
    session.edit({ ...queue.draft(), ...part });
    clearTimeout(catchUp.current);
    // The field for long texts shows them by itself, and drawing the page costs more than a letter may.
    if (long && part.title === undefined) catchUp.current = setTimeout(showDraft, CATCH_UP_MS);
    else showDraft();
  });
  /** Puts in a text that nobody has typed. */
  const replace = useStableCallback((part: Partial<NoteDraft>) => {
    type(part);
    showDraft();
    setRevision((held) => held + 1);
  });

  return {
    load,
    ...text,
    save,
    reading,
    isNew: session.isNew(),
    reload: open,
    retrySave: session.save,
    type,
    replace,
    /** Rises with each text that was not typed: a field that keeps its text begins anew. */
    revision,
    /** The text is written in a field for long ones. It never changes under a writing hand. */
    long,
    /** The newest body, which the screen may not have drawn yet. */
    currentBody: () => queue.draft().body,
    isOpen: queue.isActive,
    read() {
      Keyboard.dismiss();
      showDraft();
      setReading(true);
    },
    write() {
      setLong(queue.draft().body.length > LONG);
      setReading(false);
    },
    /** Adds study records or recognised texts at the end. */
    append(section: string, count: number) {
      if (!queue.isActive()) return;
      const { title, body } = queue.draft();
      replace({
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
