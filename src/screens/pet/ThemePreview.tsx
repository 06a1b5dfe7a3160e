import { Pressable, ScrollView, Text, View } from 'react-native';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { AppThemeItem } from '@/contracts/pet';
import { ownedThemeHistory, unlockDetails } from '@/pet/themeTexts';
import { COIN_INK, ThemeArtwork, ThemeProgress } from './ThemeArtwork';

type PreviewProps = {
  disabled: boolean;
  /** The server is at it. */
  busy: boolean;
  onUse(theme: AppThemeItem): void;
  onClose(): void;
};

/** One theme, large, with its price and what may be done with it. Shown while there is one. */
export function ThemePreview({ theme, ...rest }: PreviewProps & { theme?: AppThemeItem }) {
  useAppTheme();
  return (
    <ModalLayer
      visible={theme !== undefined}
      onRequestClose={rest.onClose}
      animation="fade"
      label={theme?.name}
      style={styles.place}
    >
      {theme ? <PreviewCard theme={theme} {...rest} /> : null}
    </ModalLayer>
  );
}

function badge({ equipped, owned, priceCoins = 0 }: AppThemeItem): string {
  if (equipped) return '使用中';
  return owned ? '已拥有' : `${priceCoins} 金币`;
}

function primaryLabel({ equipped, owned, priceCoins = 0 }: AppThemeItem): string {
  if (equipped) return '正在使用';
  return owned ? '应用主题' : `${priceCoins} 金币解锁并应用`;
}

function PreviewCard({ theme, disabled, busy, onUse, onClose }: PreviewProps & { theme: AppThemeItem }) {
  const { colors } = useAppTheme();
  const details = unlockDetails(theme);
  return (
    <View style={styles.card}>
      <ScrollView showsVerticalScrollIndicator={false} style={styles.scroll}>
        <ThemeArtwork theme={theme} height={300} iconSize={72} />
        <View style={styles.texts}>
          <View style={styles.heading}>
            <Text accessibilityRole="header" style={styles.name}>
              {theme.name}
            </Text>
            <Text style={[styles.badge, !theme.owned && styles.price]}>{badge(theme)}</Text>
          </View>
          {theme.description ? <Text style={styles.description}>{theme.description}</Text> : null}
          {details ? <Text style={styles.detail}>{details}</Text> : null}
          {theme.owned ? <Text style={styles.detail}>{ownedThemeHistory(theme)}</Text> : null}
          <ThemeProgress theme={theme} />
        </View>
      </ScrollView>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="关闭主题预览"
        hitSlop={8}
        onPress={onClose}
        style={styles.close}
      >
        <Icon name="close" size={20} color={colors.ink} />
      </Pressable>
      <View style={styles.action}>
        <Button
          full
          size="lg"
          label={primaryLabel(theme)}
          loading={busy}
          disabled={disabled || theme.equipped}
          onPress={() => onUse(theme)}
        />
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 430,
    maxHeight: '90%',
    borderRadius: radius.xl,
    overflow: 'hidden',
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  scroll: { flexShrink: 1, flexGrow: 0 },
  texts: { gap: spacing.sm, padding: spacing.xl, paddingBottom: spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.md },
  name: { flexShrink: 1, fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  badge: {
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: radius.sm,
    overflow: 'hidden',
    fontSize: font.small,
    fontWeight: font.w_semibold,
    color: colors.brandDark,
    backgroundColor: accentWash(colors),
  },
  price: { color: COIN_INK, backgroundColor: colors.goldTint },
  description: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  detail: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  close: {
    position: 'absolute',
    top: spacing.md,
    right: spacing.md,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.glassStrong,
  },
  action: { padding: spacing.xl, paddingTop: spacing.md },
}));
