import { useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { createReplyScrollAnchor, REPLY_TOP_BREATHING_ROOM } from '@/chat/replyScrollAnchor';
import type { EndListRef } from '@/components/ui/EndList';

/** A new row is drawn in one frame and known by its height in the next. */
const afterLayout = (task: () => void) => requestAnimationFrame(() => requestAnimationFrame(task));

export type ReplyAnchor = ReturnType<typeof useReplyAnchor>;

/** Moves the list of the chat: to what the user has just sent, and to the beginning of a reply. */
export function useReplyAnchor() {
  const list = useRef<EndListRef>(null);
  const [operations] = useState(() => {
    let replyId = '';
    const anchor = createReplyScrollAnchor({
      scrollToOffset: (offset) =>
        offset > 0 ? list.current?.scrollToRow(replyId, REPLY_TOP_BREATHING_ROOM) : list.current?.scrollToEnd(),
      schedule: afterLayout,
    });
    return {
      scrollToLatest() {
        anchor.cancel();
        requestAnimationFrame(() => list.current?.scrollToEnd());
      },
      scrollToReplyStart(messageId: string) {
        replyId = messageId;
        anchor.request(messageId);
      },
      /** Whoever touches the list has the last word. */
      cancel: anchor.cancel,
      measureReply: anchor.measureReply,
      measureTail: anchor.measureTail,
      /** For the `EndList`. */
      listProps: {
        ref: list,
        isHeld: anchor.isPending,
        onLayout: ({ nativeEvent }: LayoutChangeEvent) => anchor.setViewportHeight(nativeEvent.layout.height),
        onTouchStart: anchor.cancel,
        onScrollBeginDrag: anchor.cancel,
      },
    };
  });
  return operations;
}
