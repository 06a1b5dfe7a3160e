import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';

const FACE = 38;

type FinderFrameProps = {
  skinId: string | null;
  /** Empty until the finder itself is there: the card stands from the start, and nothing below it moves. */
  children?: ReactNode;
};

export function FinderFrame({ skinId, children }: FinderFrameProps) {
  useAppTheme();
  return (
    <Card padding={spacing.md} style={styles.card}>
      <View style={styles.heading}>
        {/* The picture that the page has loaded anyway. */}
        <CharacterFace skinId={skinId} size={FACE} animated={false} />
        <View style={styles.texts}>
          <View style={styles.heading}>
            <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
              问珀珀 · 找功能
            </Text>
            <Text style={styles.badge}>现有功能</Text>
          </View>
          <Text numberOfLines={1} style={styles.text}>
            说出你想做什么，找到后一点直达
          </Text>
        </View>
      </View>
      {children ?? <View style={finderRow} />}
    </Card>
  );
}

/** As high as the field and its button, on phones and tablets. */
export const finderRow = { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 52 } as const;

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  texts: { flex: 1, minWidth: 0 },
  title: { flexShrink: 1, fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.small, color: colors.muted },
  badge: {
    paddingHorizontal: spacing.sm,
    borderRadius: radius.pill,
    overflow: 'hidden',
    fontSize: font.tiny,
    lineHeight: 18,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
}));
