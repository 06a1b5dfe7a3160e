/*
 * Counts down to a deadline and reports when it is reached. The time left is worked out from the
 * clock on each render and not stored, so it stays right after a pause or a remount. The same
 * number drives the text, the warning colours and the call to `onExpire`.
 */
import { useEffect } from 'react';
import { Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { useClock } from '@/native/useClock';
import { formatExamRemaining } from '@/words/learningMockExam';

/**
 * Five minutes in milliseconds, 300,000; the chip is already urgent at exactly this value.
 */
const URGENT_MS = 5 * 60_000;

type MockExamTimerChipProps = { deadlineAt: number; onExpire(): void };

/** What is left of the time. It tells once when there is none. */
export function MockExamTimerChip({ deadlineAt, onExpire }: MockExamTimerChipProps) {
  const { colors } = useAppTheme();
  // Cut off at 0, so a deadline that has passed reads as no time left and not as a negative one.
  const left = Math.max(0, deadlineAt - useClock(deadlineAt));
  const isOver = left === 0;
  const expire = useStableCallback(onExpire);
  // Depends on `isOver` and not on the time left, so it does not run at every tick. If the time is
  // already up at mount, as with a paper resumed too late, it calls at once.
  useEffect(() => {
    if (isOver) expire();
  }, [isOver, expire]);
  const urgent = left <= URGENT_MS;
  const time = formatExamRemaining(left);
  return (
    <View accessible role="timer" aria-label={`剩余时间 ${time}`} style={[styles.chip, urgent && styles.urgent]}>
      <Icon name="timer-outline" size={iconSize.sm} color={urgent ? colors.danger : colors.muted} />
      <Text style={[styles.time, urgent && styles.urgentTime]}>{time}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingVertical: spacing.sm,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
  },
  urgent: { backgroundColor: colors.dangerTint },
  time: { fontSize: font.body, fontWeight: font.w_bold, fontVariant: ['tabular-nums'], color: colors.ink },
  urgentTime: { color: colors.dangerText },
}));
