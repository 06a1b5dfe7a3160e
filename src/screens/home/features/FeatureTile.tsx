/*
 * Draws one feature as a pressable card with its icon, name, description and a mark in the corner.
 * It holds no state: the parent says how wide the card is, whether it is pinned and whether tiles
 * are being managed, and a press hands the feature back to the parent. The same flags settle the
 * mark that is drawn and the words a screen reader gets.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, radius, spacing, useAppTheme } from '@/components/ui';
import type { FeatureRegistryEntry } from '@/features/registry';

type FeatureTileProps = {
  feature: FeatureRegistryEntry;
  /**
   * Worked out by the grid that lays the tiles out; the tile sets only a minimum height of its
   * own.
   */
  width: number;
  pinned: boolean;
  /** A press pins or unpins in place of opening. */
  managing: boolean;
  isNew: boolean;
  /**
   * Gets the same entry in both modes, so the caller has to swap the handler when it switches
   * managing.
   */
  onPress(feature: FeatureRegistryEntry): void;
};

export function FeatureTile({ feature, width, pinned, managing, isNew, onPress }: FeatureTileProps) {
  const { colors } = useAppTheme();
  const { name, description, icon, color, tint } = feature;
  // A false flag or an empty text drops out before the join, so no stray comma is spoken. A new
  // feature is still announced as new while managing, when the add or remove badge takes the place
  // of its visible mark.
  const spoken = [name, description, pinned && '已固定', isNew && '最近上线'].filter(Boolean).join('，');
  const hint = managing ? (pinned ? '从我的常用中移除' : '添加到我的常用') : '打开功能';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken}
      accessibilityHint={hint}
      onPress={() => onPress(feature)}
      style={({ pressed }) => [styles.tile, { width }, pressed && { backgroundColor: tint }]}
    >
      <View style={[styles.well, { backgroundColor: tint }]}>
        <Icon name={icon as IconName} size={20} color={color} />
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <Text numberOfLines={2} style={styles.description}>
        {description}
      </Text>
      {managing ? (
        <View style={[styles.badge, { backgroundColor: pinned ? colors.danger : colors.brand }]}>
          <Icon name={pinned ? 'remove' : 'add'} size={14} color={colors.white} />
        </View>
      ) : isNew ? (
        <Text style={styles.fresh}>新</Text>
      ) : null}
    </Pressable>
  );
}

/**
 * The badge and the fresh mark share one corner; the tile renders at most one of them, so they
 * cannot overlap.
 */
const styles = createThemedStyles((colors) => ({
  tile: {
    gap: 4,
    minHeight: 116,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  well: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  description: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  badge: {
    position: 'absolute',
    top: spacing.sm,
    right: spacing.sm,
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
  fresh: {
    position: 'absolute',
    top: spacing.sm,
    right: spacing.sm,
    paddingHorizontal: 6,
    borderRadius: radius.pill,
    overflow: 'hidden',
    fontSize: 11,
    lineHeight: 18,
    fontWeight: font.w_bold,
    color: colors.onBrand,
    backgroundColor: colors.brand,
  },
}));
