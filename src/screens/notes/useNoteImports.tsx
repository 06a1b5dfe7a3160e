/*
 * Offers a menu of study records and turns the chosen one into text for the end of a note. Four
 * entries set `source`, which the sheet receives and answers through `onInsert`; pictures skip the
 * sheet and go through the picker, a choice of plan and recognition. Both ways end in `append`.
 * The caller has to draw `sheet` itself and open the menu through `openMenu`.
 */
import { useState } from 'react';
import { aiFailureText } from '@/ai/aiFeature';
import { recognizeSelectedImages } from '@/ai/imageRecognition';
import { chooseImageRecognitionPlan } from '@/components/imageRecognitionChoice';
import type { AppDialogApi } from '@/components/ui';
import { shortDateLabel } from '@/core/days';
import { useBusyAction } from '@/core/react';
import { imagePicker } from '@/native/imagePicker';
import { formatImageTextsForNote } from '@/notes/importFormat';
import { useAuth } from '@/session/authContext';
import { type ImportSource, NoteImportSheet } from './NoteImportSheet';

const MOST_PICTURES = 3;

type NoteImports = {
  dialog: AppDialogApi;
  /** Adds a section to the end of the note; `count` says how many records it holds. */
  append(section: string, count: number): void;
};

/** What was studied elsewhere, as a section of a note: wrong questions, cards, chat, and the text of pictures. */
export function useNoteImports({ dialog: { showDialog, showNotice }, append }: NoteImports) {
  const { token, accountId } = useAuth();
  // Null until a menu entry is chosen; the sheet can also change it through `onShow`.
  const [source, setSource] = useState<ImportSource | null>(null);
  const recognising = useBusyAction();

  // Picking nothing or choosing no plan ends this quietly, before any picture is read. The
  // recognised text comes back as one string, so it is passed on as a list of one.
  async function importPictures() {
    const pictures = await imagePicker.fromLibrary({ limit: MOST_PICTURES, quality: 0.9 });
    if (pictures.length === 0) return;
    const plan = await chooseImageRecognitionPlan('transcribe', showDialog);
    if (!plan) return;
    const uris = pictures.slice(0, MOST_PICTURES).map(({ uri }) => uri);
    const { text } = await recognizeSelectedImages({ plan, uris, token, userId: accountId, imageConsent: true });
    append(formatImageTextsForNote([text], shortDateLabel()), pictures.length);
  }

  // The catch sits inside `run`, so a failure is already handled when the busy action ends, and
  // nothing is appended.
  const recognise = () =>
    recognising.run(() =>
      importPictures().catch((error) => {
        // An empty message means there is nothing to tell, and no notice appears.
        const message = aiFailureText(error, '请稍后重试。');
        if (message) showNotice({ title: '图片识别没有完成', tone: 'warning', message });
      }),
    );

  return {
    /** Pictures are being read; the button that opens the menu waits meanwhile. */
    recognising: recognising.busy,
    openMenu: () =>
      showDialog({
        title: '从学习记录导入',
        message: '选中的内容会整理成文字追加到正文末尾，导入后可以随意改写。',
        layout: 'list',
        actions: [
          {
            label: '错题本',
            description: '最近的错题，含选项、答案和解析',
            icon: 'alert-circle-outline',
            onPress: () => setSource({ kind: 'wrong' }),
          },
          {
            label: '记忆卡',
            description: '按卡组选择要整理的卡片',
            icon: 'albums-outline',
            // Cards of both kinds share the deck path; only `reviewKind` tells the sheet which
            // decks are wanted.
            onPress: () => setSource({ kind: 'decks', reviewKind: 'memory_card' }),
          },
          {
            label: '知识卡片',
            description: '按卡组选择要整理的知识点',
            icon: 'library-outline',
            onPress: () => setSource({ kind: 'decks', reviewKind: 'knowledge_card' }),
          },
          {
            label: '与珀珀的聊天',
            description: '把有价值的问答沉淀成笔记',
            icon: 'chatbubbles-outline',
            onPress: () => setSource({ kind: 'chat' }),
          },
          {
            label: '图片文字提取',
            description: '确认图片去向后由 AI 提取文字，可在笔记中核对修改',
            icon: 'scan-outline',
            // `recognise` deals with its own failures, so the promise can be dropped here.
            onPress: () => void recognise(),
          },
          { label: '先不导', cancel: true },
        ],
      }),
    /** To be drawn by the page. */
    sheet: (
      <NoteImportSheet
        source={source}
        onShow={setSource}
        onInsert={(section, count) => {
          // Cleared before the section is handed on, so the next import starts from the menu
          // again.
          setSource(null);
          append(section, count);
        }}
      />
    ),
  };
}
