import type { ReactNode } from 'react';
import { Platform, ScrollView, Text, View } from 'react-native';
import { ModalLayer } from './ModalLayer';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from './theme';

type FormSheetProps = {
  visible: boolean;
  title: string;
  /** What it leads to cannot be undone. */
  danger?: boolean;
  /** The back key. The form brings its own buttons; a press beside the card does nothing, so that no text is lost. */
  onClose(): void;
  children: ReactNode;
};

/** A card in the middle of the screen with something to fill in. */
export function FormSheet({ visible, title, danger, onClose, children }: FormSheetProps) {
  useAppTheme();
  return (
    <ModalLayer visible={visible} onRequestClose={onClose} animation="fade" label={title} style={styles.place}>
      <View {...keepFocus} style={styles.card}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.content}
        >
          <Text accessibilityRole="header" style={[styles.title, danger && styles.danger]}>
            {title}
          </Text>
          {children}
        </ScrollView>
      </View>
    </ModalLayer>
  );
}

/**
 * Browsers take the focus from a field before a press has ended. What a field says once it is left would then move the
 * pressed button away from under the finger. Phones leave the focus alone.
 */
const keepFocus = Platform.OS === 'web' && {
  onMouseDown(event: { target: Element; preventDefault(): void }) {
    if (event.target.closest('button, [role="button"]')) event.preventDefault();
  },
};

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 440,
    flexShrink: 1,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    overflow: 'hidden',
    ...shadow.float,
  },
  content: { gap: spacing.md, padding: spacing.xl },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  danger: { color: colors.dangerText },
}));
