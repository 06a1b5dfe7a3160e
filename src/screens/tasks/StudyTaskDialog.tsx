/*
 * Opens a learning task in a dialog and lets its kind pick the content: a question to redo, a
 * graded mock exam, completed answers, or the result of a background job. Each content loads its
 * own data with useServerData under the task's id and shows it in a shared Frame with the close
 * button. Only the redo sends something back, by queueing the picked answer. A background job may
 * instead close the dialog and send the user to another page.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { api } from '@/api';
import { MockExamResultCard } from '@/components/MockExamResultCard';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  type AppDialogApi,
  Button,
  createThemedStyles,
  DataState,
  font,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { ExamQuestion } from '@/contracts/examQuestion';
import type { LearningTaskTarget, Task } from '@/contracts/task';
import { isRecord } from '@/core/text';
import { optionLabel, stripOptionPrefix } from '@/exam/optionLabels';
import { practiceAnswerSync, queuePracticeAnswer } from '@/exam/practiceAnswerSync';
import type { Destination } from '@/navigation/quickLinks';
import { useAuth } from '@/session/authContext';

/** What a task of the learning side has to show. */
export type StudyTask = {
  kind: 'review_question' | 'mock_exam_result' | 'question_answers' | 'async_learning';
  task: Task;
};

type StudyTaskDialogProps = {
  study: StudyTask | null;
  showNotice: AppDialogApi['showNotice'];
  go(destination: Destination): void;
  onClose(): void;
};

type ContentProps = Omit<StudyTaskDialogProps, 'study'> & { task: Task };

/**
 * A kind without a component here does not compile. The components are declared further down,
 * which works because function declarations are hoisted.
 */
const CONTENTS: Record<StudyTask['kind'], (props: ContentProps) => ReactNode> = {
  review_question: ReviewQuestion,
  mock_exam_result: MockExamResult,
  question_answers: CompletedAnswers,
  async_learning: AsyncLearning,
};

/** Shows what a task is about, in its place. It closes by its button, so that a tap beside it loses no answer. */
export function StudyTaskDialog({ study, ...props }: StudyTaskDialogProps) {
  useAppTheme();
  // Null as long as there is no study, so no content is mounted and none of its requests start.
  // The task id is the key of the content: another task of the same kind mounts it afresh, and an
  // answer picked for the former question is not carried over.
  const Content = study && CONTENTS[study.kind];
  return (
    <ModalLayer
      visible={study !== null}
      onRequestClose={props.onClose}
      animation="pop"
      label="学习内容"
      style={styles.place}
    >
      {Content ? (
        <View style={styles.card}>
          <Content key={study.task.id} task={study.task} {...props} />
        </View>
      ) : null}
    </ModalLayer>
  );
}

type FrameProps = { title?: string; children?: ReactNode; closeLabel?: string; onClose(): void };

function Frame({ title, children, closeLabel = '关闭', onClose }: FrameProps) {
  useAppTheme();
  return (
    <>
      {title ? (
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      ) : null}
      <ScrollView showsVerticalScrollIndicator={false} style={styles.body} contentContainerStyle={styles.content}>
        {children}
      </ScrollView>
      <Button full label={closeLabel} variant="secondary" onPress={onClose} />
    </>
  );
}

/** "正确答案：B. 乙" */
function answerLine({ answer, options }: Pick<ExamQuestion, 'answer' | 'options'>): string {
  // For negative numbers, at counts from the end, so the test for answer < 0 is needed: -1 would
  // otherwise name the last option as correct. With four options, 1 finds the second, while 4
  // finds nothing and gives 答案整理中.
  const option = options.at(answer);
  if (answer < 0 || option === undefined) return '答案整理中';
  return `正确答案：${optionLabel(answer)}. ${stripOptionPrefix(option, options)}`;
}

function MockExamResult({ task, onClose }: ContentProps) {
  const page = useServerData({
    key: task.id,
    async ask(token) {
      const attempt = await api.getMockExamAttemptByTask(token, task.id);
      // Throwing keeps an ungraded attempt from being returned as data, so the result card is
      // drawn only for a graded one.
      if (attempt.status !== 'graded') throw new Error('not_graded');
      return attempt;
    },
    failed: '结果暂时无法加载，请稍后重试。',
  });
  // Undefined until the first request has delivered, which keeps the key of the details at null.
  // The card is drawn as soon as the result is there; the answers join it when the second request
  // has brought them.
  const attemptId = page.data?.attemptId;
  const details = useServerData({
    key: attemptId ?? null,
    ask: (token) => api.getMockExamAttemptDetail(token, attemptId ?? ''),
    failed: '',
  });
  return (
    <Frame title="模拟考试 · 阅卷结果" onClose={onClose}>
      {page.data ? (
        <MockExamResultCard
          result={page.data}
          wrongDetail={details.data?.answers ?? null}
          detailLoading={details.error === null}
        />
      ) : (
        <DataState page={page} />
      )}
    </Frame>
  );
}

function CompletedAnswers({ task, onClose }: ContentProps) {
  useAppTheme();
  const page = useServerData({
    key: task.id,
    // A missing list becomes an empty one. That still counts as data, so the title says 已补齐 0 道题
    // and DataState is not shown.
    ask: async (token) => (await api.getEnrichedTaskQuestions(token, task.id)).questions ?? [],
    failed: '题目列表暂时无法加载，请稍后重试。',
  });
  return (
    <Frame title={page.data ? `已补齐 ${page.data.length} 道题` : '答案补齐 · 回看'} onClose={onClose}>
      {page.data ? (
        page.data.map((question, at) => (
          <View key={question.id} style={[styles.entry, at > 0 && styles.divided]}>
            <Text style={styles.question}>
              {at + 1}. {question.question}
            </Text>
            <Text style={styles.answer}>{answerLine(question)}</Text>
            <QuestionExplanation compact {...explained(question)} />
            {question.aiGeneratedAnswer ? <Text style={styles.note}>🤖 AI 整理，仅供参考</Text> : null}
          </View>
        ))
      ) : (
        <DataState page={page} />
      )}
    </Frame>
  );
}

/**
 * Picks the fields that are spread into QuestionExplanation, so that the rest of the question is
 * not passed along as props.
 */
const explained = ({ explanation, options, answer, explanationLayout }: ExamQuestion) => ({
  explanation,
  options,
  answer,
  explanationLayout,
});

/** Most finished jobs have a page of their own. */
function pageOf(target: LearningTaskTarget): Destination | null {
  switch (target.kind) {
    case 'knowledge_tree':
      return { route: '知识树', params: { openTreeId: target.treeId } };
    case 'question_supply':
      // The timestamp gives each opening its own requestId, so opening the same task again does
      // not send the same params. The config is spread last and would win with a requestId of its
      // own; an undefined config adds nothing.
      return { tab: '学习', params: { practiceQuick: { requestId: Date.now(), ...target.config } } };
    case 'document_workshop':
      return { route: '文档工坊', params: { openManuscript: target.config?.manuscript } };
    default:
      return null;
  }
}

function AsyncLearning({ task, go, onClose }: ContentProps) {
  useAppTheme();
  const page = useServerData({
    key: task.id,
    ask: (token) => api.getLearningAsyncTaskTarget(token, task.id),
    // A target with a page closes the dialog first and then navigates, so that the dialog does not
    // stay open over the new page. For a question_detail pageOf gives null, and the dialog stays
    // to show the question itself.
    accepted(target) {
      const destination = pageOf(target);
      if (!destination) return;
      onClose();
      go(destination);
    },
    failed: '对应内容暂时打不开，请稍后重试。',
  });
  const question = page.data?.kind === 'question_detail' ? page.data.question : null;
  return (
    <Frame title={question ? `${question.subject} · 详细解析` : '详细解析'} onClose={onClose}>
      {question ? (
        <>
          <Text style={styles.question}>{question.question}</Text>
          <QuestionOptions options={question.options} selected={[]} />
          <Text style={styles.answer}>{answerLine(question)}</Text>
          <QuestionExplanation compact optionAnalysisMode="reason_only" {...explained(question)} />
          <QuestionExplanation
            compact
            title="详细解析"
            explanation={question.detailExplanation}
            commonMistake={question.commonMistake}
            memoryTip={question.memoryTip}
          />
          <Text style={styles.note}>AI 辅助整理，仅供学习参考</Text>
        </>
      ) : page.data ? null : (
        <DataState page={page} />
      )}
    </Frame>
  );
}

/**
 * The hooks stand above the early returns, since React needs them in the same order on every
 * render. Loading or failure, a question that is gone, and the question itself are then dealt with
 * in turn.
 */
function ReviewQuestion({ task, showNotice, onClose }: ContentProps) {
  useAppTheme();
  const { token } = useAuth();
  const [selected, setSelected] = useState<number | null>(null);
  const page = useServerData({
    key: task.id,
    // Nothing, when the question is gone.
    ask: async (own) => ({ question: await api.getReviewQuestion(own, task.id) }),
    failed: '这道复习题暂时打不开，请稍后重试。',
  });
  if (!page.data) {
    return (
      <Frame onClose={onClose}>
        <DataState page={page} />
      </Frame>
    );
  }
  // The question comes wrapped in an object, so page.data is truthy even when the question is
  // gone. A bare null would look the same as data that has not arrived.
  const { question } = page.data;
  if (!isRecord(question)) {
    return (
      <Frame onClose={onClose}>
        <Text style={styles.question}>这道复习题已经不在了。</Text>
      </Frame>
    );
  }
  const { id: questionId, examType = '', subject, options, answer, mnemonic } = question;

  // Takes one pick at a time. The choice is set before the wait, which locks the options and shows
  // the verdict without waiting for the queue. If queueing fails, the choice is taken back so that
  // the question can be answered again, and a notice says so.
  async function choose(index: number) {
    if (!token || selected !== null) return;
    setSelected(index);
    try {
      await queuePracticeAnswer(token, { questionId, selectedAnswer: index, examType, subject, mode: 'daily' });
    } catch {
      // The session may have changed during the wait. A failure under a token that is no longer
      // active neither undoes the choice nor puts up a notice.
      if (!practiceAnswerSync.isActiveToken(token)) return;
      setSelected(null);
      const message = '请重新提交这道题；联网后可在学习页查看或重试同步。';
      showNotice({ title: '答案暂未保存', tone: 'warning', message });
    }
  }

  // QuestionOptions gets the correct answer only after a pick; until then correct is undefined, so
  // that it is not given away.
  return (
    <Frame title={`${subject} · 复习重做`} closeLabel={selected === null ? '关闭' : '完成'} onClose={onClose}>
      <Text style={styles.question}>{question.question}</Text>
      <QuestionOptions
        role="button"
        options={options}
        selected={selected === null ? [] : [selected]}
        correct={selected === null ? undefined : [answer]}
        locked={selected !== null}
        onPick={(index) => void choose(index)}
      />
      {selected === null ? null : (
        <View accessibilityLiveRegion="polite" style={styles.entry}>
          <Text style={styles.answer}>
            {selected === answer
              ? '✓ 答对了！这道题已移出错题本'
              : `💡 正确答案：${stripOptionPrefix(options[answer] ?? '', options)}`}
          </Text>
          {mnemonic ? <Text style={styles.text}>🎵 {mnemonic}</Text> : null}
          <QuestionExplanation compact {...explained(question)} selectedAnswer={selected} />
        </View>
      )}
    </Frame>
  );
}

/**
 * The card is capped at 85% of the height. body may shrink but not grow, so short content makes a
 * small card, and long content scrolls inside it while the close button stays in sight.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 560,
    maxHeight: '85%',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  body: { flexGrow: 0, flexShrink: 1 },
  content: { gap: spacing.md },
  entry: { gap: spacing.sm },
  divided: { paddingTop: spacing.md, borderTopWidth: 1, borderTopColor: colors.line },
  question: { fontSize: font.h3, lineHeight: 25, fontWeight: font.w_semibold, color: colors.ink },
  answer: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.successText },
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  note: { fontSize: font.small, color: colors.muted },
}));
