/*
 * Shows a toggle that unfolds numbered advice for an e-mail code that has not arrived.
 * emailCodeHelpSteps builds the list from the contact address and from whether the address can
 * still be replaced; the component numbers the steps and frames them with the masked address and a
 * closing note. The folded state is all that is kept here, and it is lost when the component
 * unmounts.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { PUBLIC_LINKS } from '@/legal/publicLinks';
import { emailCodeHelpSteps } from './CodeHelpSteps';

export type EmailCodeHelpProps = {
  /** The masked address that the code went to. */
  sentTo?: string;
  /** The user has just typed the address and can still replace it. */
  canChangeAddress?: boolean;
};

/** Advice for a code that has not arrived, folded up under its field. */
export function EmailCodeHelp({ sentTo, canChangeAddress = false }: EmailCodeHelpProps) {
  useAppTheme();
  const [expanded, setExpanded] = useState(false);
  // Without canChangeAddress there are four steps: three fixed ones and the contact address. With
  // it, the advice to try another address comes in as step 4 and the contact moves to 5, so
  // writing to support stays the last resort. Each text is also the React key, so no two steps may
  // read the same.
  const steps = emailCodeHelpSteps({ canChangeAddress, contactEmail: PUBLIC_LINKS.contactEmail });
  return (
    <View style={styles.help}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="没收到验证码怎么办"
        accessibilityState={{ expanded }}
        hitSlop={8}
        onPress={() => setExpanded(!expanded)}
        style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
      >
        <Text style={styles.toggleText}>{expanded ? '收起 ▲' : '没收到验证码？点这里 ▼'}</Text>
      </Pressable>
      {expanded ? (
        <View style={styles.panel}>
          {sentTo ? (
            <Text style={styles.step}>
              我们把验证码发到了 <Text style={styles.address}>{sentTo}</Text>
            </Text>
          ) : null}
          {steps.map((step, index) => (
            <Text key={step} style={styles.step}>{`${index + 1}. ${step}`}</Text>
          ))}
          <Text style={styles.footnote}>{'邮件有时会慢个一两分钟才到，别急着连点 (´･ω･`)'}</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  help: { gap: spacing.sm, alignItems: 'flex-start' },
  toggle: { minHeight: 28, justifyContent: 'center' },
  toggleText: { color: colors.brand, fontSize: font.small, fontWeight: font.w_medium },
  pressed: { opacity: 0.6 },
  panel: {
    alignSelf: 'stretch',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.sm,
    backgroundColor: colors.brandTint,
  },
  step: { color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
  address: { color: colors.ink, fontWeight: font.w_semibold },
  footnote: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
}));
