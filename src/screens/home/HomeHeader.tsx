/*
 * Draws the top row of the home screen: the pet's name, an identity plate, the worn achievement
 * and the avatar. The plate and the achievement appear only when their props are set. A press on
 * the plate goes to the caller, while the achievement and the avatar navigate by themselves. The
 * avatar reads the signed-in user from the auth context, so the header's props carry nothing about
 * the account's name or picture.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, Text, View } from 'react-native';
import { AchievementShowcaseBadge } from '@/components/achievements/AchievementShowcaseBadge';
import { createThemedStyles, font, Icon, radius, spacing, useAppTheme } from '@/components/ui';
import type { Achievement } from '@/contracts/achievements';
import { NAMING_IDENTITY_ICONS, type NamingIdentity, namingIdentityPresentation } from '@/home/namingIdentity';
import { AppImage } from '@/native/AppImage';
import { useAuth } from '@/session/authContext';

type HomeHeaderProps = {
  petName: string;
  /**
   * Null leaves the plate out.
   */
  identity: NamingIdentity | null;
  onOpenIdentity(): void;
  /** Null while it is not known what is worn. */
  worn: { achievement: Achievement | null } | null;
};

/** Who is at home here: the account's own marks, and the way to its settings. */
export function HomeHeader({ petName, identity, onOpenIdentity, worn }: HomeHeaderProps) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  // tints fills the plate and edges draws its border. Both cover three identities;
  // privileged_inviter is handled before the lookup, which also narrows the type so that the index
  // is valid. A further identity needs an entry in both tables or a branch of its own.
  const tints = { super_admin: colors.goldTint, admin: colors.infoTint, contributor: colors.violetTint };
  const edges = { super_admin: colors.gold, admin: colors.info, contributor: colors.violet };
  // For worn there are three cases: null draws nothing, an object with a null achievement draws a
  // button that invites the user to wear one, and an object with an achievement names it.
  return (
    <View style={styles.header}>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {petName}
      </Text>
      {identity ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`身份：${namingIdentityPresentation(identity).label}，点击听${petName}介绍`}
          accessibilityHint="打开身份含义说明"
          onPress={onOpenIdentity}
          style={({ pressed }) => [
            styles.plate,
            identity === 'privileged_inviter'
              ? { backgroundColor: colors.brandTint, borderColor: colors.brandSoft }
              : { backgroundColor: tints[identity], borderColor: edges[identity] },
            pressed && styles.pressed,
          ]}
        >
          <Icon name={NAMING_IDENTITY_ICONS[identity]} size={14} color={colors.inkSoft} />
          <Text numberOfLines={1} maxFontSizeMultiplier={1.15} style={styles.plateText}>
            {namingIdentityPresentation(identity).label}
          </Text>
        </Pressable>
      ) : null}
      {worn ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={
            worn.achievement ? `当前佩戴成就：${worn.achievement.name}，打开成就图鉴` : '佩戴成就，打开成就图鉴'
          }
          onPress={() => navigation.navigate('成就墙')}
          style={({ pressed }) => [styles.worn, pressed && styles.pressed]}
        >
          <AchievementShowcaseBadge item={worn.achievement} headerCompact />
        </Pressable>
      ) : null}
      <Avatar />
    </View>
  );
}

/**
 * Shows the user's picture, or an initial when there is no avatarUrl, and opens the settings.
 */
function Avatar() {
  useAppTheme();
  const navigation = useNavigation();
  const { user } = useAuth();
  // Without a user both strings are empty, and the fallbacks below take over.
  const displayName = user?.displayName ?? '';
  const email = user?.email ?? '';
  // The trimmed name comes first, then the part of the email before the @. With neither, split
  // still returns one empty string, so the greeting is used.
  const spoken = displayName.trim() || email.split('@')[0] || '欢迎回来';
  // Destructuring a string takes its first whole character, so an emoji made of two code units
  // isn't cut in half, as it would be with an index of 0. The name lin gives L. A name made only
  // of blanks is empty after trimming, and the default then gives the question mark.
  const [initial = '?'] = (displayName || email || '?').trim().toUpperCase();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`打开${spoken}的个人设置`}
      hitSlop={2}
      onPress={() => navigation.navigate('设置')}
      style={({ pressed }) => [styles.avatar, pressed && styles.pressed]}
    >
      {user?.avatarUrl ? (
        <AppImage source={{ uri: user.avatarUrl }} contentFit="cover" style={styles.photo} />
      ) : (
        <Text allowFontScaling={false} style={styles.initial}>
          {initial}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * The title takes the free width. The plate and the achievement may shrink and are capped at 132
 * and 156, while the avatar has no flexShrink and keeps its 44, which the hitSlop of 2 on each
 * side brings to a press area of 48. The avatar hides its overflow so that the square photo is cut
 * to the circle.
 */
const styles = createThemedStyles((colors) => ({
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48 },
  title: { flex: 1, fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  plate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    flexShrink: 1,
    maxWidth: 132,
    height: 44,
    paddingHorizontal: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.pill,
  },
  worn: { flexShrink: 1, maxWidth: 156 },
  plateText: { flexShrink: 1, fontSize: 12, fontWeight: font.w_bold, color: colors.inkSoft },
  avatar: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: colors.brand,
  },
  photo: { width: 44, height: 44 },
  initial: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.onBrand },
  pressed: { opacity: 0.8 },
}));
