/*
 * Checks how account ids become folder addresses, then drives a share lifecycle whose folder
 * deletion is a mock. The second group starts signed in as account 'a', and counts deletions per
 * account to show when a clean-up waits for open renders and when it is skipped.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import {
  footprintImageCacheFileName,
  footprintImageCacheUserSegment,
  footprintShareAccountDirectory,
} from './shareCache';
import { createFootprintShareLifecycle } from './shareLifecycle';

const stale = '这次分享已失效或正在清理，请重新打开。';

describe('where share pictures lie', () => {
  it('gives each account one folder of its own', () => {
    expect(footprintShareAccountDirectory('u1')).toBe('file:///cache/Footprints/PrivateImageCache/u1/SingleShare');
    // The slashes in the id are encoded, so the address still splits into eight parts, as it does
    // for 'u1'.
    expect(footprintShareAccountDirectory('a/../b').split('/')).toHaveLength(8);
    expect(footprintImageCacheFileName('f/1', -1.5)).toBe('f%2F1-0.img');
  });

  it.each(['', '  ', '.', '..'])('refuses the account id "%s", which names no folder or the one above', (id) => {
    expect(() => footprintShareAccountDirectory(id)).toThrow('请登录后再分享。');
    expect(() => footprintImageCacheUserSegment(id)).toThrow();
  });
});

describe('share renders', () => {
  const deleteFolder = vi.fn(async (_userId: string) => {});
  let lifecycle: ReturnType<typeof createFootprintShareLifecycle>;
  beforeEach(async () => {
    deleteFolder.mockReset().mockResolvedValue();
    lifecycle = createFootprintShareLifecycle(deleteFolder);
    await lifecycle.activate('a');
    // Signing in as 'a' already deleted that folder twice; forgetting those calls lets each test
    // count from zero.
    deleteFolder.mockClear();
  });
  const deletions = (userId: string) => deleteFolder.mock.calls.filter(([id]) => id === userId).length;
  const begin = (userId = 'a') => lifecycle.begin(userId, () => {});

  it('stop when the account changes, whose folder goes at once and again after the last of them', async () => {
    const render = begin();
    render.assertCurrent();
    const switched = lifecycle.activate('b');
    expect(render.assertCurrent).toThrow(stale);
    // No render of 'b' is open, so both its deletions run through, while 'a' waits between its
    // first and second until `finish` is called.
    await vi.waitFor(() => expect(deletions('b')).toBe(2));
    expect(deletions('a')).toBe(1);
    render.finish();
    await switched;
    expect(deletions('a')).toBe(2);
    expect(() => begin('b')).not.toThrow();
    expect(() => begin('a')).toThrow(stale);
  });

  it('share one clean-up', async () => {
    const render = begin();
    const first = lifecycle.clear('a');
    expect(lifecycle.clear('a')).toBe(first);
    render.finish();
    await first;
    expect(deletions('a')).toBe(2);
  });

  it('stay off until a failed clean-up has been made up for', async () => {
    // The first deletion's failure is swallowed; the second one's makes `activate` reject and
    // leaves 'b' pending. Activating 'b' again therefore retries although the account has not
    // changed.
    deleteFolder.mockRejectedValue(new Error('busy'));
    await expect(lifecycle.activate('b')).rejects.toThrow('busy');
    expect(() => begin('b')).toThrow(stale);
    deleteFolder.mockResolvedValue();
    await lifecycle.activate('b');
    expect(() => begin('b')).not.toThrow();
    deleteFolder.mockClear();
    await lifecycle.activate('b');
    expect(deleteFolder).not.toHaveBeenCalled();
  });

  it('run the test of the caller too, also before they start', () => {
    const closed = () => {
      throw new Error('closed');
    };
    expect(() => lifecycle.begin('a', closed)).toThrow('closed');
  });
});
