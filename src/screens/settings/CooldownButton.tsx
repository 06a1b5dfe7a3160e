import type { StyleProp, ViewStyle } from 'react-native';
import { Button } from '@/components/ui';
import { CooldownSendButtonInner } from '@/components/VerificationCodeButton';
import { verificationCooldownSeconds } from '@/components/VerificationCodeCooldown';
import { useClock } from '@/native/useClock';

type CooldownButtonProps = {
  /** When the next code may be sent, in epoch milliseconds; 0 is now. */
  deadline?: number;
  busy: boolean;
  idleLabel: string;
  onPress(): void;
  /** "confirm" is the sheet's main button and counts silently. */
  variant?: 'code' | 'confirm';
  overrideLabel?: string;
  disabledExtra?: boolean;
  extraStyle?: StyleProp<ViewStyle>;
};

/** Sends a code and holds back the next one. While it counts, only the button is drawn anew. */
export function CooldownButton({ variant = 'code', deadline = 0, ...button }: CooldownButtonProps) {
  if (variant === 'confirm') return <ConfirmButton deadline={deadline} {...button} />;
  return <CooldownSendButtonInner until={deadline} {...button} />;
}

function ConfirmButton({
  deadline,
  busy,
  idleLabel,
  onPress,
  disabledExtra,
  extraStyle,
}: CooldownButtonProps & { deadline: number }) {
  const counting = verificationCooldownSeconds(deadline, useClock(deadline)) > 0;
  return (
    <Button
      label={idleLabel}
      size="lg"
      full
      loading={busy}
      disabled={counting || disabledExtra}
      onPress={onPress}
      style={extraStyle}
    />
  );
}
