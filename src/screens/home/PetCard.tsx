import { Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import {
  Button,
  createThemedStyles,
  font,
  radius,
  shadow,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { skinVisualTheme } from '@/components/ui/skins';
import type { PetProfile } from '@/contracts/pet';
import { moodLabel } from '@/pet/catalogPolicy';
import { defaultCharacterManifest, deriveAnimationKey, resolveSkin } from '@/pet/characterManifest';
import { petFlavor } from '@/pet/flavor';
import { usePetReaction } from '@/pet/PetReactionProvider';

type PetCardProps = {
  pet: PetProfile;
  /** The pet keeps still while nobody looks. */
  animated: boolean;
  onOpenWardrobe(): void;
};

/** As large as the window has room for, and never larger than its pictures stay sharp. */
const faceSize = ({ width, height }: { width: number; height: number }) =>
  Math.round(Math.min(280, Math.max(160, Math.min(0.64 * width, 0.34 * height))));

/** The pet at home: in its outfit and its mood, in front of the outfit's own colours. */
export function PetCard({ pet, animated, onOpenWardrobe }: PetCardProps) {
  useAppTheme();
  const size = faceSize(useResponsiveLayout());
  const { reaction } = usePetReaction();
  const name = pet.petName || '珀珀';
  const visual = skinVisualTheme(pet.equippedSkinId);
  const outfit = resolveSkin(defaultCharacterManifest, pet.equippedSkinId).name;
  const light = (share: number) => {
    const side = share * size;
    return { width: side, height: side, borderRadius: side / 2, backgroundColor: visual.surface };
  };
  return (
    <View style={styles.card}>
      <View style={[styles.stage, { backgroundColor: visual.surfaceSoft }]}>
        <View style={styles.pet}>
          <View style={[styles.light, light(1.62)]} />
          <View style={[styles.light, light(1.3)]} />
          <View accessible accessibilityRole="image" accessibilityLabel={`${name}，${outfit}，${moodLabel(pet.mood)}`}>
            <CharacterFace
              skinId={pet.equippedSkinId}
              animation={deriveAnimationKey({ ...pet, isDocked: false, reaction })}
              size={size}
              animated={animated}
            />
          </View>
        </View>
        <Text style={[styles.flavor, { color: visual.ink, backgroundColor: visual.surface }]}>{petFlavor(pet)}</Text>
      </View>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text numberOfLines={1} style={styles.state}>{`Lv.${pet.level} · ${outfit}`}</Text>
        </View>
        <Button label="换装" icon="shirt-outline" onPress={onOpenWardrobe} />
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  card: {
    flexGrow: 1,
    maxHeight: 720,
    borderRadius: radius.xl,
    overflow: 'hidden',
    backgroundColor: colors.surface,
    ...shadow.card,
  },
  stage: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xxl,
    paddingVertical: spacing.xl,
    overflow: 'hidden',
  },
  pet: { alignItems: 'center', justifyContent: 'center' },
  light: { position: 'absolute', opacity: 0.55 },
  flavor: {
    maxWidth: '88%',
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: radius.lg,
    overflow: 'hidden',
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.lg },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  state: { fontSize: font.body, color: colors.muted },
}));
