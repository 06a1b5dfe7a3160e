import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { ThemeInSight, useAppTheme } from '@/components/ui';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';

type DockBlurSceneProps = {
  children: ReactNode;
  onActiveTarget(target: BlurTargetRef, active: boolean): void;
  /** Room under the content for pages that end with a fixed bar. */
  reserveBottom?: number;
};

/** The frame of a tab's page: while it has the focus, the dock blurs what it shows. */
export function DockBlurScene({ children, onActiveTarget, reserveBottom = 0 }: DockBlurSceneProps) {
  const { colors } = useAppTheme();
  const target: BlurTargetRef = useRef(null);
  const focused = useIsFocused();
  useEffect(() => {
    if (!focused) return;
    onActiveTarget(target, true);
    return () => onActiveTarget(target, false);
  }, [focused, onActiveTarget]);
  return (
    <BlurTarget ref={target} style={[styles.fill, { backgroundColor: colors.bg }, !focused && outOfReach]}>
      <ThemeInSight shown={focused}>
        {reserveBottom > 0 ? <View style={[styles.fill, { paddingBottom: reserveBottom }]}>{children}</View> : children}
      </ThemeInSight>
    </BlurTarget>
  );
}

/** For the keyboard of a browser, which leaves the pages of the other tabs in place. The phone takes them off the screen. */
const outOfReach = { visibility: 'hidden' } as unknown as ViewStyle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
