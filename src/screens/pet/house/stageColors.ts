import { type AppThemeColors, pageText } from '@/components/ui';

const STAGE_COLORS = ['success', 'brand', 'info', 'violet', 'warning', 'gold', 'danger'] as const;

/** Each stage of growth has its colour, dark enough to be read. */
export const stageColorAt = (position: number, colors: AppThemeColors): string =>
  pageText(colors[STAGE_COLORS[Math.min(position, STAGE_COLORS.length - 1)]], colors);
