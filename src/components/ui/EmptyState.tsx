/*
 * Hands a `Placeholder` the brand look, a brand-coloured icon on an accent wash, and passes title,
 * hint and action through as they came.
 */
import type { ReactNode } from 'react';
import type { IconName } from './Icon';
import { Placeholder } from './Placeholder';
import { useAppTheme } from './ThemeProvider';
import { accentWash } from './themeGrounds';

type EmptyStateProps = { icon?: IconName; title: string; hint?: string; action?: ReactNode };

/** Nothing is there yet. */
export function EmptyState({ icon = 'leaf-outline', ...texts }: EmptyStateProps) {
  const { colors } = useAppTheme();
  return (
    <Placeholder icon={icon} iconScale={30} bubble={64} color={colors.brand} ground={accentWash(colors)} {...texts} />
  );
}
