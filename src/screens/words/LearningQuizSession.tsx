/*
 * Takes the learner through a set of questions one by one: choose, submit, read the explanation,
 * go on. `result` decides the phase: while it is null an option can be chosen and sent, afterwards
 * the options are locked and the footer leads to the next question. An empty set and the end of
 * the set have notice pages of their own. The position and the count of right answers live in this
 * component and are gone when it unmounts.
 */
import { useRef, useState } from 'react';
import { Button, Chip, useAppDialog, userFacingErrorMessage } from '@/components/ui';
import type { LearningQuizAnswerResult, LearningQuizSet } from '@/contracts/words';
import { useBusyAction } from '@/core/react';
import { ownEntry } from '@/core/text';
import { QuizNotice, QuizPage } from './QuizPage';

type LearningQuizSessionProps = {
  title: string;
  set: LearningQuizSet;
  source: string;
  /**
   * Must reject when the answer did not get through; a resolved value is taken as the verdict and
   * locks the question.
   */
  onAnswer(questionItemId: string, answer: number, clientRequestId: string): Promise<LearningQuizAnswerResult>;
  onExit(): void;
};

/**
 * A source that is not listed here gets the label of the shared question bank.
 */
const SOURCES: Readonly<Record<string, string>> = { ai: 'AI 新生成', offline: '本机缓存' };

/**
 * Makes an id from the item id, the time and a random part. Characters other than letters, digits,
 * `_` and `-` are removed and the last 24 kept, so `set:7/q-12` gives `lq_set7q-12_…`; if nothing
 * remains, `item` stands in.
 */
function createRequestId(itemId: string): string {
  const item = itemId.replace(/[^\w-]/g, '').slice(-24) || 'item';
  return `lq_${item}_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 9)}`;
}

/** With the right option unknown, the verdict still tells about the chosen one. */
function correctOptions({ correct, correctAnswer }: LearningQuizAnswerResult, chosen: number | null): number[] {
  // Checks the type because 0 is a valid option index.
  if (typeof correctAnswer === 'number') return [correctAnswer];
  // Without a right answer in the reply, a correct choice of option 2 gives `[2]`. A wrong choice
  // gives an empty list, so no option is marked as right.
  return correct && chosen !== null ? [chosen] : [];
}

/** A set of questions, each answered to the server and explained at once. */
export function LearningQuizSession({ title, set, source, onAnswer, onExit }: LearningQuizSessionProps) {
  const { showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();
  const [index, setIndex] = useState(0);
  const [chosen, setChosen] = useState<number | null>(null);
  const [result, setResult] = useState<LearningQuizAnswerResult | null>(null);
  const [correctCount, setCorrectCount] = useState(0);
  /** An answer that may have arrived is sent under the same id again. */
  const requestIds = useRef(new Map<string, string>());
  const { items, kind, passage } = set;
  const item = items[index];

  // Has to come before the test for a missing item: an empty set has none at index 0 either and
  // would be reported as finished.
  if (items.length === 0) {
    return (
      <QuizNotice
        title={title}
        icon="hourglass-outline"
        heading="这组题还在准备"
        text="换一个主题或稍后再试，已有单词学习进度不受影响。"
        action="返回"
        onExit={onExit}
      />
    );
  }
  // `next` moves the index one past the last question, and the missing item there is the sign that
  // the set is done.
  if (!item) {
    return (
      <QuizNotice
        title={title}
        icon="checkmark-done"
        heading="练习完成"
        text={`答对 ${correctCount} / ${items.length}。题目可能有误，请结合教材和考试大纲核对。`}
        action="完成"
        onExit={onExit}
      />
    );
  }

  const submit = () =>
    run(async () => {
      // Nothing is sent without a choice, or again once the verdict is in.
      if (chosen === null || result) return;
      const requestId = requestIds.current.get(item.id) ?? createRequestId(item.id);
      // Stored before the call, so that it is still there if the call fails and the learner
      // presses the button again.
      requestIds.current.set(item.id, requestId);
      try {
        const reply = await onAnswer(item.id, chosen, requestId);
        // The reply has arrived, so there is nothing left to repeat under this id.
        requestIds.current.delete(item.id);
        setResult(reply);
        // Counted once per question, because a stored result blocks another submission.
        if (reply.correct) setCorrectCount((count) => count + 1);
      } catch (error) {
        const message = userFacingErrorMessage(error, '请检查网络后重试。');
        showNotice({ title: '这次答案还没提交', tone: 'danger', message });
      }
    });

  // Choice and verdict are cleared together with the move; otherwise the next question would open
  // locked, with the old explanation. In a set of 5 the last press takes the index from 4 to 5,
  // which shows the closing page.
  function next() {
    setChosen(null);
    setResult(null);
    setIndex(index + 1);
  }

  return (
    <QuizPage
      title={title}
      onBack={onExit}
      position={index}
      total={items.length}
      badge={<Chip label={ownEntry(SOURCES, source) ?? '共享题库'} tone="neutral" />}
      kind={kind}
      passage={passage}
      prompt={item.prompt}
      options={item.options}
      selected={chosen === null ? [] : [chosen]}
      correct={result ? correctOptions(result, chosen) : undefined}
      locked={busy || result !== null}
      onPick={setChosen}
      footer={
        result ? (
          <Button label={index + 1 < items.length ? '下一题' : '查看结果'} size="lg" full onPress={next} />
        ) : (
          <Button
            label="提交答案"
            size="lg"
            full
            loading={busy}
            disabled={chosen === null}
            onPress={() => void submit()}
          />
        )
      }
      note={
        result && {
          title: result.correct ? '答对啦' : '一起看解析',
          explanation: result.explanation ?? item.explanation,
          evidence: item.evidenceSpan,
        }
      }
      dialog={dialog}
    />
  );
}
