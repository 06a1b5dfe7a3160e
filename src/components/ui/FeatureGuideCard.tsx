/*
 * Shows a pressable row with a title and opens a bottom sheet holding the description and its
 * bullet points. The row and the sheet share one local flag: a press sets it, and the sheet's
 * `onClose` clears it. The same title heads both.
 */
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { AppBottomSheet } from './AppBottomSheet';
import { Icon } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, spacing } from './theme';

/**
 * Each point is also its own React key, so the points of one card must differ from each other.
 * Without points the sheet holds the description alone.
 */
type FeatureGuideCardProps = { title: string; description: string; points?: readonly string[] };

/** One quiet line that opens how a feature is meant to be used. */
export function FeatureGuideCard({ title, description, points = [] }: FeatureGuideCardProps) {
  const { colors } = useAppTheme();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}，使用说明`}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.guide, pressed && styles.guidePressed]}
      >
        <Icon name="information-circle-outline" size={iconSize.md} color={colors.muted} />
        <Text style={styles.guideTitle}>{title}</Text>
        <Text style={styles.guideMore}>说明</Text>
      </Pressable>
      <AppBottomSheet visible={open} title={title} onClose={() => setOpen(false)}>
        <Text style={styles.guideText}>{description}</Text>
        {points.map((point) => (
          <Text key={point} style={styles.guidePoint}>{`• ${point}`}</Text>
        ))}
      </AppBottomSheet>
    </>
  );
}

/**
 * The title's `flex: 1` takes the free width and so pushes the word beside it to the far edge.
 */
const styles = createThemedStyles((colors) => ({
  guide: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48 },
  guidePressed: { opacity: 0.7 },
  guideTitle: { flex: 1, fontSize: font.small, color: colors.inkSoft },
  guideMore: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  guideText: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  guidePoint: { marginTop: spacing.sm, fontSize: font.small, lineHeight: 22, color: colors.inkSoft },
}));
