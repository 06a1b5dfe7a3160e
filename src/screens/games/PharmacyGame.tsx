/*
 * Asks for the class of one drug at a time, with the options as buttons. useQuestionRound supplies
 * the entry and keeps the choice; the pick is judged here by comparing its index with answer. Once
 * picked, the options lock and feedback leads on.
 */
import { View } from 'react-native';
import { QuestionOptions } from '@/components/QuestionOptions';
import { spacing } from '@/components/ui';
import type { GameContent, PharmacyRound } from '@/contracts/games';
import { GameFeedback, GameMessage, GameQuestion, GameStatus } from './GameParts';
import { type GameProps, useQuestionRound } from './useQuestionRound';

/** The class that a drug belongs to. */
export function PharmacyGame({ content, onFinish }: GameProps<GameContent<'pharmacy'>>) {
  const round = useQuestionRound<PharmacyRound, number>({
    entries: content.rounds,
    sourceType: 'built_in',
    idOf: ({ id }) => id,
    onFinish,
  });
  // The choice is an index and 0 is a real one, so the code below compares with null and does not
  // test for truth. Until a pick is made, correct stays undefined and the solution is not handed
  // to the options.
  const { entry, choice } = round;
  if (!entry) return <GameMessage face="📖" text="暂无题目" />;
  const { drug, options, answer, explain } = entry;
  return (
    <View style={{ gap: spacing.lg }}>
      <GameStatus texts={[round.progress, `✓ ${round.correct}`]} />
      <GameQuestion lead="💊 这味药属于哪一类？" text={drug} large />
      <QuestionOptions
        options={options}
        role="button"
        selected={choice === null ? [] : [choice]}
        correct={choice === null ? undefined : [answer]}
        locked={choice !== null}
        mark={(label, outcome) => (outcome === 'right' ? `${label}. ✓` : `${label}.`)}
        onPick={(index) => round.answer(index, index === answer)}
      />
      {choice === null ? null : (
        <GameFeedback
          right={round.isRight}
          wrongTitle={`✗ 正确答案：${options[answer]}`}
          explanation={explain}
          isLast={round.isLast}
          onNext={round.next}
        />
      )}
    </View>
  );
}
