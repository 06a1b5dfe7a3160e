/*
 * Takes the learner from a chosen scope to running questions. Entries that change the scope
 * restore it and then go through `startQuiz`, which checks the token, loading and consent before
 * it fetches a batch or turns to `startMockExam`. Daily practice starts in the tab through the
 * session's `dispatch`; memorising and mock exams are handed to their own pages. Each start takes
 * a new generation from `starts`, and work after a wait continues only if that generation is still
 * current. When no questions come back, the learner gets a notice or an offer to have some
 * written.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { getAiEntry } from '@/ai/aiEntries';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { showAiEntryNotice, useAiEntryHandlers } from '@/components/aiEntryDialogs';
import type { AppDialogApi } from '@/components/ui';
import { useContributionConsent } from '@/components/useContributionConsent';
import type { MockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import type { QuestionSupply } from '@/contracts/practice';
import { pause, systemClock } from '@/core/clock';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import {
  difficultyForBatch,
  NEVER_BY_CHANCE,
  officialQuestionTypes,
  oneOf,
  questionTypeForBatch,
  subjectForBatch,
  subjectsOf,
  unitOf,
} from '@/exam/batchChoices';
import { flattenServedExamQuestionGroups } from '@/exam/groupedQuestions';
import { gatherMockPaper, MINI_TEST_SIZES, pickAtomicExamQuestions } from '@/exam/mockPaper';
import type { PracticeMode } from '@/exam/modes';
import type { PersistedPracticeConfig } from '@/exam/practiceScope';
import { DAILY_BATCH_SIZE, questionSupplyAlert } from '@/exam/questionSupply';
import type { ExamScope, ExamSessionState } from '@/exam/session';
import { type ExamSessionHandoff, putExamSessionHandoff } from '@/exam/sessionHandoff';
import { useAuth } from '@/session/authContext';
import type { ExamSessionHost } from '../../exam/sessionBundle';

type StartFlow = {
  host: ExamSessionHost;
  dialog: AppDialogApi;
  rememberScope(): void;
  /** Starts again once the notice has been accepted. */
  askForConsent(): void;
};

/** Questions that nobody gets by chance, so there may be none: a model can write some. */
export type GenerationOffer = { questionType: string; label: string };
/**
 * Only the types named here can lead to the offer of written questions; for others an empty batch
 * is explained by a notice.
 */
const WRITTEN_TYPES: Readonly<Record<string, string>> = { TF: '判断题', SA: '简答题' };

const CONSENT = {
  title: '继续生成题目',
  gives: '科目和范围',
  makes: '出题；经筛查合格的题目可加入公共题库',
};

/**
 * While the server keeps answering "probing", the pauses add up to 5 × 3000 ms = 15 seconds, on
 * top of the requests themselves.
 */
const PLAN_TRIES = 5;
const PLAN_PAUSE_MS = 3000;
const DIFFICULTIES = ['easy', 'medium', 'hard'];

const scopeOf = ({ examType, unitId, subject, chapter, questionType, difficulty }: ExamSessionState): ExamScope => ({
  examType,
  unitId,
  subject,
  chapter,
  questionType,
  difficulty,
});

/** Every way into a session: practice in the tab, memorising and mock exams on pages of their own. */
export function useExamStartFlow({ host, dialog, rememberScope, askForConsent }: StartFlow) {
  const { current, dispatch, activeLearningTaskRef } = host;
  const { showNotice, showDialog } = dialog;
  const navigation = useNavigation();
  const { token, publicContentContributionAuthorized: contributes } = useAuth();
  const starts = useGeneration(token);
  const entryHandlers = useAiEntryHandlers(showDialog);
  const consent = useContributionConsent(dialog, CONSENT);
  const writing = useBusyAction();
  const [offer, setOffer] = useState<GenerationOffer | null>(null);
  /** The paper that the next mock exam follows, if it is still that exam's. */
  const givenPlan = useRef<MockExamQuickLinkPlan | null>(null);

  function handOver(mode: ExamSessionHandoff['mode'], session: Pick<ExamSessionHandoff, 'questions' | 'disclaimer'>) {
    const s = current();
    // The same id goes into the handoff and into the route params, which ties the opened page to
    // its questions. The handoff is put down before navigating, so that it is there when the page
    // opens.
    const requestId = Date.now();
    const weakness = mode === 'memorize' ? s.weakness : undefined;
    putExamSessionHandoff({ requestId, mode, config: scopeOf(s), catalog: s.catalog, weakness, ...session });
    navigation.navigate(mode === 'exam' ? '模拟考场' : '考点背诵', { requestId });
  }

  // Resolves to true only when questions start in the tab itself. Handing over to another page, an
  // empty batch, a refusal and a failure all give undefined.
  const startQuiz = useStableCallback(async () => {
    if (!token || current().loading) return undefined;
    if (!current().consented) {
      askForConsent();
      return undefined;
    }
    rememberScope();
    host.clearSessionFields();
    // This branch comes before `starts.next()` and the loading flag because `startMockExam` sees
    // to both itself.
    if (current().mode === 'exam') {
      void startMockExam();
      return undefined;
    }
    const isCurrent = starts.next();
    // Read before the wait, so that the batch size and the later phase checks refer to the task
    // this start began with.
    const task = activeLearningTaskRef.current;
    dispatch({ type: 'SET_LOADING', loading: true });
    try {
      const { questions, disclaimer = '', supply } = await host.requestBatch(task?.target ?? DAILY_BATCH_SIZE);
      if (!isCurrent()) return undefined;
      dispatch({ type: 'SET_LOADING', loading: false });
      if (questions.length === 0) explainEmpty(supply);
      else if (current().mode === 'memorize') handOver('memorize', { questions, disclaimer });
      else {
        dispatch({ type: 'START_QUIZ', questions, disclaimer });
        return true;
      }
    } catch (error) {
      // A start that has been overtaken leaves the loading flag alone, since that now belongs to
      // the later one.
      if (!isCurrent()) return undefined;
      dispatch({ type: 'SET_LOADING', loading: false });
      if (task?.phase !== 'retest') dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
      const message = userFacingErrorMessage(error, '暂时没能加载题目，请稍后重试。');
      showNotice({ title: '加载失败', tone: 'danger', message });
    }
    // Reached when no quiz began in the tab. The task is dropped then, except in its retest phase,
    // where it is kept for another try; a quiz that did start returned earlier and keeps its task.
    if (task?.phase !== 'retest') activeLearningTaskRef.current = null;
    return undefined;
  });

  function explainEmpty(supply: QuestionSupply | undefined) {
    const { questionType } = current();
    const label = WRITTEN_TYPES[questionType];
    const entry = getAiEntry('question_generation');
    // For a written type the AI entry decides: if it can run, the offer is made, otherwise its own
    // notice explains why. The supply notice is left to the remaining types.
    if (label && entry.action.kind === 'run') setOffer({ questionType, label });
    else if (label) showAiEntryNotice(entry, entryHandlers);
    else if (supply) showNotice({ ...questionSupplyAlert(supply), tone: 'warning' });
    else {
      const message = '这个组合暂时没有可练的题，换个科目或题型再试试～';
      showNotice({ title: '暂时没有题', tone: 'warning', message });
    }
  }

  // ── Mock exams ─────────────────────────────────────────────────────────────────────────────────────────────────────

  /** How the server would fill the paper; it may take it a moment to find out. */
  async function findPlan(own: string, examType: string, unitId: string, target: number) {
    for (let tries = 0; tries < PLAN_TRIES; tries++) {
      const { status, plan } = await api.getMockExamPlan(own, examType, unitId);
      // Any answer other than "probing" ends the search. A plan that is ready but made for another
      // exam, unit or size counts as none.
      if (status !== 'probing') return status === 'ready' && fits(plan, examType, unitId, target) ? plan : null;
      await pause(PLAN_PAUSE_MS, systemClock);
    }
    return null;
  }
  // A null plan fails at the first comparison. The target must match too: a plan for 100 questions
  // doesn't fit a unit that now has 120.
  const fits = (plan: MockExamQuickLinkPlan | null, examType: string, unitId: string, target: number) =>
    plan?.examType === examType && plan.unitId === unitId && plan.target === target;

  async function startMockExam() {
    const given = givenPlan.current;
    // Taken out at once, so that a given plan serves a single attempt, even one that stops at the
    // checks below.
    givenPlan.current = null;
    const s = current();
    const unit = unitOf(s);
    if (!token) return;
    if (!unit?.totalQuestions) {
      const message = '这个考试还没有单元结构，先去日常刷题练练吧～';
      return showNotice({ title: '暂时无法组卷', tone: 'warning', message });
    }
    const { examType } = s;
    const { id: unitId, name: unitName, totalQuestions: size } = unit;
    const isCurrent = starts.next();
    dispatch({ type: 'SET_LOADING', loading: true });
    // A fitting plan spares the wait for the server. If the search fails, null lets the paper be
    // gathered without a plan instead of ending the start.
    const plan = fits(given, examType, unitId, size)
      ? given
      : await findPlan(token, examType, unitId, size).catch(() => null);
    // A unit that names no question types gets a single one, chosen by the same rule as a practice
    // batch.
    const types = unit.questionTypes.length > 0 ? unit.questionTypes : [questionTypeForBatch(s, undefined)];
    const scope = { examType, unit: unitName };
    const gathered = await gatherMockPaper(unit, types, plan, {
      // A function rather than fixed values, so that a random subject or difficulty can be drawn
      // anew at each call.
      draw: () => ({ subject: subjectForBatch(s, unit), difficulty: difficultyForBatch(s) }),
      fetchStandalone: (section, wish) =>
        api.getExamQuestions(token, {
          ...scope,
          ...section,
          ...wish,
          mode: 'exam',
          poolOnly: true,
          supportsOptionShuffle: false,
          supportsMultipleAnswer: true,
          supportsLazyGrading: true,
        }),
      fetchGrouped: async (section, wish) =>
        flattenServedExamQuestionGroups(
          await api.getMockExamQuestionGroups(token, { ...scope, ...section, ...wish } as Parameters<
            typeof api.getMockExamQuestionGroups
          >[1]),
        ),
    });
    if (!isCurrent()) return;
    dispatch({ type: 'SET_LOADING', loading: false });
    const begin = (questions: typeof gathered.questions) =>
      handOver('exam', { questions, disclaimer: gathered.disclaimer });
    try {
      // The gathered questions may be more than the paper needs or too few. Only a paper of
      // exactly `size` starts without asking; a shorter one goes on to the wish and the dialogue.
      const paper = pickAtomicExamQuestions(gathered.questions, size);
      if (paper.length === size) return begin(paper);
      // The wish comes first because the dialogue reports what became of it. As this is one more
      // wait, the generation is tested again afterwards.
      const wish = await recordWish(token, examType, unitId, unitName, size);
      if (isCurrent()) explainShort(paper, size, gathered.questions.length, wish, begin);
    } catch {
      const message = '题目没能组成一份完整的试卷，请稍后重试。';
      showNotice({ title: '加载失败', tone: 'danger', message });
    }
  }

  /** What becomes of the wish for a whole paper, in words. */
  async function recordWish(own: string, examType: string, unitId: string, unitName: string, size: number) {
    // Without the learner's authorisation to contribute no wish is sent; the text says where to
    // turn it on.
    if (!contributes) return '如需 AI 后台补齐并加入公共题库，请先在设置中开启“公共内容共创授权”。';
    const answer = await api.recordMockWish(own, examType, unitId, unitName, size).catch(() => null);
    if (!answer) return '本次补题登记没有成功，珀珀不会假装正在补充；你可以稍后重新尝试模拟考试。';
    if (answer.status === 'ready') return '题库刚刚已通过完整组卷检查，可以重新进入模拟考试。';
    if (answer.status === 'replenishing') {
      return `已向后台提交 ${answer.scheduledJobs} 个安全题型补充任务；补齐并通过完整组卷检查后，珀珀会在学习计划里通知你。`;
    }
    return '心愿已登记；这个范围还含需要审核题组的部分，不能用普通单题 AI 冒充补齐。审核题组齐全并通过组卷检查后，珀珀会在学习计划里通知你。';
  }

  function explainShort<T>(
    paper: readonly T[],
    size: number,
    found: number,
    wish: string,
    begin: (paper: T[]) => void,
  ) {
    const toDaily = () => dispatch({ type: 'SET_MODE', mode: 'daily' });
    // With no question at all there is nothing to offer, so the mode goes back to daily at once.
    // With a partial paper the learner decides.
    if (paper.length === 0) {
      toDaily();
      const message = `这个范围暂时没有可用小测，已返回日常刷题。${wish}`;
      return showNotice({ title: '题库暂时不够组卷', tone: 'warning', message });
    }
    const kind = paper.length >= MINI_TEST_SIZES[0] ? '阶段测验' : '小测';
    // The message gives two counts: `found` is what was gathered, while the paper's length is what
    // could be picked from it.
    showDialog({
      title: '题库暂时不够组整卷',
      tone: 'warning',
      message: `完整试卷需要 ${size} 题，这个范围题库里目前有 ${found} 题。可以先做 ${paper.length} 题${kind}（不计入完整模拟考成绩）～${wish}`,
      actions: [
        { label: `做 ${paper.length} 题小测`, onPress: () => begin([...paper]) },
        { label: '返回日常刷题', tone: 'neutral', onPress: toDaily },
        { label: '暂不练习', cancel: true },
      ],
    });
  }

  // ── Other ways to begin ────────────────────────────────────────────────────────────────────────────────────────────

  type Restored = Omit<ExamScope, 'chapter'> & { mode: PracticeMode; chapter?: string };
  function startWith(scope: Restored, task: ActiveLearningTask | null = null) {
    // The order matters: `startQuiz` reads both the restored scope and the task, so both must be
    // in place before it runs. Leaving out `task` clears an earlier one.
    dispatch({ type: 'RESTORE_CONFIG', ...scope });
    activeLearningTaskRef.current = task;
    void startQuiz();
  }

  function randomChallenge() {
    const s = current();
    const types = Object.keys(s.catalog?.qtLabels ?? {}).filter((type) => !NEVER_BY_CHANCE.includes(type));
    const official = officialQuestionTypes(s.catalog, s.examType, unitOf(s));
    // The chapter is emptied because it needn't belong to the newly drawn subject. The type falls
    // back in steps: an official one that may be drawn, then any that may be drawn, then the
    // present one.
    startWith({
      ...scopeOf(s),
      mode: s.mode,
      chapter: '',
      subject: oneOf(subjectsOf(s, unitOf(s))) ?? '',
      questionType: oneOf(official.filter((type) => types.includes(type))) ?? oneOf(types) ?? s.questionType,
      difficulty: oneOf(DIFFICULTIES) ?? s.difficulty,
    });
  }

  const runTypedGen = (count: number, allowed = consent.given): Promise<void> =>
    writing.run(async () => {
      if (!token || !offer) return;
      // After acceptance the call is repeated with `allowed` set to true, because `consent.given`
      // in this closure still holds the value from before.
      if (!allowed) return consent.request(() => void runTypedGen(count, true));
      const s = current();
      const unit = unitOf(s);
      try {
        const { generated } = await api.generateTypedQuestions(token, {
          examType: s.examType,
          subject: subjectForBatch(s, unit),
          unit: unit?.name,
          questionType: offer.questionType,
          difficulty: difficultyForBatch(s),
          count,
        });
        // The offer ends with any answer, even one without questions. After an error it stays, so
        // that the learner can try again.
        setOffer(null);
        if (!generated) {
          const message = 'AI 这次没能出题，换个科目或稍后再试试～';
          return showNotice({ title: '这次没出成', tone: 'danger', message });
        }
        showDialog({
          title: '出好了！',
          tone: 'success',
          message: `珀珀用 AI 出了 ${generated} 道${offer.label}，已加入公共题库，开始刷吧～（AI 题目仅供练习参考）`,
          actions: [{ label: '开始刷题', onPress: () => void startQuiz() }],
        });
      } catch (error) {
        const fallback = 'AI 出题暂时不可用，稍后再试～（今天出题多了也会先歇歇，省着点用）';
        const message = userFacingErrorMessage(error, fallback);
        // A used-up quota is recognised by the word "额度" in the message. Rewording that text would
        // turn this dialogue, with its way back to existing questions, into the plain failure
        // notice.
        if (!message.includes('额度')) return showNotice({ title: '暂时没出成', tone: 'danger', message });
        showDialog({
          title: '今天的 AI 出题额度到啦',
          tone: 'warning',
          icon: 'time-outline',
          message: `${message}\n\n已有题库、错题复习和记忆卡都不受影响，不用停在这里。`,
          actions: [
            { label: '知道了', cancel: true },
            { label: '继续刷现有题库', icon: 'play-outline', onPress: () => void startQuiz() },
          ],
        });
      }
    });

  return {
    startQuiz,
    startWith,
    randomChallenge,
    continueWith: (config: PersistedPracticeConfig) => startWith(config),
    startPlannedExam(plan: MockExamQuickLinkPlan) {
      const { examType, unitId, sections } = plan;
      const [{ subject, questionType, difficulty }] = sections;
      // Set before `startWith`, as `startMockExam` may read it within the same call. If
      // `startQuiz` stops to ask for consent, the plan waits here for the next mock exam, where
      // `fits` checks it again.
      givenPlan.current = plan;
      startWith({ mode: 'exam', examType, unitId, subject, questionType, difficulty });
    },
    openModeSetup(mode: PracticeMode) {
      // Only opens the setup screen in the given mode; nothing is fetched until a start is asked
      // for.
      dispatch({ type: 'SET_MODE', mode });
      dispatch({ type: 'SET_SCREEN', screen: 'setup' });
    },
    offer,
    declineOffer: () => setOffer(null),
    writing: writing.busy,
    runTypedGen: (count: number) => void runTypedGen(count),
  };
}

export type ExamStartFlow = ReturnType<typeof useExamStartFlow>;
