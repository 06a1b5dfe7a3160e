import { View } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles } from './theme';

type ProgressBarProps = {
  value: number;
  max?: number;
  /** What advances, for listeners. */
  label: string;
  color?: string;
  trackColor?: string;
};

/** How far something has come, seen and spoken. */
export function ProgressBar({ value, max = 100, label, color, trackColor }: ProgressBarProps) {
  useAppTheme();
  const share = max > 0 ? Math.min(1, Math.max(0, value / max)) : 0;
  return (
    <View
      accessible
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={max}
      aria-valuenow={Math.round(share * max)}
      style={[styles.track, trackColor ? { backgroundColor: trackColor } : null]}
    >
      <View style={[styles.bar, { width: `${share * 100}%` }, color ? { backgroundColor: color } : null]} />
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  track: { height: 8, borderRadius: 4, overflow: 'hidden', backgroundColor: colors.brandTintStrong },
  bar: { height: 8, borderRadius: 4, backgroundColor: colors.brand },
}));
