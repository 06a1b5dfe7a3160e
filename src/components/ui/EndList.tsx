import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type Ref, useImperativeHandle, useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { useStableCallback } from '@/core/react';
import { isMotionReduced } from '@/native/motion';
import { dragToHideKeyboard } from './dragToHideKeyboard';

export type EndListRef = {
  /** Shows the newest row, and then those that come after it. */
  scrollToEnd(): void;
  /** Shows a row from its top, with some room above, and stays there. */
  scrollToRow(key: string, roomAbove: number): void;
};

export type EndListProps<T> = Omit<
  FlashListProps<T>,
  'maintainVisibleContentPosition' | 'horizontal' | 'numColumns'
> & {
  data: readonly T[];
  /** Tells rows apart, so that what is being read keeps its place when earlier rows are added. */
  keyExtractor(item: T, index: number): string;
  /** While true, new rows don't move the list: somebody else is about to. */
  isHeld?(): boolean;
  ref?: Ref<EndListRef>;
};

const FROM_THE_END = { startRenderingFromBottom: true } as const;
/** Within this share of the window the end counts as in sight. */
const NEAR_END = 0.1;

/**
 * The list of a conversation. Its data runs from the oldest to the newest, and it opens at its end. New rows come into
 * sight as long as the end was in sight, also above a keyboard; who has scrolled up to read stays there.
 */
export function EndList<T>({ ref, isHeld, onScroll, onLayout, onContentSizeChange, ...props }: EndListProps<T>) {
  const list = useRef<FlashListRef<T>>(null);
  const follows = useRef(true);
  const lastOffset = useRef(0);

  const follow = useStableCallback(() => {
    if (isHeld?.()) follows.current = false;
    else if (follows.current) list.current?.getNativeScrollRef()?.scrollToEnd({ animated: false });
  });
  const watch = useStableCallback((event: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = event.nativeEvent;
    const below = contentSize.height - layoutMeasurement.height - contentOffset.y;
    if (below <= layoutMeasurement.height * NEAR_END) follows.current = true;
    // On its way down it still follows.
    else if (contentOffset.y < lastOffset.current) follows.current = false;
    lastOffset.current = contentOffset.y;
    onScroll?.(event);
  });

  useImperativeHandle(ref, () => ({
    scrollToEnd() {
      follows.current = true;
      void list.current?.scrollToEnd({ animated: !isMotionReduced() });
    },
    scrollToRow(key, roomAbove) {
      const index = props.data.findLastIndex((item, at) => props.keyExtractor(item, at) === key);
      if (index < 0) return;
      follows.current = false;
      void list.current?.scrollToIndex({ index, animated: !isMotionReduced(), viewOffset: -roomAbove });
    },
  }));

  return (
    <FlashList
      {...dragToHideKeyboard}
      {...props}
      ref={list}
      maintainVisibleContentPosition={FROM_THE_END}
      onScroll={watch}
      onLayout={(event: LayoutChangeEvent) => {
        onLayout?.(event);
        follow();
      }}
      onContentSizeChange={(width, height) => {
        onContentSizeChange?.(width, height);
        follow();
      }}
    />
  );
}
