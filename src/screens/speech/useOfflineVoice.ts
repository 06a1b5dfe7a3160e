/*
 * Joins the pack manager's state, engine support and the account's voice selection into a pack
 * status and a plan for the offline section. Refreshing runs on mount and for a new account, and
 * callers can ask for it again.
 */
import { useCallback, useEffect, useState } from 'react';
import { useStore } from '@/core/signals';
import { useAuth } from '@/session/authContext';
import { speechCoordinator } from '@/speech/SpeechCoordinator';
import { offlineVoicePackManager } from '@/speech/voicePacks/OfflineVoicePackManager';
import { planOfflineVoicePackSection } from '@/speech/voicePacks/section';

/** What there is of an offline voice, and whether the page speaks of it. */
export function useOfflineVoice() {
  const { accountId } = useAuth();
  // The function itself is passed, so React calls it for the first render and the same manager is
  // kept afterwards.
  const [manager] = useState(offlineVoicePackManager);
  const { state, catalog } = useStore({ get: manager.getSnapshot, subscribe: manager.subscribe });
  const [engineAvailable, setEngineAvailable] = useState<boolean | null>(null);
  const [offered, setOffered] = useState(false);
  const [revealed, setRevealed] = useState(false);
  // Until somebody has looked, an installed pack counts as absent.
  const [looked, setLooked] = useState(false);

  // The manager is refreshed before the selection is read. The offer is also returned, because a
  // caller that awaits this still holds the state of its own render.
  const refresh = useCallback(async () => {
    await manager.refresh();
    setLooked(true);
    const { offerOfflineDownload } = await speechCoordinator.readSelectionForAccount(accountId);
    setOffered(offerOfflineDownload);
    return offerOfflineDownload;
  }, [accountId, manager]);

  useEffect(() => {
    refresh().catch((error: unknown) => console.warn('offline voice is not known', error));
  }, [refresh]);

  useEffect(() => {
    void speechCoordinator.readOfflineSupported().then((supported) => {
      setEngineAvailable(supported);
      // The manifest is requested only where the engine is supported.
      if (supported) void manager.loadManifest();
    });
  }, [manager]);

  return {
    packStatus: looked ? state.status : null,
    section: planOfflineVoicePackSection({
      engineAvailable,
      catalog,
      offered,
      packOccupiesStorage: state.status !== 'absent',
      revealed,
    }),
    refresh,
    reveal: () => setRevealed(true),
  };
}
