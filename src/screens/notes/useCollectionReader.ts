import { useState } from 'react';
import { api } from '@/api';
import { collectionCapture } from '@/collections/reading';
import type { CollectionDetail, CollectionItem } from '@/contracts/collections';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useGeneration } from '@/core/generation';
import { useAuth } from '@/session/authContext';

export type Reading = {
  item: CollectionItem;
  detail: CollectionDetail | null;
  failed: boolean;
  /** It was opened only to be kept as a note. */
  save: boolean;
};

/** Fetches the whole text of one item, to be read or to be handed to `onSave`. Closing drops what is on its way. */
export function useCollectionReader(onSave: (source: CapturedNoteSource) => void) {
  const { token } = useAuth();
  const rounds = useGeneration(token);
  const [reading, setReading] = useState<Reading | null>(null);

  function close() {
    rounds.bump();
    setReading(null);
  }

  function keepAsNote(detail: CollectionDetail) {
    onSave(collectionCapture(detail));
    close();
  }

  async function open(item: CollectionItem, save: boolean) {
    if (!token) return;
    const isCurrent = rounds.next();
    const opened = { item, detail: null, failed: false, save };
    setReading(opened);
    try {
      const detail = await api.getCollection(token, item.id);
      if (!isCurrent()) return;
      if (save) keepAsNote(detail);
      else setReading({ ...opened, detail });
    } catch {
      if (isCurrent()) setReading({ ...opened, failed: true });
    }
  }

  return { reading, open, close, keepAsNote };
}
