/*
 * Lays out an achievement as a coloured plate with its medal, name, subtitle and a closing icon.
 * The rarity is worked out once and decides the colours, the inner line and the ornament, while
 * headerCompact picks smaller measures and shorter texts. With no item the same plate turns into
 * an invitation.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ACHIEVEMENT_RARITY_META, achievementShowcaseSubtitle, resolveAchievementRarity } from '@/achievements/rarity';
import { font, Icon, type IconName, radius, spacing } from '@/components/ui';
import type { Achievement, AchievementRarity } from '@/contracts/achievements';
import { AchievementMedal } from './AchievementMedal';

/**
 * The Record type makes the compiler demand an icon for each rarity that is added. Only the full
 * plate shows them.
 */
const ORNAMENTS: Readonly<Record<AchievementRarity, IconName>> = {
  common: 'ellipse-outline',
  uncommon: 'leaf-outline',
  rare: 'diamond-outline',
  epic: 'sparkles-outline',
  legendary: 'sunny-outline',
};

type AchievementShowcaseBadgeProps = {
  /** None invites to choose one. */
  item?: Achievement | null;
  /** For the header of the home page. */
  headerCompact?: boolean;
};

/** The achievement that is worn, on a plate of its rarity. Its caller makes a button of it. */
export function AchievementShowcaseBadge({ item, headerCompact = false }: AchievementShowcaseBadgeProps) {
  // An empty plate counts as common, so the lookup below always has a key, and the inner line,
  // which common ones lack, is left out.
  const rarity = item ? resolveAchievementRarity(item) : 'common';
  const { label, color, border, background, glow } = ACHIEVEMENT_RARITY_META[rarity];
  // The header drops the word for the rarity, which the colours of the plate still tell.
  const subtitle = item
    ? achievementShowcaseSubtitle({
        rarityLabel: label,
        limited: item.limited,
        limitedLabel: item.limitedLabel,
        omitRarity: headerCompact,
      })
    : headerCompact
      ? '选择成就'
      : '从成就图鉴中选择一个';
  // Later styles win, so the header variants must follow the base ones they override. The header's
  // two lines of text take 16 + 13 = 29, or about 33 at the largest allowed scale of 1.15, which
  // fits the minimum height of 44.
  return (
    <View
      style={[
        styles.plate,
        headerCompact ? styles.header : styles.full,
        { backgroundColor: background, borderColor: border, shadowColor: color },
      ]}
    >
      {rarity === 'common' ? null : (
        <View pointerEvents="none" style={[styles.line, headerCompact && styles.headerLine, { borderColor: glow }]} />
      )}
      <AchievementMedal item={item} size={headerCompact ? 30 : 58} />
      <View style={styles.texts}>
        <Text
          numberOfLines={headerCompact ? 1 : 2}
          maxFontSizeMultiplier={headerCompact ? 1.15 : undefined}
          style={[styles.name, headerCompact && styles.headerName, { color }]}
        >
          {item?.name ?? '佩戴成就'}
        </Text>
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={headerCompact ? 1.15 : undefined}
          style={[styles.subtitle, headerCompact && styles.headerSubtitle, { color }]}
        >
          {subtitle}
        </Text>
      </View>
      {headerCompact ? null : <Icon name={ORNAMENTS[rarity]} size={16} color={border} />}
      <Icon name={item ? 'chevron-forward' : 'add-circle-outline'} size={headerCompact ? 14 : 19} color={color} />
    </View>
  );
}

/**
 * The radii belong together: the inner line sits 3 further in, so its radius is 3 smaller,
 * radius.lg - 3 on the full plate and 22 - 3 = 19 in the header. 22 is half the header's minimum
 * height, which rounds its ends.
 */
const styles = StyleSheet.create({
  plate: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1.5,
    shadowOpacity: 0.18,
    shadowRadius: 8,
    shadowOffset: { width: 0, height: 3 },
  },
  header: { gap: 6, minHeight: 44, paddingHorizontal: spacing.sm, borderRadius: 22 },
  full: { gap: spacing.md, minHeight: 88, paddingHorizontal: spacing.lg, borderRadius: radius.lg },
  line: {
    position: 'absolute',
    top: 3,
    right: 3,
    bottom: 3,
    left: 3,
    borderWidth: 1,
    borderRadius: radius.lg - 3,
  },
  headerLine: { borderRadius: 19 },
  texts: { flexShrink: 1, flexGrow: 1, minWidth: 0 },
  name: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold },
  headerName: { fontSize: 12, lineHeight: 16 },
  subtitle: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold, opacity: 0.9 },
  headerSubtitle: { fontSize: 10, lineHeight: 13 },
});
