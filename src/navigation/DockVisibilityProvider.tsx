/*
 * Collects requests to hide the dock and tells everything below the provider whether it is hidden.
 * Each source owns one flag, and the dock stays hidden while at least one flag is set.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';

/** Who can ask for the dock to go away. */
export type DockHideSource = 'study-detail';
type DockHideSources = Readonly<Record<DockHideSource, boolean>>;

export const EMPTY_DOCK_VISIBILITY: DockHideSources = { 'study-detail': false };

export function updateDockHiddenSource(sources: DockHideSources, source: DockHideSource, flag: boolean) {
  // Returning the same object for an unchanged flag lets React skip the update.
  return sources[source] === flag ? sources : { ...sources, [source]: flag };
}

export const hasHiddenDockSource = (sources: DockHideSources) => Object.values(sources).some(Boolean);

export type DockVisibility = { hidden: boolean; setHidden(source: DockHideSource, flag: boolean): void };

const DockVisibilityContext = createContext<DockVisibility | null>(null);

export function DockVisibilityProvider({ children }: { children: ReactNode }) {
  const [sources, setSources] = useState(EMPTY_DOCK_VISIBILITY);
  const setHidden = useCallback((source: DockHideSource, flag: boolean) => {
    // Working from the held state keeps the callback free of dependencies, so its identity is
    // stable.
    setSources((held) => updateDockHiddenSource(held, source, flag));
  }, []);
  const hidden = hasHiddenDockSource(sources);
  // Consumers render again only when the combined answer changes, not with each flag.
  const value = useMemo(() => ({ hidden, setHidden }), [hidden, setHidden]);
  return <DockVisibilityContext value={value}>{children}</DockVisibilityContext>;
}

export function useDockVisibility(): DockVisibility {
  const visibility = useContext(DockVisibilityContext);
  if (!visibility) throw new Error('useDockVisibility must be used inside DockVisibilityProvider');
  return visibility;
}
