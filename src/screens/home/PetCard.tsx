import { Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { Button } from '@/components/ui/Button';
import { skinVisualTheme } from '@/components/ui/skins';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from '@/components/ui/theme';
import type { PetProfile } from '@/contracts/pet';
import { moodLabel } from '@/pet/catalogPolicy';
import { defaultCharacterManifest, deriveAnimationKey, resolveSkin } from '@/pet/characterManifest';
import { usePetReaction } from '@/pet/PetReactionProvider';

type PetCardProps = {
  pet: PetProfile;
  /** The pet keeps still while nobody looks. */
  animated: boolean;
  onOpenWardrobe(): void;
};

/** The pet at home: in its outfit and its mood, in front of the outfit's own colours. */
export function PetCard({ pet, animated, onOpenWardrobe }: PetCardProps) {
  useAppTheme();
  const { reaction } = usePetReaction();
  const name = pet.petName || '珀珀';
  const visual = skinVisualTheme(pet.equippedSkinId);
  const outfit = resolveSkin(defaultCharacterManifest, pet.equippedSkinId).name;
  return (
    <View style={styles.card}>
      <View style={[styles.stage, { backgroundColor: visual.surfaceSoft }]}>
        <View style={[styles.light, { backgroundColor: visual.surface }]} />
        <View accessible accessibilityRole="image" accessibilityLabel={`${name}，${outfit}，${moodLabel(pet.mood)}`}>
          <CharacterFace
            skinId={pet.equippedSkinId}
            animation={deriveAnimationKey({ ...pet, isDocked: false, reaction })}
            size={188}
            animated={animated}
          />
        </View>
      </View>
      <View style={styles.row}>
        <View style={styles.texts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text style={styles.state}>{`Lv.${pet.level} · ${moodLabel(pet.mood)}`}</Text>
        </View>
        <Button label="换装" icon="shirt-outline" variant="secondary" onPress={onOpenWardrobe} />
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { borderRadius: radius.xl, overflow: 'hidden', backgroundColor: colors.surface, ...shadow.card },
  stage: { height: 272, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  light: { position: 'absolute', width: 236, height: 236, borderRadius: 118, opacity: 0.85 },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.lg },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  state: { fontSize: font.body, color: colors.muted },
}));
