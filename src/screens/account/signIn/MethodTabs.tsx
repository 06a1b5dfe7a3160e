import { Pressable, Text, View } from 'react-native';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, font, radius, shadow } from '@/components/ui/theme';
import type { SignInForm } from './signInForm';
import type { SignIn } from './useSignIn';

/** The ways in. One that this server does not have stays visible, but dimmed. */
export function MethodTabs({ signIn }: { signIn: SignIn }) {
  useAppTheme();
  const { form, capabilities, chooseMethod } = signIn;
  const tab = (method: SignInForm['method'], label: string, available = true) => {
    const selected = form.method === method;
    const disabled = !available && !selected;
    return (
      <Pressable
        accessibilityRole="tab"
        accessibilityState={{ selected, disabled }}
        aria-selected={selected}
        disabled={disabled}
        onPress={() => chooseMethod(method)}
        style={({ pressed }) => [
          styles.tab,
          selected && styles.selected,
          pressed && styles.pressed,
          disabled && styles.disabled,
        ]}
      >
        <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
      </Pressable>
    );
  };
  return (
    <View accessibilityRole="tablist" style={styles.tabs}>
      {tab('phone', '手机号', capabilities.sms)}
      {form.mode === 'login' ? tab('email_code', '邮箱', capabilities.emailCode) : null}
      {tab('password', form.mode === 'login' ? '密码' : '邮箱注册')}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  tabs: {
    flexDirection: 'row',
    padding: 4,
    borderRadius: radius.md,
    backgroundColor: colors.brandTintStrong,
  },
  tab: { flex: 1, minHeight: 40, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  selected: { backgroundColor: colors.surface, ...shadow.soft },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.45 },
  label: { color: colors.inkSoft, fontSize: font.body, fontWeight: font.w_medium },
  selectedLabel: { color: colors.brandDark, fontWeight: font.w_semibold },
}));
