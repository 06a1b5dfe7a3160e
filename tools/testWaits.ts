import { configure, getConfig } from '@testing-library/react';

// React tells a button that it may be pressed again a moment after drawing it so: quicker than any finger, but not
// than a test on a busy machine. What a test has waited for is therefore handed over a moment later.
const { asyncWrapper } = getConfig();
const { setImmediate: soon } = globalThis;

configure({
  // A busy machine needs more than the usual second. Only a test that fails waits this long.
  asyncUtilTimeout: 10_000,
  asyncWrapper: (wait) =>
    asyncWrapper(async () => {
      const found = await wait();
      await new Promise((resolve) => soon(resolve));
      return found;
    }),
});
