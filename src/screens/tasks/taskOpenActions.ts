/*
 * Decides where opening a task leads, to a page, a result or its own text, and whether that marks
 * it as done. `resolveTaskTapAction` gives the task a kind; `handleCardPress` acts on it for a row
 * and `openTaskLink` for the button below the text, and both leave the navigation to `follow`.
 * Which text is open is kept by the caller and changed through `setNotice`. Since `handleToggle`
 * works in both directions, it is called just for tasks that aren't done.
 */
import type { LearningActionQuickLink } from '@/contracts/learningActionLink';
import type { Task } from '@/contracts/task';
import { links } from '@/native/links';
import type { Destination } from '@/navigation/quickLinks';
import { deriveCategory, type TaskCategory } from '@/tasks/categories';
import { acknowledgeCompletesTask, resolveTaskTapAction, type TaskTapAction } from '@/tasks/tapAction';
import { isBookkeepingSummaryTask } from '@/tasks/task';
import type { StudyTask } from './StudyTaskDialog';

type TaskOpenContext = {
  go(destination: Destination): void;
  /** The task whose text is open. */
  notice: Task | null;
  setNotice(task: Task | null): void;
  setStudy(study: StudyTask): void;
  handleToggle(task: Task): unknown;
};

/** What a tap on a task does. */
export function createTaskOpenActions({ go, notice, setNotice, setStudy, handleToggle }: TaskOpenContext) {
  function acknowledgeIfApplicable(task: Task) {
    // Without the check of `done`, opening a finished task a second time would set it back to
    // undone.
    if (!task.done && acknowledgeCompletesTask(task, deriveCategory(task))) handleToggle(task);
  }

  /** Shows the text of a task, which thereby counts as read. */
  function openNotice(task: Task) {
    setNotice(task);
    if (!task.done) handleToggle(task);
  }

  /** Shows a result, which thereby counts as read. A question to be answered again doesn't. */
  function openStudy(kind: StudyTask['kind'], task: Task) {
    setStudy({ kind, task });
    if (kind !== 'review_question' && !task.done) handleToggle(task);
  }

  // The time makes each request differ from an earlier one, so the same action opened again later
  // still arrives with new params.
  const openLearningAction = (action: LearningActionQuickLink) =>
    go({ tab: '学习', params: { learningActionQuick: { requestId: Date.now(), action } } });

  /** Goes to the page that an action names; false when it names none. */
  function follow(action: TaskTapAction): boolean {
    // `openTaskLink` stops at true; at false it goes on to the bookkeeping page or the task's
    // link.
    switch (action.kind) {
      case 'bookkeeping_receipt':
        go({ route: '记账', params: { ...action.route, receiptRequestId: `receipt-open:${Date.now()}` } });
        return true;
      case 'personal_study_pack':
        go({ route: '资料学习包', params: { packId: action.packId } });
        return true;
      case 'learning_action':
        openLearningAction(action.action);
        return true;
      case 'mock_exam_quick':
        go({ tab: '学习', params: { mockExamQuick: action.plan } });
        return true;
      case 'learning_coach':
        go({ route: '学习目标' });
        return true;
      case 'knowledge_tree_review':
        go({ route: '知识树', params: { weakReview: true } });
        return true;
      case 'wrong_question_review':
        go({ route: '错题记忆复习' });
        return true;
      case 'memory_cards':
        go({ route: '记忆卡' });
        return true;
      default:
        return false;
    }
  }

  /** The button below a task's text. */
  function openTaskLink(task: Task) {
    const category = deriveCategory(task);
    acknowledgeIfApplicable(task);
    // The text is closed before the navigation, so that it doesn't stay open over the new page.
    setNotice(null);
    if (follow(resolveTaskTapAction(task, category))) return;
    // Comes before the link: a bookkeeping summary goes to its page even if it also has one. A
    // link that fails to open is ignored.
    if (isBookkeepingSummaryTask(task, category)) go({ route: '记账' });
    else if (task.link) links.open(task.link).catch(() => undefined);
  }

  function handleCardPress(task: Task, category: TaskCategory) {
    const action = resolveTaskTapAction(task, category);
    // Kinds without a case, such as 'memory_cards' or 'learning_coach', show their text first and
    // aren't marked as done by that; the button below the text then leads to the page.
    switch (action.kind) {
      // Takes the button's way at once, without showing the text, and so may also mark the task as
      // done.
      case 'bookkeeping_receipt':
        return openTaskLink(task);
      // These two leave for their page directly, and the tap alone doesn't mark them as done.
      case 'learning_action':
      case 'mock_exam_quick':
        return void follow(action);
      case 'review_question':
      case 'mock_exam_result':
      case 'question_answers':
      case 'async_learning':
        return openStudy(action.kind, task);
      case 'notice':
        return openNotice(task);
      default:
        return setNotice(task);
    }
  }

  function acknowledgeNotice() {
    // With no text open there is no task to mark, and closing changes nothing.
    if (notice) acknowledgeIfApplicable(notice);
    setNotice(null);
  }

  return { openNotice, openStudy, handleCardPress, openTaskLink, acknowledgeNotice, openLearningAction };
}
