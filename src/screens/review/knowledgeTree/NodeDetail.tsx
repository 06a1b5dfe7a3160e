/*
 * Shows one knowledge-tree node in a bottom sheet and runs what can be done with it. `NodeDetail`
 * decides whether the sheet is visible and when its content starts afresh, `Detail` lays the
 * content out, and `useNodeActions` holds the practice state and makes the API calls. Practice
 * goes from fetching questions, through one pick per question, to reporting the number of wrong
 * picks once the set is complete. The other actions add a review reminder, toggle the star, write
 * a note or save to the collection, independently of one another.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { aiFailureText } from '@/ai/aiFeature';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  font,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ContributionConsent } from '@/components/useContributionConsent';
import type { KnowledgeTreeNode, KnowledgeTreePracticeQuestion } from '@/contracts/knowledgeTrees';
import { useBusyAction, useLast } from '@/core/react';
import { takeUnits } from '@/core/text';
import { childLines } from '@/knowledge/trees';
import { random } from '@/native/random';
import { useAuth } from '@/session/authContext';

type NodeDetailProps = {
  /** Null while none is open. */
  node: KnowledgeTreeNode | null;
  treeId: string;
  /**
   * Decides whether the practice button is offered at all; consent only changes what that button
   * does.
   */
  practises: boolean;
  consent: ContributionConsent;
  sourceText: string;
  disclosureText: string;
  favorited: boolean;
  dialog: AppDialogApi;
  onClose(): void;
  /**
   * Told the new value before the server answers, and told the old one again if the request fails,
   * so it must cope with both calls.
   */
  onFavChange(nodeId: string, favorite: boolean): void;
  /**
   * Runs only after the server has accepted a finished practice set.
   */
  onPracticeResult(): void;
};

/**
 * Limit handed to `takeUnits` for the body of a note; the title is not counted in it.
 */
const NOTE_LENGTH = 204_800;

/** What a node has to tell, and what can be done with it: practised, repeated, kept. */
export function NodeDetail({ node, onClose, ...detail }: NodeDetailProps) {
  // Visibility follows `node`, while the content follows `last`, so the sheet can still be drawn
  // with its text when `node` is already null. `count` serves as the key of `Detail`: when it
  // changes, React mounts a new one, and questions, answers and the note's `writerId` start over
  // instead of leaking into another node.
  const { last, count } = useLast(node);
  if (!last) return null;
  return (
    <AppBottomSheet visible={node !== null} title={last.title} subtitle={last.summary} onClose={onClose}>
      <Detail key={count} node={last} {...detail} />
    </AppBottomSheet>
  );
}

type DetailProps = Omit<NodeDetailProps, 'node' | 'onClose'> & { node: KnowledgeTreeNode };

function Detail({ node, ...props }: DetailProps) {
  useAppTheme();
  const { practises, consent, favorited, sourceText, disclosureText } = props;
  const { children = [] } = node;
  const actions = useNodeActions(node, props);
  // `questions` has three cases here: null shows nothing, an empty list shows the text that no
  // question came up, and a filled list is drawn in order. Answers are matched to questions by
  // index.
  return (
    <>
      {children.length > 0 ? (
        <View style={styles.children}>
          {children.map(({ id, title, summary }) => (
            <View key={id}>
              <Text style={styles.strong}>· {title}</Text>
              {summary ? <Text style={styles.text}>{summary}</Text> : null}
            </View>
          ))}
        </View>
      ) : null}
      <View style={styles.actions}>
        {practises ? (
          <Button
            label={consent.given ? '📝 生成练习题' : '确认用途后生成'}
            size="sm"
            variant={consent.given ? 'primary' : 'secondary'}
            loading={actions.practising}
            onPress={actions.practise}
          />
        ) : null}
        <Button
          label="⏰ 加入复习"
          size="sm"
          variant="secondary"
          disabled={actions.reviewing}
          onPress={actions.addReview}
        />
        <Button
          label={favorited ? '★ 已收藏' : '☆ 收藏'}
          size="sm"
          variant={favorited ? 'secondary' : 'ghost'}
          onPress={actions.toggleFav}
        />
      </View>
      <Button
        label={actions.saving ? '正在整理…' : '📓 收进珀珀笔记'}
        variant="ghost"
        full
        disabled={actions.saving}
        onPress={actions.saveToNotes}
      />
      <Button
        label="🔖 收藏到统一收藏夹"
        variant="ghost"
        full
        disabled={actions.collecting}
        onPress={actions.saveToCollection}
      />
      {actions.questions?.length === 0 ? <Text style={styles.text}>这个知识点暂时没出到题，换个节点试试～</Text> : null}
      {actions.questions?.map((question, index) => (
        <PracticeQuestion
          // biome-ignore lint/suspicious/noArrayIndexKey: a question is its place in the set
          key={index}
          number={index + 1}
          question={question}
          chosen={actions.answers[index]}
          onChoose={(option) => actions.answer(index, option)}
        />
      ))}
      <Text style={styles.small}>{sourceText}</Text>
      <Text style={styles.small}>{disclosureText}</Text>
    </>
  );
}

function useNodeActions(
  node: KnowledgeTreeNode,
  {
    treeId,
    consent,
    favorited,
    dialog: { showNotice, showDialog },
    onFavChange,
    onPracticeResult,
  }: Omit<DetailProps, 'node'>,
) {
  const navigation = useNavigation();
  const { token } = useAuth();
  // One busy state per action, so saving a note, say, does not grey out the review button.
  const practice = useBusyAction();
  const review = useBusyAction();
  const note = useBusyAction();
  const favorite = useBusyAction();
  const collection = useBusyAction();
  // Null until a set has been fetched; an empty array means the server answered without questions.
  const [questions, setQuestions] = useState<readonly KnowledgeTreePracticeQuestion[] | null>(null);
  // Option index per question, by position. A missing or undefined entry means not answered yet,
  // while 0 is a real choice, so test against undefined and not for truthiness.
  const [answers, setAnswers] = useState<readonly (number | undefined)[]>([]);
  /** Saved again after a lost answer, it is still one note. */
  const [writerId] = useState(random.uuid);
  const { id, title, summary, children = [] } = node;

  const practise = () =>
    practice.run(async () => {
      if (!token) return;
      // Asking for consent ends this press: nothing below runs, and no questions are fetched by
      // it.
      if (!consent.given) return consent.request();
      try {
        const answer = await api.ktNodePractice(token, treeId, id, title, summary);
        setQuestions(answer.questions ?? []);
        // Must go along with the new questions. Old picks are stored by position and would
        // otherwise mark and lock questions the user has not seen. When the request fails neither
        // is touched, so an earlier set stays usable.
        setAnswers([]);
      } catch (error) {
        const message = aiFailureText(error, '这个知识点暂时没出好题，稍后再试～');
        // `aiFailureText` may yield nothing to say, and then no notice opens.
        if (message) showNotice({ title: '出题失败', tone: 'danger', message });
      }
    });

  function answer(index: number, option: number) {
    // The first pick is final: another pick on the same question is dropped, so the result cannot
    // be improved after the solution is shown.
    if (!questions || answers[index] !== undefined) return;
    // Mapping over `questions` rather than `answers` yields an entry for every question. With
    // three questions and no answers yet, picking option 2 on the second gives [undefined, 2,
    // undefined], and the check for undefined below sees the gaps. Copying the shorter `answers`
    // array would hide questions at the end.
    const next = questions.map((_, at) => (at === index ? option : answers[at]));
    setAnswers(next);
    // Picks are stored before this line, so practising works on screen without a token; only the
    // report is skipped. It is also skipped while a question is open.
    if (!token || next.includes(undefined)) return;
    // Correct answers 0, 2, 1 against picks 0, 2, 3 give one wrong.
    const wrong = questions.filter((question, at) => question.answer !== next[at]).length;
    // A failed report is swallowed on purpose of the second handler: the user sees no error, and
    // `onPracticeResult` is not called.
    api.ktNodePracticeResult(token, treeId, id, title, wrong).then(onPracticeResult, () => undefined);
  }

  const addReview = () =>
    review.run(async () => {
      if (!token) return;
      try {
        // `already` changes only the message. A node that was added before still counts as
        // success.
        const { already } = await api.ktNodeReview(token, treeId, id, title);
        const message = already ? '这个节点已经在你的复习提醒里啦～' : '珀珀会在计划里提醒你回顾这个知识点。';
        showNotice({ title: '已加入复习', tone: 'success', message });
      } catch (error) {
        const message = userFacingErrorMessage(error, '请检查网络后再试一次好吗～');
        showNotice({ title: '加入失败', tone: 'danger', message });
      }
    });

  const toggleFav = () =>
    favorite.run(async () => {
      if (!token) return;
      // The star changes at once, ahead of the request. `favorited` is the value from the render
      // of the press, so the failure handler can put exactly that back: from false, the caller
      // hears true, then false if the call fails.
      onFavChange(id, !favorited);
      await api.ktNodeFavorite(token, treeId, id, title, summary, !favorited).catch(() => onFavChange(id, favorited));
    });

  const saveToNotes = () =>
    note.run(async () => {
      if (!token) return;
      // `filter(Boolean)` drops a missing summary or empty child lines, so no stray blank
      // paragraphs appear. The attribution line is always part of the joined text.
      const body = [summary, childLines(node), '—— 摘自澄屿知识树'].filter(Boolean).join('\n\n');
      try {
        // `writerId` is the same for every save from this mounted detail, so pressing again after
        // a failure sends the same id.
        const draft = { title, body: takeUnits(body, NOTE_LENGTH), source: 'study_save' as const, writerId };
        const { note: saved } = await api.createNote(token, draft);
        showDialog({
          tone: 'success',
          title: '已收进珀珀笔记',
          message: '可以继续浏览知识树，也可以打开笔记补充自己的理解。',
          actions: [
            { label: '继续浏览', cancel: true },
            { label: '打开笔记', onPress: () => navigation.navigate('澄屿笔记编辑', { noteId: saved.id }) },
          ],
        });
      } catch {
        const message = '请稍后再试一次，知识树内容和已有笔记不会受影响。';
        showNotice({ title: '暂时没存好', tone: 'danger', message });
      }
    });

  const saveToCollection = () =>
    collection.run(async () => {
      if (!token) return;
      try {
        // The source id joins tree and node, so tree `t1` and node `n2` give `t1:n2`. The summary
        // falls back with `||`, which also skips an empty string: children A and B give `A · B`,
        // and a node without summary or children gets the fixed text.
        const { created } = await api.addCollection(token, {
          kind: 'knowledge_node',
          sourceType: 'knowledge_tree_node',
          sourceId: `${treeId}:${id}`,
          title,
          summary: summary || children.map((child) => child.title).join(' · ') || '知识树节点',
          detail: childLines(node),
          route: '知识树',
          routeParams: { treeId, nodeId: id },
        });
        // `created` false means an existing entry was updated, which also counts as success. The
        // star is left alone, as `onFavChange` is not called here.
        showNotice({
          tone: 'success',
          title: created ? '已收藏到收藏夹' : '已更新收藏内容',
          message: '知识树里的星标状态与收藏夹互不覆盖，方便你分别管理复习节点和长期留存内容。',
        });
      } catch {
        showNotice({ title: '暂时没收藏好', tone: 'danger', message: '知识树内容不会受影响，请稍后再试。' });
      }
    });

  return {
    questions,
    answers,
    answer,
    practising: practice.busy,
    // The wrappers discard the promise and ignore the press event, so the buttons get plain
    // handlers that return nothing.
    practise: () => void practise(),
    reviewing: review.busy,
    addReview: () => void addReview(),
    toggleFav: () => void toggleFav(),
    saving: note.busy,
    saveToNotes: () => void saveToNotes(),
    collecting: collection.busy,
    saveToCollection: () => void saveToCollection(),
  };
}

type PracticeQuestionProps = {
  number: number;
  question: KnowledgeTreePracticeQuestion;
  /**
   * Undefined until the user picks; 0 is the first option.
   */
  chosen: number | undefined;
  onChoose(option: number): void;
};

function PracticeQuestion({ number, question, chosen, onChoose }: PracticeQuestionProps) {
  useAppTheme();
  // Compared with undefined because a truthiness test would treat a pick of option 0 as
  // unanswered. This one flag reveals the correct option, locks the choices and opens the
  // explanation, so the solution stays hidden until a pick is made.
  const answered = chosen !== undefined;
  return (
    <View style={styles.question}>
      <Text style={styles.strong}>
        {number}. {question.question}
      </Text>
      <QuestionOptions
        role="button"
        options={question.options}
        selected={answered ? [chosen] : []}
        correct={answered ? [question.answer] : undefined}
        locked={answered}
        onPick={onChoose}
      />
      {answered ? (
        <QuestionExplanation
          compact
          explanation={question.explanation}
          options={question.options}
          answer={question.answer}
          selectedAnswer={chosen}
        />
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  children: { gap: spacing.md, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  strong: { fontSize: font.body, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
  small: { fontSize: 12, lineHeight: 18, color: colors.muted },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  question: {
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
}));
