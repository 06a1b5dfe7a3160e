/*
 * Offers what can be done with the current question outside the session: collect it, put it into a
 * note, or build a knowledge tree from it. Saving leaves the session running. Opening another page
 * goes through `leaving`, which in a locked session calls `saveAndExit` first and navigates after
 * it has resolved to true. For a note, `openQuestionSaveActions` hands a capture to the screen,
 * and `handleQuestionNoteSaved` clears it once the note is stored.
 */
import { useNavigation } from '@react-navigation/native';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useStableCallback } from '@/core/react';
import { buildQuestionCapture, ktInputForQuestion } from '@/exam/questionExport';
import type { Session } from './useSession';

type QuestionActionsInputs = Pick<Session, 's'> & {
  token: string | null;
  dialog: AppDialogApi;
  isLockedSession: boolean;
  saveAndExit(): Promise<boolean>;
  setQuestionNoteCapture(capture: CapturedNoteSource | null): void;
};

/** Keeping a question, or going on from it elsewhere. Whoever leaves a running session keeps its progress first. */
export function useExamQuestionActions(inputs: QuestionActionsInputs) {
  const { s, token, dialog, isLockedSession, saveAndExit, setQuestionNoteCapture } = inputs;
  const { showDialog, showNotice } = dialog;
  const navigation = useNavigation();
  // Undefined while the session has no questions; the handlers that need one then do nothing.
  const question = s.questions.at(s.currentIdx);
  const kind = s.isRedo ? 'wrong_question' : 'question';

  /** The way out of the session, as one of the answers of a dialog. */
  const leaving = (label: string, open: () => void) =>
    isLockedSession
      ? { label: '保存进度并打开', onPress: async () => (await saveAndExit()) && open() }
      : { label, onPress: open };

  async function saveToCollection({ id, title, excerpt, detail }: CapturedNoteSource) {
    if (!token) return;
    const item = {
      kind,
      sourceType: 'exam_question',
      sourceId: id,
      title,
      summary: excerpt,
      detail,
      route: '学习',
    } as const;
    try {
      const { created } = await api.addCollection(token, item);
      // The server tells a new entry from one that was there already, so collecting a question
      // twice is reported as an update.
      showNotice({
        title: created ? '已加入收藏夹' : '收藏内容已更新',
        tone: 'success',
        message: '可以在学习工具或珀珀功能中心打开收藏夹统一查看。',
      });
    } catch {
      // The failure ends here: the session state is not touched, and the user may try again.
      showNotice({ title: '暂时没收藏好', tone: 'danger', message: '请稍后再试，当前答题进度不会受影响。' });
    }
  }

  return {
    openQuestionSaveActions: useStableCallback(() => {
      if (!question) return;
      // Captured when the dialog opens, so both ways of saving use the question that was on screen
      // then.
      const capture = buildQuestionCapture(question, kind);
      showDialog({
        layout: 'list',
        title: '保存这道题',
        message: '收藏夹适合跨功能回看；珀珀笔记适合和自己的文字笔记放在一起整理。',
        actions: [
          { label: '收藏到收藏夹', icon: 'bookmark-outline', onPress: () => void saveToCollection(capture) },
          { label: '保存到珀珀笔记', icon: 'book-outline', onPress: () => setQuestionNoteCapture(capture) },
          { label: '取消', cancel: true },
        ],
      });
    }),

    handleQuestionNoteSaved: useStableCallback(({ noteId, added }: { noteId: string; added: boolean }) => {
      // Clearing the capture ends the saving step before the follow-up dialog appears.
      setQuestionNoteCapture(null);
      showDialog({
        title: added ? '已加入珀珀笔记' : '这道题已经收进笔记',
        tone: 'success',
        message: isLockedSession
          ? '题目已经保存。继续作答不会离开考试；如果现在要写笔记，会先保存本次进度并结束当前计时。'
          : '可以继续作答，也可以打开书页写下自己的理解。',
        actions: [
          { label: '继续做题', cancel: true },
          leaving('打开笔记', () => navigation.navigate('澄屿笔记编辑', { noteId })),
        ],
      });
    }),

    openKnowledgeTreeForQuestion: useStableCallback(() => {
      if (!question) return;
      // A question from the wrong-question book keeps its origin; any other is passed on as plain
      // text input.
      const sourceType = s.isRedo ? 'wrong_question' : 'text';
      const open = () => navigation.navigate('知识树', { prefillInput: ktInputForQuestion(question), sourceType });
      // With no clock running there is nothing to settle first, so the page opens without a
      // dialog.
      if (!isLockedSession) {
        open();
        return;
      }
      // Here `leaving` takes its locked form with a label of its own, and the tree stays closed if
      // the progress could not be kept.
      showDialog({
        title: '先处理当前考试',
        tone: 'warning',
        message: '生成知识树会离开答题页。你可以继续作答，或先保存本次进度再打开知识树。',
        actions: [{ label: '继续做题', cancel: true }, leaving('', open)],
      });
    }),
  };
}
