/*
 * Counts how often features are opened and finds the features that a sentence means. A search is
 * screened for personal details, then held to a rate limit, and then matched, either by the model
 * choosing from a catalog or by literal rules. Both ways end in `found`, so callers get one shape.
 * Open counts are kept per day without a user, while the rate limit needs short-lived rows that
 * name one.
 */
import { FEATURE_IDS, featuresForSurface } from '@/features/registry';
import { MAX_FEATURE_FINDER_RESULTS, rankRegistryLiteralMatches, type SemanticFeatureMatch } from '@/features/search';
import { createAi, jsonIn } from '../ai';
import { ApiFailure, badRequest } from '../errors';
import type { Family } from '../family';
import { choice, integer, record, text } from '../input';

const DAY_MS = 86_400_000;
const WEEK_MS = 7 * DAY_MS;
const MOST_TRENDING = 12;
const SEARCHES_A_MINUTE = 12;

type Found = { status: 'matched' | 'unmatched'; matches: SemanticFeatureMatch[] };
/**
 * Takes matches already in order of fit, because everything beyond the maximum is cut from the
 * end. An empty list gives "unmatched".
 */
const found = (matches: SemanticFeatureMatch[]): Found => ({
  status: matches.length > 0 ? 'matched' : 'unmatched',
  matches: matches.slice(0, MAX_FEATURE_FINDER_RESULTS),
});

/** What identifies somebody has no place in a search. */
const PERSONAL = /\d{11,}|\d{17}[\dXx]|\S+@\S+\.\S+|密码\s*[:：是]/u;

/**
 * Built once when the module loads. Each line follows the id, name, description order that the
 * system prompt tells the model to expect, so the two must change together.
 */
const CATALOG = featuresForSurface('search')
  .map(({ id, name, aliases = [], description }) => `${id}｜${[name, ...aliases].join('、')}｜${description}`)
  .join('\n');

/**
 * Treats the model's output as unchecked input. A missing `matches` list is an error, while a
 * single unusable match is only left out.
 */
function readMatches(output: string): Found {
  const { matches } = record(jsonIn(output));
  if (!Array.isArray(matches)) throw badRequest();
  return found(
    matches.map(record).flatMap((match) => {
      const featureId = String(match.featureId);
      const confidence = Number(match.confidence);
      // Drops ids the registry does not know. The range test is negated on purpose of NaN: a
      // confidence of "high" becomes NaN, fails both comparisons and is dropped, which testing for
      // below 0 or above 1 would miss.
      if (!FEATURE_IDS.has(featureId) || !(confidence >= 0 && confidence <= 1)) return [];
      return [{ featureId, confidence, reason: typeof match.reason === 'string' ? match.reason : '' }];
    }),
  );
}

/** Which features people open, and which one a sentence means. */
export default {
  name: 'features',
  migrations: [
    // Counted by day, without the person.
    `CREATE TABLE feature_opens (
      day INTEGER NOT NULL, feature_id TEXT NOT NULL, opens INTEGER NOT NULL, PRIMARY KEY (day, feature_id)
    );
    CREATE TABLE feature_searches (user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE, at INTEGER NOT NULL);`,
  ],
  routes(route, services) {
    const { db, now } = services;
    // Whole days since the epoch, so the day changes at midnight UTC.
    const today = () => Math.floor(now() / DAY_MS);
    // The first open of a feature on a day inserts 1; later ones hit the (day, feature) key and
    // add 1.
    const count = db.prepare('INSERT INTO feature_opens VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET opens = opens + 1');
    const trending = db.prepare<[number, number], { featureId: string }>(
      `SELECT feature_id AS featureId FROM feature_opens WHERE day > ?
       GROUP BY feature_id ORDER BY sum(opens) DESC, feature_id LIMIT ?`,
    );
    route('POST', '/features/engagement', ({ body }) => {
      const event = choice(body, 'event', ['open', 'search']);
      // Repeated ids are merged first, so one request adds at most one open per feature. One
      // unknown id rejects the whole request before anything is counted.
      const ids = Array.isArray(body.featureIds) ? [...new Set(body.featureIds.map(String))] : [];
      if (ids.length === 0 || ids.length > MAX_FEATURE_FINDER_RESULTS || !ids.every((id) => FEATURE_IDS.has(id))) {
        throw badRequest();
      }
      // Only "open" changes the counters; a "search" event is checked and acknowledged.
      if (event === 'open') for (const id of ids) count.run(today(), id);
      return { ok: true };
    });
    route('GET', '/features/trending', ({ query }) => {
      const limit = integer({ limit: Number(query.limit ?? 8) }, 'limit', 1, MOST_TRENDING);
      // The query asks for days strictly after this one, which makes seven days with today: on day
      // 100 the bound is 93 and days 94 to 100 count.
      return { items: trending.all(today() - WEEK_MS / DAY_MS, limit) };
    });

    const ask = db.prepare('INSERT INTO feature_searches VALUES (?, ?)');
    const asked = db.prepare('SELECT count(*) FROM feature_searches WHERE user_id = ? AND at > ?').pluck();
    const forget = db.prepare('DELETE FROM feature_searches WHERE at <= ?');
    // A sliding window of 60 seconds per person. Rows that have left the window are deleted for
    // everybody, which keeps the table small. With 12 searches in the window the next is refused,
    // and a refused one is not recorded, so retrying does not lengthen the wait.
    function admit(userId: string) {
      const since = now() - 60_000;
      forget.run(since);
      if (Number(asked.get(userId, since)) >= SEARCHES_A_MINUTE) {
        throw new ApiFailure(429, '搜索有点频繁，稍后再试。', 'feature_search_rate_limited');
      }
      ask.run(userId, now());
    }

    const search = createAi(services).feature(route, {
      path: '/features/search/semantic',
      request({ userId, body }) {
        const query = text(body, 'query', { min: 1, max: 120 });
        if (PERSONAL.test(query)) {
          throw new ApiFailure(400, '请不要在功能搜索里填写个人信息。', 'feature_search_sensitive_input');
        }
        // Comes after the personal-details check, so a query refused there uses up none of the
        // allowance.
        admit(userId);
        return { query };
      },
      messages: ({ query }) => [
        {
          role: 'system',
          content: `你帮用户在应用里找功能。只能从下面的清单里选，最多 ${MAX_FEATURE_FINDER_RESULTS} 个，按合适程度排序；没有合适的就给空列表。reason 用一句中文说明为什么合适。每行是：id｜名称｜说明。\n${CATALOG}\n只回答 JSON：{"matches":[{"featureId":"","confidence":0.9,"reason":""}]}`,
        },
        { role: 'user', content: query },
      ],
      json: true,
      maxOutputTokens: 400,
      result: readMatches,
      // Matches by the registry's literal ranking and returns the same shape as the model's path.
      // The confidence is a fixed 0.5, so only the order of the list tells which fits better.
      rules: ({ query }) =>
        found(
          rankRegistryLiteralMatches(query, featuresForSurface('search')).map(({ id }) => ({
            featureId: id,
            confidence: 0.5,
            reason: '',
          })),
        ),
    });
    route('POST', '/features/search/semantic', search, { waits: true });
  },
} satisfies Family;
