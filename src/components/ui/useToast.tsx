import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from './theme';

const SHOWN_MS = 2400;

export type ToastApi = {
  /** Says one short thing. It goes by itself; the next one takes its place and starts its time anew. */
  showToast(text: string): void;
  /** To be drawn last in the area at whose lower edge it floats. */
  toast: ReactNode;
};

export function useToast(): ToastApi {
  const [told, setTold] = useState<{ text: string } | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const showToast = useCallback((text: string) => {
    clearTimeout(timer.current);
    setTold({ text });
    timer.current = setTimeout(() => setTold(null), SHOWN_MS);
  }, []);
  return { showToast, toast: <Toast text={told?.text} /> };
}

/** The frame is there before the text: screen readers speak what changes in it, not what comes with it. */
function Toast({ text }: { text?: string }) {
  useAppTheme();
  return (
    <View aria-live="polite" pointerEvents="none" style={styles.place}>
      {text ? (
        <View style={styles.pill}>
          <Text style={styles.text}>{text}</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { position: 'absolute', left: spacing.lg, right: spacing.lg, bottom: spacing.xxl, alignItems: 'center' },
  pill: {
    maxWidth: 420,
    paddingHorizontal: spacing.lg,
    paddingVertical: 10,
    borderRadius: radius.xl,
    backgroundColor: colors.ink,
    ...shadow.float,
  },
  text: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_medium, textAlign: 'center', color: colors.surface },
}));
