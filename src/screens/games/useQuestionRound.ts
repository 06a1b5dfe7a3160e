/*
 * Keeps the state of a question round for games that differ in how a choice is made. The game
 * calls answer, which records a result, then next, which moves on or hands the totals to onFinish
 * after the last entry.
 */
import { useRef, useState } from 'react';
import type { GameQuestionResult, GameRoundResult } from '@/contracts/games';

export type GameProps<Content> = { content: Content; onFinish(result: GameRoundResult): void };

const POINTS = 10;

/** How long a game has been on the screen, in whole seconds. */
export function useRoundTime(): () => number {
  // Date.now is passed uncalled, so React runs it once, on the first render, and later renders
  // keep that start time.
  const [shownAt] = useState(Date.now);
  return () => Math.round((Date.now() - shownAt) / 1000);
}

type QuestionRound<T> = {
  entries: readonly T[];
  sourceType: GameQuestionResult['sourceType'];
  idOf(entry: T): string;
  onFinish(result: GameRoundResult): void;
};

/** One question after the other: an answer, its feedback, and on. Each press counts once, however quick the fingers. */
export function useQuestionRound<T, Choice>({ entries, sourceType, idOf, onFinish }: QuestionRound<T>) {
  const seconds = useRoundTime();
  const finished = useRef(false);
  const [{ index, choice, results }, setRound] = useState({
    index: 0,
    choice: null as Choice | null,
    results: [] as GameQuestionResult[],
  });
  // Undefined for an empty list, which is why the returned entry is typed as possibly missing.
  const entry = entries[index];
  const correct = results.filter(({ isCorrect }) => isCorrect).length;
  const isLast = index === entries.length - 1;

  function answer(chosen: Choice, isCorrect: boolean) {
    setRound((held) => {
      // Checked against the held state, not the rendered one: a second press before the next
      // render finds choice already set and adds no second result.
      if (held.choice !== null || held.index !== index) return held;
      return {
        ...held,
        choice: chosen,
        results: [...held.results, { questionId: idOf(entry), sourceType, isCorrect }],
      };
    });
  }

  function next() {
    if (choice === null || finished.current) return;
    if (!isLast) {
      // Two quick presses on question 0 both ask for index 1; the second finds 1 held instead of 0
      // and skips nothing.
      setRound((held) => (held.index === index ? { ...held, index: index + 1, choice: null } : held));
      return;
    }
    // A ref changes at once, without waiting for a render, so a second press can't finish twice.
    // With 3 right out of 5 the score is 30 and wrong is 2.
    finished.current = true;
    onFinish({
      score: POINTS * correct,
      correct,
      wrong: results.length - correct,
      durationSeconds: seconds(),
      questionResults: results,
    });
  }

  return {
    entry: entry as T | undefined,
    progress: `${index + 1} / ${entries.length}`,
    index,
    choice,
    isRight: results.at(-1)?.isCorrect === true,
    correct,
    isLast,
    answer,
    next,
  };
}
