/*
 * Counts what a user has to review and lets them defer, archive or restore many items at once. The
 * GET and the POST of the listing both go through `readListing` and `rowsOf`, so a choice is
 * checked against the same list that was shown, as it stands now. Items carry a version and the
 * whole list a hash. When the one that was sent no longer fits, the request ends with a 409 before
 * any item is touched.
 */
import {
  REVIEW_SCOPES,
  type ReviewInsights,
  type ReviewManagementItem,
  type ReviewManagementPage,
  type ReviewScope,
  type ReviewState,
} from '@/contracts/reviewManagement';
import { cnDayKey } from '@/core/days';
import { sha256Hex } from '@/core/sha256';
import type { JsonRecord } from '@/core/text';
import { ApiFailure, badRequest } from '../errors';
import { findQuestion, servedAlone } from '../exam/questionBank';
import type { Family } from '../family';
import { choice, flag, integer, optional, record, text } from '../input';
import { createDecks } from '../learning/decks';
import { EVIDENCE_DAY } from '../learning/evidence';
import { createReviews, DECK_IN_USE, dueIn, IN_REVIEW, type ReviewKind } from '../learning/reviews';

/**
 * Both the length of a page and the most items that can be chosen one by one. More than that can
 * only be chosen with `all`.
 */
const PAGE = 50;
/** From so many times on, something else than repeating may help. */
const STRUGGLING = 3;
/** An answer may get lost. The versions in a request make sure that the same body is the same change. */
const AGAIN_MS = 60_000;

/**
 * The version belongs to the identity of a row here: a choice that names an older version doesn't
 * match.
 */
type Row = { kind: ReviewKind; id: string; version: number; examType: string | null };
/**
 * An `examType` or `subject` that is missing or empty doesn't narrow the listing.
 */
type Listing = { scope: ReviewScope; state: ReviewState; examType?: string; subject?: string };

const changedMeanwhile = () =>
  new ApiFailure(409, '这些内容已经在别处变动，请刷新后再选择。', 'review_listing_changed');

/**
 * The rows count in the order of the listing, as lines like `word_card:w2:1`. A row that is added,
 * removed, moved or has a new version gives another hash. Titles are not part of it, so a reworded
 * question doesn't disturb a choice.
 */
const snapshotOf = (rows: readonly Row[]) =>
  sha256Hex(rows.map(({ kind, id, version }) => `${kind}:${id}:${version}`).join('\n'));

/** What waits, over all kinds, and putting it in order. */
export default {
  name: 'review management',
  routes(route, { db, now }) {
    const reviews = createReviews(db, now);
    const decks = createDecks(db, now);
    // The shared end of two queries. It stops inside the WHERE clause, so more conditions can
    // follow with AND, as in the subquery below.
    const REVIEWS =
      "FROM learning_evidence WHERE user_id = @userId AND source_kind IN ('memory_review', 'memory_card_review')";
    // The comparison gives 1 or 0 for each row, so its total is the number of reviews today.
    // `total` gives 0 where `sum` would give NULL for a user without reviews.
    const reviewed = db.prepare(`SELECT count(*) AS reviews, total(${EVIDENCE_DAY} = @today) AS today ${REVIEWS}`);
    // Counts items, not answers. With a limit of 3, an item forgotten five times counts while its
    // streak is 0, and stops counting once the streak has grown to 1.
    const struggling = db
      .prepare(
        `SELECT count(*) FROM review_items WHERE user_id = @userId AND ${IN_REVIEW} AND streak = 0 AND item_id IN
           (SELECT item_id ${REVIEWS} AND outcome = 'forgotten' GROUP BY item_id HAVING count(*) >= ${STRUGGLING})`,
      )
      .pluck();

    route('GET', '/learning/review-insights', ({ userId }): ReviewInsights => {
      // The due counts, the mastered ones and the stages all come from this one reading; only the
      // review counts and the struggling items have queries of their own.
      const waiting = reviews.waiting(userId);
      const { reviews: total, today } = reviewed.get({ userId, today: cnDayKey(now()) }) as Record<string, number>;
      return {
        today: {
          due: dueIn(waiting),
          wrongDue: dueIn(waiting, 'wrong_question'),
          wordCardDue: dueIn(waiting, 'word_card'),
          memoryCardDue: dueIn(waiting, 'memory_card'),
          knowledgeCardDue: dueIn(waiting, 'knowledge_card'),
          reviewed: today,
        },
        totals: { reviews: total },
        statuses: {
          mastered: waiting.reduce((sum, { status, count }) => sum + (status === 'mastered' ? count : 0), 0),
          struggling: struggling.get({ userId }) as number,
        },
        stages: waiting.map(({ stage, count }) => ({ stage, count })),
      };
    });

    // These texts become part of the SQL, so they must stay fixed; what a user sends is bound as a
    // parameter. The `Record` type makes a new state without a condition a type error.
    const CONDITIONS: Record<ReviewState, string> = {
      due: `${IN_REVIEW} AND due_at <= @at`,
      active: `${IN_REVIEW} AND in_wrong_book = 1`,
      archived: `lifecycle = 'archived' AND ${DECK_IN_USE}`,
    };
    const listings = Object.fromEntries(
      Object.entries(CONDITIONS).map(([state, condition]) => [
        state,
        db.prepare(
          `SELECT kind, item_id AS id, version, exam_type AS examType FROM review_items
           WHERE user_id = @userId AND ${condition} AND kind = coalesce(@kind, kind)
           ORDER BY due_at, kind, item_id`,
        ),
      ]),
    );

    // The subject is looked up in the question bank, so it is filtered after the query. When a
    // subject is asked for, a row whose id finds no question there drops out.
    function rowsOf(userId: string, { scope, state, examType, subject }: Listing): Row[] {
      const rows = listings[state].all({ userId, kind: scope === 'all' ? null : scope, at: now() }) as Row[];
      return rows.filter(
        (row) => (!examType || row.examType === examType) && (!subject || findQuestion(row.id)?.subject === subject),
      );
    }

    // The GET passes its query as both arguments, while the POST keeps the exam type and subject
    // in a nested `wrongBook`. Both end in the same `Listing`, which the snapshots need in order
    // to match.
    const readListing = (asked: JsonRecord, book: JsonRecord): Listing => ({
      scope: choice(asked, 'scope', REVIEW_SCOPES),
      state: choice(asked, 'state', ['due', 'active', 'archived']),
      examType: optional(book, 'examType', () => text(book, 'examType', { max: 200 })),
      subject: optional(book, 'subject', () => text(book, 'subject', { max: 200 })),
    });

    // A wrong question that is not found in the bank is looked up among the cards as well. If that
    // finds nothing either, the row is still shown, with a title saying that it was withdrawn, so
    // it can be chosen like the others.
    function shown(userId: string, { kind, id, version }: Row): ReviewManagementItem {
      const question = kind === 'wrong_question' ? findQuestion(id) : undefined;
      if (question) return { id, kind, version, title: servedAlone(question).question, source: question.subject };
      const card = decks.find(userId, id);
      return { id, kind, version, title: card?.front ?? '这项内容已经下架', source: card?.deck.title ?? '' };
    }

    route('GET', '/learning/review-management', ({ userId, query }): ReviewManagementPage => {
      const rows = rowsOf(userId, readListing(query, query));
      // Query values are texts, so the offset is made a number before `integer` checks it. Without
      // one the list starts at 0.
      const offset = integer({ offset: Number(query.offset ?? 0) }, 'offset', 0, 1_000_000);
      // The total and the snapshot cover the whole listing, the items only one page: of 120 rows,
      // offset 100 shows 20 items but still gives a total of 120.
      return {
        total: rows.length,
        items: rows.slice(offset, offset + PAGE).map((row) => shown(userId, row)),
        snapshot: snapshotOf(rows),
      };
    });

    // Turns what was chosen into rows of the current listing, either all of them or 1 to 50 named
    // ones. It throws at the first one that doesn't fit, and since acting comes afterwards, a
    // partly outdated choice changes nothing.
    function chosenFrom(rows: readonly Row[], selection: JsonRecord): readonly Row[] {
      if (flag(selection, 'all')) {
        // Without this comparison, `all` would also take in items that joined the list after the
        // user had looked at it.
        if (selection.snapshot !== snapshotOf(rows)) throw changedMeanwhile();
        return rows;
      }
      const { items } = selection;
      if (!Array.isArray(items) || items.length === 0 || items.length > PAGE) throw badRequest();
      return items.map(record).map(({ id, kind, version }) => {
        const row = rows.find((listed) => listed.id === id && listed.kind === kind && listed.version === version);
        if (!row) throw changedMeanwhile();
        return row;
      });
    }

    route(
      'POST',
      '/learning/review-management',
      ({ userId, body }) => {
        const action = choice(body, 'action', ['defer', 'archive', 'restore']);
        // Without `wrongBook` an empty object stands in, and the listing is not narrowed.
        const listing = readListing(body, record(body.wrongBook ?? {}));
        const chosen = chosenFrom(rowsOf(userId, listing), record(body.selection));
        const act = (row: Row) => (action === 'defer' ? reviews.defer(userId, row) : reviews.act(userId, row, action));
        // `filter` does the work here: it runs the action on each chosen row, and the rows for
        // which it gives a true value are counted as changed.
        return { changed: chosen.filter(act).length };
      },
      { sameBodyFor: AGAIN_MS },
    );
  },
} satisfies Family;
