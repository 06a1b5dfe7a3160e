/*
 * Checks the draft store and the submitter together, through the access object of one account.
 * Each test starts with a new store in which account "a" is active, so no text, image or revision
 * carries over. The sending tests put a draft in place first, then change it while a send is under
 * way to see what is restored.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { type ChatDraftAccess, createChatSessionDraftStore } from './draft';
import { createChatDraftSubmitter } from './draftSubmitter';

const photo = (name: string) => ({ uri: `file:///cache/${name}.jpg`, source: 'library' });

let store: ReturnType<typeof createChatSessionDraftStore>;
let access: ChatDraftAccess;
beforeEach(() => {
  store = createChatSessionDraftStore();
  store.activate('a');
  access = store.access('a');
});

describe('the chat draft', () => {
  it('keeps within its limits and never halves an emoji', () => {
    // The emoji takes two units, so the text is 4001 long against a limit of 4000, and the whole
    // emoji goes. The data address is dropped before the images are counted; otherwise it would
    // use up one of the nine places and photo 8 would be lost.
    access.patch({
      text: `${'长'.repeat(3999)}😀`,
      images: [{ uri: 'DATA:image/png;base64,AA', source: 'library' }, ...Array.from('0123456789', photo)],
    });
    expect(access.read().text).toBe('长'.repeat(3999));
    expect(access.read().images).toEqual(Array.from('012345678', photo));
  });

  it('shares no list with its callers', () => {
    const images = [photo('1')];
    access.patch({ images });
    images.push(photo('2'));
    access.read().images.pop();
    expect(access.read().images).toEqual([photo('1')]);
  });

  it('stays when the same account is named again', () => {
    access.patch({ text: '在吗' });
    store.activate('a');
    expect(access.read().text).toBe('在吗');
  });

  it('tells the editor of texts and the composer of the rest', () => {
    const heard: string[] = [];
    access.subscribe('editor', () => heard.push('editor'));
    access.subscribe('context', () => heard.push('context'));
    access.patch({ text: '在吗' });
    // The same text again is no change, so the editor hears of it once.
    access.patch({ text: '在吗' });
    access.patch({ images: [photo('1')] });
    expect(heard).toEqual(['editor', 'context']);
  });

  it('lets go only of what was sent', () => {
    const reference = { kind: 'note', id: 'n1', title: '心音', excerpt: '第二心音分裂', updatedAt: 5 } as const;
    access.patch({ text: '在吗', reference, images: [photo('1'), photo('2')] });
    // This holds the revision before the next patch. The later typing raises it, so `acknowledge`
    // refuses and the new text stays.
    const sent = access.editor();
    access.patch({ text: '在吗？' });
    expect(access.acknowledge(sent)).toBe(false);
    expect(access.acknowledgeReference({ ...reference, updatedAt: 6 })).toBe(false);
    // A copy is accepted because references are compared field by field, while the changed
    // `updatedAt` above is enough to refuse.
    expect(access.acknowledgeReference({ ...reference })).toBe(true);
    access.acknowledgeImages([photo('1')]);
    expect(access.read()).toEqual({ text: '在吗？', reference: null, images: [photo('2')], toolContext: null });
  });
});

describe('sending the draft', () => {
  const draft = { text: '看看这张', images: [photo('1')] };
  beforeEach(() => access.patch(draft));
  // Makes a new submitter on each call, so the lock against a second send is not shared between
  // calls.
  const submitWith = (send: (start: () => void) => Promise<boolean>) =>
    createChatDraftSubmitter(access, () => true)(send);
  const fail = () => Promise.reject(new Error('offline'));

  // Each row gives what happens after the draft was moved out, and what must be left once the send
  // fails. A change to either text or images stops the whole restore, which is why the third row
  // ends with no text.
  it.each<[string, () => void, object]>([
    ['puts it back when the send fails', () => {}, draft],
    ['keeps what the user typed meanwhile', () => access.patch({ text: '算了' }), { text: '算了', images: [] }],
    ['keeps photos picked meanwhile', () => access.patch({ images: [photo('2')] }), { text: '', images: [photo('2')] }],
  ])('%s', async (_, meanwhile, left) => {
    const sending = submitWith(async (start) => {
      start();
      expect(access.read()).toMatchObject({ text: '', images: [] });
      meanwhile();
      return fail();
    });
    await expect(sending).rejects.toThrow('offline');
    expect(access.read()).toMatchObject(left);
  });

  it('empties the text after a send that never started, unless the user went on typing', async () => {
    // `patch` answers true, so this send counts as successful. The submitter still answers false,
    // since the text revision has moved on and nothing is emptied.
    expect(await submitWith(async () => access.patch({ text: '再想想' }))).toBe(false);
    expect(access.read().text).toBe('再想想');
    expect(await submitWith(async () => true)).toBe(true);
    expect(access.read().text).toBe('');
  });

  it('runs one send at a time, and again after a failure', async () => {
    const submit = createChatDraftSubmitter(access, () => true);
    const second = vi.fn(async () => true);
    // Not awaited: the lock is taken before `submit` first waits, so the next call meets it.
    const first = submit(fail);
    expect(await submit(second)).toBe(false);
    await expect(first).rejects.toThrow('offline');
    expect(second).not.toHaveBeenCalled();
    expect(await submit(second)).toBe(true);
  });
});
