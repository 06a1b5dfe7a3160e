import { NavigationContext } from '@react-navigation/native';
import { type ComponentType, useContext, useEffect, useState } from 'react';
import { View } from 'react-native';
import { ErrorView, spacing, useAppTheme } from '@/components/ui';
import { runWhenIdle } from '@/core/idle';
import { reopenIfReplaced } from '@/native/newerBuild';
import { measureModuleLoad } from '@/utils/moduleLoads';
import { PageBackButton } from './PageBackButton';

// biome-ignore lint/suspicious/noExplicitAny: a wrapper hands on whatever its route gives it
export type Screen = ComponentType<any>;

const SKELETON_HEADER_HEIGHT = spacing.xs + spacing.sm + 2 * spacing.md + 42;

/** Where one screen's code comes from, and the screen itself once loaded. */
type Source = { load(): Promise<Screen>; loaded: Screen | null };

/**
 * A screen, or a large piece of one, whose code is loaded when it is first shown, once the app is idle. In the browser
 * each is a file of its own; on the phone its modules are only run then. With a number, the timing log reports the load.
 */
export function lazyScreen<P extends object>(load: () => Promise<ComponentType<P>>, module?: number): ComponentType<P> {
  const source: Source = {
    loaded: null,
    async load() {
      source.loaded ??= await (module === undefined ? load() : measureModuleLoad(module, load));
      return source.loaded;
    },
  };
  return (props) => <LazyScreen source={source} screenProps={props} />;
}

type Loading = { Screen: Screen } | 'waiting' | 'failed';

function LazyScreen({ source, screenProps }: { source: Source; screenProps: object }) {
  const [state, setState] = useState<Loading>(source.loaded ? { Screen: source.loaded } : 'waiting');
  useEffect(() => {
    if (state !== 'waiting') return;
    let shown = true;
    const request = runWhenIdle(
      () => {
        source.load().then(
          (Screen) => shown && setState({ Screen }),
          (failure: unknown) => {
            console.warn('loading a screen failed', failure);
            if (shown) setState('failed');
          },
        );
      },
      { timeout: 300 },
    );
    return () => {
      shown = false;
      request.cancel();
    };
  }, [source, state]);
  if (state === 'waiting') return <Skeleton />;
  if (state === 'failed') return <LostScreen onRetry={() => setState('waiting')} />;
  return <state.Screen {...screenProps} />;
}

/** Stands in for a screen whose file could not be fetched; the rest of the app goes on. */
function LostScreen({ onRetry }: { onRetry(): void }) {
  const { colors } = useAppTheme();
  const inNavigator = useContext(NavigationContext) !== undefined;
  const retry = async () => {
    if (!(await reopenIfReplaced().catch(() => false))) onRetry();
  };
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <ErrorView onRetry={retry} />
      {inNavigator ? <PageBackButton /> : null}
    </View>
  );
}

function Skeleton() {
  const { colors } = useAppTheme();
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <View style={{ height: SKELETON_HEADER_HEIGHT }} />
    </View>
  );
}
