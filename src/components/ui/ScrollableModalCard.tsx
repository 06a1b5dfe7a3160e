import type { ReactNode } from 'react';
import { Pressable, ScrollView, type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Icon } from './Icon';
import { ModalLayer } from './ModalLayer';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from './theme';

type ScrollableModalCardProps = {
  visible: boolean;
  title: string;
  subtitle?: string;
  /** Stands before the title. */
  icon?: ReactNode;
  titleStyle?: StyleProp<TextStyle>;
  onClose(): void;
  children?: ReactNode;
  footer?: ReactNode;
};

/** A card in the middle of the screen, for what is too long for a dialog. */
export function ScrollableModalCard({
  visible,
  title,
  subtitle,
  icon,
  titleStyle,
  onClose,
  children,
  footer,
}: ScrollableModalCardProps) {
  const { colors } = useAppTheme();
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      animation="fade"
      label={title}
      backdropLabel="关闭弹层"
      style={styles.place}
    >
      <View style={styles.card}>
        <View style={styles.header}>
          {icon}
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={[styles.title, titleStyle]}>
              {title}
            </Text>
            {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="关闭"
            hitSlop={8}
            onPress={onClose}
            style={styles.close}
          >
            <Icon name="close-circle" size={26} color={colors.faint} />
          </Pressable>
        </View>
        <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.body}>
          {children}
          <View style={styles.end} />
        </ScrollView>
        {footer ? <View style={styles.footer}>{footer}</View> : null}
      </View>
    </ModalLayer>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: 16 },
  card: {
    width: '100%',
    maxWidth: 520,
    minHeight: 220,
    maxHeight: '82%',
    padding: 16,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.sm },
  fill: { flex: 1 },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  subtitle: { marginTop: 4, fontSize: font.tiny, lineHeight: 18, color: colors.muted },
  close: { width: 34, height: 34, marginTop: -4, marginRight: -4, alignItems: 'center', justifyContent: 'center' },
  body: { flexShrink: 1, marginTop: spacing.sm },
  end: { height: 12 },
  footer: { paddingTop: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
}));
