import { APP_SCHEME } from '@/core/links';
import { createEmitter } from '@/core/signals';
import { checkedLink, type Links } from './links.types';

const quickUrls = createEmitter<string>();
let launched: string | null | undefined;

/** No scheme reaches a page, so `?open=<quick URL>` stands for it. It is taken out of the address: a reload starts plainly. */
function takeLaunchUrl(): string | null {
  if (typeof location === 'undefined') return null;
  const page = new URL(location.href);
  const url = page.searchParams.get('open');
  if (url === null) return null;
  page.searchParams.delete('open');
  history.replaceState(history.state, '', page);
  return url;
}

export const links: Links = {
  async open(url) {
    const checked = checkedLink(url);
    if (checked.toLowerCase().startsWith(`${APP_SCHEME}:`)) {
      quickUrls.emit(checked);
    } else if (/^https?:/iu.test(checked)) {
      // With "noopener" the browser never says whether it opened the page.
      window.open(checked, '_blank', 'noopener,noreferrer');
    } else {
      location.assign(checked);
    }
  },
  subscribe: quickUrls.subscribe,
  async launchUrl() {
    if (launched === undefined) launched = takeLaunchUrl();
    return launched;
  },
  openAppSettings: async () => {
    throw new Error('A browser has no settings page for the app');
  },
  openLocationSettings: async () => {
    throw new Error('A browser has no settings page for the location');
  },
};
