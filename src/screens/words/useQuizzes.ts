/*
 * Supplies questions for the practice area and for the mock exam. One hook wraps the sets of
 * English questions: preparing them, explaining why there are none, and answering them. The other
 * opens one quiz at a time, either from such a set or built on the phone from word cards. Both
 * kinds go through the same `start`, which shows what is being prepared and discards a result that
 * is no longer current; failures are turned into notices by the two starters.
 */
import { useState } from 'react';
import { useAiEntry } from '@/ai/aiEntries';
import { api } from '@/api';
import { AiConsentRequiredError } from '@/api/errors';
import { showAiEntryNotice, useAiEntryHandlers } from '@/components/aiEntryDialogs';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { LearningQuestionKind, LearningQuizAnswer, WordbookScope } from '@/contracts/words';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { toSessionCards } from '@/words/cardRound';
import { DEFAULT_ENGLISH_TOPIC, resolveEnglishTopic } from '@/words/englishTopics';
import { keepCopy } from '@/words/learningAccount';
import {
  mergeLearningWordCardBank,
  mergeWordCards,
  readCachedLearningCardSession,
  readLearningWordCardBank,
} from '@/words/learningStore';
import { wordbookTitle } from '@/words/progress';
import { QUESTION_KIND_LABELS } from '@/words/questionKinds';
import { learningQuizErrorCopy, type PreparedLearningQuiz, prepareLearningQuizSet } from '@/words/quizSets';
import { createWordQuizQuestions, type WordQuizKind, type WordQuizQuestion } from '@/words/wordQuiz';
import { SESSION_CHANGED } from './useCardSession';
import type { Wordbooks } from './useWordbooks';

export const WORD_QUIZ_TITLES: Readonly<Record<WordQuizKind, string>> = {
  word_to_meaning: '看词选义',
  meaning_to_word: '看义选词',
  sentence_cloze: '例句填空',
  audio_to_word: '听音选词',
};

/** As many as are asked for at once where a quiz looks for words. */
const QUIZ_CARDS = 100;

/** Sets of questions for quizzes and papers, and the way to answer them. */
export function useQuizSets({ showDialog, showNotice }: AppDialogApi) {
  const { token, accountId: userId } = useAuth();
  const entry = useAiEntry('learning_quiz');
  const handlers = useAiEntryHandlers(showDialog);
  // Handed on with each request for a set, so new questions may be made only while the AI entry
  // stands at `run`.
  const allowGenerate = entry.action.kind === 'run';
  return {
    async prepare(kind: LearningQuestionKind, scope: WordbookScope, topic: string) {
      // Thrown and not returned as null, because null is what callers take as a lack of questions
      // and answer with `explain`.
      if (!token || !userId) throw new Error(SESSION_CHANGED);
      const learner = { token, userId, store: keyValue };
      return prepareLearningQuizSet(api, learner, { kind, scope, topic, allowGenerate });
    },
    /** There are no questions, and none can be made. */
    explain: () => showAiEntryNotice(entry, handlers),
    fail(title: string, error: unknown) {
      // The question for consent is on the screen by now.
      if (error instanceof AiConsentRequiredError) return;
      showNotice({ title, tone: 'danger', message: learningQuizErrorCopy(error) });
    },
    async answer(setId: string, answer: LearningQuizAnswer) {
      if (!token) throw new Error(SESSION_CHANGED);
      return api.answerLearningQuiz(token, setId, answer);
    },
  };
}

export type QuizSets = ReturnType<typeof useQuizSets>;

/**
 * `view` decides which fields exist: a word quiz carries its finished questions, an English one
 * the prepared set.
 */
type OpenQuiz =
  | { view: 'words'; title: string; questions: WordQuizQuestion[] }
  | ({ view: 'english'; title: string } & PreparedLearningQuiz);

/** The quizzes of the practice area, one at a time. */
export function useQuizzes({ active, ensureEnrolled }: Wordbooks, sets: QuizSets, { showNotice }: AppDialogApi) {
  const { token, accountId: userId } = useAuth();
  const rounds = useGeneration(token);
  const { run } = useBusyAction();
  const [topic, setTopic] = useState(DEFAULT_ENGLISH_TOPIC);
  const [preparing, setPreparing] = useState<WordQuizKind | LearningQuestionKind | null>(null);
  const [quiz, setQuiz] = useState<OpenQuiz | null>(null);

  // Errors pass through to the caller, which words the notice, while `preparing` is reset in
  // either case. A null from `prepare` leaves no quiz open.
  const start = (kind: WordQuizKind | LearningQuestionKind, prepare: () => Promise<OpenQuiz | null>) =>
    run(async () => {
      const isCurrent = rounds.next();
      setPreparing(kind);
      try {
        const prepared = await prepare();
        if (isCurrent()) setQuiz(prepared);
      } finally {
        setPreparing(null);
      }
    });

  async function wordQuestions(kind: WordQuizKind): Promise<OpenQuiz | null> {
    if (!token || !userId || !active) return null;
    // Comes before the reads below, as they need the enrolled wordbook's id and deck.
    const wordbook = await ensureEnrolled(active);
    let bank = await readLearningWordCardBank(keyValue, userId);
    // Adds cards to the local bank at once and to the stored one in the background. Returning the
    // cards lets the same call also set which words are asked.
    const merge = (cards: typeof bank) => {
      bank = mergeWordCards(bank, cards);
      void keepCopy(userId, () => mergeLearningWordCardBank(keyValue, userId, cards));
      return cards;
    };
    const kept = await readCachedLearningCardSession(keyValue, userId, wordbook.id).catch(() => null);
    // First choice for want of a better one: the words of the stored card session. If the phone
    // holds 12 of them and the server then returns none, these 12 remain.
    let asked = kept ? merge(kept.cards) : [];
    try {
      const { cards } = await api.getLearningCardSession(token, { wordbookId: wordbook.id, limit: QUIZ_CARDS });
      if (cards.length > 0) asked = merge(cards);
    } catch (error) {
      // A failed request matters only if no word is known at all. The kept cards were merged
      // above, so they count here, and a quiz can be made without a network.
      if (bank.length === 0) throw error;
    }
    // Last resort, when neither the stored session nor the server named any words: the known cards
    // of this wordbook's deck. The bank may hold cards of other decks too, hence the filter.
    if (asked.length === 0) asked = bank.filter(({ deckId }) => deckId === wordbook.deckId);
    const ids = asked.map(({ id }) => id);
    // The whole bank is passed as well as the ids: `ids` marks the words chosen above, while the
    // bank also brings in the cards beyond them.
    return {
      view: 'words',
      title: `${WORD_QUIZ_TITLES[kind]} · ${wordbookTitle(wordbook)}`,
      questions: createWordQuizQuestions(toSessionCards(bank), kind, 8, ids),
    };
  }

  return {
    quiz,
    close: () => setQuiz(null),
    topic,
    setTopic,
    preparing,
    // Catches here, so callers need no handling of their own for a failed start.
    startWordQuiz: (kind: WordQuizKind) =>
      start(kind, () => wordQuestions(kind)).catch((error: unknown) => {
        const message = userFacingErrorMessage(error, '请先联网加载词卡。');
        showNotice({ title: '暂时不能开始小测', tone: 'warning', message });
      }),
    startLearningQuiz: (kind: LearningQuestionKind) =>
      start(kind, async () => {
        if (!active) return null;
        const prepared = await sets.prepare(kind, active.scope, resolveEnglishTopic(active.scope, topic));
        if (!prepared) sets.explain();
        // A missing set passes through as null, and `start` then opens nothing; the learner has
        // had the explanation by that time.
        return prepared && { view: 'english', title: QUESTION_KIND_LABELS[kind], ...prepared };
      }).catch((error: unknown) => sets.fail('暂时不能准备练习', error)),
  };
}

export type Quizzes = ReturnType<typeof useQuizzes>;
