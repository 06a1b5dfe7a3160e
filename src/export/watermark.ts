import { escapeExportHtml } from './html';

/** Enough of the id to find who spread a picture, too little to name the account to others. */
export function norvaneUserWatermark(userId: string | null | undefined): string {
  const id = (userId ?? '').replace(/[^A-Za-z0-9_-]/gu, '');
  const shown = id.length > 10 ? `${id.slice(0, 5)}…${id.slice(-4)}` : id || 'unknown';
  return `澄屿 · 用户 ID ${shown}`;
}

/** The marks of a grid; whoever uses them lays them out. */
export const tiledWatermarkHtml = (userId: string, count = 30) =>
  `<span>${escapeExportHtml(norvaneUserWatermark(userId))}</span>`.repeat(count);
