/*
 * Defines the pieces of the home page that load on demand, each through a dynamic import that
 * picks out one named export. The finder also gets a frame to show in its place, so that frame is
 * imported statically, while the finder's props are a type import and load nothing.
 */
import { createElement } from 'react';
import { lazyOverlay, lazyPiece } from '@/components/lazyOverlay';
import type { FeatureFinderProps } from './features/FeatureFinder';
import { FinderFrame } from './features/FinderFrame';

/** What lies over the home page once it is asked for. */
export const MipoActivityChooser = lazyOverlay(
  async () => (await import('./care/MipoActivityChooser')).MipoActivityChooser,
);
/**
 * The import has to stay inside the function; a static one would load the sheet together with this
 * module.
 */
export const ActivitySheet = lazyOverlay(async () => (await import('./care/ActivitySheet')).ActivitySheet);
export const HomeFeatureDrawer = lazyOverlay(
  async () => (await import('./features/HomeFeatureDrawer')).HomeFeatureDrawer,
);
export const QuickToolsSelectionSheet = lazyOverlay(
  async () => (await import('./features/QuickToolsSelectionSheet')).QuickToolsSelectionSheet,
);
export const CompanionBackgroundPicker = lazyOverlay(
  async () => (await import('./CompanionBackgroundPicker')).CompanionBackgroundPicker,
);
export const NamingIdentityIntroModal = lazyOverlay(
  async () => (await import('./NamingIdentityIntroModal')).NamingIdentityIntroModal,
);

/** Comes with the first idle moment, too, and keeps its place until then. */
export const FeatureFinder = lazyPiece<FeatureFinderProps>(
  async () => (await import('./features/FeatureFinder')).FeatureFinder,
  ({ skinId }) => createElement(FinderFrame, { skinId }),
);
