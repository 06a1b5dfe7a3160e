import type { AssetGroup } from './assetGroups';

/** How one picture that may still have to be downloaded looks over time. */

export const REMOTE_ASSET_SPINNER_DELAY_MS = 400;
/** Art that arrives sooner would make the empty place flicker. */
export const REMOTE_ASSET_MIN_PLACEHOLDER_DWELL_MS = 120;
export const REMOTE_ASSET_FADE_MS = 140;

export type RemoteAssetViewState = {
  /** "cached": on the device from the first; "arrived": came while the place was empty. */
  readonly phase: 'cached' | 'loading' | 'arrived' | 'settled_on_placeholder';
  readonly uri: string | null;
  readonly placeholderShownAtMs: number | null;
  readonly arrivedAtMs: number | null;
  readonly attempts: number;
};

export type RemoteAssetViewEvent =
  | { type: 'mount'; cachedUri: string | null; nowMs: number }
  | { type: 'arrived'; uri: string; nowMs: number }
  | { type: 'failed' }
  | { type: 'gave_up'; nowMs: number };

export function initialRemoteAssetViewState(first: { cachedUri: string | null; nowMs: number }): RemoteAssetViewState {
  const { cachedUri: uri, nowMs } = first;
  return uri
    ? { phase: 'cached', uri, placeholderShownAtMs: null, arrivedAtMs: nowMs, attempts: 0 }
    : { phase: 'loading', uri: null, placeholderShownAtMs: nowMs, arrivedAtMs: null, attempts: 0 };
}

/** Answers the very same state when nothing changes, so that nothing is drawn again. */
export function nextRemoteAssetViewState(
  state: RemoteAssetViewState,
  event: RemoteAssetViewEvent,
): RemoteAssetViewState {
  const uri = event.type === 'arrived' ? event.uri : event.type === 'mount' ? event.cachedUri : null;
  if (state.phase === 'cached' || state.phase === 'arrived') {
    return event.type === 'arrived' && uri !== state.uri ? { ...state, uri } : state;
  }
  if (uri && 'nowMs' in event) return { ...state, phase: 'arrived', uri, arrivedAtMs: event.nowMs };
  if (event.type === 'failed') return { ...state, attempts: state.attempts + 1 };
  return event.type === 'gave_up' && state.phase === 'loading' ? { ...state, phase: 'settled_on_placeholder' } : state;
}

export type RemoteAssetDisplay = Pick<AssetGroup, 'placeholder' | 'tint' | 'aspectRatio'> & {
  readonly uri: string | null;
  readonly fadeMs: number;
  readonly revealNotBeforeMs: number;
  readonly showSpinner: boolean;
  readonly settledOnPlaceholder: boolean;
};

export function projectRemoteAssetDisplay({
  state,
  group: { placeholder, tint, aspectRatio },
  nowMs,
}: {
  state: RemoteAssetViewState;
  group: Pick<AssetGroup, 'placeholder' | 'tint' | 'aspectRatio'>;
  nowMs: number;
}): RemoteAssetDisplay {
  const { phase, uri, placeholderShownAtMs, arrivedAtMs } = state;
  const fades = phase === 'loading' || phase === 'arrived';
  const shownAtMs = placeholderShownAtMs ?? (phase === 'arrived' ? (arrivedAtMs ?? 0) : nowMs);
  return {
    placeholder,
    tint,
    aspectRatio,
    uri,
    fadeMs: fades ? REMOTE_ASSET_FADE_MS : 0,
    revealNotBeforeMs: fades ? shownAtMs + REMOTE_ASSET_MIN_PLACEHOLDER_DWELL_MS : 0,
    showSpinner: phase === 'loading' && nowMs - shownAtMs >= REMOTE_ASSET_SPINNER_DELAY_MS,
    settledOnPlaceholder: phase === 'settled_on_placeholder',
  };
}

/** The theme's colours where it has both, so that an empty place belongs to its page. */
export function resolveRemoteAssetPlaceholderTint(colors: {
  themeSurface: string;
  themeEdge: string;
  fallback: AssetGroup['tint'];
}): AssetGroup['tint'] {
  const { themeSurface, themeEdge, fallback } = colors;
  return themeSurface.trim() && themeEdge.trim() ? [themeSurface, themeEdge] : fallback;
}
