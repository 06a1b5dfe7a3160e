import type { VoicePackCatalog } from './OfflineVoicePackManager';

export type OfflineVoicePackSectionPlan = {
  showSection: boolean;
  /** Leads to the section where it is not of use to everybody. */
  showAdvancedLink: boolean;
  /** There are files that can only be removed. */
  manageOnly: boolean;
  reason:
    | 'probing'
    | 'engine_unavailable_files_on_disk'
    | 'engine_unavailable'
    | 'catalog_empty_files_on_disk'
    | 'catalog_empty_explained'
    | 'catalog_empty_hidden'
    | 'offered_by_selection'
    | 'pack_present'
    | 'user_revealed'
    | 'hidden_advanced';
};

type Circumstances = {
  /** Null until it is known. */
  engineAvailable: boolean | null;
  catalog: VoicePackCatalog;
  /** The system's voice is silent, and the offline one could help. */
  offered: boolean;
  packOccupiesStorage: boolean;
  /** The user has asked for the section. */
  revealed: boolean;
};

/** Whether a page says anything about offline voices. */
export function planOfflineVoicePackSection(now: Circumstances): OfflineVoicePackSectionPlan {
  const plan = (reason: OfflineVoicePackSectionPlan['reason'], how: 'hidden' | 'link' | 'shown' | 'manage') => ({
    showSection: how === 'shown' || how === 'manage',
    showAdvancedLink: how === 'link',
    manageOnly: how === 'manage',
    reason,
  });
  const { engineAvailable, catalog, offered, packOccupiesStorage, revealed } = now;
  if (engineAvailable === null) return plan('probing', 'hidden');
  if (!engineAvailable) {
    return packOccupiesStorage
      ? plan('engine_unavailable_files_on_disk', 'manage')
      : plan('engine_unavailable', 'hidden');
  }
  if (catalog === 'empty') {
    if (packOccupiesStorage) return plan('catalog_empty_files_on_disk', 'manage');
    return offered || revealed ? plan('catalog_empty_explained', 'shown') : plan('catalog_empty_hidden', 'hidden');
  }
  if (offered) return plan('offered_by_selection', 'shown');
  if (packOccupiesStorage) return plan('pack_present', 'shown');
  return revealed ? plan('user_revealed', 'shown') : plan('hidden_advanced', 'link');
}
