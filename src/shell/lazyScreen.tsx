import { type ComponentType, useEffect, useState } from 'react';
import { View } from 'react-native';
import { PageBackButton } from '@/components/PageBackButton';
import { ErrorView, spacing, useAppTheme } from '@/components/ui';
import { runWhenIdle } from '@/core/idle';
import { reopenIfReplaced } from '@/native/newerBuild';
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
  const retry = async () => {
    if (!(await reopenIfReplaced().catch(() => false))) onRetry();
  };
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <ErrorView onRetry={retry} />
      <PageBackButton />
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
