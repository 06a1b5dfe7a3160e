/*
 * Joins three sources into one view of decks: ready content held in memory, own decks in the
 * database, and each user's rows in `review_items` and `put_away_decks`. Texts come from the first
 * two; due times and whether a card or deck is active, archived or deleted come from the rows.
 * Reads look up the rows first or merge them in, then pass cards through `shown`. Putting a deck
 * away only writes a row for it, and nothing is lost until `purgeDecks` finds that its time is up.
 */
import type { MemoryCard } from '@/contracts/flashcards';
import type { DeletedMemoryCard, MemoryCardDeck } from '@/contracts/memoryCards';
import { readContent } from '../content';
import type { Db } from '../database';
import { newId } from '../sessions';
import { createKnowledgeCards, findKnowledgeCard, knowledgeCards } from './knowledgeCards';
import { createReviews, DECK_IN_USE, IN_REVIEW, type ReviewKind, TRASH_MS } from './reviews';
import { WORDBOOKS } from './wordbooks';

/** Own decks. The text of an own card goes with its place in the reviews. */
export const deckTables = `CREATE TABLE memory_decks (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    request_id TEXT NOT NULL,
    title TEXT NOT NULL,
    created_at INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX memory_decks_by_request ON memory_decks (user_id, request_id);
  CREATE TABLE memory_cards (
    id TEXT PRIMARY KEY,
    deck_id TEXT NOT NULL REFERENCES memory_decks ON DELETE CASCADE,
    front TEXT NOT NULL,
    back TEXT NOT NULL,
    hint TEXT
  ) WITHOUT ROWID;
  CREATE INDEX memory_cards_by_deck ON memory_cards (deck_id);
  CREATE TRIGGER memory_cards_forgotten AFTER DELETE ON review_items WHEN old.kind = 'memory_card'
  BEGIN
    DELETE FROM memory_cards WHERE id = old.item_id;
  END;`;

type CardKind = Exclude<ReviewKind, 'wrong_question'>;
type Deck = { id: string; title: string; deckKind: string; reviewKind: CardKind };
export type CardText = { front: string; back: string; hint?: string | null };
type Card = CardText & { id: string };

/**
 * Decks that everybody has. No two cards of the app share an id, so an id is enough to find a card. A card takes its
 * place in somebody's reviews with its first grade; a deck with `fills` has no others.
 */
const READY: readonly (Deck & { cards: readonly Card[]; fills?: boolean })[] = [
  ...readContent<{ decks: (Deck & { cards: Card[] })[] }>('memory-decks').decks,
  ...[...new Set(knowledgeCards.map(({ subject }) => subject))].map((subject) => ({
    id: `knowledge-${subject}`,
    title: subject,
    deckKind: 'knowledge',
    reviewKind: 'knowledge_card' as const,
    cards: knowledgeCards
      .filter((card) => card.subject === subject)
      .map(({ id, title, content }) => ({ id, front: title, back: content })),
    fills: true,
  })),
  ...WORDBOOKS.map(({ id, title, words }) => ({
    id,
    title,
    deckKind: 'wordbook',
    reviewKind: 'word_card' as const,
    cards: words,
    fills: true,
  })),
];
const readyDecks = new Map(READY.map((deck) => [deck.id, deck]));
/**
 * Each ready card carries its deck, so `find` can answer for both without a query.
 */
const readyCards = new Map(READY.flatMap((deck) => deck.cards.map((card) => [card.id, { ...card, deck }])));

const SHOWN_KINDS = { memory_card: 'memory', knowledge_card: 'knowledge', word_card: 'word' } as const;

type DeckState = 'active' | 'archived' | 'recently_deleted';
type Item = { id: string; dueAt: number; lifecycle: string; purgeAfter: number | null };

/**
 * Takes deleted decks along when their time is up. A ready one stays away; one that fills begins anew with the next
 * card.
 */
export function purgeDecks(db: Db, now: number): number {
  // Shared by the first two statements, which find their rows through `purge_after`. Archived
  // decks have null there, and a comparison with null is never true, so they stay.
  const over = 'SELECT 1 FROM put_away_decks AS away WHERE purge_after < @now';
  // Deleting the review rows also fires the trigger `memory_cards_forgotten`, which removes the
  // texts of own cards.
  const cards = db.prepare(
    `DELETE FROM review_items WHERE EXISTS
       (${over} AND away.user_id = review_items.user_id AND away.deck_id = review_items.deck_id)`,
  );
  // Ready decks have no row in `memory_decks`, so for them only the review rows go and the state
  // changes.
  const decks = db.prepare(`DELETE FROM memory_decks WHERE EXISTS (${over} AND away.deck_id = memory_decks.id)`);
  const states = db.prepare(
    `UPDATE put_away_decks SET lifecycle = 'removed', purge_after = NULL WHERE purge_after < @now`,
  );
  // The order matters: `states` sets `purge_after` to null, and if it ran earlier the other two
  // would no longer find the decks that are over.
  return [cards, decks, states].reduce((sum, statement) => sum + statement.run({ now }).changes, 0);
}

/** Decks and cards, ready ones and own ones alike. */
export function createDecks(db: Db, now: () => number) {
  const reviews = createReviews(db, now);
  const knowledge = createKnowledgeCards(db);
  const ownDecks = db.prepare('SELECT id, title FROM memory_decks WHERE user_id = ? ORDER BY created_at DESC, id');
  const ownCards = db.prepare('SELECT id, front, back, hint FROM memory_cards WHERE deck_id = ? ORDER BY id');
  // The join to the deck brings in its owner, so somebody else's card id finds nothing.
  const ownCard = db.prepare(
    `SELECT memory_cards.id, front, back, hint, deck_id AS deckId, title
     FROM memory_cards JOIN memory_decks ON memory_decks.id = deck_id WHERE user_id = ? AND memory_cards.id = ?`,
  );
  // A deck in the trash does not count as made, so the same request can make another one. That is
  // why the index on `request_id` is not unique.
  const byRequest = db
    .prepare(
      `SELECT id FROM memory_decks WHERE user_id = @userId AND request_id = @requestId AND id NOT IN
         (SELECT deck_id FROM put_away_decks WHERE user_id = @userId AND lifecycle = 'recently_deleted')`,
    )
    .pluck();
  // Values go in by position, here and in `addCard`, so a new or moved column in `deckTables`
  // needs the same change in `create`.
  const addDeck = db.prepare('INSERT INTO memory_decks VALUES (?, ?, ?, ?, ?)');
  const addCard = db.prepare('INSERT INTO memory_cards VALUES (?, ?, ?, ?, ?)');
  const change = db.prepare('UPDATE memory_cards SET front = @front, back = @back, hint = @hint WHERE id = @id');

  const statesOf = db.prepare(
    'SELECT deck_id AS id, lifecycle, purge_after AS purgeAfter FROM put_away_decks WHERE user_id = ?',
  );
  // A comparison is 1 or 0 in SQLite, so each sum counts the rows where it holds. Decks without
  // any graded or joined card have no row here, and `list` falls back to 0.
  const counts = db.prepare(
    `SELECT deck_id AS id, sum(lifecycle = 'active') AS active, sum(lifecycle <> 'active') AS resting,
       sum(due_at <= ? AND ${IN_REVIEW}) AS due
     FROM review_items WHERE user_id = ? AND deck_id IS NOT NULL GROUP BY deck_id`,
  );
  const ITEMS =
    'SELECT item_id AS id, due_at AS dueAt, lifecycle, purge_after AS purgeAfter FROM review_items WHERE user_id = @userId';
  const itemsOf = db.prepare(`${ITEMS} AND deck_id = @deckId`);
  const dueItems = db.prepare(
    `${ITEMS} AND ${IN_REVIEW} AND due_at <= @at AND kind <> 'wrong_question' AND kind = coalesce(@kind, kind)
       AND (@deckId IS NULL OR deck_id = @deckId)
     ORDER BY due_at, item_id LIMIT @limit`,
  );
  const hiddenItems = db.prepare(
    `${ITEMS} AND lifecycle = @state AND ${DECK_IN_USE} AND kind <> 'wrong_question'
       AND (@deckId IS NULL OR deck_id = @deckId)
     ORDER BY purge_after DESC, item_id`,
  );
  const putAway = db.prepare('INSERT OR REPLACE INTO put_away_decks VALUES (?, ?, ?, ?)');
  // The last parameter is the one state that stays put. `restore` passes 'removed', so archived
  // and deleted decks come back; `revive` passes 'archived', so deleted and removed ones do.
  const bringBack = db.prepare('DELETE FROM put_away_decks WHERE user_id = ? AND deck_id = ? AND lifecycle <> ?');
  // 0 lies before any current time, so the next `purgeDecks` takes the deck without waiting for
  // the rest of its term.
  const endNow = db.prepare(
    `UPDATE put_away_decks SET purge_after = 0 WHERE user_id = ? AND deck_id = ? AND lifecycle = 'recently_deleted'`,
  );

  const own = (deck: { id: string; title: string }): Deck => ({
    ...deck,
    deckKind: 'custom',
    reviewKind: 'memory_card',
  });

  /** A card by its id, with the deck that it lies in. */
  function find(userId: string, id: string): (Card & { deck: Deck }) | undefined {
    // Ready cards come first and are the same for everybody. A knowledge card keeps its front and
    // deck but takes its back from `knowledge.shown`, not from the text copied into `READY` at
    // load. Only an id that is not ready is looked up among the user's own cards.
    const ready = readyCards.get(id);
    const system = ready && findKnowledgeCard(id);
    if (system) return { ...ready, back: knowledge.shown(system).content };
    if (ready) return ready;
    const row = ownCard.get(userId, id) as (Card & { deckId: string; title: string }) | undefined;
    if (!row) return undefined;
    const { deckId, title, ...card } = row;
    return { ...card, deck: own({ id: deckId, title }) };
  }

  const shown = ({ id, front, back, hint }: Card, deck: Deck, nextReviewAt: number): MemoryCard => ({
    id,
    deckId: deck.id,
    kind: SHOWN_KINDS[deck.reviewKind],
    front,
    back,
    hint,
    nextReviewAt,
  });

  return {
    find,
    // The state is not looked at, so a deck that was archived or deleted is found as well.
    findDeck: (userId: string, deckId: string): Deck | undefined =>
      readyDecks.get(deckId) ?? (ownDecks.all(userId) as Deck[]).map(own).find(({ id }) => id === deckId),
    list(userId: string, state: DeckState): MemoryCardDeck[] {
      type Row = { id: string; active: number; resting: number; due: number };
      const numbers = new Map((counts.all(now(), userId) as Row[]).map((row) => [row.id, row]));
      const states = new Map((statesOf.all(userId) as Item[]).map((row) => [row.id, row]));
      return [...(ownDecks.all(userId) as Deck[]).map(own), ...READY].flatMap(({ id, title, deckKind, reviewKind }) => {
        // No row in `put_away_decks` means that the deck is active.
        const { lifecycle = 'active', purgeAfter } = states.get(id) ?? {};
        const { active = 0, resting = 0, due = 0 } = numbers.get(id) ?? {};
        const ready = readyDecks.get(id);
        // A deck that fills is left out while it has no active card, whether none was ever graded
        // or all were put away.
        if (lifecycle !== state || (ready?.fills && active === 0)) return [];
        // Ungraded cards of a ready deck have no review row, so they are counted from the content:
        // 30 cards with 2 put away give 28, even if only 5 were ever graded. Decks that fill and
        // own decks count their active rows instead.
        const cardCount = ready && !ready.fills ? ready.cards.length - resting : active;
        return [{ id, title, deckKind, reviewKind, cardCount, dueCount: due, purgeAfter }];
      });
    },
    /** All cards of a deck that were not put away. Those that were never graded can be begun at once. */
    cards(userId: string, deck: Deck): MemoryCard[] {
      const items = new Map((itemsOf.all({ userId, deckId: deck.id }) as Item[]).map((item) => [item.id, item]));
      const ready = readyDecks.get(deck.id);
      return (ready?.cards ?? (ownCards.all(deck.id) as Card[])).flatMap((card) => {
        const item = items.get(card.id);
        // With a review row, the row decides. Without one, a card of a deck that fills has not
        // been taken up yet and is left out; other cards are shown as due now.
        if (item ? item.lifecycle !== 'active' : ready?.fills) return [];
        // Knowledge cards go through `find` again to get the same back as in `due` and `hidden`.
        const text = deck.reviewKind === 'knowledge_card' ? (find(userId, card.id) ?? card) : card;
        return [shown(text, deck, item?.dueAt ?? now())];
      });
    },
    due(userId: string, { deckId, kind, limit }: { deckId?: string; kind?: CardKind; limit: number }): MemoryCard[] {
      const rows = dueItems.all({ userId, deckId: deckId ?? null, kind: kind ?? null, limit, at: now() });
      return (rows as Item[]).flatMap(({ id, dueAt }) => {
        // A row whose card can no longer be found is skipped, so there may be fewer cards than
        // `limit`.
        const card = find(userId, id);
        return card ? [shown(card, card.deck, dueAt)] : [];
      });
    },
    /** Single cards that were archived or deleted, words included. */
    hidden(userId: string, state: Exclude<DeckState, 'active'>, deckId?: string): DeletedMemoryCard[] {
      const rows = hiddenItems.all({ userId, state, deckId: deckId ?? null }) as Item[];
      return rows.flatMap(({ id, dueAt, purgeAfter }) => {
        const card = find(userId, id);
        if (!card) return [];
        const { title: deckTitle, deckKind } = card.deck;
        return [{ ...shown(card, card.deck, dueAt), deckTitle, deckKind, lifecycle: { state, purgeAfter } }];
      });
    },
    /** Its cards wait from now on. */
    create(userId: string, requestId: string, title: string, cards: readonly CardText[]): string {
      // Card ids are the deck id plus a padded number, from `-0001` on. `ownCards` sorts them as
      // text, and without the zeros `-10` would come before `-2`.
      const deckId = newId('deck-');
      addDeck.run(deckId, userId, requestId, title, now());
      for (const [index, { front, back, hint }] of cards.entries()) {
        // In the order of their ids.
        const id = `${deckId}-${String(index + 1).padStart(4, '0')}`;
        addCard.run(id, deckId, front, back, hint ?? null);
        reviews.join(userId, { kind: 'memory_card', id }, deckId);
      }
      return deckId;
    },
    /** What a request has made, unless that was deleted since. */
    madeBy: (userId: string, requestId: string) => byRequest.get({ userId, requestId }) as string | undefined,
    change: (id: string, text: CardText) => change.run({ hint: null, ...text, id }),
    archive: (userId: string, deckId: string) => putAway.run(userId, deckId, 'archived', null),
    trash: (userId: string, deckId: string) => putAway.run(userId, deckId, 'recently_deleted', now() + TRASH_MS),
    restore: (userId: string, deckId: string) => bringBack.run(userId, deckId, 'removed'),
    /** Who learns another card of a deleted deck wants it back; an archived one rests. */
    revive: (userId: string, deckId: string) => bringBack.run(userId, deckId, 'archived'),
    /** False unless it was deleted before. */
    purge(userId: string, deckId: string): boolean {
      // Only a deck in the trash changes a row here, so an active or archived one gives false and
      // is kept.
      const ended = endNow.run(userId, deckId).changes > 0;
      // This sweeps for all users, so other decks whose time is up go along with this one.
      if (ended) purgeDecks(db, now());
      return ended;
    },
  };
}
