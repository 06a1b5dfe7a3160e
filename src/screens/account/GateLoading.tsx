/*
 * Shows a spinner and, if it stays mounted for five seconds, the text given in waitingFor. Without
 * such a text the spinner stays alone however long it takes.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { font, spacing, useAppTheme } from '@/components/ui';

const EXPLAINED_AFTER_MS = 5_000;

/** Fills the screen while it is settled what to show. A wait that grows long says what it is for. */
export function GateLoading({ waitingFor }: { waitingFor?: string }) {
  const { colors } = useAppTheme();
  const [long, setLong] = useState(false);
  // The empty dependency list counts the time from mounting, so a waitingFor that changes on the
  // way does not start it again.
  useEffect(() => {
    // The third argument is handed to the callback, so this calls setLong(true).
    const timer = setTimeout(setLong, EXPLAINED_AFTER_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing.lg,
        padding: spacing.xxl,
        backgroundColor: colors.bg,
      }}
    >
      <ActivityIndicator accessibilityLabel="正在打开" color={colors.brand} />
      {long && waitingFor ? (
        <Text
          accessibilityLiveRegion="polite"
          style={{ fontSize: font.body, lineHeight: 22, textAlign: 'center', color: colors.inkSoft }}
        >
          {waitingFor}
        </Text>
      ) : null}
    </View>
  );
}
