import { useEffect, useState } from 'react';
import { setByokFeatureInterceptors } from '@/ai/byokFeatureHttp';
import { setAiConsentHandler, setCrisisHandler } from '@/api/errors';
import { type Crisis, CrisisDialog } from '@/components/dialogs/CrisisDialog';
import type { CrisisHotline } from '@/contracts/chat';
import { AiConsentDialog } from './AiConsentDialog';

export type SafetyState = {
  crisis: Crisis | null;
  closeCrisis(): void;
  consentWanted: boolean;
  closeConsent(): void;
};

/**
 * Any request on any screen can find a person in danger or a missing AI consent. Root listens from the start, so that
 * what comes up under a gate is shown as soon as the app itself is.
 */
export function useSafetyDialogs(token: string | null): SafetyState {
  const [crisis, setCrisis] = useState<Crisis | null>(null);
  const [consentWanted, setConsentWanted] = useState(false);

  useEffect(() => {
    const onCrisis = (hotlines: CrisisHotline[], _reply?: string, acute?: boolean) =>
      setCrisis({ hotlines, acute: acute === true });
    const onAiConsentRequired = () => setConsentWanted(true);
    const stops = [
      setCrisisHandler(onCrisis),
      setAiConsentHandler(onAiConsentRequired),
      setByokFeatureInterceptors({ onCrisis, onAiConsentRequired }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, []);

  useEffect(() => {
    if (token) return;
    setCrisis(null);
    setConsentWanted(false);
  }, [token]);

  return {
    crisis,
    closeCrisis: () => setCrisis(null),
    consentWanted,
    closeConsent: () => setConsentWanted(false),
  };
}

export function SafetyDialogs({ crisis, closeCrisis, consentWanted, closeConsent }: SafetyState) {
  return (
    <>
      <CrisisDialog crisis={crisis} onClose={closeCrisis} />
      <AiConsentDialog visible={consentWanted} onClose={closeConsent} />
    </>
  );
}
