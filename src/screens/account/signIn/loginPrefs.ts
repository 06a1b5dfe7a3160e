import { keyValue } from '@/native/keyValue';
import { SAVED_ACCOUNT_KEY, STAY_LOGGED_IN_KEY } from '@/session/tokenStore';

/** Early versions kept the password here. */
const OLD_PASSWORD_KEY = 'zounpet.savedPassword';

/** The account that signed in here last, when it wished to be remembered. */
export async function readSavedAccount(store = keyValue): Promise<string | null> {
  store.remove(OLD_PASSWORD_KEY).catch(() => {});
  return store.get(SAVED_ACCOUNT_KEY).catch(() => null);
}

/** The person is signed in by now: a device that cannot remember takes nothing back. */
const keep = (write: Promise<void>) =>
  write.catch((error: unknown) => console.warn('the sign-in choice was not kept', error));

export const persistStayLoggedIn = (stay: boolean, store = keyValue) =>
  keep(store.set(STAY_LOGGED_IN_KEY, String(stay)));

export async function persistLoginPrefs(stay: boolean, account: string, store = keyValue) {
  await persistStayLoggedIn(stay, store);
  await keep(stay ? store.set(SAVED_ACCOUNT_KEY, account) : store.remove(SAVED_ACCOUNT_KEY));
}
