import { type Ref, useCallback, useMemo, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { ApiError } from '@/api/errors';
import { spacing, TextField, type TextFieldProps } from '@/components/ui';
import type { CodeSent, PhoneCodeSent } from '@/contracts/account';
import { isRecord } from '@/core/text';
import { CooldownSendButtonInner, type CooldownSendButtonProps } from './VerificationCodeButton';
import { verificationCooldownSeconds, verificationCooldownUntil } from './VerificationCodeCooldown';

const LENGTH = 6;
const EMPTY = { code: '', target: '', sentTo: '', until: 0 };

/** What of a typed or pasted text can belong to a code. */
export const codeDigits = (text: string) => text.replace(/\D/gu, '').slice(0, LENGTH);
export const isWholeCode = (code: string) => /^\d{6}$/u.test(code);

/** One code on its way: what was typed, where it was sent and when the next one may be sent. */
export function useVerificationCode() {
  const [state, setState] = useState(EMPTY);
  const change = useCallback((part: Partial<typeof EMPTY>) => setState((held) => ({ ...held, ...part })), []);
  const actions = useMemo(
    () => ({
      type: (text: string) => change({ code: codeDigits(text) }),
      clearCode: () => change({ code: '' }),
      /** Has a code sent. A refusal that says how long to wait starts the countdown too. */
      async request(target: string, send: () => Promise<CodeSent | PhoneCodeSent>) {
        try {
          const answer = await send();
          const sentTo = 'maskedPhone' in answer ? answer.maskedPhone : answer.maskedEmail;
          change({ target, sentTo, until: verificationCooldownUntil(answer.retryAfterSeconds) });
        } catch (error) {
          const answer = error instanceof ApiError && isRecord(error.rawPayload) ? error.rawPayload : {};
          const until = verificationCooldownUntil(answer.retryAfterSeconds);
          if (until > 0) change({ target, until });
          throw error;
        }
      },
      /** The number or address as it stands now: what was sent to another one is of no use any more. */
      aimAt: (target: string | null) => setState((held) => (held.target && held.target !== target ? EMPTY : held)),
      forget: () => setState(EMPTY),
      /** A new start that must not shorten the wait. */
      restart: () => change({ code: '', sentTo: '' }),
    }),
    [change],
  );
  const { code, sentTo, until } = state;
  return { code, sentTo, until, ...actions, isWaiting: () => verificationCooldownSeconds(until) > 0 };
}

export type VerificationCode = ReturnType<typeof useVerificationCode>;

type Props = Pick<
  TextFieldProps,
  'label' | 'accessibilityLabel' | 'placeholder' | 'editable' | 'onSubmitEditing' | 'submitBehavior' | 'returnKeyType'
> &
  Omit<CooldownSendButtonProps, 'until' | 'onPress' | 'extraStyle'> & {
    entry: Pick<VerificationCode, 'code' | 'type' | 'until'>;
    onSend(): void;
    ref?: Ref<TextInput>;
  };

/** The field for a code with the button that sends it. */
export function VerificationCodeField({
  entry,
  onSend,
  busy,
  idleLabel,
  accessibilityIdleLabel,
  accessibilityCooldownSuffix,
  overrideLabel,
  disabledExtra,
  ref,
  ...field
}: Props) {
  return (
    <View style={styles.row}>
      <TextField
        accessibilityLabel={field.label ? undefined : field.placeholder}
        {...field}
        ref={ref}
        value={entry.code}
        onChangeText={entry.type}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        style={styles.field}
      />
      <CooldownSendButtonInner
        until={entry.until}
        busy={busy}
        onPress={onSend}
        idleLabel={idleLabel}
        accessibilityIdleLabel={accessibilityIdleLabel}
        accessibilityCooldownSuffix={accessibilityCooldownSuffix}
        overrideLabel={overrideLabel}
        disabledExtra={disabledExtra}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.sm },
  field: { flex: 1 },
});
