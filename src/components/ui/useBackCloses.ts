import { useIsFocused, useNavigation, usePreventRemove, useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { useStableCallback } from '@/core/react';
import { backHandler } from '@/native/backHandler';

type InnerPage = { route: string };

/** Every page that is open within another, the one that came last at the end. */
const open: InnerPage[] = [];
const isInnermost = (page: InnerPage) => open.findLast(({ route }) => route === page.route) === page;

/**
 * Back closes what is open within a page before it leaves the page, wherever back is pressed:
 *
 *     useBackCloses(draft !== null, () => setDraft(null));
 *
 * Everything else that leaves the page gets through, such as a reminder that leads elsewhere.
 */
export function useBackCloses(isOpen: boolean, close: () => void) {
  const navigation = useNavigation();
  const route = useRoute().key;
  const focused = useIsFocused();
  const page = useRef<InnerPage>({ route }).current;
  const closeNow = useStableCallback(close);

  useEffect(() => {
    if (!isOpen) return;
    open.push(page);
    return () => {
      open.splice(open.indexOf(page), 1);
    };
  }, [isOpen, page]);

  usePreventRemove(isOpen, ({ data: { action } }) => {
    if (!isInnermost(page)) return;
    if (action.type === 'GO_BACK' || action.type === 'POP') closeNow();
    else navigation.dispatch(action);
  });

  // A tab is not removed by going back, so there only the key itself tells.
  useEffect(() => {
    if (!isOpen || !focused) return;
    return backHandler.subscribe(() => {
      if (!isInnermost(page)) return false;
      closeNow();
      return true;
    });
  }, [isOpen, focused, page, closeNow]);
}
