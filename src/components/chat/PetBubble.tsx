import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { assistantGround, createThemedStyles, radius, shadow, useAppTheme } from '@/components/ui';

/** What the pet says, or is about to say. */
export function PetBubble({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  useAppTheme();
  return <View style={[styles.bubble, style]}>{children}</View>;
}

const styles = createThemedStyles((colors) => ({
  bubble: {
    // Room for a line, also where there is none.
    minWidth: 42,
    minHeight: 41,
    maxWidth: '100%',
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderWidth: 1,
    borderColor: colors.assistantBorder,
    borderRadius: radius.lg,
    backgroundColor: assistantGround(colors),
    ...shadow.soft,
  },
}));
