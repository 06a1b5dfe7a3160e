/*
 * Runs a quiz over a given list of questions, entirely from local state. The learner picks an
 * option, confirms it, sees the answer and moves on, and the footer button switches between
 * confirming and advancing. QuizPage draws each question, while QuizNotice covers both an empty
 * list and the final score.
 */
import { useState } from 'react';
import { OfflineVoicePackCard } from '@/components/OfflineVoicePackCard';
import { Button, useAppDialog } from '@/components/ui';
import type { WordQuizQuestion } from '@/words/wordQuiz';
import { QuizNotice, QuizPage } from './QuizPage';
import { useWordReading } from './useWordReading';

type WordQuizSessionProps = { title: string; questions: readonly WordQuizQuestion[]; onExit(): void };

/** A quiz about the learner's own words. It needs no network. */
export function WordQuizSession({ title, questions, onExit }: WordQuizSessionProps) {
  const dialog = useAppDialog();
  // Runs from 0 up to questions.length, and that last value means finished. In a quiz of 5,
  // advancing from index 4 sets 5, where no question is found and the score is shown.
  const [index, setIndex] = useState(0);
  const [chosen, setChosen] = useState<number | null>(null);
  const [revealed, setRevealed] = useState(false);
  const [correctCount, setCorrectCount] = useState(0);
  const question = questions[index];
  // Hooks must run in the same order on every render, so this one stands before the early returns.
  // That is why it has to cope with a missing question, passing undefined and null.
  const reading = useWordReading(question?.id, question?.speechText ?? null, dialog);

  // Checked before the missing question below, because an empty list has no question either and
  // would otherwise be reported as finished with 0 / 0.
  if (questions.length === 0) {
    return (
      <QuizNotice
        title={title}
        icon="hourglass-outline"
        heading="还需要再准备几张词卡"
        text="先刷几张或换一本词书；已有卡片不会受影响。"
        action="返回词书"
        onExit={onExit}
      />
    );
  }
  if (!question) {
    return (
      <QuizNotice
        title={title}
        icon="checkmark-done"
        heading="这组小测完成了"
        text={`答对 ${correctCount} / ${questions.length}，按自己的节奏继续就好。`}
        action="休息一下"
        onExit={onExit}
      />
    );
  }

  const { kind, prompt, options, correctIndex, explanation, speechText } = question;
  // Also computed before the answer is confirmed, so its result is shown only when revealed is
  // set. With nothing chosen it is false.
  const right = chosen === correctIndex;

  // Scoring happens here and not on picking, as the choice may still change until then. Revealing
  // replaces the confirm button, so a question is counted once.
  function confirm() {
    setRevealed(true);
    if (right) setCorrectCount(correctCount + 1);
  }
  // The choice and the reveal are reset along with the index; otherwise the next question would
  // open with an option selected and its answer showing.
  function next() {
    setChosen(null);
    setRevealed(false);
    setIndex(index + 1);
  }

  // The correct option, the lock and the note all depend on revealed, so nothing on the page gives
  // the answer away before confirming.
  return (
    <QuizPage
      title={title}
      onBack={onExit}
      position={index}
      total={questions.length}
      badge={
        speechText ? (
          <Button
            label="再听一次"
            icon="volume-high-outline"
            size="sm"
            variant="secondary"
            onPress={reading.readAgain}
          />
        ) : null
      }
      eyebrow={kind === 'audio_to_word' ? '听音选词' : '词卡小测'}
      prompt={prompt}
      options={options}
      selected={chosen === null ? [] : [chosen]}
      correct={revealed ? [correctIndex] : undefined}
      locked={revealed}
      onPick={setChosen}
      footer={
        revealed ? (
          <Button label={index + 1 < questions.length ? '下一题' : '查看结果'} size="lg" full onPress={next} />
        ) : (
          <Button label="确认答案" size="lg" full disabled={chosen === null} onPress={confirm} />
        )
      }
      note={revealed ? { title: right ? '答对啦' : '一起看一下', explanation } : null}
      notice={
        reading.packOpen ? <OfflineVoicePackCard visible onStateChanged={() => void reading.packChanged()} /> : null
      }
      dialog={dialog.dialog}
    />
  );
}
