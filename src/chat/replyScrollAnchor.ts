/* Where the chat scrolls to when a reply has arrived. Offsets count from the newest end towards older rows. */

/** Left between the top of the list and the top of a tall reply. */
export const REPLY_TOP_BREATHING_ROOM = 12;

type Heights = { replyHeight?: number | null; viewportHeight?: number | null };

const isUsable = (height: unknown): height is number => Number.isFinite(height) && Number(height) > 0;

/** A reply that fits shows the newest end, a taller one its beginning. */
export function resolveReplyScrollOffset({ replyHeight, viewportHeight }: Heights): number {
  if (!isUsable(replyHeight) || !isUsable(viewportHeight) || replyHeight <= viewportHeight) return 0;
  return replyHeight - viewportHeight + REPLY_TOP_BREATHING_ROOM;
}

/** The same with the cards that stand under the reply. */
export function resolveReplyScrollOffsetWithTail({
  tailHeight,
  ...reply
}: Heights & { tailHeight?: number | null }): number {
  const offset = resolveReplyScrollOffset(reply);
  return offset > 0 && isUsable(tailHeight) ? offset + tailHeight : offset;
}

type Pending = {
  messageId: string;
  replyHeight: number | null;
  tail: Map<string, number>;
  flushScheduled: boolean;
  fallbackApplied: boolean;
};

type Screen = {
  scrollToOffset(offset: number): void;
  /** Runs a task once, after the next layout. */
  schedule(task: () => void): void;
};

export type ReplyScrollAnchor = ReturnType<typeof createReplyScrollAnchor>;

/** Waits until the newest reply and its cards are laid out, and then scrolls once. Whoever touches the list cancels it. */
export function createReplyScrollAnchor({ scrollToOffset, schedule }: Screen) {
  let viewportHeight: number | null = null;
  let pending: Pending | null = null;
  const pendingFor = (messageId: string, height: number) =>
    pending?.messageId === messageId && isUsable(height) ? pending : null;

  function flush(reply: Pending) {
    if (pending !== reply) return;
    pending = null;
    const tailHeight = [...reply.tail.values()].reduce((sum, height) => sum + height, 0);
    const offset = resolveReplyScrollOffsetWithTail({ replyHeight: reply.replyHeight, viewportHeight, tailHeight });
    if (offset > 0 || !reply.fallbackApplied) scrollToOffset(offset);
  }

  return {
    setViewportHeight(height: number | null | undefined) {
      viewportHeight = isUsable(height) ? height : null;
    },
    request(messageId: string) {
      const reply: Pending = {
        messageId,
        replyHeight: null,
        tail: new Map(),
        flushScheduled: false,
        fallbackApplied: false,
      };
      pending = reply;
      schedule(() => {
        if (pending !== reply || reply.replyHeight !== null) return;
        reply.fallbackApplied = true;
        scrollToOffset(0);
      });
    },
    measureReply(messageId: string, height: number) {
      const reply = pendingFor(messageId, height);
      if (!reply) return;
      reply.replyHeight = height;
      if (reply.flushScheduled) return;
      reply.flushScheduled = true;
      schedule(() => flush(reply));
    },
    measureTail(messageId: string, rowId: string, height: number) {
      pendingFor(messageId, height)?.tail.set(rowId, height);
    },
    isPending: () => pending !== null,
    cancel() {
      pending = null;
    },
  };
}
