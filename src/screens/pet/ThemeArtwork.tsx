import { StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, radius, useAppTheme } from '@/components/ui';
import { type SkinMotif, skinVisualTheme } from '@/components/ui/skins';
import type { AppThemeItem } from '@/contracts/pet';

/** Coins and prices, readable on every ground that they stand on. */
export const COIN_INK = '#7A5C12';

const MOTIF_ICONS: Record<SkinMotif, IconName> = {
  aurora: 'sparkles',
  bloom: 'flower',
  leaf: 'leaf',
  paper: 'book',
  ribbon: 'ribbon',
  snow: 'snow',
  star: 'star',
  wyde: 'water',
};

type ThemeArtworkProps = { theme: AppThemeItem; height: number; iconSize: number };

/** A theme in its own colours, whatever the app is wearing. */
export function ThemeArtwork({ theme, height, iconSize }: ThemeArtworkProps) {
  const { surfaceSoft, accent, border, motif } = skinVisualTheme(theme.visualThemeId ?? theme.id);
  return (
    <View style={[artwork.ground, { height, backgroundColor: surfaceSoft }]}>
      <View style={[artwork.moon, { backgroundColor: `${accent}24` }]} />
      <View style={[artwork.frame, { borderColor: border }]}>
        <Icon name={MOTIF_ICONS[motif]} size={iconSize} color={accent} />
      </View>
    </View>
  );
}

/** How far the way to a theme is that is earned, not bought. */
export function ThemeProgress({ theme }: { theme: AppThemeItem }) {
  useAppTheme();
  const { owned, unlockProgressTarget: target = 0, unlockProgressCurrent = 0, unlockProgressUnit = '' } = theme;
  if (owned || target <= 0) return null;
  const current = Math.min(target, Math.max(0, unlockProgressCurrent));
  return (
    <View style={styles.progress}>
      <View style={styles.track}>
        <View style={[styles.bar, { width: `${(current / target) * 100}%` }]} />
      </View>
      <Text style={styles.text}>{`${current}/${target}${unlockProgressUnit}`}</Text>
    </View>
  );
}

const artwork = StyleSheet.create({
  ground: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  moon: { position: 'absolute', top: -46, right: -38, width: 150, height: 150, borderRadius: 75 },
  frame: {
    width: '70%',
    height: '68%',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: radius.md,
    backgroundColor: 'rgba(255,255,255,0.44)',
  },
});

const styles = createThemedStyles((colors) => ({
  progress: { gap: 3, marginTop: 4 },
  track: { height: 5, borderRadius: 3, overflow: 'hidden', backgroundColor: colors.brandTintStrong },
  bar: { height: 5, borderRadius: 3, backgroundColor: colors.brand },
  text: { fontSize: font.tiny, color: colors.muted },
}));
