import type { AppDialogApi } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { useServerData } from './useServerData';

type LifecycleList<T> = {
  /** Which rows: "archived", "recently_deleted". None are read for null. */
  state: string | null;
  ask(token: string, state: string): Promise<readonly T[]>;
  /** Tells that an action failed. The rows are read again all the same: it may have arrived. */
  unchanged: string;
  showNotice: AppDialogApi['showNotice'];
};

/** What was archived or deleted, and the way back. Rows never outlive the state that they were read for. */
export function useLifecycleList<T>({ state, ask, unchanged, showNotice }: LifecycleList<T>) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  const page = useServerData({
    ask: (asker) => ask(asker, state ?? ''),
    key: state,
    failed: '请检查网络后重试。',
  });
  const act = (send: (token: string) => Promise<unknown>) =>
    run(async () => {
      if (!token) return false;
      const done = await send(token).then(
        () => true,
        () => false,
      );
      await page.reload();
      if (!done) showNotice({ title: '没有成功', tone: 'danger', message: unchanged });
      return done;
    });
  return { page, busy, act };
}
