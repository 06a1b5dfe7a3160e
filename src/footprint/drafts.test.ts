/*
 * Sets out what an editor may rely on when its draft is held for the session: how many drafts fit,
 * which are refused, and when one is dropped. Slots are reached by account and item id, with null
 * where there is no id yet, and a write tells by its boolean whether it was taken. The last test
 * covers a separate question, whether a draft differs enough to be worth keeping.
 */
import { beforeEach, expect, it } from 'vitest';
import {
  createFootprintSessionDraftStore,
  type FootprintSessionDraft,
  freezePendingFootprintCreate,
  hasFootprintDraftChanges,
} from './drafts';

/**
 * A complete, plain draft, so that a test names only the fields it is about.
 */
const draft = (changes: Partial<FootprintSessionDraft> = {}): FootprintSessionDraft => ({
  content: '',
  moods: [],
  tags: [],
  images: [],
  imagesChanged: false,
  aiEnabled: true,
  imageVisionEnabled: true,
  includeSnapshot: false,
  snapshot: null,
  pendingCreate: null,
  ...changes,
});

let store: ReturnType<typeof createFootprintSessionDraftStore>;
// A new store for each test, with account 'a' active, so no draft carries over and the limit of
// four starts unused.
beforeEach(() => {
  store = createFootprintSessionDraftStore();
  store.activate('a');
});

it('holds four drafts: a fifth is refused while the others can still be written', () => {
  const slots = [null, 'f1', 'f2', 'f3'].map((id) => store.access('a', id));
  expect(slots.map((slot) => slot.write(draft({ content: '一' })))).toEqual([true, true, true, true]);
  expect(store.access('a', 'f4').write(draft())).toBe(false);
  // Being full stops only new drafts: one already held can be written again, and a discard frees
  // its place for the fifth.
  expect(slots[1].write(draft({ content: '二' }))).toBe(true);
  slots[0].discard();
  expect(store.access('a', 'f4').write(draft())).toBe(true);
});

// Every row spoils one field of an otherwise acceptable draft, so the refusal comes from that
// field.
it.each<[string, Partial<FootprintSessionDraft>]>([
  ['ten photos', { images: Array(10).fill('x') }],
  ['a photo beyond its size', { images: ['x'.repeat(610_001)] }],
  ['a long text', { content: '长'.repeat(4001) }],
  ['four moods', { moods: ['1', '2', '3', '4'] }],
  ['a long tag', { tags: ['长'.repeat(65)] }],
  ['a pending create without an id', { pendingCreate: freezePendingFootprintCreate('', { type: 'manual' }) }],
])('refuses %s and keeps the earlier draft', (_, changes) => {
  const slot = store.access('a', null);
  slot.write(draft({ content: '早先的' }));
  expect(slot.write(draft(changes))).toBe(false);
  expect(slot.read()?.content).toBe('早先的');
});

it('drops a draft only for the version that was saved', () => {
  const slot = store.access('a', null);
  slot.write(draft({ content: '一' }));
  // Captured between two writes, so it stands for the first text. Acknowledging it must not throw
  // away the second one, typed while the first was being saved.
  const saved = slot.capture();
  slot.write(draft({ content: '二' }));
  expect(slot.acknowledge(saved)).toBe(false);
  expect(slot.acknowledge(undefined)).toBe(false);
  expect(slot.acknowledge(slot.capture())).toBe(true);
  // With the draft gone there is nothing to capture, and acknowledging undefined still reports
  // false.
  expect([slot.read(), slot.capture(), slot.acknowledge(undefined)]).toEqual([null, undefined, false]);
});

it('keeps a pending create unchanged until the server has it', () => {
  const images = ['data:image/jpeg;base64,AA'];
  const pendingCreate = freezePendingFootprintCreate('req-1', {
    type: 'manual',
    content: '一',
    images,
    mood: ['开心'],
  });
  // Changing the source array after freezing shows that the pending create has its own copy: the
  // late image is not in it.
  images.push('late');
  const slot = store.access('a', null);
  slot.write(draft({ pendingCreate }));
  const held = slot.read()?.pendingCreate;
  expect(held).toEqual({
    requestId: 'req-1',
    payload: { type: 'manual', content: '一', images: [images[0]], mood: ['开心'], clientRequestId: 'req-1' },
  });
  // The outer object, its payload and the arrays inside are each frozen, as Object.freeze alone
  // reaches only one level.
  expect([held, held?.payload, held?.payload.images, held?.payload.mood].every(Object.isFrozen)).toBe(true);
  // Another request's id must not release this draft; only the matching one does.
  expect(slot.acknowledgeCreate('req-2')).toBe(false);
  expect(slot.acknowledgeCreate('req-1')).toBe(true);
});

it('retires the editor of a footprint that was deleted, and no other', () => {
  const [deleted, other] = ['f1', 'f2'].map((id) => store.access('a', id));
  deleted.write(draft());
  // The same item id under another account leaves this editor untouched.
  store.clearForItem('b', 'f1');
  expect(deleted.current()).toBe(true);
  store.clearForItem('a', 'f1');
  expect([deleted.read(), deleted.write(draft()), other.write(draft())]).toEqual([null, false, true]);
  // The deletion retires the slot handed out earlier, not the id: a newly requested slot can write
  // again.
  expect(store.access('a', 'f1').write(draft())).toBe(true);
});

// The second value is the saved state, or null for none. Switching AI off alone is no change
// without a saved state but is one beside it, and tags in another order count as changed.
it.each<[Partial<FootprintSessionDraft>, Partial<FootprintSessionDraft> | null, boolean]>([
  [{ aiEnabled: false }, null, false],
  [{ includeSnapshot: true }, null, true],
  [{ tags: ['复习'] }, null, true],
  [{ pendingCreate: freezePendingFootprintCreate('r', { type: 'manual' }) }, null, true],
  [{ tags: ['a', 'b'] }, { tags: ['a', 'b'] }, false],
  [{ tags: ['a', 'b'] }, { tags: ['b', 'a'] }, true],
  [{ aiEnabled: false }, {}, true],
])('knows whether %j is worth keeping beside %j', (changes, saved, worth) => {
  expect(hasFootprintDraftChanges(draft(changes), saved && draft(saved))).toBe(worth);
});
