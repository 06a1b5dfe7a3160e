/*
 * Lays a floating header over a page and gives it that page as the source of its blur. The content
 * sits inside the `BlurTarget` and the header beside it, so the header is no part of the picture
 * it blurs. The header's measured height can push the content down or be reported to the caller,
 * and each return to the page changes the key handed on for the blur.
 */
import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useReducer, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';
import { AppHeader, type AppHeaderProps, HEADER_CONTENT_INSET } from './AppHeader';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, spacing } from './theme';

type GlassHeaderScreenProps = Pick<AppHeaderProps, 'title' | 'eyebrow' | 'onBack' | 'right'> & {
  children?: ReactNode;
  /** The content scrolls under the header and begins at `HEADER_CONTENT_INSET`; off, it begins below the header. */
  contentUnderHeader?: boolean;
  onHeaderClearanceChange?(clearance: number): void;
};

export function GlassHeaderScreen({
  children,
  contentUnderHeader = true,
  onHeaderClearanceChange,
  ...header
}: GlassHeaderScreenProps) {
  useAppTheme();
  const target: BlurTargetRef = useRef(null);
  const [clearance, setClearance] = useState(HEADER_CONTENT_INSET);
  const remountKey = useReturns();
  // With content under the header and no listener nobody needs the height, so no layout handler is
  // set and no extra render follows.
  const measured = !contentUnderHeader || onHeaderClearanceChange !== undefined;

  function measure({ nativeEvent }: LayoutChangeEvent) {
    // A header 56 high gives 56 plus `spacing.md`. The layer's own `top: 4` is not added, so the
    // visible gap is 4 less than `spacing.md`.
    const next = nativeEvent.layout.height + spacing.md;
    setClearance(next);
    onHeaderClearanceChange?.(next);
  }

  return (
    <View style={styles.page}>
      <BlurTarget ref={target} style={styles.page}>
        {contentUnderHeader ? children : <View style={[styles.below, { marginTop: clearance }]}>{children}</View>}
      </BlurTarget>
      <View pointerEvents="box-none" onLayout={measured ? measure : undefined} style={styles.layer}>
        <AppHeader {...header} blurTarget={target} remountKey={remountKey} />
      </View>
    </View>
  );
}

/** Counts how often the user has come back to this page: its blur then shows a stale picture. */
function useReturns(): number {
  const focused = useIsFocused();
  // A ref, since leaving alone needs no render. The first focus finds it false and does not count:
  // open, leave, return gives 0, 0, 1.
  const left = useRef(false);
  const [returns, comeBack] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!focused) left.current = true;
    else if (left.current) {
      left.current = false;
      comeBack();
    }
  }, [focused]);
  return returns;
}

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  below: { flex: 1, overflow: 'hidden' },
  layer: { position: 'absolute', top: 4, left: 0, right: 0, zIndex: 10 },
}));
