/*
 * Draws a card showing how review content is spread over interval stages. The outer component
 * picks one of three bodies from its props: the figures once insights exist, a retry button after
 * a failure, or a spinner. With insights, `Rhythm` turns the stages into a chart through
 * `buildReviewRhythmChart` and hands it to `Bars`, which draws one column per stage, while the
 * plain counts go in a row below. Nothing here fetches or keeps state, so a retry goes back to the
 * caller through `onRetry`.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, Icon, radius, spacing, useAppTheme } from '@/components/ui';
import type { ReviewInsights } from '@/contracts/reviewManagement';
import { buildReviewRhythmChart, type ReviewRhythmChart, RHYTHM_BAR_MAX_HEIGHT } from '@/learning/reviewRhythm';

/**
 * Loading has no flag of its own: it is the case where `insights` is null and `failed` is false.
 */
type ReviewRhythmCardProps = { insights: ReviewInsights | null; failed: boolean; onRetry(): void };

/** How far what is learned has come on the ladder of intervals. */
export function ReviewRhythmCard({ insights, failed, onRetry }: ReviewRhythmCardProps) {
  const { colors } = useAppTheme();
  // The order of the tests matters. Insights are checked first, so figures already at hand stay on
  // screen even when `failed` is true, and the retry button appears only when there is nothing to
  // show.
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Icon name="bar-chart-outline" size={22} color={colors.brand} />
        <View style={styles.fill}>
          <Text accessibilityRole="header" style={styles.title}>
            我的复习节奏
          </Text>
          <Text style={styles.hint}>四类内容会随每次自评自动移动</Text>
        </View>
        <View style={styles.auto}>
          <View style={styles.dot} />
          <Text style={styles.small}>自动更新</Text>
        </View>
      </View>
      {insights ? (
        <Rhythm insights={insights} />
      ) : failed ? (
        <Button label="统计暂时没有更新，点此重试" variant="secondary" icon="refresh" full onPress={onRetry} />
      ) : (
        <View style={styles.loading}>
          <ActivityIndicator size="small" color={colors.brand} />
          <Text style={styles.hint}>正在整理真实复习排期…</Text>
        </View>
      )}
    </Card>
  );
}

function Rhythm({ insights: { stages, today, totals, statuses } }: { insights: ReviewInsights }) {
  const { colors } = useAppTheme();
  // Worked out again on every render from `stages`, so the chart cannot lag behind the insights it
  // is drawn from.
  const chart = buildReviewRhythmChart(stages);
  // Value first, then label. The label doubles as the React key in the row below, so two figures
  // must not share one.
  const figures: [number, string][] = [
    [today.reviewed, '今日已复习'],
    [totals.reviews, '累计复习'],
    [statuses.mastered, '稳定掌握'],
  ];
  // An empty chart swaps the bars for a hint on how to get started, but the row of figures stays
  // and may show zeros. The struggling note compares with `> 0` and falls back to null, because a
  // bare `0 && …` would leave a number outside a `Text`, which React Native rejects.
  return (
    <>
      <View>
        <Text style={styles.strong}>当前内容走到哪一档</Text>
        <Text style={styles.hint}>数量会随自评前后移动</Text>
      </View>
      {chart.total > 0 ? (
        <Bars chart={chart} />
      ) : (
        <Text style={styles.empty}>完成错题、背单词、记忆卡或知识卡片自评后，这里会出现属于你的真实节奏。</Text>
      )}
      <View style={styles.figures}>
        {figures.map(([value, label]) => (
          <View key={label} style={styles.figure}>
            <Text style={styles.value}>{value}</Text>
            <Text style={styles.small}>{label}</Text>
          </View>
        ))}
      </View>
      {statuses.struggling > 0 ? (
        <View style={styles.note}>
          <Icon name="bulb-outline" size={18} color={colors.gold} />
          <Text style={[styles.hint, styles.fill]}>
            {statuses.struggling} 项反复没记住，适合拆小、补背景或换一种方式学。
          </Text>
        </View>
      ) : null}
      <Text style={styles.small}>图表来自真实排期，不使用固定“遗忘百分比”估算。</Text>
    </>
  );
}

/**
 * Each column is one accessible element with its own spoken label, so a screen reader reads it as
 * a unit instead of as separate count and stage texts. `stage` is the key and has to be unique
 * among the columns.
 */
function Bars({ chart: { columns, total } }: { chart: ReviewRhythmChart }) {
  useAppTheme();
  // A `barHeight` of 0 becomes 2, so an empty stage still shows a sliver at the foot of its track;
  // a height of 40 stays 40. Count and label ignore the system font scale and keep to one line,
  // since the columns share the width equally.
  return (
    <View accessibilityLabel={`当前共有 ${total} 项内容进入遗忘曲线`} style={styles.chart}>
      <View style={styles.columns}>
        {columns.map(({ stage, label, count, barHeight, longInterval, accessibilityLabel }) => (
          <View key={stage} accessible accessibilityLabel={accessibilityLabel} style={styles.column}>
            <Text numberOfLines={1} allowFontScaling={false} style={styles.count}>
              {count}
            </Text>
            <View style={styles.track}>
              <View style={[styles.bar, longInterval && styles.stable, { height: barHeight || 2 }]} />
            </View>
            <Text numberOfLines={1} allowFontScaling={false} style={styles.label}>
              {label}
            </Text>
          </View>
        ))}
      </View>
      <View style={styles.legend}>
        <View style={[styles.sign, styles.learning]} />
        <Text style={styles.small}>学习中</Text>
        <View style={[styles.sign, styles.stable]} />
        <Text style={styles.small}>间隔已拉到 15 天以上</Text>
      </View>
    </View>
  );
}

/**
 * `stable` is used by both the long-interval bars and their legend sign, so those colours move
 * together. The ordinary bar and the `learning` sign each name `brandSoft` themselves and must be
 * changed as a pair. `stable` comes after `bar` in the style array, which is what lets its
 * background win. `justifyContent: 'flex-end'` in `track` makes bars grow from the bottom.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.lg },
  fill: { flex: 1 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  small: { fontSize: 12, lineHeight: 17, color: colors.muted },
  auto: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: colors.success },
  loading: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, paddingVertical: spacing.lg },
  empty: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  chart: { gap: spacing.md },
  columns: { flexDirection: 'row', gap: 6 },
  column: { flex: 1, alignItems: 'center', gap: 4 },
  count: { fontSize: 13, fontWeight: '700', fontVariant: ['tabular-nums'], color: colors.ink },
  track: {
    alignSelf: 'stretch',
    height: RHYTHM_BAR_MAX_HEIGHT + 2,
    justifyContent: 'flex-end',
    borderRadius: radius.sm,
    overflow: 'hidden',
    backgroundColor: colors.brandTint,
  },
  bar: { borderRadius: radius.sm, backgroundColor: colors.brandSoft },
  stable: { backgroundColor: colors.brand },
  learning: { backgroundColor: colors.brandSoft },
  label: { fontSize: 11, color: colors.muted },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  sign: { width: 10, height: 10, borderRadius: 3, marginLeft: 6 },
  figures: { flexDirection: 'row' },
  figure: { flex: 1, alignItems: 'center' },
  value: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  note: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
}));
