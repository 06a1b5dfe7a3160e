import { optionalModule } from './optionalModule';

/** What the phone says about the installed package. The fields are unchecked. */
export type AppBuildIdentity = {
  packageName?: unknown;
  buildNumber?: unknown;
  signingCertificateSha256?: unknown;
};

/** Null where the module is missing, as in a browser. */
export const buildIdentity = (): AppBuildIdentity | null => optionalModule<AppBuildIdentity>('AppBuildIdentity');
