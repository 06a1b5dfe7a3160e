import { type ComponentType, useEffect, useState } from 'react';
import { AppAlert } from '@/components/ui';
import { runWhenIdle } from '@/core/idle';

type Source<P> = { loaded: ComponentType<P> | null; load(): Promise<ComponentType<P>> };

/** Loads once, however many ask. */
function once<P>(load: () => Promise<ComponentType<P>>): Source<P> {
  const source: Source<P> = {
    loaded: null,
    async load() {
      source.loaded ??= await load();
      return source.loaded;
    },
  };
  return source;
}

type Overlay = { visible: boolean; onClose(): void };

/**
 * A sheet or another layer of a page, whose code comes after the page itself: once the app is idle, so that it is there
 * when it is opened.
 */
export function lazyOverlay<P extends Overlay>(load: () => Promise<ComponentType<P>>): ComponentType<P> {
  const source = once(load);
  return (props) => <LazyOverlay source={source} layer={props} />;
}

function LazyOverlay<P extends Overlay>({ source, layer }: { source: Source<P>; layer: P }) {
  const { visible, onClose } = layer;
  const [Loaded, setLoaded] = useState(() => source.loaded);
  // biome-ignore lint/correctness/useExhaustiveDependencies: closing is only for the one who waits
  useEffect(() => {
    if (Loaded) return;
    let waits = true;
    async function begin() {
      try {
        const loaded = await source.load();
        if (waits) setLoaded(() => loaded);
      } catch {
        // What nobody waits for is asked for again when it is opened.
        if (!waits || !visible) return;
        onClose();
        AppAlert.alert('暂时打不开', '网络好像断开了，请检查后再试一次。');
      }
    }
    const request = visible ? null : runWhenIdle(begin);
    if (visible) void begin();
    return () => {
      waits = false;
      request?.cancel();
    };
  }, [Loaded, visible]);
  return Loaded ? <Loaded {...layer} /> : null;
}

/** A part of a page that may come a moment after it. What keeps its place is as high, so that nothing moves. */
export function lazyPiece<P extends object>(
  load: () => Promise<ComponentType<P>>,
  Place: ComponentType<P>,
): ComponentType<P> {
  const source = once(load);
  return (props) => <LazyPiece source={source} piece={props} Place={Place} />;
}

type LazyPieceProps<P> = { source: Source<P>; piece: P; Place: ComponentType<P> };

function LazyPiece<P extends object>({ source, piece, Place }: LazyPieceProps<P>) {
  const [Loaded, setLoaded] = useState(() => source.loaded);
  useEffect(() => {
    if (Loaded) return;
    const request = runWhenIdle(() => {
      source.load().then(
        (loaded) => setLoaded(() => loaded),
        () => undefined,
      );
    });
    return () => request.cancel();
  }, [Loaded, source]);
  const Shown = Loaded ?? Place;
  return <Shown {...piece} />;
}
