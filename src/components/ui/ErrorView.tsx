/*
 * Shows a failed load as a `Placeholder` in warning colours, with a retry button only when
 * `onRetry` is given.
 */
import { Button } from './Button';
import { Placeholder } from './Placeholder';
import { useAppTheme } from './ThemeProvider';

/**
 * Undefined texts get the defaults, as when `DataState` hands on a missing `failed`; an empty
 * string is kept.
 */
type ErrorViewProps = { title?: string; hint?: string; onRetry?(): void };

/** Something could not be loaded. */
export function ErrorView({
  title = '没加载出来',
  hint = '网络不太顺畅（挂加速器/VPN 时容易断），稍等重试一下就好。',
  onRetry,
}: ErrorViewProps) {
  const { colors } = useAppTheme();
  return (
    <Placeholder
      icon="cloud-offline-outline"
      iconScale={28}
      bubble={60}
      color={colors.warning}
      ground={colors.warningTint}
      title={title}
      hint={hint}
      action={
        onRetry ? <Button label="重新加载" variant="secondary" size="sm" icon="refresh" onPress={onRetry} /> : null
      }
    />
  );
}
