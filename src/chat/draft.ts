import type { ChatUserReferenceDraft, ClinicalToolContext } from '@/contracts/chatContext';
import { type AccountData, createAccountEpoch } from '@/core/account';
import { createEmitter } from '@/core/signals';
import { takeUnits } from '@/core/text';

export type ChatDraftImage = {
  uri: string;
  /** Where it came from, such as "library" or "screenshot". */
  source: string;
};

/** What the user has typed and picked in the chat but not sent. It lives as long as the process. */
export type ChatSessionDraft = {
  text: string;
  images: ChatDraftImage[];
  reference: ChatUserReferenceDraft | null;
  toolContext: ClinicalToolContext | null;
};

/** The text together with its revision, to tell later whether the user has typed since. */
export type ChatEditorState = { text: string; revision: number };

const MAX_IMAGES = 9;
const MAX_URI = 8192;

const cut = (text: string | undefined, max: number) => takeUnits(text ?? '', max);

/** A copy that shares nothing with what came in and keeps within every limit. */
function bounded({ text, images, reference, toolContext }: Partial<ChatSessionDraft>): ChatSessionDraft {
  return {
    text: cut(text, 4000),
    images: (images ?? [])
      .filter(({ uri }) => uri && uri.length <= MAX_URI && !/^data:/i.test(uri))
      .slice(0, MAX_IMAGES)
      .map(({ uri, source }) => ({ uri, source })),
    reference: reference
      ? {
          kind: reference.kind,
          id: cut(reference.id, 128),
          title: cut(reference.title, 120),
          excerpt: cut(reference.excerpt, 1200),
          updatedAt: reference.updatedAt,
        }
      : null,
    toolContext: toolContext
      ? {
          source: 'clinical_tool',
          toolId: cut(toolContext.toolId, 128),
          toolName: cut(toolContext.toolName, 120),
          formulaVersion: cut(toolContext.formulaVersion, 120),
          resultText: cut(toolContext.resultText, 2000),
          classification: cut(toolContext.classification, 300),
        }
      : null,
  };
}

const sameImage = (a: ChatDraftImage, b: ChatDraftImage) => a.uri === b.uri && a.source === b.source;

const sameImages = (a: ChatDraftImage[], b: ChatDraftImage[]) =>
  a.length === b.length && a.every((image, index) => sameImage(image, b[index]));

const without = (images: ChatDraftImage[], taken: readonly ChatDraftImage[]) =>
  images.filter((image) => !taken.some((other) => sameImage(image, other)));

const sameReference = (a: ChatUserReferenceDraft, b: ChatUserReferenceDraft) =>
  (['kind', 'id', 'title', 'excerpt', 'updatedAt'] as const).every((key) => a[key] === b[key]);

export function createChatSessionDraftStore() {
  const account = createAccountEpoch();
  const changes = { editor: createEmitter<void>(), context: createEmitter<void>() };
  let draft = bounded({});
  // Both only rise, so that a send can tell whether the draft has changed under it.
  let textRevision = 0;
  let imageGeneration = 0;

  function clear() {
    account.activate(null);
    textRevision += 1;
    draft = bounded({});
    changes.editor.emit();
    changes.context.emit();
  }

  /** The draft as one account sees it. Once the account changes, it reads empty and refuses to write. */
  function access(userId: string | null) {
    const binding = account.bindTo(userId);
    const current = binding.isCurrent;
    const read = () => bounded(current() ? draft : {});

    function patch(fields: Partial<ChatSessionDraft>): boolean {
      if (!current()) return false;
      const next = bounded({ ...draft, ...fields });
      const textChanged = next.text !== draft.text;
      if (textChanged) textRevision += 1;
      if ('images' in fields && !sameImages(next.images, draft.images)) imageGeneration += 1;
      draft = next;
      if (textChanged) changes.editor.emit();
      if ('images' in fields || 'reference' in fields || 'toolContext' in fields) changes.context.emit();
      return true;
    }

    return {
      epoch: binding.epoch,
      current,
      read,
      patch,
      editor: (): ChatEditorState => ({ text: read().text, revision: textRevision }),

      /** Empties the text, unless the user has typed since `sent` was taken. */
      acknowledge: (sent: ChatEditorState): boolean => sent.revision === textRevision && patch({ text: '' }),
      acknowledgeImages: (images: readonly ChatDraftImage[]): boolean =>
        patch({ images: without(draft.images, images) }),
      acknowledgeReference: (reference: ChatUserReferenceDraft): boolean =>
        draft.reference !== null && sameReference(draft.reference, reference) && patch({ reference: null }),

      /** Moves a submission out of the draft. The answer puts it back, unless the user has gone on meanwhile. */
      transferSubmission(sent: ChatEditorState, images: readonly ChatDraftImage[]): () => void {
        if (!current()) return () => {};
        const textMoves = sent.revision === textRevision;
        const imagesBefore = draft.images;
        patch({ ...(textMoves && { text: '' }), images: without(imagesBefore, images) });
        const after = { textRevision, imageGeneration };
        return () => {
          const untouched = textRevision === after.textRevision && imageGeneration === after.imageGeneration;
          if (textMoves && untouched) patch({ text: sent.text, images: imagesBefore });
        };
      },

      /** "editor" tells of the text, "context" of images, reference and tool context. */
      subscribe: (channel: keyof typeof changes, listener: () => void) => changes[channel].subscribe(listener),
    };
  }

  return {
    activate(userId: string | null) {
      if (userId === account.current()) return;
      clear();
      account.activate(userId);
    },
    clear,
    access,
  };
}

export type ChatDraftAccess = ReturnType<ReturnType<typeof createChatSessionDraftStore>['access']>;

const store = createChatSessionDraftStore();
export const activateChatDraftAccount = store.activate;
export const clearChatSessionDrafts = store.clear;
export const accessChatSessionDraft = store.access;

export const chatDraftData: AccountData = {
  name: 'chat draft',
  erase: async (accountId) => {
    if (store.access(accountId).current()) store.clear();
  },
};
