import { memo } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { useClock } from '@/native/useClock';
import { formatActivityRemaining, formatActivityRemainingAccessibility } from '@/pet/activityTime';

type Props = {
  /** It ticks only while somebody looks. */
  active: boolean;
  compact?: boolean;
  prefix?: string;
  targetMs?: number | null;
  style?: StyleProp<TextStyle>;
};

/** How long the pet's activity still takes. */
export const ActivityCountdownText = memo(function ActivityCountdownText({
  active,
  compact = false,
  prefix = '',
  targetMs,
  style,
}: Props) {
  const now = useClock(active && targetMs ? targetMs : 0);
  return (
    <Text role="timer" aria-label={formatActivityRemainingAccessibility(targetMs, now)} style={style}>
      {prefix}
      {formatActivityRemaining(targetMs, now, compact)}
    </Text>
  );
});
