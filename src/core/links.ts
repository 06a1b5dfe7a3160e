/** The app's own scheme, by which the phone's other surfaces open it at a given place. */
export const APP_SCHEME = 'exp+zounpet-mobile';
export const QUICK_LINK_BASE = `${APP_SCHEME}://quick/`;
