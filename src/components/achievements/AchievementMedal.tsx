/*
 * Draws an achievement as a square medal in one of two ways. An unlocked one with an entry in
 * FREE_STANDING and artwork at hand stands without a frame, before a turning light. Otherwise the
 * frame of its rarity holds a picture, an emoji or, for an empty place, a plus sign, and is dimmed
 * when locked or empty.
 */
import { StyleSheet, Text, View } from 'react-native';
import { MEDAL_FRAMES } from '@/achievements/medalPictures';
import {
  achievementArtworkAssetKey,
  achievementEmoji,
  FREE_STANDING,
  resolveLearningAchievementMedal,
} from '@/achievements/medals';
import { ACHIEVEMENT_RARITY_META, resolveAchievementRarity } from '@/achievements/rarity';
import { useRemoteAssetUri } from '@/assetDelivery/remoteAssets';
import { LoopView } from '@/components/face/LoopView';
import type { Loop } from '@/components/face/loop';
import { Icon } from '@/components/ui';
import type { Achievement } from '@/contracts/achievements';
import { ownEntry } from '@/core/text';
import { AppImage, type AppImageSource } from '@/native/AppImage';
import { useReducedMotion } from '@/native/motion';
import { auraPicture } from '@/pet/pictures';

type AchievementMedalProps = {
  /** None is an empty place. */
  item?: Achievement | null;
  size?: number;
  locked?: boolean;
  /** Moves the light behind the medals that have one. */
  animated?: boolean;
};

const FAINT = '#8D9A95';

export function AchievementMedal({ item, size = 48, locked = false, animated = true }: AchievementMedalProps) {
  // Has to stay above the early return, since hooks must run in the same order on each render; an
  // empty place therefore asks with an undefined id.
  const artwork = useRemoteAssetUri(achievementArtworkAssetKey(item?.id));
  // A locked item is never free-standing, so it keeps the frame that carries the dimming and the
  // lock. Without artwork, too, a free-standing medal falls through to the framed look.
  const free = item && !locked ? ownEntry(FREE_STANDING, item.id) : undefined;
  if (free && artwork) return <FreeStandingMedal {...free} uri={artwork} size={size} animated={animated} />;

  const rarity = item ? resolveAchievementRarity(item) : 'common';
  const dimmed = locked || !item;
  const color = dimmed ? FAINT : ACHIEVEMENT_RARITY_META[rarity].color;
  // Remote artwork comes first, then the picture found for the id. Null leaves the place to the
  // emoji or the plus sign.
  const drawn: AppImageSource | null = artwork
    ? { uri: artwork }
    : ((item && resolveLearningAchievementMedal(item.id)) ?? null);
  // Turns a share of the medal into a square. The lock divides by size first because this
  // multiplies again: at 48, 0.29 would give 13.92, so the minimum of 14 applies.
  const side = (share: number) => ({ width: share * size, height: share * size });
  return (
    <View style={[styles.centred, side(1)]}>
      <AppImage
        source={MEDAL_FRAMES[rarity]}
        contentFit="contain"
        style={[styles.behind, side(1), dimmed && styles.faintFrame]}
      />
      {drawn ? (
        <AppImage source={drawn} contentFit="contain" style={[side(artwork ? 0.66 : 0.72), dimmed && styles.faint]} />
      ) : item ? (
        <Text
          allowFontScaling={false}
          style={[{ fontSize: Math.max(13, Math.round(0.34 * size)) }, dimmed && styles.faint]}
        >
          {achievementEmoji(item)}
        </Text>
      ) : (
        <Icon name="add" size={Math.max(12, Math.round(0.27 * size))} color={color} />
      )}
      {locked && item ? (
        <View style={[styles.lock, side(Math.max(14, 0.29 * size) / size)]}>
          <Icon name="lock-closed" size={Math.max(8, Math.round(0.13 * size))} color={FAINT} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * The first and last pose agree in opacity and scale, and a full turn looks like none, so the loop
 * can start again without a visible jump.
 */
const LIGHT: Loop = {
  poses: [
    { opacity: 0.4, scale: 0.94 },
    { opacity: 0.75, turn: 180, scale: 1.08 },
    { opacity: 0.4, turn: 360, scale: 0.94 },
  ],
  ms: 6_400,
  pace: 'turn',
};

type FreeStandingMedalProps = {
  aura: string;
  /**
   * The part of size that the artwork takes up; light is the same for the picture behind it.
   */
  art: number;
  light: number;
  uri: string;
  size: number;
  animated: boolean;
};

function FreeStandingMedal({ aura, art, light, uri, size, animated }: FreeStandingMedalProps) {
  // Reduced motion only stops the loop. The light itself stays in view.
  const still = useReducedMotion();
  const side = (share: number) => ({ width: share * size, height: share * size });
  const picture = auraPicture(aura);
  return (
    <View style={[styles.centred, side(1)]}>
      {picture ? (
        <LoopView loop={LIGHT} active={animated && !still} style={styles.behind}>
          <AppImage source={picture} contentFit="contain" style={side(light)} />
        </LoopView>
      ) : null}
      <AppImage source={{ uri }} contentFit="contain" style={side(art)} />
    </View>
  );
}

/**
 * What is behind is out of the layout, so it doesn't push the picture aside, and being drawn first
 * it lies underneath.
 */
const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  behind: { position: 'absolute' },
  faintFrame: { opacity: 0.45 },
  faint: { opacity: 0.42 },
  lock: {
    position: 'absolute',
    right: 0,
    bottom: 3,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: '#D4DDD9',
    borderRadius: 999,
    backgroundColor: '#ffffff',
  },
});
