import type { ReactNode } from 'react';
import {
  type DimensionValue,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from './Button';
import { Icon } from './Icon';
import { ModalLayer, type ModalLayerProps } from './ModalLayer';
import { RoundButton } from './RoundButton';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, shadow, spacing } from './theme';

export type AppBottomSheetProps = {
  visible: boolean;
  title: string;
  subtitle?: string;
  /** Every way of closing calls this; the owner then sets `visible` to false. */
  onClose(): void;
  children?: ReactNode;
  footer?: ReactNode;
  /** Off for content that scrolls by itself. */
  scrollable?: boolean;
  contentStyle?: StyleProp<ViewStyle>;
  maxHeight?: DimensionValue;
  /** Turns the round close button into a filled one with this text, such as "完成". */
  closeLabel?: string;
  /** For a form: "取消" before the title, and this after it. */
  save?: { label: string; busy?: boolean; onPress(): void };
  /** One step back within the sheet: an arrow before the title. */
  back?: { label: string; onPress(): void };
  /** What listeners hear for the area beside the panel and for the close button, where the usual words do not fit. */
  spoken?: { backdrop?: string; close?: string };
} & Pick<ModalLayerProps, 'animation' | 'onSettled'>;

/** The panel that slides up from the bottom edge. */
export function AppBottomSheet({
  visible,
  title,
  subtitle,
  onClose,
  children,
  footer,
  scrollable = true,
  contentStyle,
  maxHeight = '88%',
  closeLabel,
  save,
  back,
  spoken,
  animation = 'slide',
  onSettled,
}: AppBottomSheetProps) {
  useAppTheme();
  const { bottom } = useSafeAreaInsets();
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      animation={animation}
      onSettled={onSettled}
      label={title}
      backdropLabel={spoken?.backdrop ?? `关闭${title}`}
      style={styles.place}
    >
      <View style={[styles.panel, { maxHeight, paddingBottom: Math.max(bottom, spacing.md) }]}>
        <View style={styles.grabber} />
        <View style={styles.header}>
          {back ? <RoundButton icon="chevron-back" {...back} /> : null}
          {save ? <Button label="取消" size="sm" variant="ghost" onPress={onClose} /> : null}
          <View style={[styles.headings, save && styles.centred]}>
            {/* It may be what the user wrote, of any length; the choices below have to stay in reach. */}
            <Text accessibilityRole="header" numberOfLines={3} style={styles.title}>
              {title}
            </Text>
            {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
          </View>
          {save ? (
            <Button label={save.label} size="sm" loading={save.busy} onPress={save.onPress} />
          ) : (
            <CloseControl label={closeLabel} spoken={spoken?.close} onPress={onClose} />
          )}
        </View>
        {scrollable ? (
          <ScrollView
            nestedScrollEnabled
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            style={styles.scroller}
            contentContainerStyle={[styles.body, contentStyle]}
          >
            {children}
          </ScrollView>
        ) : (
          <View style={[styles.scroller, styles.body, contentStyle]}>{children}</View>
        )}
        {footer ? <View style={styles.footer}>{footer}</View> : null}
      </View>
    </ModalLayer>
  );
}

function CloseControl({ label, spoken, onPress }: { label?: string; spoken?: string; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken ?? label ?? '关闭'}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [label ? styles.done : styles.close, pressed && styles.pressed]}
    >
      {label ? (
        <Text style={styles.doneText}>{label}</Text>
      ) : (
        <Icon name="close" size={iconSize.lg} color={colors.muted} />
      )}
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { justifyContent: 'flex-end', alignItems: 'center' },
  panel: {
    width: '100%',
    maxWidth: 640,
    minHeight: 180,
    borderTopLeftRadius: radius.xl,
    borderTopRightRadius: radius.xl,
    backgroundColor: colors.bgSolid,
    ...shadow.float,
  },
  grabber: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginTop: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: colors.line,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.xl,
    paddingTop: spacing.sm,
    paddingBottom: spacing.md,
  },
  headings: { flex: 1, gap: 2 },
  centred: { alignItems: 'center' },
  title: { color: colors.ink, fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold },
  subtitle: { color: colors.muted, fontSize: font.small, lineHeight: 19 },
  close: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
    backgroundColor: colors.cardTint,
  },
  done: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: radius.pill,
    backgroundColor: colors.brand,
  },
  doneText: { color: colors.onBrand, fontSize: font.body, fontWeight: font.w_semibold },
  scroller: { flexGrow: 0, flexShrink: 1 },
  body: { gap: spacing.md, paddingHorizontal: spacing.xl, paddingBottom: spacing.lg },
  footer: {
    paddingHorizontal: spacing.xl,
    paddingTop: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
  },
  pressed: { opacity: 0.84, transform: [{ scale: 0.988 }] },
}));
