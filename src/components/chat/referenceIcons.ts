/*
 * Gives each kind of quotable reference its icon; the Record type demands one for every kind.
 */
import type { IconName } from '@/components/ui';
import type { ChatUserReferenceDraft } from '@/contracts/chatContext';

export const REFERENCE_ICONS: Record<ChatUserReferenceDraft['kind'], IconName> = {
  footprint: 'footsteps-outline',
  note: 'document-text-outline',
  collection: 'bookmark-outline',
};
