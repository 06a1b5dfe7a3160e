/*
 * Runs the review of wrong questions that are due. The state lives in `useMemoryReview`, and the
 * single object it returns is passed on to the card and to the actions for archiving or deleting.
 * `content` picks one of four pages from it: loading or failure, the summary, nothing due, or the
 * current question. The guide and the sheet for removed items lie beside that content and can open
 * over any of these pages.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { api } from '@/api';
import { LifecycleSheet } from '@/components/LifecycleSheet';
import { useShareMilestone } from '@/components/shareMilestone';
import { DataState, GlassHeaderScreen, RoundButton, useAppDialog } from '@/components/ui';
import { MemoryCurveGuide } from './MemoryCurveGuide';
import { ReviewCard } from './ReviewCard';
import { NothingDue, ReviewSummary } from './ReviewSummary';
import { useDueCardActions } from './useDueCardActions';
import { useMemoryReview } from './useMemoryReview';

/**
 * `value` is the state the sheet asks the server for, and `as const` keeps it a literal type. The
 * two `remove` texts differ in weight: the first removal can be undone for 30 days, the second
 * cannot be undone.
 */
const LIFECYCLE_TABS = [
  {
    value: 'archived',
    label: '已移出复习',
    hint: '移出后不再进入遗忘曲线、计划或提醒；公共题目不会被删除。',
    remove: { title: '移到最近删除', message: '30 天内可以恢复。', confirmLabel: '删除' },
  },
  {
    value: 'recently_deleted',
    label: '最近删除',
    hint: '只清理你的错题与复习关系，保留 30 天可恢复；历史学习事实不会被改写。',
    remove: {
      title: '永久删除个人记录',
      message: '会清除个人错题与复习进度，但不会删除公共题库原题。此操作不可撤销。',
      confirmLabel: '永久删除',
    },
  },
] as const;

/** The wrong questions whose time has come, each answered once more. */
export function MemoryReviewScreen() {
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const review = useMemoryReview(dialog);
  const { openDueCardActions, explainAndArchive } = useDueCardActions(review, dialog);
  const { share, sharing } = useShareMilestone(dialog, '请检查网络后再试一次。');
  // One value for both overlays, so the guide and the sheet cannot be open at the same time.
  const [open, setOpen] = useState<'guide' | 'lifecycle' | null>(null);
  const { loading, error, load, batch, current, stats, summary, summaryShown, busy } = review;

  // The order of the tests matters. Loading and errors come first, so that an empty batch is not
  // taken for a day without reviews. The summary comes before the question, because a current
  // question can still exist when the round is finished.
  function content() {
    // `data` is always null here: DataState is used for its waiting and failure views, with `load`
    // as the retry.
    if (loading || error) {
      return (
        <View style={styles.centred}>
          <DataState
            page={{ data: null, error, reload: load }}
            loading="正在取今天到期的题目…"
            failed="今天的复习没有加载出来"
          />
        </View>
      );
    }
    // Both are needed: `summary` says that the round has one, `summaryShown` whether it is being
    // looked at. Looking back hides it without losing it.
    if (summary && summaryShown) {
      return (
        <ReviewSummary
          summary={summary}
          busy={busy}
          sharing={sharing !== null}
          onNextBatch={review.startNextBatch}
          onRecheck={review.recheck}
          onShare={() =>
            void share({
              template: 'metric',
              sourceId: 'memory-review-due-cleared',
              title: '完成今日到期复习',
              subtitle: '每道题都按真实掌握情况安排好了下一次出现时间。',
              achievedAt: Date.now(),
              icon: '🔁',
              value: summary.reviewed,
              unit: '道',
            })
          }
          onLookBack={() => {
            // Goes to the last question, so with 5 items to index 4, and then hides the summary,
            // which lets `content` reach the card. React applies both changes in one render.
            review.turnTo(batch.items.length - 1);
            review.showSummary(false);
          }}
          onBack={navigation.goBack}
        />
      );
    }
    // Reached only after loading has ended without an error, so no current question really means
    // that none is waiting.
    if (!current) {
      return <NothingDue stats={stats} onBack={navigation.goBack} onManage={() => setOpen('lifecycle')} />;
    }
    return (
      <ReviewCard
        review={review}
        item={current}
        onOpenGuide={() => setOpen('guide')}
        onOpenActions={openDueCardActions}
        onArchive={explainAndArchive}
      />
    );
  }

  return (
    <GlassHeaderScreen
      title="遗忘曲线复习"
      onBack={navigation.goBack}
      right={
        <View style={styles.buttons}>
          <RoundButton icon="archive-outline" label="管理移出的复习" onPress={() => setOpen('lifecycle')} />
          <RoundButton
            icon="information-circle-outline"
            label="查看遗忘曲线功能说明"
            onPress={() => setOpen('guide')}
          />
        </View>
      }
    >
      {content()}
      <MemoryCurveGuide visible={open === 'guide'} onClose={() => setOpen(null)} />
      <LifecycleSheet
        visible={open === 'lifecycle'}
        title="管理个人复习内容"
        tabs={LIFECYCLE_TABS}
        ask={async (token, state) => {
          // A reply without `items` counts as an empty list. The rows are then renamed to the
          // general fields of the sheet, with the subject above the question.
          const { items = [] } = await api.getReviewLifecycle(token, state);
          return items.map(({ id, subject, question }) => ({ id, eyebrow: subject, title: question }));
        }}
        restore={api.restoreReview}
        trash={api.trashReview}
        purge={api.purgeReview}
        unchanged="这条记录没有改动，请检查网络后重试。"
        dialog={dialog}
        onClose={() => setOpen(null)}
        onChanged={load}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * A plain object is enough, as no theme colour is used here.
 */
const styles = { centred: { flex: 1, justifyContent: 'center' }, buttons: { flexDirection: 'row', gap: 4 } } as const;
