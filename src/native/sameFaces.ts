/**
 * Type checking fails here when the browser side of an adapter stops offering what the phone side offers. Nothing of
 * this file runs.
 */
type Same<_Browser extends Phone, Phone> = true;

export type AdaptersMatch = [
  Same<typeof import('./appState.web'), typeof import('./appState')>,
  Same<typeof import('./device.web'), typeof import('./device')>,
  Same<typeof import('./files.web'), typeof import('./files')>,
  Same<typeof import('./keyValue.web'), typeof import('./keyValue')>,
  Same<typeof import('./links.web'), typeof import('./links')>,
  Same<typeof import('./motionPreference.web'), typeof import('./motionPreference')>,
  Same<typeof import('./optionalModule.web'), typeof import('./optionalModule')>,
  Same<typeof import('./random.web'), typeof import('./random')>,
  Same<typeof import('./secureStore.web'), typeof import('./secureStore')>,
];
