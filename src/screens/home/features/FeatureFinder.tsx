/*
 * Offers a search field for features that doubles as a shortcut while it is empty. With no text, a
 * suggestion shows as the placeholder and submitting opens it; with text, useFeatureSearch
 * supplies rows and submitting runs the search. The suggestions mix recently introduced features
 * with trending ones fetched for the session, and they rotate only while the field is idle and the
 * screen is really in view.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  radius,
  SearchField,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { isRecord } from '@/core/text';
import { type FeatureRegistryEntry, recentlyIntroducedFeatures } from '@/features/registry';
import {
  buildFeatureFinderIdleSuggestions,
  type FeatureFinderResult,
  featureFinderIdlePlaceholder,
} from '@/features/search';
import { useReducedMotion } from '@/native/motion';
import { useAppState } from '@/native/useAppState';
import { useAuth } from '@/session/authContext';
import { FinderFrame, finderRow } from './FinderFrame';
import { LONGEST_QUERY, useFeatureSearch } from './useFeatureSearch';

const FEATURE_FINDER_SUGGESTION_ROTATION_MS = 8_000;
const NEWEST = 6;

export type FeatureFinderProps = {
  skinId: string | null;
  features: readonly FeatureRegistryEntry[];
  onOpenFeature(feature: FeatureRegistryEntry): void;
  onOpenFeatureCenter(): void;
};

/** Leads to what one wants to do, said in one's own words. */
export function FeatureFinder({ skinId, features, onOpenFeature, onOpenFeatureCenter }: FeatureFinderProps) {
  const { colors } = useAppTheme();
  const { query, setQuery, searching, search, outcome, rows } = useFeatureSearch(features);
  const [typing, setTyping] = useState(false);
  // Spaces alone count as empty, so they neither open the results nor start a search.
  const idle = query.trim() === '';
  // Rotation pauses on focus and while text is present, so the suggestion doesn't change under
  // somebody about to submit it.
  const { suggestion, next } = useSuggestion(features, idle && !typing);

  // Serves the button and the keyboard alike. The check for a missing suggestion is needed here
  // too, since the keyboard can submit while the button is disabled. Moving on after opening means
  // that the next submit leads to another suggestion, if there is more than one.
  function submit() {
    if (!idle) return void search();
    if (!suggestion) return;
    onOpenFeature(suggestion.feature);
    next();
  }
  return (
    <FinderFrame skinId={skinId}>
      <View style={finderRow}>
        <View style={styles.fill}>
          <SearchField
            value={query}
            onChangeText={setQuery}
            maxLength={LONGEST_QUERY}
            placeholder={featureFinderIdlePlaceholder(suggestion)}
            accessibilityLabel="问珀珀找功能"
            clearLabel="清空功能搜索"
            onFocus={() => setTyping(true)}
            onBlur={() => setTyping(false)}
            onSubmitEditing={submit}
          />
        </View>
        <Button
          label={idle ? '直达' : '搜索'}
          accessibilityLabel={idle && suggestion ? `打开推荐功能${suggestion.feature.name}` : '搜索功能'}
          loading={searching}
          disabled={idle && !suggestion}
          style={styles.button}
          onPress={submit}
        />
      </View>
      {idle ? null : (
        <View style={styles.results}>
          <Text accessibilityLiveRegion="polite" style={styles.text}>
            {headingOf(searching, outcome !== null, rows.length)}
          </Text>
          {searching ? (
            <View style={styles.line}>
              <ActivityIndicator color={colors.brand} />
              <Text style={styles.text}>只会从已有功能里选择，不会编造入口</Text>
            </View>
          ) : null}
          {rows.map((row) => (
            <Result key={row.feature.id} row={row} onPress={() => onOpenFeature(row.feature)} />
          ))}
          {!searching && !outcome && rows.length === 0 ? (
            <Text style={styles.text}>点“搜索”，让珀珀从现有功能中理解整句话。</Text>
          ) : null}
          {outcome?.message ? <Text style={styles.text}>{outcome.message}</Text> : null}
          {outcome && rows.length === 0 ? (
            <TextLink label="没找到？去功能中心逛逛" onPress={onOpenFeatureCenter} />
          ) : null}
        </View>
      )}
    </FinderFrame>
  );
}

/**
 * The order matters: a running search hides the count of earlier rows. Rows found before any
 * submit are announced as instant matches, while 3 rows after one read “为你找到 3 个功能”.
 */
function headingOf(searching: boolean, submitted: boolean, count: number): string {
  if (searching) return '正在理解你的描述';
  if (submitted) return count > 0 ? `为你找到 ${count} 个功能` : '这次没有找到合适功能';
  return count > 0 ? '现有入口即时匹配 · 搜索可理解整句话' : '没有直接命中';
}

function Result({ row: { feature, reason }, onPress }: { row: FeatureFinderResult; onPress(): void }) {
  const { colors } = useAppTheme();
  const { name, description, icon, color, tint } = feature;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`打开${name}，${description}`}
      onPress={onPress}
      style={({ pressed }) => [styles.result, pressed && { backgroundColor: tint }]}
    >
      <View style={[styles.well, { backgroundColor: tint }]}>
        <Icon name={icon as IconName} size={20} color={color} />
      </View>
      <View style={styles.fill}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={2} style={styles.text}>
          {description}
        </Text>
        {reason ? (
          <View style={styles.reason}>
            <Icon name="sparkles-outline" size={14} color={color} />
            <Text numberOfLines={2} style={[styles.text, styles.fill]}>
              {reason}
            </Text>
          </View>
        ) : null}
      </View>
      <Icon name="chevron-forward" size={18} color={colors.muted} />
    </Pressable>
  );
}

/** What others open and what is new, one after the other while nobody types. */
function useSuggestion(features: readonly FeatureRegistryEntry[], rotating: boolean) {
  const { token } = useAuth();
  const focused = useIsFocused();
  const inFront = useAppState() === 'active';
  const still = useReducedMotion(false);
  // Drawn once per mount and kept in state; a new number on each render would rebuild the memoised
  // suggestions every time.
  const [seed] = useState(() => Math.floor(Math.random() * 2_147_483_647));
  const [trendingIds, setTrendingIds] = useState<readonly string[]>([]);
  // Only ever grows; it is brought into range where the suggestion is read.
  const [index, setIndex] = useState(0);

  // Clears the ids at once when the token changes, so trends fetched for one session don't stay on
  // in the next. A failed request is ignored and leaves the list empty, and the suggestions then
  // rest on the new features alone.
  useEffect(() => {
    let current = true;
    setTrendingIds([]);
    if (token) {
      api.getTrendingFeatures(token).then(
        (answer) => current && setTrendingIds(trendingIdsIn(answer)),
        () => undefined,
      );
    }
    // An answer that arrives after the token changed or the component went away is dropped through
    // this flag.
    return () => {
      current = false;
    };
  }, [token]);

  // Keeps the order of the trending ids and skips those not among the given features: a, x, b
  // without a feature x becomes a, b.
  const suggestions = useMemo(() => {
    const trending = trendingIds.flatMap((id) => features.find((feature) => feature.id === id) ?? []);
    return buildFeatureFinderIdleSuggestions(recentlyIntroducedFeatures(features, NEWEST), trending, seed);
  }, [features, trendingIds, seed]);
  // All of these must hold, including no wish for reduced motion. A single suggestion would only
  // replace itself, so no timer runs for it.
  const moves = rotating && focused && inFront && !still && suggestions.length > 1;
  // Depends on the combined flag alone, so ordinary renders don't restart the interval. After a
  // pause a full interval passes before the next change; moving on by hand leaves the timer
  // running as it was.
  useEffect(() => {
    if (!moves) return;
    const timer = setInterval(() => setIndex((shown) => shown + 1), FEATURE_FINDER_SUGGESTION_ROTATION_MS);
    return () => clearInterval(timer);
  }, [moves]);
  // With 5 suggestions an index of 7 shows the one at 2. With none, the remainder is NaN and the
  // suggestion undefined, which is what the callers check for.
  return { suggestion: suggestions[index % suggestions.length], next: () => setIndex((shown) => shown + 1) };
}

/**
 * The answer is treated as unknown data. An unexpected shape gives an empty list, and a single bad
 * item is left out without losing the others: featureId values 'a' and 3 give only 'a'.
 */
function trendingIdsIn(answer: unknown): string[] {
  const items = isRecord(answer) && Array.isArray(answer.items) ? answer.items : [];
  return items.flatMap((item) => (isRecord(item) && typeof item.featureId === 'string' ? item.featureId : []));
}

const styles = createThemedStyles((colors) => ({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  fill: { flex: 1, minWidth: 0 },
  button: { alignSelf: 'center' },
  results: { gap: spacing.sm },
  text: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  result: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 60,
    padding: spacing.sm,
    borderRadius: radius.md,
  },
  well: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  reason: { flexDirection: 'row', gap: 4, paddingTop: 2 },
}));
