/*
 * Draws rings and small sparkles around a pet's face for four outfits and lets them turn slowly.
 * The outfit is looked up first; without a match nothing is mounted, so the hooks of OrbitalLight
 * do not run either. The ornaments are built once per look and size and handed to LoopView, which
 * moves them as one layer over a faint still backing.
 */
import { memo, useMemo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/components/ui';
import { ownEntry } from '@/core/text';
import { LoopView } from './LoopView';
import type { Loop } from './loop';
import { useAmbientRotationActive } from './useAmbientRotationActive';

type EducationOutfitEffect = { color: string; light: string; rings: number; stars: number; rotates: boolean };

const EFFECTS: Record<string, EducationOutfitEffect> = {
  'education-high': { color: '#D79835', light: '#FFF0C9', rings: 1, stars: 0, rotates: false },
  'education-college': { color: '#5B9CDF', light: '#DBF2FF', rings: 1, stars: 3, rotates: true },
  'education-master': { color: '#AB83DD', light: '#F0DFFF', rings: 2, stars: 4, rotates: true },
  'education-doctor': { color: '#E4BA59', light: '#FFF5CB', rings: 3, stars: 7, rotates: true },
};
/**
 * Below this size the ornaments are left out altogether.
 */
const SMALLEST_FACE = 96;

/**
 * The last pose looks like the first, since 360 degrees equals 0 and the opacity is 0.64 again, so
 * the jump back to the start is not seen. It stays one constant object because LoopView restarts
 * when its loop changes identity.
 */
const ORBIT: Loop = {
  poses: [
    { opacity: 0.64, turn: 0 },
    { opacity: 0.94, turn: 180 },
    { opacity: 0.64, turn: 360 },
  ],
  ms: 14_000,
  pauseMs: 1800,
  pace: 'turn',
};

export function educationOutfitEffect(skinId: string, size: number, animated: boolean): EducationOutfitEffect | null {
  return animated && size >= SMALLEST_FACE ? (ownEntry(EFFECTS, skinId) ?? null) : null;
}

type EducationOutfitEffectsProps = { skinId: string; size: number; animated: boolean };

/** The light that circles the pet in the outfits of the higher schools. */
export const EducationOutfitEffects = memo(function EducationOutfitEffects({
  skinId,
  size,
  animated,
}: EducationOutfitEffectsProps) {
  const effect = educationOutfitEffect(skinId, size, animated);
  return effect && <OrbitalLight effect={effect} size={size} />;
});

const percent = (value: number) => `${value}%` as const;
const times = (count: number) => Array.from({ length: count }, (_, at) => at);

function OrbitalLight({ effect, size }: { effect: EducationOutfitEffect; size: number }) {
  const { color, light, rings, stars, rotates } = effect;
  // An outfit with rotates false still shows its ring, resting at the first pose of ORBIT.
  const turning = useAmbientRotationActive(rotates);
  const box = 1.12 * size;
  const ornaments = useMemo(() => {
    // Each inset fits its size, so the rings share a centre: for ring 1, left 11.5 + width 77 +
    // 11.5 right makes 100. Height shrinks faster than width, which flattens the inner rings into
    // ellipses, each tilted 62 degrees further.
    const ring = (at: number): ViewStyle => ({
      left: percent(8 + 3.5 * at),
      top: percent(8 + 9 * at),
      width: percent(84 - 7 * at),
      height: percent(84 - 18 * at),
      borderColor: color,
      borderWidth: at === 0 ? 1.2 : 0.8,
      opacity: at === 0 ? 0.45 : 0.7,
      transform: [{ rotate: `${62 * at}deg` }],
    });
    const star = (at: number) => {
      const angle = (at * 2 * Math.PI) / stars;
      const glyph = (at % 2 === 0 ? 0.055 : 0.035) * size;
      // Maps a cosine or sine to the glyph's left or top edge. At size 100 the box is 112; star 0
      // has glyph 5.5 and cosine 1, so left is 0.915 * 112 - 2.75 = 99.73.
      const from = (share: number) => (0.5 + 0.415 * share) * box - glyph / 2;
      return (
        <View key={`star ${at}`} style={[styles.part, { left: from(Math.cos(angle)), top: from(Math.sin(angle)) }]}>
          <Icon name="sparkles" size={glyph} color={at % 2 === 0 ? color : light} />
        </View>
      );
    };
    return [
      ...times(rings).map((at) => <View key={`ring ${at}`} style={[styles.part, styles.round, ring(at)]} />),
      ...times(stars).map(star),
    ];
  }, [box, color, light, rings, size, stars]);

  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={[styles.part, { width: box, height: box }]}
    >
      <View style={[styles.part, styles.round, styles.backing, { borderColor: color, borderWidth: 0.04 * size }]} />
      <LoopView loop={ORBIT} active={turning} style={styles.fill}>
        {ornaments}
      </LoopView>
    </View>
  );
}

const styles = StyleSheet.create({
  part: { position: 'absolute' },
  round: { borderRadius: 999 },
  backing: { left: '10%', top: '12%', width: '80%', height: '80%', opacity: 0.06 },
  fill: { width: '100%', height: '100%' },
});
