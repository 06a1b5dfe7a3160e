import { Text, View, type ViewStyle } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { CycleCalendarEstimate, CyclePhase } from '@/wellbeing/cycle';

const PHASES: Record<CyclePhase, string> = {
  period: '估算经期阶段',
  follicular: '经后阶段',
  fertile: '可能受孕窗口',
  ovulation: '估算排卵日附近',
  luteal: '经前阶段',
};

function shortDate(day: string): string {
  const [, month, date] = day.split('-').map(Number);
  return `${month}月${date}日`;
}

/** Where the user stands in the cycle by the calendar, and that this is all it is. */
export function CycleEstimateCard({ estimate }: { estimate: CycleCalendarEstimate }) {
  const { colors } = useAppTheme();
  return (
    <View role="group" aria-label="周期日历估算图" style={styles.card}>
      <View style={styles.line}>
        <Icon name="analytics-outline" size={iconSize.md} color={colors.brand} />
        <Text style={styles.title}>周期估算图</Text>
        <Text style={styles.badge}>按日期更新</Text>
      </View>
      <View style={styles.line}>
        <View style={styles.fill}>
          <Text style={styles.small}>{`今天 · 周期第 ${estimate.cycleDay} 天`}</Text>
          <Text style={styles.phase}>{PHASES[estimate.phase]}</Text>
        </View>
        <Text style={styles.small}>{`距下次估算经期 ${estimate.daysUntilNextPeriod} 天`}</Text>
      </View>
      <Timeline estimate={estimate} />
      <View style={styles.legend}>
        <Legend color={colors.danger} label="估算经期" />
        <Legend color={colors.success} label="可能受孕窗口" />
        <Legend color={colors.gold} label="估算排卵日" />
      </View>
      <View style={styles.figures}>
        <Figure label="下次估算经期" value={shortDate(estimate.nextPeriodStart)} />
        <Figure label="估算排卵日" value={shortDate(estimate.estimatedOvulationDate)} />
        <Figure
          wide
          label="可能受孕窗口"
          value={`${shortDate(estimate.fertileWindowStart)}—${shortDate(estimate.fertileWindowEnd)}`}
        />
      </View>
      <RangeNotice estimate={estimate} />
      <Text style={styles.fine}>
        这是根据你填写的平均周期生成的日历估算，不是排卵监测，不能用于避孕、确认怀孕、备孕结论或疾病判断。
      </Text>
    </View>
  );
}

function Timeline({ estimate }: { estimate: CycleCalendarEstimate }) {
  const { colors } = useAppTheme();
  const { cycleLengthDays: length, fertileWindowStartDay, fertileWindowEndDay } = estimate;
  const share = (days: number) => `${Math.min(100, Math.max(0, (days / length) * 100))}%` as const;
  const span = (first: number, last: number, backgroundColor: string): ViewStyle => ({
    left: share(first - 1),
    width: share(last - first + 1),
    backgroundColor,
  });
  const centre = (day: number) => ({ left: share(day - 0.5) });
  const luteal = Math.min(length, fertileWindowEndDay + 1);
  return (
    <View>
      <View style={styles.bar}>
        <View style={[styles.layer, span(1, estimate.periodLengthDays, colors.dangerTint)]} />
        <View style={[styles.layer, span(fertileWindowStartDay, fertileWindowEndDay, colors.successTint)]} />
        <View style={[styles.layer, span(luteal, length, colors.violetTint)]} />
        <View style={[styles.ovulation, centre(estimate.estimatedOvulationDay)]} />
        <View style={[styles.today, centre(estimate.cycleDay)]} />
      </View>
      <View style={styles.ends}>
        <Text style={styles.fine}>第 1 天</Text>
        <Text style={styles.fine}>{`第 ${length} 天`}</Text>
      </View>
    </View>
  );
}

function Legend({ color, label }: { color: string; label: string }) {
  useAppTheme();
  return (
    <View style={styles.legendItem}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text style={styles.small}>{label}</Text>
    </View>
  );
}

function Figure({ label, value, wide = false }: { label: string; value: string; wide?: boolean }) {
  useAppTheme();
  return (
    <View style={[styles.figure, wide && styles.wide]}>
      <Text style={styles.fine}>{label}</Text>
      <Text style={styles.value}>{value}</Text>
    </View>
  );
}

function RangeNotice({ estimate }: { estimate: CycleCalendarEstimate }) {
  const { colors } = useAppTheme();
  if (!estimate.withinTypicalAdultRange) {
    return (
      <View style={styles.warning}>
        <Icon name="alert-circle-outline" size={iconSize.md} color={colors.warning} />
        <Text style={[styles.warningText, styles.fill]}>
          当前平均周期超出成人常见的 21–35 天范围，日历估算误差可能更大；如果反复如此，可以咨询妇科医生。
        </Text>
      </View>
    );
  }
  if (estimate.withinStandardDaysRange) return null;
  return <Text style={styles.warningText}>平均周期不在 26–32 天范围内时，单靠日历推算的误差通常更大。</Text>;
}

const styles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  fill: { flex: 1 },
  title: { flex: 1, fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.ink },
  badge: {
    paddingHorizontal: spacing.sm,
    paddingVertical: 3,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
    fontSize: font.tiny,
    color: colors.brandDark,
    overflow: 'hidden',
  },
  small: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  phase: { fontSize: font.h2, lineHeight: 26, fontWeight: font.w_bold, color: colors.ink },
  // In some themes a tint is the card's own colour.
  bar: {
    height: 18,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
    backgroundColor: colors.infoTint,
    overflow: 'hidden',
  },
  layer: { position: 'absolute', top: 0, bottom: 0 },
  ovulation: {
    position: 'absolute',
    top: 2,
    bottom: 2,
    width: 3,
    marginLeft: -1.5,
    borderRadius: 2,
    backgroundColor: colors.gold,
  },
  today: { position: 'absolute', top: 0, bottom: 0, width: 2, marginLeft: -1, backgroundColor: colors.ink },
  ends: { flexDirection: 'row', justifyContent: 'space-between', marginTop: spacing.xs },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.md, rowGap: spacing.xs },
  legendItem: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  figure: {
    flexGrow: 1,
    flexBasis: '40%',
    gap: 2,
    padding: spacing.sm,
    borderRadius: radius.sm,
    backgroundColor: colors.surface,
  },
  wide: { flexBasis: '100%' },
  value: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  fine: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  warning: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.sm,
    borderRadius: radius.sm,
    backgroundColor: colors.warningTint,
  },
  warningText: { fontSize: font.small, lineHeight: 19, color: colors.warning },
}));
