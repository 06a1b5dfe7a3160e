import { type ComponentType, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { spacing } from '@/components/ui/theme';
import { runWhenIdle } from '@/core/idle';
import { measureModuleLoad } from '@/utils/moduleLoads';

// biome-ignore lint/suspicious/noExplicitAny: a wrapper hands on whatever its route gives it
export type Screen = ComponentType<any>;

const SKELETON_HEADER_HEIGHT = spacing.xs + spacing.sm + 2 * spacing.md + 42;
let registered = 0;

/** Where one screen's code comes from, and the screen itself once loaded. */
type Source = { load(): Promise<Screen>; loaded: Screen | null };

/**
 * A screen whose code is loaded on its first visit, once the app is idle. In the browser each is a file of its own; on
 * the phone its modules are only run then. The order of the calls gives the numbers that the timing log reports.
 */
export function lazyScreen(load: () => Promise<Screen>): Screen {
  const module = registered++;
  const source: Source = {
    loaded: null,
    async load() {
      source.loaded ??= await measureModuleLoad(module, load);
      return source.loaded;
    },
  };
  return (props) => <LazyScreen source={source} screenProps={props} />;
}

function LazyScreen({ source, screenProps }: { source: Source; screenProps: object }) {
  const [state, setState] = useState<{ Screen: Screen } | { failure: unknown } | null>(
    source.loaded && { Screen: source.loaded },
  );
  useEffect(() => {
    if (source.loaded) return;
    let shown = true;
    const request = runWhenIdle(
      () => {
        source.load().then(
          (Screen) => shown && setState({ Screen }),
          (failure: unknown) => shown && setState({ failure }),
        );
      },
      { timeout: 300 },
    );
    return () => {
      shown = false;
      request.cancel();
    };
  }, [source]);
  // Thrown while drawing, so that the app's error boundary offers a restart.
  if (state && 'failure' in state) throw state.failure;
  return state ? <state.Screen {...screenProps} /> : <Skeleton />;
}

function Skeleton() {
  const { colors } = useAppTheme();
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <View style={{ height: SKELETON_HEADER_HEIGHT }} />
    </View>
  );
}
