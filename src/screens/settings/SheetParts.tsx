import { Text, View } from 'react-native';
import { EmailCodeHelp, type EmailCodeHelpProps } from '@/components/CodeHelp';
import { Button, createThemedStyles, font, spacing, TextField, useAppTheme } from '@/components/ui';

/** What a sheet is about. */
export function SheetText({ text }: { text: string }) {
  useAppTheme();
  return <Text style={styles.text}>{text}</Text>;
}

/** What has just happened, below its field. */
export function SheetHint({ text }: { text: string }) {
  useAppTheme();
  return (
    <Text accessibilityLiveRegion="polite" style={styles.hint}>
      {text}
    </Text>
  );
}

/** Where the code went, and what to do when it does not come. */
export function EmailCodeSent({ sentTo = '', canChangeAddress }: EmailCodeHelpProps) {
  if (!sentTo) return null;
  return (
    <>
      <SheetHint text={`验证码已发到 ${sentTo}，10 分钟内有效。`} />
      <EmailCodeHelp sentTo={sentTo} canChangeAddress={canChangeAddress} />
    </>
  );
}

type SheetButtonsProps = {
  cancelLabel?: string;
  onCancel(): void;
  confirmLabel: string;
  onConfirm(): void;
  busy: boolean;
  /** Takes the place of the spinner. */
  busyLabel?: string;
  disabled?: boolean;
  danger?: boolean;
};

/** The two ways out of a sheet. */
export function SheetButtons({
  cancelLabel = '取消',
  onCancel,
  confirmLabel,
  onConfirm,
  busy,
  busyLabel,
  disabled,
  danger,
}: SheetButtonsProps) {
  useAppTheme();
  return (
    <View style={styles.buttons}>
      <Button label={cancelLabel} variant="ghost" size="lg" disabled={busy} onPress={onCancel} style={styles.button} />
      <Button
        label={busy && busyLabel ? busyLabel : confirmLabel}
        variant={danger ? 'danger' : 'primary'}
        size="lg"
        disabled={busy || disabled}
        loading={busy && !busyLabel}
        onPress={onConfirm}
        style={styles.button}
      />
    </View>
  );
}

type ReasonFieldProps = { placeholder: string; value: string; onChangeText(text: string): void; busy: boolean };

/** For a person who will look into it. */
export function ReasonField({ busy, placeholder, ...field }: ReasonFieldProps) {
  return (
    <TextField
      {...field}
      accessibilityLabel="情况说明"
      placeholder={placeholder}
      multiline
      maxLength={500}
      editable={!busy}
      inputStyle={{ maxHeight: 200 }}
    />
  );
}

const styles = createThemedStyles((colors) => ({
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  buttons: { flexDirection: 'row', gap: spacing.md, marginTop: spacing.xs },
  // As wide as each other, unless one says more.
  button: { flexGrow: 1, flexShrink: 0, minWidth: '40%' },
}));
