import type { KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';
import { type LauncherIcon, launcherIcon } from '@/native/launcherIcon';

/** The icon of an app that does not follow the pet's outfit. */
export const DEFAULT_LAUNCHER_SKIN_ID = 'sprout';

const FOLLOW_KEY = 'norvane.launcherIcon.followOutfit.v1';

/** On unless the user has switched it off on this device. */
export async function isLauncherIconFollowingOutfit(store: Pick<KeyValueStore, 'get'> = keyValue): Promise<boolean> {
  try {
    return (await store.get(FOLLOW_KEY)) !== '0';
  } catch {
    return true;
  }
}

/** The switch belongs to the device. Where it cannot be kept, the app goes on as before. */
export async function setLauncherIconFollowingOutfit(
  on: boolean,
  store: Pick<KeyValueStore, 'set'> = keyValue,
): Promise<void> {
  await store.set(FOLLOW_KEY, on ? '1' : '0').catch(() => undefined);
}

/** Whether the phone took the icon of the outfit. */
export function syncLauncherIcon(skinId: string, module: LauncherIcon | null = launcherIcon): boolean {
  try {
    return module?.setLauncherIcon(skinId) ?? false;
  } catch {
    return false;
  }
}
