import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import { dragToHideKeyboard } from './dragToHideKeyboard';

export type { FlashListRef as EndListRef } from '@shopify/flash-list';

export type EndListProps<T> = Omit<
  FlashListProps<T>,
  'maintainVisibleContentPosition' | 'horizontal' | 'numColumns'
> & {
  /** Tells rows apart, so that what is being read keeps its place when earlier rows are added. */
  keyExtractor(item: T, index: number): string;
  /** Off while somebody else decides what comes into sight. */
  follows?: boolean;
  ref?: Ref<FlashListRef<T>>;
};

const FROM_THE_END = {
  startRenderingFromBottom: true,
  /** Within this share of the window the end counts as in sight. */
  autoscrollToBottomThreshold: 0.1,
  animateAutoScrollToBottom: false,
} as const;
const STAYS = { ...FROM_THE_END, autoscrollToBottomThreshold: undefined };

/**
 * The list of a conversation. Its data runs from the oldest to the newest, and it opens at its end. New rows come into
 * sight as long as the end was in sight; who has scrolled up to read stays there.
 */
export function EndList<T>({ follows = true, ...props }: EndListProps<T>) {
  return (
    <FlashList {...dragToHideKeyboard} {...props} maintainVisibleContentPosition={follows ? FROM_THE_END : STAYS} />
  );
}
