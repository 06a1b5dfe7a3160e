/*
 * Loads one page of review items at a time, holds which of them are chosen, and archives, restores
 * or defers the chosen ones once the user has confirmed. Scope, state, offset and the wrong-book
 * filter together form the key of the page being shown; the first three change only through
 * `show`, which also empties the choice. A confirmed action runs in a fixed order: clear the
 * cached reviews, send the selection, say what came of it, tell the caller, reload the page and
 * bring the reminders up to date.
 */
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type {
  ReviewAction,
  ReviewManagementItem,
  ReviewScope,
  ReviewState,
  ReviewWrongBookFilter,
} from '@/contracts/reviewManagement';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { plansWithReminders } from '@/notifications/plansWithReminders';
import { useAuth } from '@/session/authContext';
import { invalidateLearningReviewCache } from '@/words/reviewCache';

export const PAGE_SIZE = 50;
/** More than this can't be chosen in one go. */
const MOST_AT_ONCE = 5000;

const VERBS: Readonly<Record<ReviewAction, string>> = { archive: '归档', restore: '恢复', defer: '本次先放下' };
const CONSEQUENCES: Readonly<Record<ReviewAction, string>> = {
  archive: '所选内容保留原进度，暂停复习排期。不会删除原文或公共词条，可在“已归档”中恢复。',
  restore: '保留原进度和排期；原本已经到期的内容，恢复后会重新计入到期数量。',
  defer: '所选到期内容延至明天（北京时间），原有更晚排期保留。内容不会删除；不会写入自评、提升掌握度或发放奖励。',
};
const doneText = (action: ReviewAction, changed: number, inWrongBook: boolean) =>
  ({
    archive: `已归档 ${changed} 项，可切换“已归档”恢复。`,
    restore: `已恢复 ${changed} 项，保留原进度；已到期的内容会回到待复习。`,
    defer: inWrongBook
      ? `已处理 ${changed} 道错题：到期复习延至明天，原有更晚排期保留。题目仍保留在错题本，不算掌握。`
      : `已将 ${changed} 项放到明天，不计作复习。`,
  })[action];

/**
 * The kind is part of the key, so two items of different kinds that share an id are chosen
 * separately.
 */
export const keyOf = ({ kind, id }: ReviewManagementItem) => `${kind}:${id}`;

type Listing = { scope: ReviewScope; state: ReviewState; offset: number };

type ReviewManagement = {
  initialScope: ReviewScope;
  wrongBook?: ReviewWrongBookFilter;
  dialog: AppDialogApi;
  onClose(): void;
  onChanged(): void;
};

/** Pages of what is under review, what is chosen of them, and what becomes of it. */
export function useReviewManagement({ initialScope, wrongBook, dialog, onClose, onChanged }: ReviewManagement) {
  const { token, accountId } = useAuth();
  const { busy, run } = useBusyAction();
  const visit = useGeneration(token);
  const [openedWith] = useState(token);
  const [listing, setListing] = useState<Listing>({
    scope: initialScope,
    state: wrongBook ? 'active' : 'due',
    offset: 0,
  });
  const [chosen, setChosen] = useState<'all' | ReadonlySet<string>>(new Set());
  const [notice, setNotice] = useState('');
  const [remindersLate, setRemindersLate] = useState(false);
  const { scope, state, offset } = listing;
  // True until the first action replaces it, so that `syncReminders` can also run before anything
  // has been changed.
  const isHere = useRef<() => boolean>(() => true);

  const page = useServerData({
    key: JSON.stringify([scope, state, offset, wrongBook]),
    ask: (asker) => api.getReviewManagement(asker, scope, state, offset, wrongBook),
    // Acting on the last items of a page can leave the offset past the end: with offset 50 and a
    // total that fell from 51 to 50, the list goes back to offset 0. An empty list at offset 0 is
    // left alone, so this can't repeat itself.
    accepted({ total = 0 }) {
      if (offset > 0 && offset >= total) show({ offset: 0 });
    },
    failed: '暂时读不到内容，请检查网络后重试。',
  });
  const total = page.data?.total ?? 0;
  const items = page.data?.items ?? [];
  // 'all' counts the items of all pages, not just the loaded ones.
  const count = chosen === 'all' ? total : chosen.size;

  useEffect(() => {
    // `openedWith` keeps the token of the first render, so a sign-out or a change of account
    // closes the view.
    if (token !== openedWith) onClose();
  }, [token, openedWith, onClose]);

  function show(change: Partial<Listing>) {
    setChosen(new Set());
    // The zero stands before `change`: a new scope or state starts at the first page, while
    // `show({ offset: 50 })` still wins and keeps scope and state.
    setListing((held) => ({ ...held, offset: 0, ...change }));
  }

  async function syncReminders() {
    if (!token) return;
    // Both outcomes become a boolean, so a failed sync shows as late reminders and doesn't reject.
    const late = await plansWithReminders(token, isHere.current).then(
      () => false,
      () => true,
    );
    if (isHere.current()) setRemindersLate(late);
  }

  const change = (action: ReviewAction) =>
    run(async () => {
      if (!token || !accountId || !page.data || count === 0) return;
      isHere.current = visit.next();
      setNotice('');
      // 'all' sends the snapshot in place of ids, as only one page is loaded. Otherwise each item
      // goes with the version that the user saw. Filtering the loaded page is enough, because
      // `show` empties the choice on every page change.
      const selection =
        chosen === 'all'
          ? ({ all: true, snapshot: page.data.snapshot } as const)
          : {
              all: false as const,
              items: items
                .filter((item) => chosen.has(keyOf(item)))
                .map(({ id, kind, version }) => ({ id, kind, version })),
            };
      // Set beforehand, so it stands whenever a call in the `try` throws; only a reply replaces
      // it.
      let said = '结果需要核对：内容可能已在其他设备变化，或网络响应中断。请以刷新后的列表为准，再选择要处理的内容。';
      try {
        await invalidateLearningReviewCache(keyValue, accountId);
        const { changed } = await api.manageReviews(token, { action, scope, state, wrongBook, selection });
        said = doneText(action, changed, wrongBook !== undefined);
      } catch {
        // It may have arrived all the same: the list tells.
      }
      if (!isHere.current()) return;
      setNotice(said);
      setChosen(new Set());
      onChanged();
      await page.reload();
      await syncReminders();
    });

  async function confirm(action: ReviewAction) {
    const sure = await dialog.confirmDialog({
      title: `${VERBS[action]}这 ${count} 项？`,
      message: CONSEQUENCES[action],
      confirmLabel: `确认${VERBS[action]}`,
    });
    if (sure) await change(action);
  }

  return {
    ...listing,
    page,
    total,
    items,
    count,
    busy,
    notice,
    remindersLate,
    allChosen: chosen === 'all',
    mayChooseAll: total > 0 && total <= MOST_AT_ONCE,
    isChosen: (item: ReviewManagementItem) => chosen === 'all' || chosen.has(keyOf(item)),
    toggle(item: ReviewManagementItem) {
      const next = new Set(chosen === 'all' ? [] : chosen);
      // `delete` returns false when the key wasn't in the set, and only then is it added. The set
      // is a fresh copy, so React sees a new value.
      if (!next.delete(keyOf(item))) next.add(keyOf(item));
      setChosen(next);
    },
    toggleAll: () => setChosen(chosen === 'all' ? new Set() : 'all'),
    show,
    confirm: (action: ReviewAction) => void confirm(action),
    syncReminders: () => void syncReminders(),
  };
}
