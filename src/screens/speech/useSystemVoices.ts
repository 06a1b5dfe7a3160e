import { useEffect, useState } from 'react';
import type { SpeechVoice } from '@/native/speech.types';
import { speechCoordinator } from '@/speech/SpeechCoordinator';

/** The voices that are installed on this device; null until it has said. */
export function useSystemVoices(): SpeechVoice[] | null {
  const [voices, setVoices] = useState<SpeechVoice[] | null>(null);
  useEffect(() => {
    let open = true;
    void speechCoordinator.listInstalledVoices().then((installed) => open && setVoices(installed));
    return () => {
      open = false;
    };
  }, []);
  return voices;
}
