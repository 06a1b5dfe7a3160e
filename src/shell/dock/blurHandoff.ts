/** Which page feeds the dock's blur, and when its blur view has to be built anew. */
export type DockBlurTargetHandoff<T> = Readonly<{
  visibleTarget: T | null;
  activeTarget: T | null;
  /** The page that lost the focus last, while it was the active one. */
  suspendedTarget: T | null;
  remountKey: number;
}>;

export function initialDockBlurTargetHandoff<T>(): DockBlurTargetHandoff<T> {
  return { visibleTarget: null, activeTarget: null, suspendedTarget: null, remountKey: 0 };
}

export function reduceDockBlurTargetHandoff<T>(
  state: DockBlurTargetHandoff<T>,
  { target, active }: { target: T; active: boolean },
): DockBlurTargetHandoff<T> {
  if (!active) {
    return target === state.activeTarget ? { ...state, activeTarget: null, suspendedTarget: target } : state;
  }
  // The same page comes back after something lay over the tabs: its old blur view shows a stale picture.
  const returned = !state.activeTarget && state.suspendedTarget === target && state.visibleTarget === target;
  return {
    visibleTarget: target,
    activeTarget: target,
    suspendedTarget: null,
    remountKey: state.remountKey + (returned ? 1 : 0),
  };
}
