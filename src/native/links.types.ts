import { APP_SCHEME } from '@/core/links';

export interface Links {
  /** Opens a web page, the dialler, the mail handler or a quick URL of the app. Rejects for every other address. */
  open(url: string): Promise<void>;
  /** Quick URLs that arrive while the app runs. */
  subscribe(listener: (url: string) => void): () => void;
  /** The URL that started the app. */
  launchUrl(): Promise<string | null>;
  /** The app's own page in the system settings. Rejects where there is none. */
  openAppSettings(): Promise<void>;
  /** Where the system's location service is switched on. Rejects where there is none. */
  openLocationSettings(): Promise<void>;
}

const OPENED = ['http:', 'https:', 'tel:', 'mailto:', `${APP_SCHEME}:`];

/** Addresses come from servers and other apps: a script or a file must never be opened. */
export function checkedLink(url: string): string {
  const trimmed = url.trim();
  const scheme = /^[a-z][a-z0-9+.-]*:/iu.exec(trimmed)?.[0].toLowerCase() ?? '';
  if (!OPENED.includes(scheme)) throw new Error('This kind of link is not opened');
  return trimmed;
}
