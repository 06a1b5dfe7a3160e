/*
 * Lays out the pages that stand between sign-in and the app, and offers the button that leaves
 * them by signing out. The page supplies only the frame: its children bring their own content and
 * place the button where they want it. Both parts draw on the one style sheet at the end.
 */
import type { ReactNode } from 'react';
import { KeyboardAvoidingView, Pressable, ScrollView, Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { createThemedStyles, font, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { useAuth } from '@/session/authContext';

/** The page of a step between sign-in and the app: one column, clear of the keyboard. With a title, the pet stands above. */
export function GatePage({ title, children }: { title?: string; children: ReactNode }) {
  useAppTheme();
  const { gutter } = useResponsiveLayout();
  // Taps marked as "handled" reach a button at the first touch while the keyboard is open;
  // otherwise that touch would only close the keyboard.
  return (
    <KeyboardAvoidingView behavior="padding" style={styles.page}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[styles.content, { paddingHorizontal: gutter + spacing.xs }]}
      >
        <View style={styles.column}>
          {title ? (
            <View style={styles.heading}>
              <CharacterFace animation="happy" size={72} />
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
            </View>
          ) : null}
          {children}
        </View>
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

/** The quiet way out of a gate: it signs out at once and waits for nothing. */
export function LeaveButton({ label, disabled, testID }: { label: string; disabled?: boolean; testID?: string }) {
  useAppTheme();
  const { logout } = useAuth();
  // A failed sign-out is swallowed, so the press leaves no unhandled rejection and shows no
  // message here. The disabled state is given twice, once to block the press and once to announce
  // it.
  return (
    <Pressable
      accessibilityRole="button"
      aria-disabled={disabled}
      disabled={disabled}
      testID={testID}
      onPress={() => void logout().catch(() => undefined)}
      style={({ pressed }) => [styles.leave, (pressed || disabled) && styles.faded]}
    >
      <Text style={styles.leaveText}>{label}</Text>
    </Pressable>
  );
}

/**
 * With flexGrow the content is at least as tall as the view, so a short page is centred while a
 * long one can still grow and scroll.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1 },
  content: { flexGrow: 1, justifyContent: 'center', paddingVertical: spacing.xl },
  column: { width: '100%', maxWidth: 480, alignSelf: 'center', gap: spacing.lg },
  heading: { alignItems: 'center', gap: spacing.md },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold, textAlign: 'center' },
  leave: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  leaveText: { color: colors.muted, fontSize: font.body, fontWeight: font.w_medium },
  faded: { opacity: 0.55 },
}));
