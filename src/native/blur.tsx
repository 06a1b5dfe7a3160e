import { BlurTargetView, BlurView as PhoneBlurView } from 'expo-blur';
import type { BlurTargetProps, BlurViewProps } from './blur.types';

export type { BlurTargetRef, BlurViewProps } from './blur.types';

/** A blur view can go on showing what lay behind it earlier; only a new one is then right again. */
export const blurGoesStale: boolean = true;

/** Frames the content that a `BlurView` elsewhere on the page shows blurred. */
export function BlurTarget(props: BlurTargetProps) {
  return <BlurTargetView {...props} />;
}

/** Before Android 12 the phone draws a plain tint instead. */
export function BlurView(props: BlurViewProps) {
  return (
    <PhoneBlurView
      blurMethod="dimezisBlurViewSdk31Plus"
      blurReductionFactor={1}
      tint="systemUltraThinMaterial"
      {...props}
    />
  );
}
