import type { FootprintCreateRequest, FootprintStudySnapshot } from '@/contracts/footprints';
import { type AccountData, createAccountEpoch } from '@/core/account';
import { sameTexts } from '@/core/text';

/** A create request that may have reached the server: it is only ever sent again as it is, under the same id. */
export type PendingFootprintCreate = {
  readonly requestId: string;
  readonly payload: Readonly<FootprintCreateRequest>;
};

/** What the user has written in the footprint editor but not saved. It lives as long as the process. */
export type FootprintSessionDraft = {
  content: string;
  moods: string[];
  tags: string[];
  /** The photos as the editor holds them. */
  images: string[];
  /** Whether the photos of an existing footprint were changed. */
  imagesChanged: boolean;
  aiEnabled: boolean;
  imageVisionEnabled: boolean;
  includeSnapshot: boolean;
  snapshot: FootprintStudySnapshot | null;
  pendingCreate: PendingFootprintCreate | null;
};

const MAX_DRAFTS = 4;
const MAX_CONTENT = 4000;
const MAX_IMAGES = 9;
const MAX_IMAGE = 610_000;
const MAX_MOODS = 3;
const MAX_TAGS = 5;
const MAX_LABEL = 64;
const MAX_REQUEST_ID = 128;
const NEW_FOOTPRINT = '__new__';

const frozenCopy = <T>(list: readonly T[]) => Object.freeze([...list]);

export function freezePendingFootprintCreate(
  clientRequestId: string,
  payload: FootprintCreateRequest,
): PendingFootprintCreate {
  const { mood, tags, images } = payload;
  const request = {
    ...payload,
    clientRequestId,
    ...(Array.isArray(mood) && { mood: frozenCopy(mood) }),
    ...(tags && { tags: frozenCopy(tags) }),
    ...(images && { images: frozenCopy(images) }),
  };
  return Object.freeze({ requestId: clientRequestId, payload: Object.freeze(request) });
}

const atMost = (texts: readonly string[], count: number, length: number) =>
  texts.length <= count && texts.every((text) => text.length <= length);

function withinLimits({ content, images, moods, tags, pendingCreate }: FootprintSessionDraft): boolean {
  const fits = (text = '', photos: readonly string[] = []) =>
    text.length <= MAX_CONTENT && atMost(photos, MAX_IMAGES, MAX_IMAGE);
  if (!fits(content, images) || !atMost(moods, MAX_MOODS, MAX_LABEL) || !atMost(tags, MAX_TAGS, MAX_LABEL))
    return false;
  if (!pendingCreate) return true;
  const { requestId, payload } = pendingCreate;
  return requestId.length > 0 && requestId.length <= MAX_REQUEST_ID && fits(payload.content, payload.images);
}

/** Shares nothing that can change: a pending create is frozen. */
function deepCopy(draft: FootprintSessionDraft): FootprintSessionDraft {
  const { moods, tags, images, snapshot } = draft;
  return {
    ...draft,
    moods: [...moods],
    tags: [...tags],
    images: [...images],
    snapshot: snapshot && { ...snapshot, examGoal: snapshot.examGoal && { ...snapshot.examGoal } },
  };
}

export function createFootprintSessionDraftStore() {
  const account = createAccountEpoch();
  const slots = new Map<string, { draft: FootprintSessionDraft; revision: number }>();
  /** Rises when an item's draft is dropped from outside, so that an editor still open on it cannot write it back. */
  const itemGenerations = new Map<string, number>();
  let lastRevision = 0;

  function clear() {
    slots.clear();
    itemGenerations.clear();
    account.activate(null);
  }

  /** The draft of one footprint, or of a new one, as one account sees it. Once stale it reads null and writes nothing. */
  function access(userId: string | null, itemId: string | null) {
    const key = itemId ?? NEW_FOOTPRINT;
    const binding = account.bindTo(userId);
    const generation = itemGenerations.get(key);
    const current = () => binding.isCurrent() && itemGenerations.get(key) === generation;
    const slot = () => (current() ? slots.get(key) : undefined);
    const dropIf = (matches: boolean) => matches && slots.delete(key);

    return {
      current,
      read(): FootprintSessionDraft | null {
        const held = slot();
        return held ? deepCopy(held.draft) : null;
      },
      /** False, with the earlier draft kept, when it breaks a limit or the account holds too many drafts. */
      write(draft: FootprintSessionDraft): boolean {
        if (!current() || (!slots.has(key) && slots.size >= MAX_DRAFTS) || !withinLimits(draft)) return false;
        lastRevision += 1;
        slots.set(key, { draft: deepCopy(draft), revision: lastRevision });
        return true;
      },
      capture: (): number | undefined => slot()?.revision,
      /** Drops the draft, unless it was written again since `revision` was captured. */
      acknowledge: (revision: number | undefined): boolean =>
        dropIf(revision !== undefined && slot()?.revision === revision),
      acknowledgeCreate: (requestId: string): boolean => dropIf(slot()?.draft.pendingCreate?.requestId === requestId),
      discard(): void {
        if (current()) slots.delete(key);
      },
    };
  }

  return {
    activate(userId: string | null) {
      if (userId === account.current()) return;
      clear();
      account.activate(userId);
    },
    clear,
    clearForItem(userId: string, itemId: string) {
      if (!account.bindTo(userId).isCurrent()) return;
      slots.delete(itemId);
      itemGenerations.set(itemId, (itemGenerations.get(itemId) ?? 0) + 1);
    },
    access,
  };
}

export type FootprintDraftAccess = ReturnType<ReturnType<typeof createFootprintSessionDraftStore>['access']>;

type SavedFootprint = Pick<
  FootprintSessionDraft,
  'content' | 'images' | 'moods' | 'tags' | 'aiEnabled' | 'imageVisionEnabled' | 'includeSnapshot'
>;

/** Whether a draft is worth keeping; `saved` is the footprint as last saved, null for a new one. */
export function hasFootprintDraftChanges(draft: FootprintSessionDraft, saved: SavedFootprint | null): boolean {
  if (draft.pendingCreate) return true;
  if (!saved) {
    const { content, images, moods, tags, includeSnapshot } = draft;
    return content !== '' || images.length > 0 || moods.length > 0 || tags.length > 0 || includeSnapshot;
  }
  return (
    (['images', 'moods', 'tags'] as const).some((key) => !sameTexts(draft[key], saved[key])) ||
    (['content', 'aiEnabled', 'imageVisionEnabled', 'includeSnapshot'] as const).some(
      (key) => draft[key] !== saved[key],
    )
  );
}

const store = createFootprintSessionDraftStore();
export const activateFootprintDraftAccount = store.activate;
export const clearFootprintSessionDrafts = store.clear;
export const clearFootprintDraftForItem = store.clearForItem;
export const accessFootprintSessionDraft = store.access;

export const footprintDraftData: AccountData = {
  name: 'footprint drafts',
  erase: async (accountId) => {
    if (store.access(accountId, null).current()) store.clear();
  },
};
