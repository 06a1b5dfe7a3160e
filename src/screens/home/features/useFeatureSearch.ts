/*
 * Backs the feature finder with two kinds of search. While the query changes, features are ranked
 * by name on the device; on request the whole sentence goes to an AI search, whose matches are
 * resolved to features. Every ending, failures included, becomes one outcome with rows and a
 * message, so the caller has a single shape to show. A generation counter ties an answer to the
 * question it was asked for, and a change of query or features discards it.
 */
import { useEffect, useMemo, useState } from 'react';
import { getAiEntry } from '@/ai/aiEntries';
import { type AiFeatureError, runAiFeature } from '@/ai/aiFeature';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import { ApiError, errorCodeOf } from '@/api/errors';
import { useGeneration } from '@/core/generation';
import { isRecord, takeUnits } from '@/core/text';
import type { FeatureRegistryEntry } from '@/features/registry';
import {
  type FeatureFinderResult,
  MAX_FEATURE_FINDER_RESULTS,
  rankRegistryLiteralMatches,
  resolveSemanticFeatureMatches,
  type SemanticFeatureMatch,
} from '@/features/search';
import { useAuth } from '@/session/authContext';

export const LONGEST_QUERY = 120;

type Outcome = {
  rows: readonly FeatureFinderResult[];
  message: string;
  /** They stand in for an answer that could not be had, and say nothing of what people look for. */
  makeshift?: true;
};

/**
 * Looked up by error code; a code that is not listed falls through to the general wording.
 */
const REFUSALS: Readonly<Record<string, string>> = {
  invalid_feature_search_query: '请输入 1—120 个字的功能描述。',
  feature_search_sensitive_input: '请不要在功能搜索里填写手机号、证件号、账号、联系方式或密码。',
  feature_search_crisis_blocked: '这段内容暂时不能用于功能搜索。',
  feature_search_unsafe_input: '这段内容暂时不能用于功能搜索。',
  feature_search_rate_limited: '搜索有点频繁，稍后再试；本机字面匹配仍可使用。',
};

/**
 * Compares names, so the error classes themselves need not be imported here.
 */
const isNamed = (error: unknown, ...names: string[]) => error instanceof Error && names.includes(error.name);

/** Reads what a model, or the server's rules, have found; anything of another form fails. */
export function parseFeatureSearchByokResult(json: unknown): SemanticFeatureMatch[] {
  // The list has to be an array even for an unmatched answer.
  if (!isRecord(json) || !Array.isArray(json.matches) || !['matched', 'unmatched'].includes(String(json.status))) {
    throw new Error('feature_search_byok_result_invalid');
  }
  if (json.status === 'unmatched') return [];
  // One malformed match is dropped without failing the rest: of three, one with its confidence as
  // text leaves two. A missing reason becomes an empty string.
  return json.matches.flatMap((match): SemanticFeatureMatch[] => {
    if (!isRecord(match) || typeof match.featureId !== 'string' || typeof match.confidence !== 'number') return [];
    const { featureId, confidence, reason } = match;
    return [{ featureId, confidence, reason: typeof reason === 'string' ? reason : '' }];
  });
}

/** The words for a search that found nothing better than the names on this device. */
function failureOf(error: unknown, literal: readonly FeatureFinderResult[]): Outcome {
  // Gives no rows at all, not even matches by name, so there is nothing to record either.
  if (isNamed(error, 'CrisisInterventionError', 'ByokFeatureCrisisError')) {
    return { rows: [], message: '已为你展示求助资源，这次不会用于功能匹配。' };
  }
  if (isNamed(error, 'AiConsentRequiredError', 'ByokFeatureAiConsentError')) {
    return { rows: literal, message: '已先用本机功能名称匹配；开启 AI 智能服务后可理解更自然的描述。' };
  }
  const instead = (message: string): Outcome => ({ rows: literal, message, makeshift: true });
  if (isNamed(error, 'AiFeatureError')) {
    return instead((error as AiFeatureError).message || '这次没搜出来，先看看本机名称匹配的结果。');
  }
  const refusal = REFUSALS[errorCodeOf(error) ?? ''];
  if (refusal) return instead(refusal);
  const what = error instanceof ApiError ? 'AI 匹配暂时不可用' : '网络暂时不可用';
  return instead(`${what}，${literal.length > 0 ? '已显示本机字面匹配。' : '可以先去功能中心看看。'}`);
}

/** Finds features while one types, by their names, and on demand by what a whole sentence means. */
export function useFeatureSearch(features: readonly FeatureRegistryEntry[]) {
  const { token, user } = useAuth();
  const [query, setQuery] = useState('');
  const [searching, setSearching] = useState(false);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  const rounds = useGeneration();
  const literal = useMemo(
    () =>
      rankRegistryLiteralMatches(query, features)
        .slice(0, MAX_FEATURE_FINDER_RESULTS)
        .map((feature): FeatureFinderResult => ({ feature })),
    [query, features],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: another question makes an answer on its way worthless
  useEffect(() => {
    // Makes any search under way outdated. That search then returns before its own reset of the
    // busy flag, so the flag has to be cleared here.
    rounds.bump();
    setOutcome(null);
    setSearching(false);
  }, [query, features, rounds]);

  async function ask(wanted: string): Promise<Outcome> {
    const byName = (message: string) => ({
      rows: literal,
      message: literal.length > 0 ? message : '本机没有字面命中，可以先去功能中心看看。',
    });
    const { action } = getAiEntry('feature_search');
    // Without an account, or when the entry is set to the deterministic engine, the AI is not
    // asked and the name matches are the answer.
    if (!token || !user) return byName('已显示本机功能名称匹配。');
    if (action.kind === 'run' && action.engine === 'deterministic') return byName('已按功能名称为你匹配。');
    const answer = await runAiFeature<SemanticFeatureMatch[] | string>({
      entry: 'feature_search',
      token,
      userId: user.id,
      signal: new AbortController().signal,
      paths: BYOK_FEATURE_PATHS.featureSearch,
      request: { query: wanted },
      parseResult: parseFeatureSearchByokResult,
      platform: async () => refusalOf(await api.searchFeaturesSemantically(token, wanted)),
    });
    // A string is a refusal in words, an array is a list of matches.
    if (typeof answer === 'string') return { rows: literal, message: answer, makeshift: true };
    const rows = resolveSemanticFeatureMatches(answer, features);
    return { rows, message: rows.length > 0 ? '' : '这个功能还没有哦' };
  }

  async function search() {
    // Trims first and cuts second, so leading spaces do not use up the length.
    const wanted = takeUnits(query.trim(), LONGEST_QUERY);
    if (searching || wanted === '') return;
    const isCurrent = rounds.next();
    setOutcome(null);
    setSearching(true);
    // Turns a failure into an outcome, so the steps below serve both cases.
    const found = await ask(wanted).catch((error: unknown) => failureOf(error, literal));
    if (!isCurrent()) return;
    setOutcome(found);
    setSearching(false);
    const featureIds = found.rows.map(({ feature }) => feature.id);
    // Records only rows that answer the question. A failed recording is swallowed, as the result
    // is already on screen.
    if (token && featureIds.length > 0 && !found.makeshift) {
      api.recordFeatureEngagement(token, { event: 'search', featureIds }).catch(() => undefined);
    }
  }
  // Name matches show only while there is no outcome; an outcome with no rows stays empty.
  return { query, setQuery, searching, search, outcome, rows: outcome?.rows ?? literal };
}

/** The platform's matches, or why it would not look for any. */
function refusalOf(answer: unknown): SemanticFeatureMatch[] | string {
  // An answer without a safety record is read as matches. With one, it is a refusal, and its own
  // reply is used only for an unsafe request with text in it.
  if (!isRecord(answer) || !isRecord(answer.safety)) return parseFeatureSearchByokResult(answer);
  const reply = typeof answer.reply === 'string' ? takeUnits(answer.reply.trim(), LONGEST_QUERY) : '';
  return (answer.safety.type === 'unsafe_request' && reply) || '这段内容暂时不能用于功能搜索。';
}
