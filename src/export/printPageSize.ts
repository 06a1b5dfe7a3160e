/** A page as the print facility takes it, in points. */
export type PageSize = { width: number; height: number };

const POINTS_PER_PX = 0.75;
const POINTS_PER_MM = 72 / 25.4;

export const cssPxPageSize = (widthPx: number, heightPx: number): PageSize => ({
  width: widthPx * POINTS_PER_PX,
  height: heightPx * POINTS_PER_PX,
});

export const millimeterPageSize = (widthMm: number, heightMm: number): PageSize => ({
  width: widthMm * POINTS_PER_MM,
  height: heightMm * POINTS_PER_MM,
});

/** The page of a table, whose layout is measured in millimetres. */
export const tablePageSize = millimeterPageSize;

export const longImagePageSize = (heightPx: number) => cssPxPageSize(900, heightPx);

export const SHARE_CARD_4_5_PAGE = cssPxPageSize(1080, 1350);
export const SHARE_CARD_2_3_PAGE = cssPxPageSize(1080, 1620);
export const DOCUMENT_WORKSHOP_PAGE = cssPxPageSize(1200, 900);
export const A4_PORTRAIT_PAGE: PageSize = { width: 595.28, height: 841.89 };
