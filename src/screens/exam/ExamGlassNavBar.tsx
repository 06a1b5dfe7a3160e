import type { ReactNode } from 'react';
import { createThemedStyles, DockGlassPanel, spacing, useAppTheme } from '@/components/ui';
import type { BlurTargetRef } from '@/native/blur';

type ExamGlassNavBarProps = {
  children: ReactNode;
  /** The page that shows through. */
  blurTarget: BlurTargetRef;
  /** How far it floats above the bottom of the screen. */
  marginBottom: number;
};

/** The bar at the thumb that leads from one question or card to the next. */
export function ExamGlassNavBar({ children, blurTarget, marginBottom }: ExamGlassNavBarProps) {
  useAppTheme();
  return (
    <DockGlassPanel
      liquidRefraction={false}
      radius={28}
      blurTarget={blurTarget}
      style={[styles.bar, { bottom: marginBottom }]}
    >
      {children}
    </DockGlassPanel>
  );
}

const styles = createThemedStyles(() => ({
  bar: {
    position: 'absolute',
    left: spacing.md,
    right: spacing.md,
    zIndex: 10,
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.sm,
  },
}));
