/*
 * Walks one transition through opening, closing and cancelling, to show that outdated or repeated
 * ends do nothing.
 */
import { expect, it, vi } from 'vitest';
import { createTaskSheetTransition } from './sheetTransition';

it('lets only the end of the newest movement count, and closes once', () => {
  const sheet = createTaskSheetTransition();
  const done = vi.fn();
  expect(sheet.close()).toBeNull();

  const opening = sheet.enter();
  const closing = sheet.close() ?? 0;
  expect(sheet.close()).toBeNull();
  // close() has begun a newer movement, so the token of the opening is outdated and done is not
  // called.
  sheet.finishEnter(opening, done);
  expect(done).not.toHaveBeenCalled();
  sheet.finishClose(closing, done);
  // The token is still the newest, but the phase is already 'hidden', so this repeat is ignored.
  sheet.finishClose(closing, done);
  expect(done).toHaveBeenCalledOnce();

  const again = sheet.enter();
  // cancel() begins a movement of its own, which makes the token in again outdated.
  sheet.cancel();
  sheet.finishEnter(again, done);
  expect(done).toHaveBeenCalledOnce();
});
