/*
 * Puts the words page together: the wordbook card on top, tabs below it, and the area the chosen
 * tab stands for. The wordbooks, card session, quizzes and exam all come from the caller, as does
 * the place, which is changed through onPlace. Only the state of the two sheets lives here. The
 * wordbook card and the practice area open the same goal sheet, and a successful save closes it.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import {
  type AppDialogApi,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Screen,
  spacing,
  type TabChoice,
  Tabs,
} from '@/components/ui';
import { CardsArea, type HiddenPanel } from './CardsArea';
import { ExamArea } from './ExamArea';
import { PracticeArea } from './PracticeArea';
import { RulesSheet } from './RulesSheet';
import type { CardSession } from './useCardSession';
import type { EnglishMockExam } from './useEnglishMockExam';
import type { Quizzes } from './useQuizzes';
import type { Wordbooks } from './useWordbooks';
import { WordbookGoalSheet } from './WordbookGoalSheet';
import { WordbookHero } from './WordbookHero';

/**
 * The literal values kept by "as const" become the area type of WordsPlace, while "satisfies"
 * checks each entry against what Tabs accepts. A new tab also needs its own branch in the render
 * below.
 */
const AREAS = [
  { value: 'cards', label: '背单词', icon: 'layers-outline' },
  { value: 'practice', label: '专项练习', icon: 'create-outline' },
  { value: 'exam', label: '模拟考试', icon: 'timer-outline' },
] as const satisfies readonly TabChoice<string>[];

/** What stays as it was while a round or a quiz is open. */
export type WordsPlace = { area: (typeof AREAS)[number]['value']; hidden: HiddenPanel };
export const FIRST_PLACE: WordsPlace = { area: 'cards', hidden: { open: false, tab: 'archived' } };

type WordsHomeProps = {
  /**
   * Held by the caller so that it outlasts this component. onPlace takes a whole new place, so
   * each change spreads the current one to keep the other half.
   */
  place: WordsPlace;
  words: Wordbooks;
  cards: CardSession;
  quizzes: Quizzes;
  exam: EnglishMockExam;
  dialog: AppDialogApi;
  onPlace(place: WordsPlace): void;
};

/** The wordbook of the day, and what can be done with it. */
export function WordsHome({ place, words, cards, quizzes, exam, dialog, onPlace }: WordsHomeProps) {
  const navigation = useNavigation();
  // The count is the key of the goal sheet, so a change of count mounts a new sheet with fresh
  // fields.
  const [goalSheet, setGoalSheet] = useState({ open: false, count: 0 });
  const [rules, setRules] = useState(false);
  const { area, hidden } = place;
  const { active } = words;
  // Each opening raises the count: from 0 and closed to 1 and open, and to 2 the next time. Edits
  // dropped by closing therefore do not come back.
  const chooseGoal = () => setGoalSheet(({ count }) => ({ open: true, count: count + 1 }));
  // Leaves the count as it is, so the same sheet is told to hide instead of being replaced by a
  // new one.
  const closeGoal = () => setGoalSheet(({ count }) => ({ open: false, count }));

  // The start button is handed over only in the cards area, so the card has no main action on the
  // other tabs. Just the chosen area is mounted, and its own local state is lost on switching; the
  // hidden panel keeps its state because that is part of the place. Restoring a card reloads the
  // wordbooks, so the figures above can follow.
  return (
    <GlassHeaderScreen title="单词学习" onBack={navigation.goBack}>
      <Screen contentStyle={{ gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET }}>
        <WordbookHero
          words={words}
          start={
            area === 'cards'
              ? { busy: cards.opening, onPress: () => active && void cards.openWordbook(active) }
              : undefined
          }
          onChooseGoal={chooseGoal}
        />
        <Tabs choices={AREAS} chosen={area} onChoose={(next) => onPlace({ ...place, area: next })} />
        {area === 'cards' ? (
          <CardsArea
            hidden={hidden}
            dialog={dialog}
            onHidden={(next) => onPlace({ ...place, hidden: next })}
            onRules={() => setRules(true)}
            onRestored={() => void words.reload()}
          />
        ) : null}
        {area === 'practice' ? (
          <PracticeArea wordbook={active} quizzes={quizzes} onChooseWordbook={chooseGoal} />
        ) : null}
        {area === 'exam' ? <ExamArea wordbook={active} exam={exam} /> : null}
      </Screen>
      <WordbookGoalSheet
        key={goalSheet.count}
        visible={goalSheet.open}
        goal={words.goal}
        saving={words.savingGoal}
        wordbooks={words.wordbooks}
        selectedWordbookId={active?.id ?? null}
        onSubmit={async (draft) => {
          // Closes only when saveGoal reports success. Otherwise the sheet stays open with the
          // learner's entries, ready for another try.
          if (await words.saveGoal(draft)) closeGoal();
        }}
        onClose={closeGoal}
      />
      <RulesSheet visible={rules} words={words} onClose={() => setRules(false)} />
    </GlassHeaderScreen>
  );
}
