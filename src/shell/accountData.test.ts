/*
 * Runs nine jobs of one account's screens against a sign-out and another sign-in, cutting in at 24
 * successive moments, and checks what the job returns, what the next account can read and what
 * storage still holds. `activate` and `signOut` drive the five stores in a fixed order, `work`
 * holds the jobs, and `visibleTo` and `leftFiles` look for remains. The last two tests guard the
 * list in accountData, one by comparing its names with the sources, the other by erasing a filled
 * account through it. The tests share the stores, so each round has to end with them empty.
 */
import 'fake-indexeddb/auto';
import { beforeAll, expect, it } from 'vitest';
import {
  activateScreenSnapshotAccount,
  clearScreenSnapshotsForUser,
  readScreenSnapshot,
  writeScreenSnapshot,
} from '@/cache/screenSnapshots';
import { accessChatSessionDraft, activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { createChatDraftSubmitter } from '@/chat/draftSubmitter';
import { accessChatSentImages, activateChatSentImageAccount, clearChatSentImagesForUser } from '@/chat/sentImages';
import type { AccountData } from '@/core/account';
import {
  accessFootprintSessionDraft,
  activateFootprintDraftAccount,
  clearFootprintSessionDrafts,
  type FootprintSessionDraft,
} from '@/footprint/drafts';
import {
  activateFootprintShareAccount,
  beginFootprintShareRender,
  clearFootprintShareCacheForUser,
  footprintShareAccountDirectory,
} from '@/footprint/shareCache';
import { files, prepareFiles } from '@/native/files';
import { keyValue } from '@/native/keyValue';
import * as accountData from '@/shell/accountData';

/**
 * Someone hands the phone over: 甲 signs out and 乙 signs in while one of 甲's screens is still at work. At whatever
 * moment that happens, nothing of 甲 shows afterwards, reaches 乙, or stays on the phone.
 */
const SECRET = '甲的秘密';
const PHOTO = 'file:///cache/picked.jpg';
/**
 * Lets the promise callbacks that are already due run first, so each further tick cuts a job off
 * at a later point.
 */
const tick = () => new Promise((resolve) => setImmediate(resolve));

function activate(userId: string | null) {
  activateScreenSnapshotAccount(userId);
  activateChatDraftAccount(userId);
  activateFootprintDraftAccount(userId);
  activateChatSentImageAccount(userId);
  return activateFootprintShareAccount(userId);
}

/**
 * Everything up to the `await` runs within the call itself. A caller that does not wait still
 * finds the account deactivated on the next line, while the clean-ups, started when it was active,
 * go on in the background.
 */
async function signOut(userId: string) {
  clearChatSessionDrafts();
  clearFootprintSessionDrafts();
  const cleanUps = [clearFootprintShareCacheForUser(userId), clearChatSentImagesForUser(userId)];
  const deactivated = activate(null);
  await Promise.all([...cleanUps, deactivated, clearScreenSnapshotsForUser(userId)]);
}

const footprintDraft: FootprintSessionDraft = {
  content: SECRET,
  moods: [],
  tags: [],
  images: [],
  imagesChanged: false,
  aiEnabled: true,
  imageVisionEnabled: true,
  includeSnapshot: false,
  snapshot: null,
  pendingCreate: null,
};
const message = { id: 'm1', role: 'user', content: SECRET };

async function sendPhoto() {
  const images = accessChatSentImages('甲');
  const ticket = await images.stage(SECRET, [PHOTO], []);
  await images.accept(ticket);
  return images;
}

/** Each starts as 甲 and goes on, step by step, while the accounts change. What it returns is what its screen shows. */
const work: Record<string, () => Promise<unknown>> = {
  'typing in the chat': async () => {
    const draft = accessChatSessionDraft('甲');
    // The first patch runs before the job ever waits, so even moment 0 finds a draft. Nine ticks
    // against 24 moments put the switch within the loop in some rounds and after it in others.
    for (let step = 0; step < 9; step++) {
      draft.patch({ text: SECRET, images: [{ uri: PHOTO, source: 'library' }] });
      await tick();
    }
    return draft.read();
  },
  'a message that fails to send': async () => {
    const draft = accessChatSessionDraft('甲');
    draft.patch({ text: SECRET });
    const submit = createChatDraftSubmitter(draft, () => true);
    await submit(async (start) => {
      start();
      // The failure is reported only after nine ticks, so what the submitter does about it can
      // fall after the switch.
      for (let step = 0; step < 9; step++) await tick();
      return false;
    });
    return draft.read();
  },
  'writing a footprint': async () => {
    const draft = accessFootprintSessionDraft('甲', null);
    for (let step = 0; step < 9; step++) {
      draft.write(footprintDraft);
      await tick();
    }
    return draft.read();
  },
  'rendering a share picture': async () => {
    const render = beginFootprintShareRender('甲', () => {});
    try {
      for (let page = 0; page < 4; page++) {
        await files.write(`${footprintShareAccountDirectory('甲')}/${page}.png`, SECRET);
        // A throw here ends the job before it returns the secret, and the test counts a rejected
        // job as one that shows nothing.
        render.assertCurrent();
      }
      return SECRET;
    } finally {
      render.finish();
    }
  },
  'sending photos': sendPhoto,
  'taking back photos': async () => {
    const images = accessChatSentImages('甲');
    await images.discard(await images.stage(SECRET, [PHOTO], []));
  },
  'showing the chat history': async () => (await sendPhoto()).project([message], true),
  'deleting a message': async () => (await sendPhoto()).removeMessages(['m1']),
  'keeping the last view of a screen': async () => {
    for (let answer = 0; answer < 9; answer++) {
      await tick();
      await writeScreenSnapshot('甲', 'chat-history', 1, SECRET);
    }
  },
};

beforeAll(async () => {
  await prepareFiles();
  await files.write(PHOTO, 'jpg');
});

/**
 * The message is passed with its content emptied, so that a secret in the answer can only have
 * come out of a store.
 */
const visibleTo = async (userId: string) =>
  JSON.stringify([
    accessChatSessionDraft(userId).read(),
    accessFootprintSessionDraft(userId, null).read(),
    await accessChatSentImages(userId).project([{ ...message, content: '' }], false),
    await readScreenSnapshot(userId, 'chat-history', 1),
  ]);

/**
 * A folder directly under a root is replaced by its entries, so an empty folder counts as nothing
 * left.
 */
const leftFiles = () =>
  ['file:///document/chat-sent-images-v1', 'file:///cache/Footprints/PrivateImageCache']
    .flatMap((root) => files.list(root))
    .flatMap((folder) => (folder.isDirectory ? files.list(folder.uri) : folder));

it.each(Object.keys(work))('%s: the next account sees nothing of it', async (name) => {
  for (let moment = 0; moment < 24; moment++) {
    await activate('甲');
    let switched = false;
    // `switched` is read when the job settles, not when it starts: a result that arrives before
    // the switch belongs on the first account's screen and counts as null.
    const shown = work[name]().then(
      (result) => (switched ? result : null),
      () => null,
    );
    for (let step = 0; step < moment; step++) await tick();
    // Not awaited, so that the second account signs in while the clean-up of the first is still
    // running. No job can settle before `switched` is set, as nothing in between waits.
    const signedOut = signOut('甲');
    switched = true;
    const signedIn = activate('乙');
    // A job without a result gives undefined, which `JSON.stringify` returns as undefined rather
    // than as text.
    expect(JSON.stringify(await shown) ?? '').not.toContain(SECRET);
    await Promise.all([signedOut, signedIn]);
    expect(await visibleTo('乙')).not.toContain(SECRET);
    await signOut('乙');
    expect([await keyValue.keys(), leftFiles()]).toEqual([[], []]);
  }
});

it('everything that a subject calls account data is on the list', () => {
  const sources = import.meta.glob<string>('../**/*.{ts,tsx}', { query: '?raw', import: 'default', eager: true });
  // Finds a declaration by its written type: a line starting `export const chatDraftData:
  // AccountData` yields `chatDraftData`. One without the annotation would go unnoticed here.
  const declared = Object.values(sources).flatMap((source) =>
    [...source.matchAll(/^export const (\w+): AccountData\b/gm)].map(([, name]) => name),
  );
  expect(Object.keys(accountData).sort()).toEqual(declared.sort());
});

it('every store is on the list that deleting an account walks through', async () => {
  await activate('甲');
  accessChatSessionDraft('甲').patch({ text: SECRET });
  accessFootprintSessionDraft('甲', null).write(footprintDraft);
  await sendPhoto();
  await files.write(`${footprintShareAccountDirectory('甲')}/1.png`, SECRET);
  await writeScreenSnapshot('甲', 'chat-history', 1, SECRET);

  for (const { erase } of Object.values<AccountData>(accountData)) await erase?.('甲');
  // The same account comes back, so an empty reading cannot be due to asking under another id.
  await activate('甲');
  expect(await visibleTo('甲')).not.toContain(SECRET);
  expect([await keyValue.keys(), leftFiles()]).toEqual([[], []]);
});
