/*
 * Plays a round of multiple-choice questions in which each option is a mole to press.
 * useQuestionRound holds the state, meaning the current entry, the choice made on it and the
 * running count; the component draws that state and reports a press together with whether it was
 * right. After a press the moles lock and show their marks, and feedback takes the place of the
 * hint until its button moves the round on.
 */
import { useMemo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, radius, shadow, spacing, useAppTheme } from '@/components/ui';
import type { GameContent, WhackQuestion } from '@/contracts/games';
import { shuffled } from '@/core/lists';
import { optionLabel, optionTextsWithoutLabels } from '@/exam/optionLabels';
import { GameFeedback, GameMessage, GameQuestion, GameStatus } from './GameParts';
import { type GameProps, useQuestionRound } from './useQuestionRound';

/**
 * Stands in when an entry has no explanation or one made only of blanks, since the text is trimmed
 * before the fallback is chosen.
 */
const NO_EXPLANATION = '这道错题暂无更多解析，请结合原题资料复核。';

/** Questions that went wrong before: the mole with the right answer is to be hit. */
export function WhackGame({ content, onFinish }: GameProps<GameContent<'whack'>>) {
  useAppTheme();
  const round = useQuestionRound<WhackQuestion, number>({
    entries: content.questions,
    sourceType: 'wrong_book',
    idOf: ({ questionId }) => questionId,
    onFinish,
  });
  const { entry, choice } = round;
  // Shuffled once per entry: without the memo each render would shuffle again, and the moles would
  // change places as soon as one was pressed. Each text keeps its index in the unshuffled options,
  // because answer and choice are compared by that index and not by the place on the screen.
  const moles = useMemo(
    () =>
      entry
        ? shuffled(
            optionTextsWithoutLabels(entry.options).map((text, index) => ({ text, index })),
            Math.random,
          )
        : [],
    [entry],
  );
  // An empty list gives no entry. This return has to stay below the hooks, which must run in the
  // same order on each render.
  if (!entry) return <GameMessage face="📖" text="暂无错题" />;
  const { answer } = entry;

  return (
    <View style={{ gap: spacing.lg }}>
      <GameStatus texts={[round.progress, entry.subject ?? '', `敲对 ${round.correct}`]} />
      <GameQuestion text={entry.question} />
      <View style={styles.moles}>
        {moles.map(({ text, index }) => {
          // With answer 2 and choice 0, mole 2 turns right, mole 0 turns wrong and the others stay
          // null.
          const look = choice === null ? null : index === answer ? 'right' : index === choice ? 'wrong' : null;
          // The label comes from the unshuffled index, so it agrees with the one the feedback
          // names as correct.
          const mark = look ? { right: '✓', wrong: '✗' }[look] : optionLabel(index);
          return (
            <Pressable
              key={index}
              accessibilityRole="button"
              accessibilityLabel={`${mark}，${text}`}
              accessibilityState={{ disabled: choice !== null }}
              disabled={choice !== null}
              onPress={() => round.answer(index, index === answer)}
              style={({ pressed }) => [styles.mole, look && styles[look], pressed && styles.hit]}
            >
              <Text style={[styles.letter, look && styles.onColor]}>{mark}</Text>
              <Text numberOfLines={3} style={[styles.text, look && styles.onColor]}>
                {text}
              </Text>
            </Pressable>
          );
        })}
      </View>
      {choice === null ? (
        <Text style={styles.hint}>点击正确答案那只小怪把它敲掉 🔨</Text>
      ) : (
        <GameFeedback
          right={round.isRight}
          wrongTitle={`答错了 · 正确答案：${optionLabel(answer)}`}
          explanation={entry.explanation?.trim() || NO_EXPLANATION}
          isLast={round.isLast}
          onNext={round.next}
        />
      )}
    </View>
  );
}

/**
 * The keys right and wrong must match the values of look, which picks its colours through
 * styles[look].
 */
const styles = createThemedStyles((colors) => ({
  moles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.md },
  mole: {
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 104,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    padding: spacing.md,
    borderWidth: 2,
    borderColor: colors.assistantBorder,
    // A mole comes out of the ground.
    borderTopLeftRadius: 46,
    borderTopRightRadius: 46,
    borderBottomLeftRadius: radius.sm,
    borderBottomRightRadius: radius.sm,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  hit: { transform: [{ translateY: 6 }, { scale: 0.97 }] },
  right: { borderColor: colors.brand, backgroundColor: colors.brand },
  wrong: { borderColor: colors.dangerText, backgroundColor: colors.dangerText },
  letter: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.brandDark },
  text: { fontSize: font.small, lineHeight: 19, textAlign: 'center', color: colors.ink },
  onColor: { color: colors.onBrand },
  hint: { fontSize: font.small, textAlign: 'center', color: colors.muted },
}));
