/*
 * Holds the open card library and all that moves through it. Opening a scope puts an empty library
 * in place, switches the screen and loads the cards; while the answer says more are being
 * generated, polling merges later answers in. Search yields indexes into the list, and the current
 * card, previous and next all follow from those indexes and idx. Answers are checked against the
 * present load or scope before they are stored, since the user may have moved on while they were
 * under way.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorMessage, waitForInteractions } from '@/components/ui';
import type { KnowledgeCard } from '@/contracts/knowledgeCard';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { subjectsOf, unitOf } from '@/exam/batchChoices';
import { grownLibrary, type KnowledgeCardLibraryState, openedLibrary } from '@/knowledge/cardLibrary';
import {
  adjacentKnowledgeCardIndex,
  type KnowledgeCardLibrarySource,
  knowledgeCardSearchIndexes,
} from '@/knowledge/cardText';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import { useAuth } from '@/session/authContext';
import type { ExamSessionHost } from '../../exam/sessionBundle';

const POLL_MS = 3000;

/**
 * startCardId is kept through loading and failure, so that reload aims at the same card; success
 * resets it with CLOSED.
 */
type Opened = { startCardId: string | null; loading: boolean; error: string | null };
const CLOSED: Opened = { startCardId: null, loading: false, error: null };

/** The library of knowledge cards: which subject is open, what is searched for, and which card is looked at. */
export function useExamKnowledgeCards({ host, dialog }: { host: ExamSessionHost; dialog: AppDialogApi }) {
  const { token } = useAuth();
  const navigation = useNavigation();
  const [cards, setCards] = useState<KnowledgeCardLibraryState | null>(null);
  const [opened, setOpened] = useState(CLOSED);
  /** `round` rises when the search field shall start afresh. */
  const [search, setSearch] = useState({ query: '', round: 0 });
  const [source, setSource] = useState<KnowledgeCardLibrarySource>('system');
  // Each load takes a new generation, which lets an older one notice that it has been overtaken.
  const openings = useGeneration(token);
  const { dispatch, current } = host;

  // Positions in cards.list, not cards, so they can be compared with idx directly.
  const matches = cards ? knowledgeCardSearchIndexes(cards.list, search.query) : [];
  const show = (idx: number) => setCards((held) => held && { ...held, idx });
  const clearSearch = () => setSearch(({ round }) => ({ query: '', round: round + 1 }));

  async function load(scope: KnowledgeCardLibraryState, startCardId: string | null) {
    if (!token) return;
    const isCurrent = openings.next();
    setOpened({ startCardId, loading: true, error: null });
    // Lets running interactions such as the screen change finish before the request begins.
    await waitForInteractions();
    // Gives up before the request if another load has begun or the user has left the cards screen
    // in the meantime.
    if (!isCurrent() || current().screen !== 'cards') return;
    try {
      const answer = await api.getKnowledgeGraph(token, scope.examType, scope.subject);
      if (!isCurrent()) return;
      setCards(openedLibrary(scope, answer, startCardId));
      setOpened(CLOSED);
    } catch (error) {
      const message = userFacingErrorMessage(error, '请检查网络后重试。');
      if (isCurrent()) setOpened({ startCardId, loading: false, error: message });
    }
  }

  // Order matters here: load looks at the current screen after its wait, so the screen has to be
  // switched before. It is handed scope directly because cards still holds the old value until the
  // next render.
  function openCardsForScope(
    examType: string,
    subject: string,
    startCardId: string | null = null,
    coachSessionTarget?: number,
  ) {
    if (!token) return;
    if (!subject) {
      return dialog.showNotice({ title: '知识卡片', tone: 'warning', message: '请先在上方选一个科目。' });
    }
    clearSearch();
    setSource('system');
    // The empty library names the subject at once, while the cards are still on their way.
    const scope = { examType, subject, list: [], edges: [], idx: 0, generating: false, coachSessionTarget };
    setCards(scope);
    dispatch({ type: 'SET_SCREEN', screen: 'cards' });
    void load(scope, startCardId);
  }

  useForegroundPolling({
    enabled: token !== null && cards?.generating === true,
    intervalMs: POLL_MS,
    async poll({ isCurrent }) {
      if (!token || !cards) return;
      const { examType, subject } = cards;
      const answer = await api.getKnowledgeGraph(token, examType, subject);
      // A second guard beside isCurrent: an answer for one subject must not be merged into the
      // library of another.
      const isSame = (held: KnowledgeCardLibraryState) => held.examType === examType && held.subject === subject;
      if (isCurrent()) setCards((held) => (held && isSame(held) ? grownLibrary(held, answer) : held));
    },
  });

  function openCards() {
    const state = current();
    // Without a chosen subject the first one of the unit is taken; if there is none either,
    // openCardsForScope asks for a subject and stops.
    openCardsForScope(state.examType, state.subject || (subjectsOf(state, unitOf(state))[0] ?? ''));
  }
  // Which subjects there are is only known with the catalog; a press that came before it waits.
  const [wanted, setWanted] = useState(false);
  const hasCatalog = host.s.catalog !== null;
  // Clears the wish before opening, so the effect below does not open the library again.
  const openWanted = useStableCallback(() => {
    setWanted(false);
    openCards();
  });
  useEffect(() => {
    if (wanted && hasCatalog) openWanted();
  }, [wanted, hasCatalog, openWanted]);

  return {
    cards,
    source,
    chooseSource: setSource,
    current: source === 'system' && cards && matches.length > 0 ? cards.list.at(cards.idx) : undefined,
    loading: opened.loading,
    error: opened.error,
    search,
    matches,
    openCardsForScope,
    /** For the scope that is practised now. */
    openCards: () => (hasCatalog ? openCards() : setWanted(true)),
    // Does nothing until a library has been opened.
    reload: () => cards && load(cards, opened.startCardId),
    /** Looks at the first card found, unless the present one is among them. */
    searchFor(query: string) {
      setSearch((held) => ({ ...held, query }));
      // Searches with the new query itself, because matches is still that of the old query in this
      // render. With hits at 2 and 5, a user at 3 is moved to 2, while one at 5 stays. No hits
      // leave idx as it is.
      const found = knowledgeCardSearchIndexes(cards?.list ?? [], query);
      if (cards && found.length > 0 && !found.includes(cards.idx)) show(found[0]);
    },
    openRelated(idx: number) {
      // A related card may lie outside the present hits, so the search is cleared before going
      // there.
      clearSearch();
      show(idx);
    },
    // Swaps the card with the same id in place, so order and idx stay valid; an unknown id changes
    // nothing.
    replace: (card: KnowledgeCard) =>
      setCards((held) => held && { ...held, list: held.list.map((one) => (one.id === card.id ? card : one)) }),
    previous: cards && adjacentKnowledgeCardIndex(matches, cards.idx, 'previous'),
    next: cards && adjacentKnowledgeCardIndex(matches, cards.idx, 'next'),
    show,
    /** The round is done: the coach knows what comes after it. */
    finishRound() {
      setCards(null);
      dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
      navigation.navigate('学习目标');
    },
  };
}

export type KnowledgeCardLibraryControl = ReturnType<typeof useExamKnowledgeCards>;
