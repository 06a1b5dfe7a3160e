import { optionalModule } from './optionalModule';

export type LauncherIcon = {
  /** Shows the launcher icon of an outfit. False when there is none for it. */
  setLauncherIcon(skinId: string): boolean;
};

/** Null in a build without the module. */
export const launcherIcon = optionalModule<LauncherIcon>('LauncherIcon');
