import { userFacingErrorMessage } from '@/api/userFacingError';
import type { AppDialogApi } from '@/components/ui';
import type { AuthContextValue } from '@/session/authContext';

type Request = {
  setBusy(busy: boolean): void;
  /** The title of the notice, and what it says of a failure that has no words for the user. */
  failed: readonly [title: string, fallback: string];
  /** True when the failure is no news: the sheet itself shows what to do. */
  handled?(error: unknown): boolean | undefined;
  send(): Promise<unknown>;
};

/** How the actions of the settings page speak: each request ends in a notice, none in an exception. */
export function createSheetRequests({ showNotice }: Pick<AppDialogApi, 'showNotice'>) {
  const tell = (tone: 'success' | 'warning' | 'danger') => (title: string, message?: string) =>
    showNotice({ title, tone, message });
  const fail = tell('danger');
  return {
    succeed: tell('success'),
    warn: tell('warning'),
    fail,
    async request({ setBusy, failed: [title, fallback], handled, send }: Request) {
      setBusy(true);
      try {
        await send();
      } catch (error) {
        if (!handled?.(error)) fail(title, userFacingErrorMessage(error, fallback));
      } finally {
        setBusy(false);
      }
    },
  };
}

export const isWaiting = (deadline: number) => deadline > Date.now();

/** What the server has changed is changed, whether or not the account can be read again. */
export function reloadApart({ refreshSession }: Pick<AuthContextValue, 'refreshSession'>) {
  refreshSession().catch(() => undefined);
}
