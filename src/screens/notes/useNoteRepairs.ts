import { useEffect, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { repairImportedOptionLabels, repairLegacyNoteLayout } from '@/notes/noteRepairs';
import type { NoteEditor } from './useNoteEditor';

/** Both look through the whole text, so they wait for a pause in typing. */
const PAUSE_MS = 600;

type Offers = { optionLabels: number; layout: boolean };

/** Offers to mend what earlier versions of the app have written into the note. Nothing happens without a yes. */
export function useNoteRepairs({ body, reading, ...editor }: NoteEditor, dialog: AppDialogApi) {
  const [offers, setOffers] = useState<Offers>({ optionLabels: 0, layout: false });
  const [made, setMade] = useState<{ before: string; body: string } | null>(null);
  const preview = made?.before === body ? made : null;

  useEffect(() => {
    const look = () =>
      setOffers((held) => {
        const optionLabels = repairImportedOptionLabels(body).changed;
        const layout = repairLegacyNoteLayout(body).changed;
        return held.optionLabels === optionLabels && held.layout === layout ? held : { optionLabels, layout };
      });
    const timer = setTimeout(look, reading ? 0 : PAUSE_MS);
    return () => clearTimeout(timer);
  }, [body, reading]);

  /** Puts the mended text in the place of the one that it was made from; a text that has changed since stays. */
  function replace(before: string, mended: string, tryAgain: string) {
    if (!editor.isOpen()) return;
    if (editor.currentBody() === before) editor.replace({ body: mended });
    else dialog.showNotice({ title: '正文已变化', message: tryAgain });
  }

  return {
    offers,
    preview,
    repairOptionLabels() {
      const before = editor.currentBody();
      const repair = repairImportedOptionLabels(before);
      if (repair.changed === 0 || !editor.isOpen()) return;
      const found = `发现 ${repair.changed} 处重复序号。只移除选项正文前残留的旧字母，保留当前顺序、正确标记和原解析。`;
      dialog.showDialog({
        title: '整理重复选项序号',
        message: [found, repair.example, '原解析若引用旧字母，建议重新导入题目核对。'].join('\n\n'),
        actions: [
          { label: '取消', cancel: true },
          { label: '确认整理', tone: 'primary', onPress: () => replace(before, repair.body, '请重新查看后再整理。') },
        ],
      });
    },
    previewLayout() {
      const before = editor.currentBody();
      const repair = repairLegacyNoteLayout(before);
      if (!repair.changed || !editor.isOpen()) return;
      editor.read();
      setMade({ before, body: repair.body });
    },
    saveLayout() {
      if (!preview) return;
      setMade(null);
      replace(preview.before, preview.body, '请重新预览后再保存排版。');
    },
    dropPreview: () => setMade(null),
  };
}
