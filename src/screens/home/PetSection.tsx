import { useIsFocused, useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { CharacterFace, FACE_RATIO } from '@/components/CharacterFace';
import { ActivityCountdownText } from '@/components/pet/ActivityCountdownText';
import { RemoteAssetImage } from '@/components/RemoteAssetImage';
import {
  createThemedStyles,
  font,
  Icon,
  type IconName,
  radius,
  shadow,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { skinVisualTheme } from '@/components/ui/skins';
import { COMPANION_BACKGROUND_GROUP_ID, companionBackgroundAssetKey } from '@/home/companionBackgrounds';
import { petNameOf } from '@/home/petChanges';
import { AppImage } from '@/native/AppImage';
import type { PackagedFile } from '@/native/packagedFile.types';
import { type CareAction, mipoActiveActivity } from '@/pet/careRecovery';
import { resolveCareRules } from '@/pet/careRules';
import { growthStageLabel } from '@/pet/catalogPolicy';
import { deriveAnimationKey } from '@/pet/characterManifest';
import { petFlavor } from '@/pet/flavor';
import { HOME_ICONS } from '@/pet/homeIcons';
import { usePetReaction } from '@/pet/PetReactionProvider';
import { MipoCareStrip } from './care/MipoCareStrip';
import { FloatingTexts, type Floats } from './FloatingTexts';
import type { Home } from './useHomePet';

type PetSectionProps = {
  home: Home;
  busy: boolean;
  /** Somebody has just patted the pet. */
  isHappy: boolean;
  backgroundId: string | null;
  floats: Floats;
  /** What the pet says; its mood is told while it says nothing. */
  bubble: ReactNode;
  onPat(): void;
  onCare(key: CareAction['key']): void;
  onOpenFeatures(): void;
  onOpenBackgrounds(): void;
};

/** Its place on the page: larger where there is room beside it. */
function faceSize({ isTablet, isLargeTablet, isLandscape, uiScale }: ReturnType<typeof useResponsiveLayout>): number {
  if (!isTablet) return 132;
  const base = isLandscape ? (isLargeTablet ? 202 : 188) : isLargeTablet ? 158 : 148;
  return Math.round(base * uiScale);
}

/** The pet at home, and everything that one does with it. */
export function PetSection({ home, busy, isHappy, backgroundId, floats, bubble, ...on }: PetSectionProps) {
  useAppTheme();
  const focused = useIsFocused();
  const { pet, catalog } = home;
  const flavor = petFlavor(pet, resolveCareRules(catalog));
  return (
    <View style={styles.section}>
      <Stage pet={pet} busy={busy} isHappy={isHappy} backgroundId={backgroundId} {...on} />
      <MipoCareStrip home={home} busy={busy} countdownActive={focused} onPress={on.onCare} />
      <View style={styles.voice}>
        {bubble ?? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${flavor}，轻点摸摸${petNameOf(pet)}`}
            accessibilityHint={`与${petNameOf(pet)}互动`}
            disabled={busy}
            onPress={on.onPat}
            style={({ pressed }) => [styles.mood, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.moodText}>
              {flavor}
            </Text>
          </Pressable>
        )}
      </View>
      <StatusChips home={home} stage={growthStageLabel(catalog, pet.level)} />
      <FloatingTexts floats={floats} />
    </View>
  );
}

type StageProps = Pick<
  PetSectionProps,
  'busy' | 'isHappy' | 'backgroundId' | 'onPat' | 'onOpenFeatures' | 'onOpenBackgrounds'
> & { pet: Home['pet'] };

function Stage({ pet, busy, isHappy, backgroundId, onPat, onOpenFeatures, onOpenBackgrounds }: StageProps) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const focused = useIsFocused();
  const size = faceSize(useResponsiveLayout());
  const { reaction } = usePetReaction();
  const background = companionBackgroundAssetKey(backgroundId);
  const visual = skinVisualTheme(pet.equippedSkinId);
  const name = petNameOf(pet);
  const light = (share: number) => {
    const side = share * size;
    return { width: side, height: side, borderRadius: side / 2, backgroundColor: visual.surface };
  };
  return (
    <View style={[styles.stage, { minHeight: FACE_RATIO * size + 76, backgroundColor: visual.surfaceSoft }]}>
      {background ? (
        <>
          <RemoteAssetImage
            assetKey={background}
            groupId={COMPANION_BACKGROUND_GROUP_ID}
            intent="interactive"
            resizeMode="cover"
            style={StyleSheet.absoluteFill}
          />
          <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.scrim]} />
        </>
      ) : null}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="布置珀珀背景"
        accessibilityHint="轻点珀珀身后的空白区域选择背景"
        onPress={onOpenBackgrounds}
        style={StyleSheet.absoluteFill}
      />
      <View style={styles.controls}>
        <StageButton
          label="全部功能"
          icon="apps-outline"
          spoken="打开全部功能"
          hint="打开功能中心：浏览澄屿全部功能、搜索直达、管理常用"
          onPress={onOpenFeatures}
        />
        <StageButton
          label="衣柜"
          picture={HOME_ICONS.wardrobe}
          spoken={`打开${name}衣柜：装扮与色系`}
          onPress={() => navigation.navigate('珀珀衣柜')}
        />
      </View>
      <View style={styles.pet}>
        {background ? null : (
          <>
            <View pointerEvents="none" style={[styles.light, light(1.56)]} />
            <View pointerEvents="none" style={[styles.light, light(1.26)]} />
          </>
        )}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`摸摸${name}的头`}
          onPress={busy ? undefined : onPat}
          style={({ pressed }) => pressed && styles.patted}
        >
          <CharacterFace
            skinId={pet.equippedSkinId}
            animation={isHappy ? 'happy' : deriveAnimationKey({ ...pet, isDocked: false, reaction })}
            size={size}
            animated={focused}
          />
        </Pressable>
      </View>
      <View pointerEvents="none" style={[styles.edge, { borderColor: colors.glassBorder }]} />
    </View>
  );
}

type StageButtonProps = {
  label: string;
  icon?: IconName;
  picture?: PackagedFile;
  spoken: string;
  hint?: string;
  onPress(): void;
};

function StageButton({ label, icon, picture, spoken, hint, onPress }: StageButtonProps) {
  const { colors } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken}
      accessibilityHint={hint}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [styles.control, { minHeight: Math.round(42 * uiScale) }, pressed && styles.pressed]}
    >
      {icon ? <Icon name={icon} size={18 * uiScale} color={colors.brand} /> : null}
      {picture ? <AppImage source={picture} contentFit="contain" style={styles.wardrobe} /> : null}
      <Text style={[styles.controlText, { fontSize: font.small * uiScale }]}>{label}</Text>
    </Pressable>
  );
}

const DOING = { rest: '正在休息 ', study: '正在自习 ', work: '正在打工 ' } as const;

function StatusChips({ home: { pet }, stage }: { home: Home; stage: string }) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const focused = useIsFocused();
  const activity = mipoActiveActivity(pet);
  return (
    <View style={styles.chips}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${stage}，Lv.${pet.level}，查看${petNameOf(pet)}的状态与成长`}
        hitSlop={8}
        onPress={() => navigation.navigate('珀珀小屋')}
        style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
      >
        <Icon name="leaf-outline" size={14} color={colors.brand} />
        <Text numberOfLines={1} style={styles.chipText}>{`${stage} · Lv.${pet.level}`}</Text>
        <Icon name="chevron-forward" size={12} color={colors.muted} />
      </Pressable>
      <View style={[styles.chip, { backgroundColor: colors.violetTint }]}>
        <Icon name="sparkles-outline" size={14} color={colors.violet} />
        {activity ? (
          <ActivityCountdownText
            active={focused}
            prefix={DOING[activity.key]}
            targetMs={activity.endsAt}
            style={styles.chipText}
          />
        ) : (
          <Text style={styles.chipText}>空闲</Text>
        )}
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  section: {
    alignItems: 'center',
    gap: spacing.md,
    paddingBottom: spacing.lg,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.card,
  },
  stage: {
    width: '100%',
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingBottom: spacing.md,
    borderRadius: radius.xl,
    overflow: 'hidden',
  },
  edge: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, borderWidth: 1, borderRadius: radius.xl },
  scrim: { backgroundColor: 'rgba(249,252,250,0.24)' },
  controls: {
    position: 'absolute',
    top: spacing.md,
    left: spacing.md,
    right: spacing.md,
    flexDirection: 'row',
    justifyContent: 'space-between',
  },
  control: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.glassStrong,
  },
  controlText: { fontWeight: font.w_semibold, color: colors.brandDark },
  wardrobe: { width: 22, height: 22 },
  pet: { alignItems: 'center', justifyContent: 'center' },
  light: { position: 'absolute', opacity: 0.5 },
  patted: { transform: [{ scale: 0.97 }] },
  pressed: { opacity: 0.7 },
  voice: { alignSelf: 'stretch', minHeight: 56, justifyContent: 'center', paddingHorizontal: spacing.lg },
  mood: {
    alignSelf: 'center',
    maxWidth: '100%',
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: radius.pill,
    backgroundColor: colors.cardTint,
  },
  moodText: { fontSize: font.body, color: colors.inkSoft },
  chips: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 6, paddingHorizontal: spacing.lg },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 30,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  chipText: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.inkSoft },
}));
