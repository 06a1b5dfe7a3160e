import { useEffect, useState } from 'react';
import { useGeneration } from '@/core/generation';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import {
  DEFAULT_SPEECH_SETTINGS,
  readSpeechSettings,
  type SpeechSettings,
  updateSpeechSettings,
} from '@/speech/speechSettings';

const notKept = (error: unknown) => console.warn('speech settings are not at hand', error);

/** How the account wants to be read to. Every change is kept at once, field by field. */
export function useSpeechSettings() {
  const { accountId } = useAuth();
  const rounds = useGeneration(accountId);
  const [stored, setStored] = useState<SpeechSettings | null>(null);
  // Kept apart, so that an answer from the store never takes back what was chosen meanwhile.
  const [changes, setChanges] = useState<Partial<SpeechSettings>>({});
  const settings: SpeechSettings = { ...(stored ?? DEFAULT_SPEECH_SETTINGS), ...changes };

  useEffect(() => {
    const isCurrent = rounds.next();
    setStored(null);
    setChanges({});
    if (!accountId) return;
    readSpeechSettings(keyValue, accountId).then((kept) => isCurrent() && setStored(kept), notKept);
  }, [accountId, rounds]);

  /** Takes over what somebody else has already kept. */
  const adopt = (change: Partial<SpeechSettings>) => setChanges((held) => ({ ...held, ...change }));

  function update(wanted: Partial<SpeechSettings>) {
    if (!accountId) return;
    const otherLanguage = wanted.language !== undefined && wanted.language !== settings.language;
    const change = otherLanguage ? { ...wanted, voiceName: null } : wanted;
    adopt(change);
    updateSpeechSettings(keyValue, accountId, change).catch(notKept);
  }

  return { settings, loaded: stored !== null, adopt, update };
}
