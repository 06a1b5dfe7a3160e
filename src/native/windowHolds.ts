import type { WindowHolds } from './windowHolds.types';

/** The phone has only one window. */
export const windowHolds: WindowHolds = {
  hold: () => () => {},
  names: async () => new Set(),
};
