import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';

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

/** A picture and a few words in a place that holds nothing else. */
export function Placeholder({ icon, iconScale, bubble, color, ground, title, hint, action }: PlaceholderProps) {
  useAppTheme();
  const { uiScale } = useResponsiveLayout();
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

const styles = createThemedStyles((colors) => ({
  column: { alignItems: 'center', paddingVertical: spacing.xxxl, paddingHorizontal: spacing.xl },
  bubble: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  title: { fontWeight: font.w_semibold, textAlign: 'center', color: colors.inkSoft },
  hint: { textAlign: 'center', color: colors.muted },
  action: { marginTop: spacing.lg },
}));
