/*
 * Draws the heading of a section, with an optional smaller line under the title and room for the
 * caller's own element at the end. The text column takes the free width, so `right` keeps its own
 * size.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, spacing } from './theme';

type SectionHeaderProps = { title: string; subtitle?: string; right?: ReactNode };

export function SectionHeader({ title, subtitle, right }: SectionHeaderProps) {
  // Called for its effect alone: it ties this component to the theme context, so a change of theme
  // draws it again.
  useAppTheme();
  // Scales both font sizes and the gap above the subtitle, which is 3 at a factor of 1.5; the
  // row's own gap and margins stay fixed.
  const { uiScale } = useResponsiveLayout();
  return (
    <View style={styles.section}>
      <View style={styles.fill}>
        <Text accessibilityRole="header" style={[styles.sectionTitle, { fontSize: font.h2 * uiScale }]}>
          {title}
        </Text>
        {subtitle ? (
          <Text style={[styles.sectionSubtitle, { fontSize: font.small * uiScale, marginTop: 2 * uiScale }]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {right}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  section: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginTop: 4, marginBottom: 12 },
  fill: { flex: 1 },
  sectionTitle: { fontWeight: font.w_bold, color: colors.ink },
  sectionSubtitle: { color: colors.muted },
}));
