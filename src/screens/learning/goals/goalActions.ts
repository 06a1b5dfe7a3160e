/*
 * Turns presses on goals and advice into server writes, dialogs and page state. A write passes
 * through one gate that holds a busy key while it runs and turns its failure into a notice, so the
 * functions around it only describe the work. Goal writes carry the version last seen and end with
 * a forced reload, which brings in the versions that the next write must send. Editing is split in
 * two: one function puts a draft on the page, and a later call checks that draft and sends it.
 * Making a new goal is handed to the plan wizard instead.
 */
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { type AppDialogApi, HEADER_CONTENT_INSET } from '@/components/ui';
import type { LearningGoal } from '@/contracts/learning/goals';
import type { LearningRecommendation } from '@/contracts/learning/recommendation';
import { isLearningGoalDate } from '@/learning/goalDates';
import { personalStudyPlanRouteParams } from '@/learning/personalStudyPlanRoute';
import { openDestination } from '@/navigation/pendingNavigation';
import { latestGoal, messageOf } from './coachModel';
import type { PlanActions } from './planActions';
import { personalStudyPlanGoalRequiresTargetDate } from './planDraft';
import type { GoalsPage } from './useGoalsPage';
import type { GoalsLoad } from './useLearningGoalsLoad';

type Inputs = {
  page: GoalsPage;
  loading: GoalsLoad;
  dialog: AppDialogApi;
  /**
   * The plan actions take openEdit from this factory while this one takes their wizard opener.
   * Each gets the function as an input and imports types only, so the two modules don't load each
   * other in a circle.
   */
  openPersonalPlanWizard: PlanActions['openPersonalPlanWizard'];
};

/**
 * The keys are the two statuses that confirmTerminal accepts. The dialog and its confirming button
 * are toned apart: completing shows a warning dialog with a primary button, abandoning is danger
 * in both.
 */
const ENDS = {
  completed: { title: '确认完成这个目标？', label: '确认完成', tone: 'warning', action: 'primary' },
  abandoned: { title: '确认放弃这个目标？', label: '确认放弃', tone: 'danger', action: 'danger' },
} as const;

/** What can be done with goals and with advice. One write runs at a time. */
export function createGoalEditorActions({ page, loading, dialog, openPersonalPlanWizard }: Inputs) {
  const { token, goals, draft, programs } = page;
  const { showNotice, showDialog } = dialog;
  const warn = (title: string, message: string) => showNotice({ title, tone: 'warning', message });

  // A call made while a key is set ends here without a notice, and its work never starts. An error
  // from the work is shown and not passed on, so callers may drop the promise with void.
  async function write(key: string, failed: string, work: () => Promise<void>) {
    if (page.busyKey) return;
    page.setBusyKey(key);
    try {
      await work();
    } catch (error) {
      showNotice({ title: failed, tone: 'danger', message: messageOf(error) });
    } finally {
      page.setBusyKey(null);
    }
  }

  // The order is device registration, the change, then the reload. The reload is inside the work,
  // so the busy key stays set until the list has been fetched again.
  const changeGoal = (key: string, failed: string, change: () => Promise<unknown>) =>
    write(key, failed, async () => {
      try {
        await api.registerSyncDevice(token);
        await change();
      } catch (error) {
        // It was changed elsewhere: without a new look the next press would fail as well.
        if (error instanceof ApiError && error.status === 409) await loading.load(true);
        // Thrown again so that write still shows the failure. The reload after a 409 refreshes the
        // list but doesn't repeat the user's change.
        throw error;
      }
      await loading.load(true);
    });

  // Works as a switch: a goal that is primary sends makePrimary false, any other sends true.
  const updatePrimary = ({ id, version, isPrimary }: LearningGoal) =>
    changeGoal(`primary:${id}`, '主目标没有更新', () =>
      api.updateLearningGoal(token, id, { expectedVersion: version, confirmed: true, makePrimary: !isPrimary }),
    );

  // Serves pausing, ending and any other status a caller passes. The status is part of the busy
  // key, so pausing goal g1 holds "paused:g1". A change of status never asks for the primary
  // place, so that takes a separate updatePrimary.
  const transition = ({ id, version }: LearningGoal, status: LearningGoal['status']) =>
    changeGoal(`${status}:${id}`, '目标状态没有更新', () =>
      api.transitionLearningGoal(token, id, {
        expectedVersion: version,
        confirmed: true,
        status,
        makePrimary: false,
      }),
    );

  // Nothing is sent until the second button is pressed. The goal is held from the moment the
  // dialog opened, so its version is the one the user saw, and a change made in between can be
  // refused by the server.
  function confirmTerminal(goal: LearningGoal, status: keyof typeof ENDS) {
    const { title, label, tone, action } = ENDS[status];
    showDialog({
      title,
      tone,
      message: '完成和放弃都会保留历史，但不能重新打开；以后需要继续时请新建目标。',
      actions: [
        { label: '取消', cancel: true },
        { label, tone: action, onPress: () => void transition(goal, status) },
      ],
    });
  }

  // Pausing is offered for an active goal only, so a paused one gets completing, abandoning and
  // the way out. Pausing runs at once, while the two final statuses go through confirmTerminal
  // first.
  function openGoalManageMenu(goal: LearningGoal) {
    const pause = {
      label: '暂停',
      description: '暂时停一停，随时可以恢复',
      icon: 'pause-circle-outline',
      onPress: () => void transition(goal, 'paused'),
    } as const;
    showDialog({
      title: goal.title,
      layout: 'list',
      actions: [
        ...(goal.status === 'active' ? [pause] : []),
        {
          label: '标记完成',
          description: '目标达成，归入历史目标',
          icon: 'checkmark-done-outline',
          onPress: () => confirmTerminal(goal, 'completed'),
        },
        {
          label: '放弃',
          description: '不再继续，归入历史目标',
          icon: 'trash-outline',
          tone: 'danger',
          onPress: () => confirmTerminal(goal, 'abandoned'),
        },
        { label: '先不动', cancel: true },
      ],
    });
  }

  // The draft holds the date as text, so a missing date becomes an empty string here and saveDraft
  // turns it back into null. The goal itself is kept too, for its id, its status and the lookup of
  // its version.
  function openEdit(goal: LearningGoal) {
    const { title, targetDate, priority, isPrimary } = goal;
    page.setDraft({ editing: goal, title, targetDate: targetDate ?? '', priority, makePrimary: isPrimary });
  }

  // Each check that fails returns before the write and leaves the draft open with what was typed.
  async function saveDraft() {
    if (!draft) return;
    const { editing, priority, makePrimary } = draft;
    const title = draft.title.trim();
    const targetDate = draft.targetDate.trim();
    if (!title) return warn('还差一个目标名称', '写下你真正想完成的学习目标。');
    // Only the goal beneath the current plan is held to a date. With a plan on g1, clearing the
    // date of g1 stops here, while clearing that of g2 goes on and sends null.
    if (!targetDate && personalStudyPlanGoalRequiresTargetDate(page.plan?.goal.id, editing.id)) {
      return warn(
        '目标日期不能清空',
        '专属学习计划需要一个目标日期。你可以随时改到新的日期，珀珀会按新日期重新安排路线。',
      );
    }
    if (targetDate && !isLearningGoalDate(targetDate)) return warn('日期无效', '请重新选择截止日期，或清空后保存。');
    // The version is read from what latestGoal gives for the edited goal and the loaded list, so a
    // reload that happened while the editor was open can count.
    const wish = {
      expectedVersion: latestGoal(editing, goals?.goals).version,
      confirmed: true as const,
      title,
      priority,
      targetDate: targetDate || null,
      // A paused goal can't become the primary one, so nothing is said of it.
      ...(editing.status === 'active' && { makePrimary }),
    };
    // Uses write directly because it differs from changeGoal: any failure reloads, not just a 409,
    // and the draft has to close between the write and the reload.
    await write('save', '目标没有保存', async () => {
      try {
        await api.registerSyncDevice(token);
        await api.updateLearningGoal(token, editing.id, wish);
      } catch (error) {
        // The draft isn't cleared on this path, so the user can press save again with the same
        // words and a freshly loaded list.
        await loading.load(true);
        throw error;
      }
      page.setDraft(null);
      await loading.load(true);
    });
  }

  // ── Advice ─────────────────────────────────────────────────────────────────────────────────────────────────────────

  function dismissRecommendation({ id }: LearningRecommendation) {
    loading.clearCoachAdvice();
    return write(`dismiss:${id}`, '暂时没记下你的选择', async () => {
      const wish = { confirmed: true, action: 'dismissed', createPlanDraft: false } as const;
      await api.submitLearningRecommendationFeedback(token, id, wish);
      // Read from the ref after the answer has come, so advice that was replaced during the wait
      // is the advice that gets filtered. When none is held, null is written back.
      const held = page.latestAdvice.current;
      const next = held && { ...held, recommendations: held.recommendations.filter((item) => item.id !== id) };
      // The ref is set along with the state because a later dismissal reads the ref, and state
      // alone would reach it only after a render.
      page.latestAdvice.current = next;
      page.setRecommendations(next);
      page.setProgressUpdate(null);
    });
  }

  // The second of two consents. Accepting advice only yields a plan draft, and this call with its
  // id turns that draft into a plan.
  const confirmPlan = (draftId: string) =>
    write(`plan:${draftId}`, '计划没有创建', async () => {
      await api.confirmLearningRecommendationPlan(token, draftId, { confirmed: true });
      showDialog({
        title: '已加入计划',
        tone: 'success',
        message: '点这条计划可直接进入对应短练习或知识卡；需要提醒时，再到计划页补一个日期和时间。',
        actions: [
          { label: '留在这里', cancel: true },
          { label: '去计划页', onPress: () => openDestination({ tab: '任务' }) },
        ],
      });
    });

  function acceptRecommendation({ id }: LearningRecommendation) {
    loading.clearCoachAdvice();
    return write(`accept:${id}`, '暂时没能采纳', async () => {
      const wish = { confirmed: true, action: 'accepted', createPlanDraft: true } as const;
      const { planDraft } = await api.submitLearningRecommendationFeedback(token, id, wish);
      // Accepting may bring back no draft although one was asked for. The advice is recorded then
      // and there is nothing left to confirm.
      if (!planDraft) return showNotice({ title: '已经采纳', tone: 'success', message: '这条建议已经记录。' });
      showDialog({
        title: '已采纳建议',
        message: ['还没有创建计划。', planDraft.description, '要现在确认加入计划吗？'].join('\n\n'),
        actions: [
          { label: '暂不加入', cancel: true },
          { label: '确认加入计划', onPress: () => void confirmPlan(planDraft.id) },
        ],
      });
    });
  }

  // ── Ways on the page ───────────────────────────────────────────────────────────────────────────────────────────────

  function openCreate() {
    // A program with a legacyExamType goes first, wherever it stands. For [A without, B with] the
    // preset is B; if none has one it is A, and an empty list ends in the notice.
    const program = programs.find(({ legacyExamType }) => legacyExamType) ?? programs.at(0);
    if (!program) return warn('暂无可选学习项目', '学习目录还没有加载完成，请稍后刷新。');
    openPersonalPlanWizard(personalStudyPlanRouteParams({ presetProgramId: program.id, source: 'learning_goals' }));
  }

  function convertLegacyCandidate() {
    const candidate = goals?.legacyExamCountdownCandidate;
    if (!candidate) return;
    const { programId: presetProgramId } = candidate;
    // The whole candidate travels with the route, since submitting the wizard later takes the
    // goal's title and its reference id from it.
    openPersonalPlanWizard(
      personalStudyPlanRouteParams({ presetProgramId, legacyCandidate: candidate, source: 'countdown' }),
    );
  }

  // The timeout puts the measuring and scrolling after the current handler, so that state set just
  // before, such as the expanded id, gets its turn first. The offset never goes below zero, even
  // where the inset is larger than the top of the path.
  const scrollToPath = () =>
    setTimeout(() => {
      const y = Math.max(0, page.pathTop.current - HEADER_CONTENT_INSET);
      page.scroller.current?.scrollTo({ y, animated: true });
    }, 0);

  function revealRecommendationDetails(id: string) {
    page.setExpandedId(id);
    scrollToPath();
  }

  function startFromExplainer() {
    page.setExplaining(false);
    // Goals that haven't loaded count like an empty list, and both lead to making a new one.
    if (goals && goals.goals.length > 0) scrollToPath();
    else openCreate();
  }

  return {
    openEdit,
    openCreate,
    revealRecommendationDetails,
    convertLegacyCandidate,
    updatePrimary,
    transition,
    openGoalManageMenu,
    dismissRecommendation,
    acceptRecommendation,
    startFromExplainer,
    saveDraft,
  };
}

export type GoalActions = ReturnType<typeof createGoalEditorActions>;
