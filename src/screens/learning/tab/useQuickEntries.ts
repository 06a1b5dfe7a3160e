/*
 * Carries out what other pages ask of the learning tab through the params of its route. Each wish
 * sits under its own name with a `requestId`, and is held back until the tab is in front and,
 * where it names a scope to be checked, until the catalog is there. Its param is then cleared and
 * its handler runs. Wishes are loose data that may have been made from an older catalog, so
 * handlers check them first and either show a notice or ignore what no longer fits.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import type { AppDialogApi } from '@/components/ui';
import type { ExamCatalog } from '@/contracts/examCatalog';
import {
  buildMockExamSectionTargets,
  type MockExamQuickLinkPlan,
  parseMockExamQuickLinkPlan,
} from '@/contracts/mockExamLink';
import { useRouteRequest } from '@/core/react';
import { isRecord, type JsonRecord, ownEntry } from '@/core/text';
import { MODES } from '@/exam/modes';
import { resolvePracticeQuick } from '@/exam/practiceScope';
import { resolveLearningAction } from '@/learning/resolveLearningAction';
import { isBuilt } from '@/navigation/notHereYet';
import type { ExamSessionHost } from '../../exam/sessionBundle';
import type { KnowledgeCardLibraryControl } from '../cards/useExamKnowledgeCards';
import type { ExamStartFlow } from './useExamStartFlow';

type QuickEntries = {
  /** The home page of the tab is in front. What comes earlier waits on the route. */
  ready: boolean;
  catalog: ExamCatalog | null;
  catalogFailed: boolean;
  host: ExamSessionHost;
  starting: ExamStartFlow;
  library: KnowledgeCardLibraryControl;
  dialog: AppDialogApi;
  openWrongBook(): void;
  retryCatalog(): void;
};

/** Acts on one of the route's wishes, once for each `requestId`. */
function useWish(name: string, ready: boolean, act: (wish: JsonRecord) => void) {
  const navigation = useNavigation();
  const { params } = useRoute();
  const wish = isRecord(params) && isRecord(params[name]) ? params[name] : null;
  const requestId = wish?.requestId;
  // A wish without a usable id gives null, just as one does that is not ready yet.
  const id = typeof requestId === 'number' || typeof requestId === 'string' ? requestId : null;
  useRouteRequest(ready ? id : null, () => {
    // The closure still holds `wish`, so clearing the param first does not lose it.
    navigation.setParams({ [name]: undefined } as never);
    if (wish) act(wish);
  });
}

/** A paper that was planned elsewhere still has to be the one that the catalog describes. */
function planIn(wish: JsonRecord, catalog: ExamCatalog): MockExamQuickLinkPlan | null {
  const plan = parseMockExamQuickLinkPlan(wish);
  const structure = plan && ownEntry(catalog.structures, plan.examType);
  const unit = structure?.units.find(({ id }) => id === plan?.unitId);
  // The totals have to agree: a plan for 50 questions is refused once the unit has 60.
  if (!plan || !unit || structure?.frameworkOnly || unit.totalQuestions !== plan.target) return null;
  const sections = buildMockExamSectionTargets(unit.questionTypes, unit.totalQuestions);
  // Sections are compared by position, so the same types and counts in another order are refused
  // too. If no sections can be built, the lengths differ and `sections[at]` is never reached. The
  // subject has no counterpart there and has to be one of the unit's own.
  const same =
    sections?.length === plan.sections.length &&
    plan.sections.every(
      ({ questionType, target, subject }, at) =>
        questionType === sections[at].questionType && target === sections[at].target && unit.subjects.includes(subject),
    );
  return same ? plan : null;
}

/** What other pages ask the learning tab for. */
export function useQuickEntries({
  ready,
  catalog,
  catalogFailed,
  host,
  starting,
  library,
  dialog,
  ...tab
}: QuickEntries) {
  const navigation = useNavigation();
  const { showNotice } = dialog;
  const { dispatch } = host;
  const withCatalog = ready && catalog !== null;

  // Restores the scope and stops there; the learner still presses the start button.
  useWish('practiceQuick', withCatalog, (wish) => {
    const scope = catalog && resolvePracticeQuick(wish, catalog);
    if (!scope) {
      const message = '请在学习页重新选择科目和题型。';
      return showNotice({ title: '这个练习范围已经变化', tone: 'warning', message });
    }
    dispatch({ type: 'RESTORE_CONFIG', ...scope });
    const message = '题目已经补齐，点“开始刷题”就能继续。';
    showNotice({ title: '练习范围已选好', tone: 'success', message });
  });

  // One wish with two outcomes: a step towards the cards opens the library, any other valid step
  // starts a session at once. The scope goes in the first argument, the size, time and
  // recommendation in the second.
  useWish('learningActionQuick', withCatalog, ({ action }) => {
    const step = resolveLearningAction(action, catalog);
    if (step?.destination === 'knowledge_cards') {
      const { examType, subject, knowledgeCardId, sessionTarget } = step;
      return library.openCardsForScope(examType, subject, knowledgeCardId, sessionTarget);
    }
    if (!step) {
      const message = '课程目录已经更新，请重新生成一次下一步建议。';
      return showNotice({ title: '这个学习范围已经变化', tone: 'warning', message });
    }
    const { mode, examType, unitId, subject, questionType, difficulty } = step;
    const { target, durationMinutes, recommendationId, retestQuestionTarget } = step;
    starting.startWith(
      { mode, examType, unitId, subject, questionType, difficulty },
      { target, durationMinutes, recommendationId, retestQuestionTarget, phase: 'learning' },
    );
  });

  useWish('openStudyModeQuick', ready, ({ mode }) => {
    // The id is looked up in `MODES` rather than trusted, and an unknown one is dropped without a
    // notice.
    const known = MODES.find(({ id }) => id === mode);
    if (known) starting.openModeSetup(known.id);
  });

  useWish('openStudyToolQuick', ready, ({ tool }) => {
    // A tool that is unknown or not built yet does nothing, though its wish is used up all the
    // same.
    if (tool === 'wrong-book') tab.openWrongBook();
    else if (tool === 'knowledge-cards') library.openCards();
    else if (tool === 'diagram-studio' && isBuilt('图示工坊')) navigation.navigate('图示工坊', {});
  });

  useWish('openKnowledgeCardQuick', ready, ({ examType, subject, knowledgeCardId }) => {
    // Exam type and subject are required. A missing card id becomes null, and the scope still
    // opens.
    if (typeof examType !== 'string' || typeof subject !== 'string') return;
    library.openCardsForScope(examType, subject, typeof knowledgeCardId === 'string' ? knowledgeCardId : null);
  });

  useWish('mockExamQuick', withCatalog, (wish) => {
    const plan = catalog && planIn(wish, catalog);
    if (!plan) {
      const message = '考试结构或题型能力已经变化，请回到模拟考场重新选择；珀珀会按最新规则再次检查。';
      return showNotice({ title: '这份题组暂时不能打开', tone: 'warning', message });
    }
    starting.startPlannedExam(plan);
  });
}
