/*
 * Leads through decks, generation, browsing and review of memory cards as one screen with a `view`
 * state. A review starts either from the server's due cards, through `startReview`, or from the
 * cards of a browsed deck, through `recite`. Both give the round a number that serves as the
 * session's key. The `rounds` generation makes sure that a late answer cannot pull the learner out
 * of the view they have since gone to.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { FlashcardSession } from '@/components/flashcards/FlashcardSession';
import type { AssessFlashcard } from '@/components/flashcards/useFlashcardRound';
import { useAppDialog, useBackCloses } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { MemoryCard } from '@/contracts/flashcards';
import { useGeneration } from '@/core/generation';
import { useRouteRequest } from '@/core/react';
import { nextReviewCopy } from '@/memoryCards/memoryCardsUi';
import { useAuth } from '@/session/authContext';
import { CardGeneration } from './memoryCards/CardGeneration';
import { DeckBrowser } from './memoryCards/DeckBrowser';
import { DeckList } from './memoryCards/DeckList';
import { useCardGeneration } from './memoryCards/useCardGeneration';

type MemoryCardsParams = { reviewKind?: unknown; deckId?: unknown; autoStartRequestId?: unknown };

type View =
  | { page: 'decks' }
  | { page: 'generate' }
  | { page: 'browse'; deckId: string }
  /** `cards` is null while they are fetched. Each review is a round of its own. */
  | { page: 'review'; round: number; cards: readonly MemoryCard[] | null; browsed?: string };

/**
 * Caps a fetched round. Cards recited from a browsed deck are not cut to this number.
 */
const DUE_LIMIT = 30;

/** Decks of cards, and the ways through them. Opened for knowledge cards, it reviews those that were recalled before. */
export function MemoryCardsScreen() {
  const navigation = useNavigation();
  const { reviewKind, deckId, autoStartRequestId } = (useRoute().params ?? {}) as MemoryCardsParams;
  const { token } = useAuth();
  const dialog = useAppDialog();
  // Any other value, or none, means memory cards.
  const knowledge = reviewKind === 'knowledge_card';
  const kind = knowledge ? 'knowledge_card' : 'memory_card';
  const [view, setView] = useState<View>({ page: 'decks' });
  const [editing, setEditing] = useState(false);
  // startReview takes a check from here; `recite` and `goBack` bump it, so a fetch under way no
  // longer counts.
  const rounds = useGeneration(token);
  const decks = useServerData({
    ask: async (own) => (await api.getMemoryCardDecks(own)).decks ?? [],
    failed: '请检查网络后重试。',
  });
  const generation = useCardGeneration({
    dialog,
    // A new deck does not push aside what is being learned or written.
    mayOpen: view.page !== 'review' && !editing,
    // Runs only after a deck is made: the list is refreshed and a review of the new deck begins.
    onReady(newDeck) {
      void decks.reload();
      void startReview(newDeck);
    },
  });

  // Shows the review page with `cards: null` first, which the session reads as loading, and fills
  // it when the cards arrive. A failure returns to the decks with a notice.
  async function startReview(id?: string) {
    if (!token) return;
    const isCurrent = rounds.next();
    // The same number is used before and after the fetch. A new one would change the key and mount
    // the session a second time.
    const round = Date.now();
    setView({ page: 'review', round, cards: null });
    try {
      const due = { deckId: id, limit: DUE_LIMIT, reviewKind: knowledge ? kind : undefined };
      const { cards = [] } = await api.getDueMemoryCards(token, due);
      if (isCurrent()) setView({ page: 'review', round, cards });
    } catch {
      if (!isCurrent()) return;
      setView({ page: 'decks' });
      dialog.showNotice({ title: '暂时读不到卡片', tone: 'danger', message: '请检查网络后重试。' });
    }
  }

  // Prefers cards whose time has come. With now at 1000 and times of 900, 1000 and 1100, the first
  // two are taken. If none is due, the whole deck is recited rather than an empty round.
  function recite(cards: readonly MemoryCard[], browsed: string) {
    rounds.bump();
    const now = Date.now();
    const due = cards.filter(({ nextReviewAt }) => nextReviewAt <= now);
    setView({ page: 'review', round: now, cards: due.length > 0 ? due : cards, browsed });
  }

  // A round begun from a browsed deck returns to that deck; everything else returns to the list,
  // which is reloaded because counts may have changed.
  function goBack() {
    rounds.bump();
    const browsed = view.page === 'review' ? view.browsed : undefined;
    // A leftover true would keep `mayOpen` false after the editor is gone.
    setEditing(false);
    setView(browsed ? { page: 'browse', deckId: browsed } : { page: 'decks' });
    if (!browsed) {
      generation.forgetError();
      void decks.reload();
    }
  }
  useBackCloses(view.page !== 'decks', goBack);

  useEffect(() => {
    if (typeof deckId === 'string' && deckId) setView({ page: 'browse', deckId });
  }, [deckId]);
  const request = typeof autoStartRequestId === 'string' || typeof autoStartRequestId === 'number';
  // Null stands for no request. The token is part of the test, so a review is not asked for before
  // sign-in.
  useRouteRequest(knowledge && token && request ? autoStartRequestId : null, () => void startReview());

  // Throws without a token so that the session learns that the grade was not stored. When the
  // reply has no card or no next time, the schedule text is left undefined.
  const assess: AssessFlashcard = async ({ id }, assessment, clientRequestId) => {
    if (!token) throw new Error('登录状态已变化，请返回后重试。');
    const { card } = await api.recallMemoryCard(token, id, assessment, clientRequestId);
    const { nextReviewAt } = card ?? {};
    return { scheduleText: nextReviewAt === undefined ? undefined : nextReviewCopy(nextReviewAt, Date.now()) };
  };

  switch (view.page) {
    case 'decks':
      return (
        <DeckList
          page={decks}
          knowledge={knowledge}
          dialog={dialog}
          onBack={navigation.goBack}
          onReview={() => void startReview()}
          onGenerate={() => setView({ page: 'generate' })}
          onBrowse={(id) => setView({ page: 'browse', deckId: id })}
        />
      );
    case 'generate':
      return <CardGeneration generation={generation} dialog={dialog} onBack={goBack} />;
    case 'browse':
      // `deck` is undefined until the list has loaded, or when the id is not in it, as can happen
      // with an id from the route. Knowledge cards are shown as unchangeable.
      return (
        <DeckBrowser
          key={view.deckId}
          deckId={view.deckId}
          deck={decks.data?.find(({ id }) => id === view.deckId)}
          changeable={!knowledge}
          dialog={dialog}
          onEditing={setEditing}
          onRecite={(cards) => recite(cards, view.deckId)}
          onBack={goBack}
        />
      );
    case 'review':
      return (
        <FlashcardSession
          key={view.round}
          title={knowledge ? '复习知识卡片' : '背卡片'}
          loading={view.cards === null}
          cards={(view.cards ?? []).map((card) => ({ ...card, kind: knowledge ? 'knowledge' : 'memory' }))}
          onAssess={assess}
          onExit={goBack}
        />
      );
  }
}
