/*
 * Draws what the user sees when a review batch ends, and the page for a day with nothing due.
 * `ReviewSummary` derives its wording and buttons from the batch summary, mainly from whether the
 * remaining count is null, zero or positive and whether completion was confirmed. `isCleared` is
 * the shared test behind the title, the text and the share button, so these agree on when the day
 * counts as done. Both pages show their counts through `Tiles` and leave every action to
 * callbacks.
 */
import { ScrollView, Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, HEADER_CONTENT_INSET, spacing, useAppTheme } from '@/components/ui';
import type { MemoryReviewStats } from '@/contracts/memoryReview';
import type { MemoryReviewBatchSummary } from './useMemoryReview';

/**
 * Takes both a count of exactly 0 and a confirmation. A null count fails the strict comparison, so
 * an unknown remainder never passes as finished; 0 without confirmation fails as well.
 */
export const isCleared = ({ remainingDue, completionConfirmed }: MemoryReviewBatchSummary) =>
  remainingDue === 0 && completionConfirmed;

type ReviewSummaryProps = {
  summary: MemoryReviewBatchSummary;
  /**
   * Disables the next-batch and recheck buttons together and puts both in their loading look;
   * sharing, looking back and leaving stay usable.
   */
  busy: boolean;
  /**
   * Kept apart from `busy`, so making the share card blocks only the share button.
   */
  sharing: boolean;
  onNextBatch(): void;
  onRecheck(): void;
  onShare(): void;
  onLookBack(): void;
  onBack(): void;
};

function textOf(summary: MemoryReviewBatchSummary) {
  // Null has to be handled before the count goes into a sentence, because it means the remainder
  // could not be determined, not that nothing is left.
  if (summary.remainingDue === null) {
    return '本轮记录已经保存，但暂时没能确认剩余数量。重新检查后再决定是否继续。';
  }
  if (!isCleared(summary)) {
    return `还有 ${summary.remainingDue} 道已经到期。可以继续下一组，也可以今天先到这里，之后再回来。`;
  }
  // Reached only for a cleared batch, so a reward is not mentioned while the count is open. The
  // amounts are fixed text and are not read from the summary.
  const reward = summary.rewarded ? ' 完成奖励已发放（+10金币 +10经验 +1默契度）。' : '';
  return `每道题都已按你的真实掌握情况安排下一次出现时间。${reward}`;
}

/**
 * `...on` gathers the remaining props, the callbacks, which is why the handlers below read as
 * `on.onShare` and so on.
 */
export function ReviewSummary({ summary, busy, sharing, ...on }: ReviewSummaryProps) {
  useAppTheme();
  const { reviewed, remainingDue, completionConfirmed } = summary;
  const cleared = isCleared(summary);
  // Null counts as 0 here, so an unknown remainder offers no next batch. With 5 left and no
  // confirmation, both next batch and recheck appear, recheck as the secondary. With null, recheck
  // stands alone as the primary. With 0 left and confirmed, neither appears, and sharing is
  // offered if `reviewed` is above 0.
  const goesOn = (remainingDue ?? 0) > 0;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Card style={styles.card}>
        <Text style={styles.sign}>{cleared ? '🌱' : '✅'}</Text>
        <Text accessibilityRole="header" style={styles.title}>
          {cleared ? '今天到期的复习已全部完成' : `本轮 ${reviewed} 道完成`}
        </Text>
        <Text style={styles.text}>{textOf(summary)}</Text>
        {remainingDue === null ? null : (
          <Tiles
            tiles={[
              ['本轮完成', reviewed],
              ['仍待复习', remainingDue],
            ]}
          />
        )}
        {goesOn ? (
          <Button label="继续下一组（最多 20 道）" full disabled={busy} loading={busy} onPress={on.onNextBatch} />
        ) : null}
        {remainingDue === null || !completionConfirmed ? (
          <Button
            label="重新检查剩余题目"
            full
            variant={goesOn ? 'secondary' : 'primary'}
            disabled={busy}
            loading={busy}
            onPress={on.onRecheck}
          />
        ) : null}
        {cleared && reviewed > 0 ? (
          <Button
            label={sharing ? '正在生成分享卡…' : '分享今天的复习里程碑'}
            full
            variant="secondary"
            icon="share-social-outline"
            disabled={sharing}
            onPress={on.onShare}
          />
        ) : null}
        <View style={styles.row}>
          <Button label="回看上一题" variant="ghost" style={styles.half} onPress={on.onLookBack} />
          <Button label={cleared ? '返回' : '今天先到这里'} variant="ghost" style={styles.half} onPress={on.onBack} />
        </View>
      </Card>
    </ScrollView>
  );
}

/**
 * With `stats` null the page still renders in full, only without its four tiles.
 */
type NothingDueProps = { stats: MemoryReviewStats | null; onBack(): void; onManage(): void };

export function NothingDue({ stats, onBack, onManage }: NothingDueProps) {
  useAppTheme();
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Text style={styles.sign}>🌱</Text>
      <Text accessibilityRole="header" style={styles.title}>
        今天没有到期的复习
      </Text>
      <Text style={styles.text}>功能仍在运行：做错的题会自动进入复习队列，并按你的每次自评安排下次出现时间。</Text>
      {stats ? (
        <Tiles
          tiles={[
            ['错题总数', stats.total],
            ['已掌握', stats.mastered],
            ['反复错', stats.repeatedWrong],
            ['今日待复习', stats.todayDue],
          ]}
        />
      ) : null}
      <Button label="返回" full onPress={onBack} />
      <Button label="管理已移出与最近删除" full variant="ghost" icon="archive-outline" onPress={onManage} />
    </ScrollView>
  );
}

/**
 * The label is the key, so labels within one call must differ. Every tile has `flex: 1`, so two
 * tiles take half the row each and four take a quarter, less the gaps.
 */
function Tiles({ tiles }: { tiles: readonly [string, number][] }) {
  useAppTheme();
  return (
    <View style={styles.row}>
      {tiles.map(([label, count]) => (
        <View key={label} style={styles.tile}>
          <Text style={styles.count}>{count}</Text>
          <Text style={styles.label}>{label}</Text>
        </View>
      ))}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  page: {
    flexGrow: 1,
    justifyContent: 'center',
    gap: spacing.md,
    width: '100%',
    maxWidth: 520,
    alignSelf: 'center',
    paddingTop: HEADER_CONTENT_INSET,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.xxxl,
  },
  card: { gap: spacing.md },
  sign: { fontSize: 44, lineHeight: 54, textAlign: 'center' },
  title: { fontSize: font.h2, fontWeight: font.w_bold, textAlign: 'center', color: colors.ink },
  text: { fontSize: font.body, lineHeight: 24, textAlign: 'center', color: colors.inkSoft },
  row: { flexDirection: 'row', gap: spacing.sm },
  half: { flex: 1 },
  tile: {
    flex: 1,
    alignItems: 'center',
    paddingVertical: spacing.md,
    borderRadius: 14,
    backgroundColor: colors.brandTint,
  },
  count: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  label: { fontSize: 12, color: colors.muted },
}));
