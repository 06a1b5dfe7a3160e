import { createThemedStyles, font, radius, shadow, spacing } from '@/components/ui';

/** What the parts of the sign-in screen have in common. */
export const signInStyles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  /** For a card that ends in a row with room of its own. */
  endsInRow: { paddingBottom: spacing.xs },
  cardTitle: { color: colors.ink, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 19 },
  strong: { color: colors.ink, fontWeight: font.w_semibold },
  pressed: { opacity: 0.6 },
}));
