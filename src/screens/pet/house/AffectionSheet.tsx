import { Text, View } from 'react-native';
import { AppBottomSheet, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { resolveAffectionDayProgress } from '@/pet/careCalendar';
import { currentAffectionTitle, nextAffectionTitle } from '@/pet/catalogPolicy';
import { SheetSection } from './SheetSection';
import type { House } from './useHouse';

const COUNTS_ONCE = '每天首次完成摸头、喂食、免费陪玩、打工，或其他标有默契奖励的活动，当天记 1 次。';
const COUNTS_NOT = '同一天重复互动，以及普通聊天、休息、购买或使用付费玩具，都不会再次计入。';

function todayHint({ countedToday, nextDayPoints }: { countedToday: boolean; nextDayPoints: number }): string {
  if (nextDayPoints > 0) {
    return countedToday
      ? `今天已经计入；下一个有效活跃日可得 +${nextDayPoints} 点。`
      : `今天完成一次有效互动，可得 +${nextDayPoints} 点。`;
  }
  return `${countedToday ? '今天已经计入；' : ''}本周积分已拿满，下周一重新开始。`;
}

type Props = { visible: boolean; house: House; onClose(): void };

/** How close the two are, what this week has added, and what counts. */
export function AffectionSheet({ visible, house: { pet, catalog }, onClose }: Props) {
  useAppTheme();
  const { affection = 0 } = pet;
  const current = currentAffectionTitle(catalog, affection);
  const next = nextAffectionTitle(catalog, affection);
  const most = catalog.policy?.maxAffection;
  const week = resolveAffectionDayProgress({
    activeDays: pet.affectionActiveDays,
    weekDays: pet.affectionWeekDays,
    weekStart: pet.affectionWeekStart,
    activityDate: pet.affectionActivityDate,
    weeklyDayPoints: catalog.policy?.affectionWeeklyDayPoints,
  });
  return (
    <AppBottomSheet
      visible={visible}
      title="默契度"
      subtitle="记录你和珀珀持续相处的进度，达到阶段后会解锁新的默契称号。"
      spoken={{ close: '关闭默契度说明', backdrop: '关闭默契度说明' }}
      onClose={onClose}
      contentStyle={styles.content}
    >
      <View style={styles.summary}>
        <View style={styles.now}>
          <Text style={styles.label}>当前默契</Text>
          <Text style={styles.title}>
            {current ? [current.icon, current.title].filter(Boolean).join(' ') : '默契进度已同步'}
          </Text>
          <Text style={styles.label}>
            {next ? `再得 ${next.minAffection - affection} 点，解锁「${next.title}」` : '已达到当前最高默契称号'}
          </Text>
        </View>
        <Text style={styles.value}>
          {affection}
          {most ? <Text style={styles.most}>{`/${most}`}</Text> : null}
        </Text>
      </View>
      <SheetSection
        title="本周进度"
        text={`已计 ${week.weekDays}/${week.weeklyDayPoints.length} 天 · 已得 ${week.weekPointsEarned} 点\n${todayHint(week)}`}
      />
      <SheetSection title="怎么增加" text={`${week.ruleText}\n${COUNTS_ONCE}`} />
      <SheetSection title="这些不会重复加点" text={COUNTS_NOT} plain />
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  content: { gap: spacing.md },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.brandTint,
  },
  now: { flex: 1, gap: 4 },
  label: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  value: { fontSize: 30, fontWeight: font.w_bold, color: colors.brandDark },
  most: { fontSize: font.small, fontWeight: font.w_medium, color: colors.inkSoft },
}));
