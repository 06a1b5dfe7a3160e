/*
 * A centred dialog card with a title, a scrolling body and a column of buttons, laid over the
 * screen by ModalLayer. The caller owns visibility and supplies the buttons, so closing happens
 * only when the caller changes visible. DialogText gives body text its normal or quieter look.
 */
import type { ReactNode } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { createThemedStyles, font, ModalLayer, radius, shadow, spacing, useAppTheme } from '@/components/ui';

type ShellDialogProps = {
  visible: boolean;
  title: string;
  /**
   * Colours the title only; the buttons keep whatever look the caller gave them.
   */
  tone?: 'danger';
  /** What the back action does; without it the dialog stays until one of its buttons is pressed. */
  onBack?(): void;
  /** Buttons, the main one first. */
  actions: ReactNode;
  children: ReactNode;
};

/** The card for what the app itself has to say, whatever screen is below. */
export function ShellDialog({ visible, title, tone, onBack, actions, children }: ShellDialogProps) {
  useAppTheme();
  return (
    <ModalLayer visible={visible} onRequestClose={onBack ?? stay} animation="fade" label={title} style={styles.place}>
      <View style={styles.card}>
        <Text accessibilityRole="header" style={[styles.title, tone === 'danger' && styles.danger]}>
          {title}
        </Text>
        <ScrollView style={styles.scroll} contentContainerStyle={styles.body}>
          {children}
        </ScrollView>
        <View style={styles.actions}>{actions}</View>
      </View>
    </ModalLayer>
  );
}

/**
 * Stands in when no onBack is given: the layer's close request is taken and nothing happens.
 */
const stay = () => {};

export function DialogText({ children, quiet = false }: { children: ReactNode; quiet?: boolean }) {
  useAppTheme();
  return <Text style={quiet ? styles.quiet : styles.text}>{children}</Text>;
}

/**
 * The card may take at most 88% of the height. Only the scroll area shrinks, so a long body
 * scrolls while title and buttons stay in view; with flexGrow 0 a short body does not stretch the
 * card.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  card: {
    width: '100%',
    maxWidth: 440,
    maxHeight: '88%',
    padding: spacing.xl,
    gap: spacing.md,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  title: { fontSize: font.h2, lineHeight: 26, fontWeight: font.w_bold, color: colors.ink },
  danger: { color: colors.dangerText },
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { gap: spacing.md },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  quiet: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  actions: { gap: spacing.sm, marginTop: spacing.xs },
}));
