import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { merged } from './mergedStyle';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, radius, shadow, spacing } from './theme';

type CardProps = {
  children?: ReactNode;
  /** "glass" follows the theme's card, "solid" is plain, "flat" is a quiet tint. */
  tone?: 'glass' | 'solid' | 'flat';
  padding?: number;
  style?: StyleProp<ViewStyle>;
};

export function Card({ children, tone = 'glass', padding = spacing.lg, style }: CardProps) {
  const { glassSurface, colors } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  // It lies on a page, where the tint as it is shows best.
  const flat = { borderRadius: radius.lg, backgroundColor: colors.brandTint };
  const look = { glass: glassSurface, solid: styles.solid, flat }[tone];
  return <View style={[look, merged({ padding: Math.round(padding * uiScale) }, style)]}>{children}</View>;
}

const styles = createThemedStyles((colors) => ({
  solid: {
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
}));
