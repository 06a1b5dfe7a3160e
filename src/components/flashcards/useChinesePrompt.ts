/*
 * Loads an account's preference from local storage and offers a toggle that writes it back. Until
 * the present account's value is read, the default is shown and the toggle is disabled; a failed
 * read counts as the default.
 */
import { useEffect, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import {
  DEFAULT_LEARNING_CARD_PREFERENCES,
  readLearningCardPreferences,
  writeLearningCardPreferences,
} from '@/words/cardPreferences';

/** Whether word cards say in Chinese what is looked for, as this account wants it. */
export function useChinesePrompt({ showNotice }: Pick<AppDialogApi, 'showNotice'>) {
  const { accountId } = useAuth();
  const { busy, run } = useBusyAction();
  // Kept with the account it was read for: after a switch the old value is still in state, but own
  // turns false and hides it at once.
  const [known, setKnown] = useState<{ accountId: string | null; shown: boolean } | null>(null);

  useEffect(() => {
    if (!accountId) return undefined;
    let current = true;
    readLearningCardPreferences(keyValue, accountId)
      .catch(() => DEFAULT_LEARNING_CARD_PREFERENCES)
      .then(({ showChinesePrompt }) => {
        // A slow read for an account already left must not replace the newer one's value.
        if (current) setKnown({ accountId, shown: showChinesePrompt });
      });
    return () => {
      current = false;
    };
  }, [accountId]);

  const own = known !== null && known.accountId === accountId;
  const shown = own ? known.shown : DEFAULT_LEARNING_CARD_PREFERENCES.showChinesePrompt;
  const toggle = () =>
    run(async () => {
      if (!accountId || !own) return;
      // Shown before it is stored; a failed write puts the old value back.
      setKnown({ accountId, shown: !shown });
      try {
        await writeLearningCardPreferences(keyValue, accountId, { showChinesePrompt: !shown });
      } catch {
        setKnown({ accountId, shown });
        showNotice({ title: '偏好没有保存', tone: 'danger', message: '本机存储暂时不可用，请稍后再试。' });
      }
    });
  return { shown, disabled: busy || !own, toggle };
}
