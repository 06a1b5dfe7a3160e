/*
 * Draws the centred message that stands in for content when there is nothing to show or loading
 * failed. Both exported views only choose icon, colours and texts and leave the drawing to
 * `Placeholder`, which scales all sizes with the window's `uiScale`. What does not scale comes
 * from the themed style sheet at the end.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';

/**
 * `iconScale` and `bubble` are sizes before scaling; `ground` fills the circle behind the icon.
 */
type PlaceholderProps = {
  icon: IconName;
  iconScale: number;
  bubble: number;
  color: string;
  ground: string;
  title: string;
  hint?: string;
  action?: ReactNode;
};

function Placeholder({ icon, iconScale, bubble, color, ground, title, hint, action }: PlaceholderProps) {
  // The result is not needed, but the call is: `styles` is refilled in place on a change of theme,
  // so the object itself gives React no sign to draw again.
  useAppTheme();
  const { uiScale } = useResponsiveLayout();
  // On a large tablet a bubble of 64 becomes 64 × 1.24 = 79.36, and an icon of 30 is rounded from
  // 37.2 to 37.
  const side = bubble * uiScale;
  return (
    <View style={styles.column}>
      <View style={[styles.bubble, { width: side, height: side, marginBottom: 12 * uiScale, backgroundColor: ground }]}>
        <Icon name={icon} size={Math.round(iconScale * uiScale)} color={color} />
      </View>
      <Text style={[styles.title, { fontSize: font.h3 * uiScale }]}>{title}</Text>
      {hint ? (
        <Text
          style={[styles.hint, { fontSize: font.small * uiScale, lineHeight: 20 * uiScale, marginTop: 6 * uiScale }]}
        >
          {hint}
        </Text>
      ) : null}
      {action ? <View style={styles.action}>{action}</View> : null}
    </View>
  );
}

type EmptyStateProps = { icon?: IconName; title: string; hint?: string; action?: ReactNode };

/** Nothing is there yet. */
export function EmptyState({ icon = 'leaf-outline', ...texts }: EmptyStateProps) {
  // `texts` holds whatever else was given, so title, hint and action reach `Placeholder`
  // unchanged.
  const { colors } = useAppTheme();
  return (
    <Placeholder icon={icon} iconScale={30} bubble={64} color={colors.brandSoft} ground={colors.brandTint} {...texts} />
  );
}

/**
 * The default texts replace only what is undefined; an empty `hint` leaves the second line out.
 * Without `onRetry` there is no button.
 */
type ErrorViewProps = { title?: string; hint?: string; onRetry?(): void };

/** Something could not be loaded. */
export function ErrorView({
  title = '没加载出来',
  hint = '网络不太顺畅（挂加速器/VPN 时容易断），稍等重试一下就好。',
  onRetry,
}: ErrorViewProps) {
  const { colors } = useAppTheme();
  return (
    <Placeholder
      icon="cloud-offline-outline"
      iconScale={28}
      bubble={60}
      color={colors.warning}
      ground={colors.warningTint}
      title={title}
      hint={hint}
      action={
        onRetry ? <Button label="重新加载" variant="secondary" size="sm" icon="refresh" onPress={onRetry} /> : null
      }
    />
  );
}

/**
 * Font sizes and the bubble's sides are missing here because they depend on the window and are set
 * while drawing.
 */
const styles = createThemedStyles((colors) => ({
  column: { alignItems: 'center', paddingVertical: spacing.xxxl, paddingHorizontal: spacing.xl },
  bubble: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  title: { fontWeight: font.w_semibold, textAlign: 'center', color: colors.inkSoft },
  hint: { textAlign: 'center', color: colors.muted },
  action: { marginTop: spacing.lg },
}));
