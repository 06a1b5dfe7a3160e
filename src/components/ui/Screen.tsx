import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { dragToHideKeyboard } from './dragToHideKeyboard';
import { merged } from './mergedStyle';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, spacing } from './theme';

type ScreenProps = {
  children?: ReactNode;
  scroll?: boolean;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
};

/** The plain page: its content keeps to a readable width on every window. */
export function Screen({ children, scroll = true, style, contentStyle }: ScreenProps) {
  useAppTheme();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  if (!scroll) return <View style={[styles.page, merged({ padding: gutter }, style)]}>{children}</View>;
  return (
    <ScrollView
      {...dragToHideKeyboard}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      style={[styles.page, style]}
      contentContainerStyle={[
        styles.content,
        merged({ maxWidth: contentMaxWidth, padding: gutter, paddingBottom: spacing.xxxl }, contentStyle),
      ]}
    >
      {children}
    </ScrollView>
  );
}

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { width: '100%', alignSelf: 'center' },
}));
