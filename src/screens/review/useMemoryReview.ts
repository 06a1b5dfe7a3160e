/*
 * Runs today's review as a batch of questions with an index. Grading, changing the status and
 * deleting all go through `settle`, which waits for the server before `resolve` records the answer
 * and moves on. After the last question `finishBatch` reports the batch and builds the summary,
 * from which the next batch can start. Each batch has its own `round` object, and a reply that
 * belongs to an earlier one changes nothing here.
 */
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AppDialogApi } from '@/components/ui';
import type { MemoryReviewItem, MemoryReviewStats } from '@/contracts/memoryReview';
import type { RecallAssessment } from '@/contracts/recall';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import {
  answered,
  formatNextReview,
  isDone,
  type MemoryReviewCardResponse,
  type MemoryReviewResolution,
  newBatch,
  responseOf,
  withoutItem,
} from '@/memoryReview/batch';
import { useAuth } from '@/session/authContext';

export type MemoryReviewBatchSummary = {
  reviewed: number;
  /** Null when nobody could say. */
  remainingDue: number | null;
  /** Already here for the next batch. */
  nextCards: readonly MemoryReviewItem[];
  /**
   * Needs both a remaining count of zero and the server's word.
   */
  rewarded: boolean;
  /** Nothing stands between today's review and its end. */
  completionConfirmed: boolean;
};

/**
 * Null stays null and the count never drops below zero: 5 becomes 4, 0 stays 0.
 */
const lowered = (stats: MemoryReviewStats | null) => stats && { ...stats, todayDue: Math.max(0, stats.todayDue - 1) };

/**
 * Lets only finite numbers through: 3 stays 3, while the text '3', NaN and a missing value become
 * null.
 */
const counted = (value: unknown): number | null => (typeof value === 'number' && Number.isFinite(value) ? value : null);

/** Today's wrong questions, batch by batch. One that is graded leaves it; the next comes by itself. */
export function useMemoryReview({ showNotice }: AppDialogApi) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  const loads = useGeneration(token);
  const [phase, setPhase] = useState<{ loading: boolean; error: string | null }>({ loading: true, error: null });
  const [batch, setBatch] = useState(newBatch());
  const [stats, setStats] = useState<MemoryReviewStats | null>(null);
  const [summary, setSummary] = useState<MemoryReviewBatchSummary | null>(null);
  // Kept apart from the summary, so that hiding it doesn't lose its contents.
  const [summaryShown, setSummaryShown] = useState(false);
  const [scheduleText, setScheduleText] = useState('');
  /** Another batch has begun: what was sent for the old one no longer moves anything. */
  const round = useRef({});
  // Undefined when the index has no item, as with an empty queue, so users of it must check.
  const current: MemoryReviewItem | undefined = batch.items[batch.index];

  // Resets everything that belongs to a batch in one go. The new object in `round` comes with it:
  // comparing by identity is how pending replies notice the change.
  function begin(items: readonly MemoryReviewItem[] | undefined, newStats: MemoryReviewStats | undefined) {
    round.current = {};
    setBatch(newBatch(items));
    setStats(newStats ?? null);
    setSummary(null);
    setSummaryShown(false);
    setScheduleText('');
  }

  const load = useStableCallback(async () => {
    if (!token) return;
    // Each load takes a new turn, and both outcomes below ask whether it still counts before they
    // touch the state.
    const isCurrent = loads.next();
    setPhase({ loading: true, error: null });
    try {
      const { queue, stats: newStats } = await api.getReviewToday(token);
      if (!isCurrent()) return;
      begin(queue, newStats);
      setPhase({ loading: false, error: null });
    } catch (error) {
      const message = userFacingErrorMessage(error, '请检查网络后再试一次。');
      if (isCurrent()) setPhase({ loading: false, error: message });
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another account has other questions
  useEffect(() => {
    void load();
  }, [load, token]);

  /** Tells the server that a batch is through, and asks what is left of the day. */
  async function finishBatch(reviewed: number) {
    if (!token) return;
    // Taken before the first await; read later, it would always match.
    const mine = round.current;
    // Completion is sent first so that the second request sees its effect. Each failure becomes
    // null by itself, so one reply is enough for a useful summary.
    const completion = await api.completeReview(token).catch(() => null);
    const rest = await api.getReviewToday(token).catch(() => null);
    if (mine !== round.current) return;
    // The fresh queue has precedence. If it reports 4 due, the result is 4; if only the completion
    // answered and says 2, it is 2; if both failed, it is null, meaning unknown.
    const remainingDue = rest ? (counted(rest.stats?.todayDue) ?? 0) : counted(completion?.remainingDue);
    if (rest) setStats(rest.stats ?? null);
    setSummary({
      reviewed,
      remainingDue,
      nextCards: rest?.queue ?? [],
      rewarded: remainingDue === 0 && completion?.rewarded === true,
      completionConfirmed: completion?.completed === true || (rest !== null && (remainingDue ?? 0) > 0),
    });
    setSummaryShown(true);
  }

  async function resolve(item: MemoryReviewItem, resolution: MemoryReviewResolution, text: string) {
    const next = answered(batch, item.id, { resolution, scheduleText: text, revealed: true });
    // Someone may turn back and grade a question again; it has already been taken off the day's
    // count and must not be taken off twice.
    const again = responseOf(batch, item).resolution !== undefined;
    setScheduleText(text);
    if (!again) setStats(lowered);
    // Decided by position. In a batch of 3, index 0 moves to 1, while index 2 stays where it is
    // and the batch is finished with 3 reviewed.
    const isLast = batch.index === batch.items.length - 1;
    setBatch(isLast ? next : { ...next, index: batch.index + 1 });
    if (isLast) await finishBatch(batch.items.length);
  }

  /** Sends what becomes of the present question; only once it is saved does the next one come. */
  function settle(
    send: (token: string, item: MemoryReviewItem) => Promise<[MemoryReviewResolution, string]>,
    failed: { title: string; message: string },
  ) {
    return run(async () => {
      if (!token || !current) return;
      const mine = round.current;
      let settled: [MemoryReviewResolution, string];
      try {
        settled = await send(token, current);
      } catch {
        // A failure from an earlier batch is kept quiet, since its question is no longer on the
        // screen.
        if (mine === round.current) showNotice({ ...failed, tone: 'danger' });
        return;
      }
      // The server has saved the answer by now; if the batch has changed, only the local step is
      // left out.
      if (mine === round.current) await resolve(current, ...settled);
    });
  }

  const assess = (assessment: RecallAssessment) =>
    settle(
      async (own, { id }) => {
        const { nextReviewAt, status } = await api.assessReview(own, id, assessment);
        return [assessment, formatNextReview(nextReviewAt, status)];
      },
      { title: '保存失败', message: '这次自评没有保存，因此没有进入下一题。请检查网络后重试。' },
    );

  const setStatus = (status: 'mastered' | 'archived') =>
    settle(
      async (own, { id }) => {
        await api.setReviewStatus(own, id, status);
        return [status, status === 'mastered' ? formatNextReview(0, status) : '已移出你的个人复习队列'];
      },
      { title: '保存失败', message: '状态没有更新，因此没有进入下一题。请检查网络后重试。' },
    );

  // The text returned with the resolution becomes the schedule text, as it does for a grade.
  const trash = () =>
    settle(
      async (own, { id }) => {
        await api.trashReview(own, id);
        return ['deleted', '已移到最近删除，30 天内可以恢复'];
      },
      { title: '删除失败', message: '这道题没有改动，因此没有进入下一题。请检查网络后重试。' },
    );

  // Sends nothing about the question, so its schedule is untouched. If the rest is done, the batch
  // is finished with the count of what is left, without the skipped one.
  function skip() {
    if (!current || busy) return;
    const left = withoutItem(batch, current.id);
    setBatch(left);
    if (isDone(left)) void run(() => finishBatch(left.items.length));
    else {
      showNotice({
        title: '本轮先跳过',
        message: '这道题没有写入自评，下次复习时间保持不变，刷新后还会回到队列里。',
      });
    }
  }

  const startNextBatch = () =>
    run(async () => {
      if (!token) return;
      try {
        // The summary usually brought the next cards along, so no request is needed; only an empty
        // list asks the server again.
        const held = summary?.nextCards ?? [];
        const next = held.length > 0 ? { queue: held, stats: stats ?? undefined } : await api.getReviewToday(token);
        if (next.queue?.length) return begin(next.queue, next.stats);
        setStats(next.stats ?? null);
        // Reached only with an empty queue. If the server still counts due questions, the user is
        // told to try later; otherwise the summary is marked as complete.
        if ((next.stats?.todayDue ?? 0) > 0) {
          const message = '还有到期题，但下一组暂时无法加载，请稍后重试。';
          showNotice({ title: '暂时没加载出来', tone: 'warning', message });
        } else setSummary(summary && { ...summary, remainingDue: 0, completionConfirmed: true });
      } catch {
        showNotice({ title: '加载失败', tone: 'danger', message: '下一组暂时无法加载，请检查网络后重试。' });
      }
    });

  return {
    ...phase,
    load: () => void load(),
    batch,
    current,
    response: responseOf(batch, current),
    stats,
    summary,
    summaryShown,
    scheduleText,
    busy,
    answer: (fields: Partial<MemoryReviewCardResponse>) => current && setBatch(answered(batch, current.id, fields)),
    // Clamped to the batch: with 3 items, 5 becomes 2 and -1 becomes 0. An empty batch gives 0.
    turnTo: (index: number) => setBatch({ ...batch, index: Math.max(0, Math.min(index, batch.items.length - 1)) }),
    showSummary: setSummaryShown,
    assess: (assessment: RecallAssessment) => void assess(assessment),
    setStatus: (status: 'mastered' | 'archived') => void setStatus(status),
    trash: () => void trash(),
    skip,
    // Repeats both requests of the batch's end with the same reviewed count, for a summary that
    // couldn't say what remains.
    recheck: () => void run(() => finishBatch(summary?.reviewed ?? 0)),
    startNextBatch: () => void startNextBatch(),
  };
}

export type MemoryReview = ReturnType<typeof useMemoryReview>;
