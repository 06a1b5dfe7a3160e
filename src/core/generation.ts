import { useEffect, useMemo } from 'react';

export type Generation = {
  /** Starts a new round and returns the test for "is this round still the current one?". */
  next(): () => boolean;
  /** Ends the current round without starting another. */
  bump(): void;
};

/** Drops late results: take a ticket before a wait, test it after. */
export function createGeneration(): Generation {
  let current = 0;
  return {
    next() {
      current += 1;
      const mine = current;
      return () => mine === current;
    },
    bump() {
      current += 1;
    },
  };
}

/** A generation that also ends when the component leaves the screen or one of the keys changes. */
export function useGeneration(...keys: readonly unknown[]): Generation {
  const generation = useMemo(createGeneration, []);
  useEffect(() => () => generation.bump(), [generation, ...keys]);
  return generation;
}
