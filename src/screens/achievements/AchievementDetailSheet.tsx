/*
 * Shows one achievement in a bottom sheet: medal and tags, the reason or condition with its
 * progress, the rewards, and a footer to wear or share it. The parent owns the state; passing an
 * achievement opens the sheet, passing null closes it, and the callbacks only report what was
 * pressed. The inner components draw from `last`, not from the prop, so they needn't deal with a
 * missing achievement.
 */
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { ACHIEVEMENT_RARITY_META, resolveAchievementRarity } from '@/achievements/rarity';
import { AchievementMedal } from '@/components/achievements/AchievementMedal';
import {
  AppBottomSheet,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { pageText } from '@/components/ui/themeGrounds';
import type { Achievement } from '@/contracts/achievements';
import { useLast } from '@/core/react';
import { achievementPercent, achievementSteps, unlockDateLabel } from './achievementProgress';

type AchievementDetailSheetProps = {
  achievement: Achievement | null;
  worn: boolean;
  saving: boolean;
  /**
   * `this` stands for the achievement shown and gives its button the spinner; `another` only
   * disables the button.
   */
  sharing: 'this' | 'another' | null;
  onClose(): void;
  onToggle(achievement: Achievement): void;
  onShare(achievement: Achievement): void;
};

/**
 * Both the backdrop and the close button are read out with this text.
 */
const CLOSE = '关闭成就详情';

/** What an achievement was given for, or what it still takes; here it is worn and shared. */
export function AchievementDetailSheet({ achievement, onClose, ...detail }: AchievementDetailSheetProps) {
  const { last } = useLast(achievement);
  // Nothing is drawn before the first achievement arrives. After that `visible` follows the prop
  // while title and content follow `last`, so the sheet isn't emptied at the moment it closes.
  if (!last) return null;
  const { unlocked, name } = last;
  return (
    <AppBottomSheet
      visible={achievement !== null}
      title={name}
      subtitle={detail.worn ? '当前佩戴' : unlocked ? unlockDateLabel(last) : '尚未解锁'}
      maxHeight="84%"
      spoken={{ backdrop: CLOSE, close: CLOSE }}
      onClose={onClose}
      footer={<Actions achievement={last} {...detail} />}
    >
      <Detail achievement={last} />
    </AppBottomSheet>
  );
}

function Detail({ achievement }: { achievement: Achievement }) {
  const { colors } = useAppTheme();
  const { unlocked, description, progressStartsAt, progressUnit, limited, limitedLabel } = achievement;
  const { label, color, border, background } = ACHIEVEMENT_RARITY_META[resolveAchievementRarity(achievement)];
  // Null where there is nothing to count; then neither figures nor bar appear. With 3 of 10 and no
  // unit, the text `3/10 ` loses its trailing space.
  const steps = achievementSteps(achievement);
  const percent = achievementPercent(achievement);
  // The figures stand on the section's themed surface, so the rarity colour goes through
  // `pageText` with the theme's colours; the tag uses it as it is, over the rarity's own
  // background.
  const readable = { color: pageText(color, colors) };
  return (
    <>
      <View style={styles.head}>
        <AchievementMedal item={achievement} size={92} locked={!unlocked} />
        <View style={styles.tags}>
          <Text style={[styles.tag, { color, backgroundColor: background, borderColor: border }]}>{label}</Text>
          {limited ? <Text style={[styles.tag, styles.limited]}>{limitedLabel || '永久限定'}</Text> : null}
        </View>
      </View>
      <View style={styles.section}>
        <Text accessibilityRole="header" style={styles.heading}>
          {unlocked ? '解锁原因' : '解锁条件'}
        </Text>
        <Text style={styles.text}>{description}</Text>
        {progressStartsAt ? <Text style={styles.since}>自 {progressStartsAt} 起累计</Text> : null}
        {steps ? (
          <>
            <View style={styles.steps}>
              <Text style={[styles.count, readable]}>
                {`${steps.current}/${steps.target} ${progressUnit ?? ''}`.trimEnd()}
              </Text>
              <Text style={[styles.count, readable]}>{percent}%</Text>
            </View>
            <ProgressBar value={percent} label="解锁进度" color={border} trackColor={colors.line} />
          </>
        ) : null}
      </View>
      <Rewards achievement={achievement} />
    </>
  );
}

/**
 * The defaults let an achievement without reward fields count as one with zero rewards. Coins of
 * 50 and no experience give one chip, `金币 50`. The chips' texts begin with different words, so
 * they can serve as keys.
 */
function Rewards({ achievement: { rewardCoins = 0, rewardExp = 0, kind } }: { achievement: Achievement }) {
  const { colors } = useAppTheme();
  const rewards: [IconName, string][] = [];
  if (rewardCoins > 0) rewards.push(['cash-outline', `金币 ${rewardCoins}`]);
  if (rewardExp > 0) rewards.push(['trending-up-outline', `经验 ${rewardExp}`]);
  // Comes after both rewards, so that the row is never empty: a single chip, chosen by kind,
  // stands in only if neither was added.
  if (rewards.length === 0) rewards.push(['medal-outline', kind === 'title' ? '永久纪念称号' : '里程碑徽章']);
  return (
    <View style={styles.rewards}>
      {rewards.map(([icon, text]) => (
        <View key={text} style={styles.reward}>
          <Icon name={icon} size={15} color={colors.inkSoft} />
          <Text style={styles.rewardText}>{text}</Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Takes the sheet's props without `achievement` and `onClose`, then adds the achievement back as
 * non-null. Sharing and wearing are blocked separately: `saving` doesn't disable the share button,
 * nor `sharing` the other one.
 */
function Actions({
  achievement,
  worn,
  saving,
  sharing,
  onToggle,
  onShare,
}: Omit<AchievementDetailSheetProps, 'achievement' | 'onClose'> & { achievement: Achievement }) {
  const { colors } = useAppTheme();
  const { name, unlocked } = achievement;
  const { color } = ACHIEVEMENT_RARITY_META[resolveAchievementRarity(achievement)];
  // `worn` is asked first, because a worn achievement offers removal instead of wearing. Both
  // cases call the same `onToggle`, which gets only the achievement and leaves it to the parent to
  // tell them apart. The third text adds the name for screen readers.
  const [label, icon, spoken]: [string, IconName, string] = worn
    ? ['取下', 'remove-circle-outline', `取下${name}`]
    : unlocked
      ? ['佩戴', 'ribbon-outline', `佩戴${name}`]
      : ['尚未解锁', 'lock-closed-outline', `${name}尚未解锁`];
  // Matches the button's ground below: white on the rarity colour, muted on the neutral line
  // colour while locked.
  const ink = unlocked ? '#ffffff' : colors.muted;
  return (
    <View style={styles.actions}>
      {unlocked ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`生成${name}分享卡`}
          accessibilityState={{ disabled: sharing !== null, busy: sharing === 'this' }}
          disabled={sharing !== null}
          onPress={() => onShare(achievement)}
          style={({ pressed }) => [styles.action, styles.share, (pressed || sharing === 'this') && styles.pressed]}
        >
          {sharing === 'this' ? (
            <ActivityIndicator size="small" color={colors.inkSoft} />
          ) : (
            <Icon name="share-social-outline" size={18} color={colors.inkSoft} />
          )}
          <Text style={styles.shareText}>分享</Text>
        </Pressable>
      ) : null}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken}
        accessibilityState={{ disabled: !unlocked || saving, busy: saving }}
        disabled={!unlocked || saving}
        onPress={() => onToggle(achievement)}
        style={({ pressed }) => [
          styles.action,
          styles.main,
          { backgroundColor: unlocked ? color : colors.line },
          (pressed || saving) && styles.pressed,
        ]}
      >
        <Icon name={icon} size={18} color={ink} />
        <Text style={[styles.mainText, { color: ink }]}>{label}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `main` takes the width that `share` leaves, and the whole row while a locked achievement has no
 * share button. `limited` comes after `tag` in the style array, so its colours win.
 */
const styles = createThemedStyles((colors) => ({
  head: { alignItems: 'center', gap: spacing.md },
  tags: { flexDirection: 'row', gap: spacing.sm },
  tag: {
    paddingHorizontal: spacing.md,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: radius.md,
    fontSize: font.small,
    fontWeight: font.w_bold,
  },
  limited: { color: colors.inkSoft, borderColor: colors.line },
  section: { gap: spacing.sm, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.surface },
  heading: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  text: { fontSize: font.body, lineHeight: 24, color: colors.ink },
  since: { fontSize: font.small, color: colors.muted },
  steps: { flexDirection: 'row', justifyContent: 'space-between' },
  count: { fontSize: font.body, fontWeight: font.w_bold },
  rewards: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  reward: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: spacing.md,
    paddingVertical: 7,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  rewardText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.inkSoft },
  actions: { flexDirection: 'row', gap: spacing.md },
  action: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 48,
    borderRadius: radius.md,
  },
  share: { paddingHorizontal: spacing.xl, borderWidth: 1, borderColor: colors.line },
  shareText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.inkSoft },
  main: { flex: 1 },
  mainText: { fontSize: font.body, fontWeight: font.w_bold },
  pressed: { opacity: 0.75 },
}));
