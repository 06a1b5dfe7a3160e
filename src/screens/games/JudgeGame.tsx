/*
 * Plays true-or-false statements against a clock. useQuestionRound holds the current entry, the
 * choice and the score, and this component adds a countdown for each statement that answers 'late'
 * when it runs out. A choice, whether tapped or late, stops the clock and swaps the buttons for
 * feedback, whose button moves the round on.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, spacing } from '@/components/ui';
import type { GameContent, JudgeQuestion } from '@/contracts/games';
import { useStableCallback } from '@/core/react';
import { GameFeedback, GameMessage, GameQuestion, GameStatus } from './GameParts';
import { type GameProps, useQuestionRound } from './useQuestionRound';

export const JUDGE_SECONDS_PER_STATEMENT = 7;
/**
 * From this many seconds down, the clock is passed to GameStatus as the warning.
 */
const LOW = 2;

/** Right or wrong, within seven seconds. */
export function JudgeGame({ content, onFinish }: GameProps<GameContent<'judge'>>) {
  const round = useQuestionRound<JudgeQuestion, boolean | 'late'>({
    entries: content.questions,
    sourceType: 'built_in',
    idOf: ({ id }) => id,
    onFinish,
  });
  const { entry, choice, index } = round;
  // The time is stored with the index it belongs to. When the index moves on, the stored value no
  // longer fits and the full 7 seconds count at once, without a reset and without showing the old
  // time.
  const [left, setLeft] = useState({ index, seconds: JUDGE_SECONDS_PER_STATEMENT });
  const seconds = left.index === index ? left.seconds : JUDGE_SECONDS_PER_STATEMENT;

  const tick = useStableCallback(() => {
    setLeft({ index, seconds: seconds - 1 });
    // Starting from 7, the seventh tick finds 1 second left, stores 0 and answers 'late', which
    // counts as not right.
    if (seconds <= 1) round.answer('late', false);
  });
  // False once a choice is made, so reading the explanation costs no time.
  const running = entry !== undefined && choice === null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each statement has a clock of its own
  useEffect(() => {
    if (!running) return;
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [running, index, tick]);

  // Has to stay below the hooks, which must run in the same order on each render.
  if (!entry) return <GameMessage face="📖" text="暂无题目" />;
  const verdict = entry.answer ? '对' : '错';
  const time = `⏱ ${seconds}s`;
  const choose = (label: string, value: boolean) => (
    <Button
      label={label}
      size="lg"
      variant="secondary"
      style={{ flex: 1 }}
      onPress={() => round.answer(value, value === entry.answer)}
    />
  );
  return (
    <View style={{ gap: spacing.lg }}>
      <GameStatus texts={[round.progress, time, `✓ ${round.correct}`]} warning={seconds <= LOW ? time : undefined} />
      <GameQuestion text={entry.statement} />
      {choice === null ? (
        <View style={{ flexDirection: 'row', gap: spacing.md }}>
          {choose('✓ 对', true)}
          {choose('✗ 错', false)}
        </View>
      ) : (
        <GameFeedback
          right={round.isRight}
          wrongTitle={`${choice === 'late' ? '时间到' : '答错了'} · 正确答案：${verdict}`}
          explanation={entry.explain}
          isLast={round.isLast}
          onNext={round.next}
        />
      )}
    </View>
  );
}
