/*
 * Checks the small building blocks of the core with in-memory stores and hand-made inputs:
 * overlapping calls, listeners, account bindings, stored values, text, bytes, days and the choice
 * of a voice. The tests of overlapping work start several calls without awaiting the first, then
 * compare the answers and the order in which things were recorded. Expected digests and base64
 * come from Node, so they do not depend on the code under test. Each test builds its own objects,
 * but console.error is shared and has to be put back.
 */
import { createHash } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { createAccountEpoch } from './account';
import { joinBytes, latin1Bytes, toBase64, utf8Bytes } from './bytes';
import { cnDayKey, localDayKey, shiftLocalCalendarMonth } from './days';
import { createGeneration } from './generation';
import { shuffled } from './lists';
import { createKeyedLocks, dropWhileRunning, onceUntilFailure, singleFlight } from './overlap';
import { createKeyedQueue } from './queue';
import { createSha256, sha256Hex } from './sha256';
import { createEmitter, createSlot } from './signals';
import { createMemoryStore, createStoredValue } from './storage';
import { oneLine, ownEntry, takeUnits } from './text';
import { voiceFor } from './voices';

const pause = (ms = 1) => new Promise((resolve) => setTimeout(resolve, ms));

describe('late and overlapping work', () => {
  it('knows only the newest round as current', () => {
    const generation = createGeneration();
    const first = generation.next();
    // Raises the counter to 2, so the first ticket, which holds 1, is stale. The bump below makes
    // it 3 and ends the second round too.
    const second = generation.next();
    expect([first(), second()]).toEqual([false, true]);
    generation.bump();
    expect(second()).toBe(false);
  });

  it('runs one key in order and goes on after a failure, while other keys do not wait', async () => {
    const queue = createKeyedQueue();
    const seen: string[] = [];
    const slow = queue('a', async () => {
      await pause(5);
      seen.push('a1');
      throw new Error('lost');
    });
    // Queued while slow still waits its 5 ms. 'a2' must come after 'a1' although slow rejects, and
    // 'b' comes before both because its key has nothing to wait for.
    const next = queue('a', async () => seen.push('a2'));
    const other = queue('b', async () => seen.push('b'));
    await expect(slow).rejects.toThrow('lost');
    await Promise.all([next, other]);
    expect(seen).toEqual(['b', 'a1', 'a2']);
  });

  it('joins, drops or remembers a second call', async () => {
    let calls = 0;
    const work = async () => {
      calls += 1;
      await pause();
      // Read after the wait, when all overlapping calls have been counted. Had both joined calls
      // run, calls would be 2 here and neither would reject.
      if (calls === 1) throw new Error('first');
      return calls;
    };
    const joined = singleFlight(work);
    await expect(Promise.allSettled([joined(), joined()])).resolves.toMatchObject([
      { status: 'rejected' },
      { status: 'rejected' },
    ]);
    expect(calls).toBe(1);
    const dropped = dropWhileRunning(work);
    // The counter goes on from 1, so the one run that starts answers 2. Two runs would both have
    // answered 3.
    expect(await Promise.all([dropped(), dropped()])).toEqual([2, undefined]);
    // Makes the next run the first again, so that it fails and the one after it succeeds.
    calls = 0;
    const kept = onceUntilFailure(work);
    await expect(kept()).rejects.toThrow('first');
    // The failure was forgotten, so one new run answers all three callers with 2. Three separate
    // runs would have raised the counter to 4 before any of them read it.
    expect(await Promise.all([kept(), kept(), kept()])).toEqual([2, 2, 2]);
  });

  it('runs one action of each key at a time, and frees the key after a failure', async () => {
    const locks = createKeyedLocks();
    const seen: string[] = [];
    locks.subscribe(() => seen.push([...locks.get()].join()));
    const failing = locks.run('a', () => pause().then(() => Promise.reject(new Error('lost'))));
    const other = locks.run('b', async () => 'b');
    // The second call for 'a' comes while the first waits on its timer, so its action never starts
    // and the set of busy keys does not change.
    expect([locks.isBusy('a'), await locks.run('a', async () => 'dropped')]).toEqual([true, undefined]);
    expect(await other).toBe('b');
    await expect(failing).rejects.toThrow('lost');
    expect(await locks.run('a', async () => 'again')).toBe('again');
    // One entry for each change: a starts, b starts, b ends, a fails, then a starts and ends
    // again. The dropped call left no entry.
    expect(seen).toEqual(['a', 'a,b', 'a', '', 'a', '']);
  });
});

describe('signals', () => {
  it('tells every listener, also after one has thrown or left', () => {
    const emitter = createEmitter<number>();
    const seen: string[] = [];
    const silent = console.error;
    // Muted while a listener throws on purpose, and put back before the check, so that a mismatch
    // there does not leave it muted for later tests.
    console.error = () => undefined;
    emitter.subscribe(() => {
      throw new Error('mine');
    });
    const leave = emitter.subscribe((value) => {
      seen.push(`one ${value}`);
      // Leaves in the middle of the first emit: the listener after it must still get 1, and this
      // one must not get 2.
      leave();
    });
    emitter.subscribe((value) => seen.push(`two ${value}`));
    emitter.emit(1);
    emitter.emit(2);
    console.error = silent;
    expect(seen).toEqual(['one 1', 'two 1', 'two 2']);
  });

  it('lets a late owner of a slot remove only its own callback', () => {
    const slot = createSlot<(value: number) => number>();
    const removeFirst = slot.set((value) => value + 1);
    slot.set((value) => value * 10);
    // Comes after the slot has passed to the second callback, so it must do nothing: 2 gives 20,
    // not 3.
    removeFirst();
    expect(slot.call(2)).toBe(20);
  });
});

describe('account and storage', () => {
  it('makes bindings of a former account stale, also when the same account comes back', () => {
    const epoch = createAccountEpoch();
    epoch.activate('a');
    // Made at epoch 1. Activating 'a' again changes nothing, but null and then 'a' raise the epoch
    // to 3, so the binding stays stale although the account id matches again.
    const binding = epoch.bind();
    expect(epoch.activate('a')).toBe(false);
    expect(binding.isCurrent()).toBe(true);
    epoch.activate(null);
    epoch.activate('a');
    expect(binding.isCurrent()).toBe(false);
  });

  it('reads damaged or foreign data as absent and keeps the order of writes', async () => {
    // One entry is cut-off JSON, the other is valid JSON of a type that decode refuses. Both must
    // read as null instead of throwing.
    const store = createMemoryStore({ broken: '{"a"', foreign: '7' });
    const storedValue = createStoredValue(store);
    const decode = (json: unknown) => (typeof json === 'string' ? json : null);
    expect(await storedValue({ key: 'broken', decode }).read()).toBeNull();
    expect(await storedValue({ key: 'foreign', decode }).read()).toBeNull();
    const value = storedValue({ key: 'v', decode });
    // Neither write is awaited, so the read below gives 'new' only if it waits for both and they
    // run in the order of the calls.
    void value.write('old');
    void value.write('new');
    expect(await value.read()).toBe('new');
  });

  it('loses no change to a stored list when several come at once', async () => {
    const decode = (json: unknown) => (Array.isArray(json) ? (json as number[]) : null);
    const list = createStoredValue(createMemoryStore())({ key: 'list', decode });
    // All three start before any has finished. If each read the list before the others had
    // written, the last write would win and two entries would be lost.
    await Promise.all([1, 2, 3].map((entry) => list.update((held) => [...(held ?? []), entry])));
    expect(await list.read()).toEqual([1, 2, 3]);
    await list.update(() => null);
    expect(await list.read()).toBeNull();
  });
});

describe('text, bytes and days', () => {
  it('never finds what a table only inherits', () => {
    // A plain lookup would find the constructor that every object literal inherits.
    expect(ownEntry({ a: 1 }, 'constructor')).toBeUndefined();
  });

  it('cuts a text without halving an emoji', () => {
    // The emoji takes two UTF-16 units, 9 and 10. A cut at 9 would split it, so the text ends at
    // 8.
    expect([8, 9, 10].map((count) => takeUnits('abcdefgh🌱', count))).toEqual(['abcdefgh', 'abcdefgh', 'abcdefgh🌱']);
    // Runs of white space shrink to one space and the ends are trimmed, which leaves 5 units. At 3
    // the ellipsis comes on top of the units kept.
    expect([3, 5].map((count) => oneLine('  夜班\n\t 三点 ', count))).toEqual(['夜班 …', '夜班 三点']);
  });

  it('shuffles from the last place to the second, without touching the list given', () => {
    const list = [1, 2, 3, 4];
    // The first draw swaps places 3 and 0. Then floor(0.99 * 3) = 2 and floor(0.5 * 2) = 1 leave
    // places 2 and 1 as they are, giving 4, 2, 3, 1.
    const draws = [0, 0.99, 0.5];
    expect(shuffled(list, () => draws.shift() ?? 0)).toEqual([4, 2, 3, 1]);
    expect(list).toEqual([1, 2, 3, 4]);
  });

  it('agrees with the platform on digests and base64, however the data is cut', () => {
    // Sizes around the edges of SHA-256's 64-byte blocks: padding needs at least 9 bytes, so 55
    // still fits into one block and 56 takes a second, as do 119 and 120 one block later.
    for (const size of [0, 1, 55, 56, 63, 64, 65, 119, 120, 1000]) {
      const bytes = Uint8Array.from({ length: size }, (_, i) => (i * 37) & 0xff);
      const expected = createHash('sha256').update(bytes).digest('hex');
      const hash = createSha256();
      // Since 7 does not divide 64, pieces straddle the block edges. Size 0 gives no pieces, so
      // the hash is read without any update.
      const pieces = Array.from({ length: Math.ceil(size / 7) }, (_, i) => bytes.subarray(i * 7, i * 7 + 7));
      for (const piece of pieces) hash.update(piece);
      expect([sha256Hex(bytes), hash.hex()]).toEqual([expected, expected]);
      expect(joinBytes(pieces)).toEqual(bytes);
      expect(toBase64(bytes)).toBe(Buffer.from(bytes).toString('base64'));
    }
    expect(sha256Hex('珀珀')).toBe(createHash('sha256').update('珀珀').digest('hex'));
    expect(latin1Bytes('é')).toEqual(Uint8Array.of(0xe9));
    expect(utf8Bytes('珀')).toHaveLength(3);
  });

  it('names days by their zone', () => {
    // 16:00 UTC on 31 December 2026 is midnight in UTC+8, so one millisecond less still belongs to
    // the old year.
    const newYearInChina = Date.UTC(2026, 11, 31, 16);
    expect([cnDayKey(newYearInChina), cnDayKey(newYearInChina - 1)]).toEqual(['2027-01-01', '2026-12-31']);
    // Follows the zone of the process that runs the tests, so it holds at UTC+8 or further east.
    expect(localDayKey(newYearInChina)).toBe('2027-01-01');
  });

  // Months count from 0, as in Date: 31 January 2024 plus one month is held to 29 February, while
  // 2025 stops at the 28th.
  it.each([
    [[2024, 0, 31], 1, [2024, 1, 29]],
    [[2025, 0, 31], 1, [2025, 1, 28]],
    [[2025, 2, 31], -1, [2025, 1, 28]],
    [[2025, 11, 15], 1, [2026, 0, 15]],
  ])('moves %j by %i months', ([year, month, day], months, [toYear, toMonth, toDay]) => {
    const shifted = shiftLocalCalendarMonth(new Date(year, month, day, 23, 59), months);
    expect(shifted).toEqual(new Date(toYear, toMonth, toDay, 23, 59));
  });
});

it.each([
  ['zh-CN', '', 'Mandarin'],
  ['zh-CN', 'Cantonese', 'Cantonese'],
  ['en-GB', '', 'British'],
  ['en-AU', '', 'American'],
  // A chosen voice reads only what it speaks.
  ['en-US', 'Mandarin', 'American'],
  ['fr-FR', '', 'Afrikaans'],
])('reads %s with the choice "%s" in the voice %s', (language, chosen, expected) => {
  // The tags differ in form, en_US beside en-GB and a bare cmn, so comparing whole strings would
  // not do. Afrikaans stands first and fits none of the languages asked for; the French row
  // expects it when nothing matches.
  const voices = Object.entries({
    Afrikaans: 'af',
    Cantonese: 'yue',
    Mandarin: 'cmn',
    American: 'en_US',
    British: 'en-GB',
  });
  const spoken = voices.map(([name, lang]) => ({ name, lang }));
  expect(voiceFor(spoken, chosen, language)?.name).toBe(expected);
});
