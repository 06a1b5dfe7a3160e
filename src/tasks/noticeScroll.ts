export type NoticeScrollMetrics = { contentHeight: number; viewportHeight: number; offsetY: number };

/** What rounding and a last line's spacing leave over is not worth scrolling for. */
export const NOTICE_SCROLL_EPSILON = 4;

export const noticeBodyOverflows = ({ contentHeight, viewportHeight }: NoticeScrollMetrics): boolean =>
  viewportHeight > 0 && contentHeight > 0 && contentHeight - viewportHeight > NOTICE_SCROLL_EPSILON;

export const noticeHasMoreBelow = (metrics: NoticeScrollMetrics): boolean =>
  noticeBodyOverflows(metrics) &&
  metrics.contentHeight - (metrics.offsetY + metrics.viewportHeight) > NOTICE_SCROLL_EPSILON;
