import { ActivityIndicator, View } from 'react-native';
import { useAppTheme } from '@/components/ui/ThemeProvider';

/** Fills the screen for the moment in which the device is asked what to show. */
export function GateLoading() {
  const { colors } = useAppTheme();
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.bg }}>
      <ActivityIndicator accessibilityLabel="正在打开" color={colors.brand} />
    </View>
  );
}
