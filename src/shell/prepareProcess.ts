import { registerAppBuildIdentityHeaders } from '@/api/appBuildIdentityHeaders';
import { buildIdentity } from '@/native/buildIdentity';
import { random } from '@/native/random';
import { installSecureRandomValues } from '@/native/secureRandom';

// Libraries look for a secure random source while they load, and the first request already carries the build's identity:
// the entry imports this file before anything else.
installSecureRandomValues(globalThis as Parameters<typeof installSecureRandomValues>[0], random.fill);
registerAppBuildIdentityHeaders(buildIdentity());
