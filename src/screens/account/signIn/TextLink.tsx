import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import { useAppTheme } from '@/components/ui';
import { signInStyles } from './signInStyles';

type Props = { label: string; onPress(): void; disabled?: boolean; style?: StyleProp<ViewStyle> };

/** A step aside from the main action. */
export function TextLink({ label, onPress, disabled, style }: Props) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ disabled: !!disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [signInStyles.link, style, (pressed || disabled) && signInStyles.pressed]}
    >
      <Text style={signInStyles.linkText}>{label}</Text>
    </Pressable>
  );
}
