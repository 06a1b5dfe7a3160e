/*
 * Serves decks of memory cards: listing, archiving, trashing, reviewing and editing them, and
 * having a model write new ones. New decks come about in two ways. The feature answers with the
 * finished deck in the same request, while the generate route starts a job and returns its id, for
 * the app to ask about later. Both store the deck through make under an id, the client's request
 * id or the job id, and decks.madeBy finds it again by that id. Running jobs and reasons for
 * failure live in memory, finished decks in the database.
 */
import type { MemoryCard } from '@/contracts/flashcards';
import type { DeletedMemoryCard, MemoryCardDeck, MemoryCardJob } from '@/contracts/memoryCards';
import type { JsonRecord } from '@/core/text';
import { createAi, noLiveAi } from '../ai';
import { ApiFailure, badRequest, notDeletedYet, notFound } from '../errors';
import type { Family } from '../family';
import { choice, integer, optional, text } from '../input';
import { createCardReviews } from '../learning/cardReviews';
import { createDecks, deckTables } from '../learning/decks';
import { deckMessages, LONGEST, readDeck } from '../learning/deckWriting';
import { createJobs } from '../learning/jobs';
import { createReviews } from '../learning/reviews';
import { createTasks } from '../tasks';

const MOST_DUE = 200;
const STATES = ['active', 'archived', 'recently_deleted'] as const;
/** How the app knows what went wrong. */
const FAILURES: Readonly<Record<string, string>> = {
  too_few_cards: 'too_few_cards',
  consent_required: 'ai_not_allowed',
  live_ai_disabled: 'ai_not_allowed',
  ai_budget_exceeded: 'budget_exceeded',
};
const MOST_FAILURES = 1_000;

type Order = { wish: string; material?: string; requestId: string };

/** Cards to learn by heart, in decks: ready ones, and those that a model makes of a wish. */
export default {
  name: 'memory cards',
  migrations: [deckTables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const decks = createDecks(db, now);
    const reviews = createReviews(db, now);
    const recall = createCardReviews(db, now);
    const tasks = createTasks(db, now);
    const jobs = createJobs<string>();
    /** Why the latest jobs have failed. */
    const failures = new Map<string, string>();

    function known(userId: string, id: string) {
      const card = decks.find(userId, id);
      if (!card) throw notFound('这张卡片');
      return card;
    }
    function knownDeck(userId: string, id: string) {
      const deck = decks.findDeck(userId, id);
      if (!deck) throw notFound('这个卡组');
      return deck;
    }

    // ── Decks ────────────────────────────────────────────────────────────────────────────────────────────────────────

    route('GET', '/memory-cards/decks', ({ userId, query }): { decks: MemoryCardDeck[] } => {
      // The default stands before the spread, so a state in the query replaces it and is then
      // checked against STATES.
      return { decks: decks.list(userId, choice({ state: 'active', ...query }, 'state', STATES)) };
    });
    route('GET', '/memory-cards/decks/:id/cards', ({ userId, params }): { cards: MemoryCard[] } => {
      return { cards: decks.cards(userId, knownDeck(userId, params.id)) };
    });
    route('POST', '/memory-cards/decks/:id/archive', ({ userId, params }) => {
      decks.archive(userId, knownDeck(userId, params.id).id);
    });
    route('POST', '/memory-cards/decks/:id/restore', ({ userId, params }) => {
      decks.restore(userId, knownDeck(userId, params.id).id);
    });
    route('DELETE', '/memory-cards/decks/:id', ({ userId, params, query }) => {
      const { id } = knownDeck(userId, params.id);
      // Only the exact text 'true' asks for a purge; anything else moves the deck to the trash. A
      // refused purge throws here, before the tasks that point to the deck are forgotten.
      if (query.permanent !== 'true') decks.trash(userId, id);
      else if (!decks.purge(userId, id)) throw notDeletedYet();
      tasks.forgetTarget(userId, id);
    });

    // ── Cards ────────────────────────────────────────────────────────────────────────────────────────────────────────

    route('GET', '/memory-cards/due', ({ userId, query }): { cards: MemoryCard[] } => {
      const { deckId, limit = '30' } = query;
      // Without a reviewKind, a request for one deck gets cards of whatever kind it holds, and a
      // request without a deck gets memory cards only.
      const kind = optional(query, 'reviewKind', () =>
        choice(query, 'reviewKind', ['memory_card', 'knowledge_card', 'word_card']),
      );
      // A limit up to 1,000 is accepted but cut to MOST_DUE: 500 gives at most 200 cards, without
      // an error.
      const most = Math.min(integer({ limit: Number(limit) }, 'limit', 1, 1_000), MOST_DUE);
      return { cards: decks.due(userId, { deckId, kind: kind ?? (deckId ? undefined : 'memory_card'), limit: most }) };
    });
    for (const [path, state] of [
      ['/memory-cards/archived', 'archived'],
      ['/memory-cards/recently-deleted', 'recently_deleted'],
    ] as const) {
      route('GET', path, ({ userId, query }): { cards: DeletedMemoryCard[] } => ({
        cards: decks.hidden(userId, state, query.deckId),
      }));
    }

    route('POST', '/memory-cards/:id/recall', ({ userId, params, body }) =>
      recall(userId, params.id, choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten'])),
    );

    route('PATCH', '/memory-cards/:id', ({ userId, params, body }): { card: MemoryCard } => {
      const { id, deck } = known(userId, params.id);
      // Cards of ready decks are turned away before anything is read from the body, so only decks
      // of kind custom can be edited.
      if (deck.deckKind !== 'custom') throw badRequest('只能修改自己生成的卡片。');
      const read = (key: 'front' | 'back' | 'hint') => text(body, key, { max: LONGEST[key] });
      decks.change(id, { front: read('front'), back: read('back'), hint: optional(body, 'hint', () => read('hint')) });
      // The card is read again after the change, so the answer shows what is now stored.
      const card = decks.cards(userId, deck).find((each) => each.id === id);
      if (!card) throw notFound('这张卡片');
      return { card };
    });

    route('POST', '/memory-cards/:id/lifecycle', ({ userId, params, body }) => {
      const { id, deck } = known(userId, params.id);
      const action = choice(body, 'action', ['archive', 'trash', 'restore', 'purge']);
      const item = { kind: deck.reviewKind, id };
      // A ready card that was never graded takes its place in the reviews, to be put away there.
      const putsAway = action === 'archive' || action === 'trash';
      if (putsAway && !reviews.isKnown(userId, item)) reviews.join(userId, item, deck.id);
      // An action that had no effect is reported only for a purge. For the other three the request
      // ends normally.
      if (!reviews.act(userId, item, action) && action === 'purge') throw notDeletedYet();
    });

    // ── Making them ──────────────────────────────────────────────────────────────────────────────────────────────────

    function readOrder(userId: string, body: JsonRecord): Omit<Order, 'requestId'> {
      // A sourceId matters only together with the sourceKind knowledge_card: then the back of that
      // card becomes the material, and an unknown card ends the order with not found. For other
      // kinds the material stays undefined.
      const sourceId = optional(body, 'sourceId', () => text(body, 'sourceId', { max: 300 }));
      return {
        wish: text(body, 'requestText', { max: 2_000 }),
        material: body.sourceKind === 'knowledge_card' && sourceId ? known(userId, sourceId).back : undefined,
      };
    }
    // The output is read before anything is created, so if readDeck throws, no deck is left
    // behind. The requestId stored here is the key for madeBy.
    const make = (userId: string, requestId: string, output: string) => {
      const { title, cards } = readDeck(output);
      return { deckId: decks.create(userId, requestId, title, cards), cardCount: cards.length, title };
    };

    ai.feature(route, {
      path: '/memory-cards',
      request({ userId, body }): Order {
        // The stage is only checked, not used: a body with anything but 'cards' is refused.
        choice(body, 'stage', ['cards']);
        return { ...readOrder(userId, body), requestId: text(body, 'clientRequestId', { max: 300 }) };
      },
      written: ({ requestText }) => requestText,
      messages: ({ wish, material }) => deckMessages(wish, material),
      json: true,
      maxOutputTokens: 6_000,
      // A request sent again with the same clientRequestId gets the deck it already made, marked
      // as duplicate. This holds only while the deck is among the active ones; an archived or
      // trashed one gives undefined.
      known({ requestId }, { userId }) {
        const deckId = decks.madeBy(userId, requestId);
        const deck = deckId && decks.list(userId, 'active').find(({ id }) => id === deckId);
        return deck ? { deckId: deck.id, cardCount: deck.cardCount, title: deck.title, duplicate: true } : undefined;
      },
      result: (output, { requestId }, { userId }) => ({ ...make(userId, requestId, output), duplicate: false }),
    });

    /** Goes on after the answer has been sent. */
    async function write(userId: string, jobId: string, { wish, material }: Omit<Order, 'requestId'>) {
      try {
        // The model is asked before the transaction opens, so the database isn't held during the
        // wait. Deck and task are then written together: if adding the task fails, the deck is
        // rolled back too.
        const messages = deckMessages(wish, material);
        const { text: output } = await ai.ask(userId, { messages, jsonMode: true, maxOutputTokens: 6_000 });
        return db
          .transaction(() => {
            const { deckId, title, cardCount } = make(userId, jobId, output);
            tasks.add(userId, {
              description: `记忆卡「${title}」做好了，共 ${cardCount} 张`,
              category: 'memory_cards_ready',
              target: { kind: 'memory_cards', deckId },
            });
            return deckId;
          })
          .immediate();
      } catch (error) {
        const code = error instanceof ApiFailure ? error.code : undefined;
        // Only codes listed in FAILURES keep a meaning of their own: ai_budget_exceeded becomes
        // budget_exceeded, while an unlisted code or an error that is no ApiFailure becomes
        // provider_failed.
        failures.set(jobId, FAILURES[code ?? ''] ?? 'provider_failed');
        // A Map keeps the order of insertion, so the first key is the oldest: the 1,001st failure
        // pushes out the first.
        if (failures.size > MOST_FAILURES) failures.delete([...failures.keys()][0]);
        throw error;
      }
    }

    route('POST', '/memory-cards/generate', ({ userId, body }) => {
      const order = readOrder(userId, body);
      // These checks run before the job starts, so a refusal reaches the caller at once and not as
      // a failed job.
      ai.admit(userId, order.wish);
      if (!ai.isLive) throw noLiveAi();
      // The user's id is part of the key, so equal wishes of two people stay apart. As a JSON
      // array, its parts can't run into each other the way joined text could.
      const wish = JSON.stringify([userId, order.wish, body.sourceId]);
      return { jobId: jobs.start(wish, (id) => write(userId, id, order)).id };
    });

    route('GET', '/memory-cards/jobs/:id', ({ userId, params }): MemoryCardJob => {
      // The order matters: a job still at work has no deck yet and would otherwise look failed.
      // Success is read from the database and so outlasts a restart. An id with neither deck nor
      // noted failure counts as interrupted.
      if (jobs.isRunning(params.id)) return { status: 'running' };
      const deckId = decks.madeBy(userId, params.id);
      if (deckId) return { status: 'succeeded', deckId };
      // Also when the server was started anew meanwhile.
      return { status: 'failed', errorCode: failures.get(params.id) ?? 'interrupted' };
    });
  },
} satisfies Family;
