/*
 * Holds the state of the words area and decides which page is on screen. The hooks build on each
 * other: the wordbooks feed the cards, the quizzes and the exam, and the last two share the same
 * quiz sets. At most one session is rendered, with the exam before a quiz, a quiz before cards,
 * and the home page when none is open. One dialog API is passed to them all, and its element is
 * rendered next to the page.
 */
import { useRoute } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useAppDialog, useBackCloses, useDeferredFocusEffect } from '@/components/ui';
import { useRouteRequest } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { LearningMockExamSession } from './LearningMockExamSession';
import { LearningQuizSession } from './LearningQuizSession';
import { useCardSession } from './useCardSession';
import { useEnglishMockExam } from './useEnglishMockExam';
import { useQuizSets, useQuizzes } from './useQuizzes';
import { useWordbooks } from './useWordbooks';
import { WordCardSession } from './WordCardSession';
import { WordQuizSession } from './WordQuizSession';
import { FIRST_PLACE, WordsHome } from './WordsHome';

/** Ten minutes of English a day: the words of one wordbook, quizzes around them, and a paper now and then. */
export function FlashcardLearningScreen() {
  // The screen can be opened without params, and the id is typed as unknown because it comes from
  // the route; its type is checked below.
  const { reviewOnlyRequestId } = (useRoute().params ?? {}) as { reviewOnlyRequestId?: unknown };
  const { token } = useAuth();
  const dialog = useAppDialog();
  const words = useWordbooks(dialog);
  const cards = useCardSession(words, dialog);
  const sets = useQuizSets(dialog);
  const quizzes = useQuizzes(words, sets, dialog);
  const exam = useEnglishMockExam(words, sets, dialog);
  const [place, setPlace] = useState(FIRST_PLACE);
  const { session, replayOutbox } = cards;
  const { quiz } = quizzes;

  useDeferredFocusEffect(useCallback(() => void replayOutbox(), [replayOutbox]));
  // The request stays null until there is a token and the wordbooks have loaded, because opening
  // the due words needs both. An id that arrives earlier is held back until then.
  const request = token && !words.loading && typeof reviewOnlyRequestId === 'number' ? reviewOnlyRequestId : null;
  useRouteRequest(request, () => void cards.openDueWords());

  // Besides closing the paper this switches the home page to the exam area, where the row for
  // resuming is. The rest of `place` is kept.
  function leaveExam() {
    exam.exit();
    setPlace((held) => ({ ...held, area: 'exam' }));
  }
  // The order matches that of `page()`, so the back action closes the session that is on screen.
  // Null means that the home page is showing and back is not intercepted.
  const leave = exam.isOpen ? leaveExam : quiz ? quizzes.close : session ? cards.exit : null;
  useBackCloses(leave !== null, () => leave?.());

  function page() {
    if (exam.isOpen && exam.draft) {
      return (
        <LearningMockExamSession
          initialDraft={exam.draft}
          onPersist={exam.persist}
          onClearDraft={exam.finish}
          onSubmit={exam.submit}
          onExit={leaveExam}
        />
      );
    }
    // This kind sends its answers through `sets`, under the id of the set. Other quizzes fall
    // through to the next line and get just their questions and a way out.
    if (quiz?.view === 'english') {
      const { title, set, source } = quiz;
      return (
        <LearningQuizSession
          title={title}
          set={set}
          source={source}
          onAnswer={(questionItemId, answer, clientRequestId) =>
            sets.answer(set.id, { clientRequestId, questionItemId, answer })
          }
          onExit={quizzes.close}
        />
      );
    }
    if (quiz) return <WordQuizSession title={quiz.title} questions={quiz.questions} onExit={quizzes.close} />;
    // The key makes React mount a fresh component when `count` changes, so local state of the
    // previous session does not leak into the next.
    if (session) return <WordCardSession key={session.count} cards={cards} session={session} dialog={dialog} />;
    return (
      <WordsHome
        place={place}
        words={words}
        cards={cards}
        quizzes={quizzes}
        exam={exam}
        dialog={dialog}
        onPlace={setPlace}
      />
    );
  }
  return (
    <>
      {page()}
      {dialog.dialog}
    </>
  );
}
