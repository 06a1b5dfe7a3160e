/*
 * Asks the server which ways of signing in it offers and reduces the answer to plain flags. `load`
 * moves the status from loading to ready or error, and a newer call makes the older one's answer
 * void. Nothing is requested until a caller runs `load`.
 */
import { useCallback, useState } from 'react';
import { api } from '@/api';
import type { AuthCapabilities } from '@/contracts/account';
import { useGeneration } from '@/core/generation';
import type { DomainCorrections } from '@/utils/emailAdvice';

export type SignInCapabilities = {
  status: 'loading' | 'ready' | 'error';
  sms: boolean;
  emailCode: boolean;
  /** Registration with an address needs a code sent to it. */
  emailCodeRequired: boolean;
  domainCorrections: DomainCorrections;
};

const UNKNOWN: SignInCapabilities = {
  status: 'loading',
  sms: false,
  emailCode: false,
  emailCodeRequired: false,
  domainCorrections: {},
};

function readCapabilities({ phoneSms, email }: AuthCapabilities): SignInCapabilities {
  // Thrown inside the promise chain of `load`, so such an answer ends as status `error` rather
  // than as a server without SMS.
  if (!phoneSms) throw new Error('The answer does not say whether codes can be sent by SMS');
  return {
    status: 'ready',
    sms: !!phoneSms.available,
    emailCode: email?.available === true,
    emailCodeRequired: email?.required === true,
    domainCorrections: email?.domainCorrections ?? {},
  };
}

/** Which ways in this server has. */
export function useSignInCapabilities() {
  const [capabilities, setCapabilities] = useState(UNKNOWN);
  const generation = useGeneration();
  /** Resolves to the answer, unless there was none or it came too late. */
  const load = useCallback(async () => {
    const isCurrent = generation.next();
    // The flags known so far stay in place while loading and after a failure; only the status
    // changes.
    setCapabilities((held) => ({ ...held, status: 'loading' }));
    const answer = await api
      .getAuthCapabilities()
      .then(readCapabilities)
      .catch(() => null);
    if (!isCurrent()) return null;
    setCapabilities((held) => answer ?? { ...held, status: 'error' });
    return answer;
  }, [generation]);
  return { capabilities, load };
}
