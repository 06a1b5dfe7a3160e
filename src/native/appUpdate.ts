import { optionalModule } from './optionalModule';

/** Downloads of update packages that earlier versions of the app started. */
export type AppUpdate = {
  /** True when it removed the download. Older builds are without it. */
  removeDownload?(id: number): Promise<unknown>;
};

/** Null in a build without the module. */
export const appUpdate = optionalModule<AppUpdate>('AppUpdate');
