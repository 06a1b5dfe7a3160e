import { optionalModule } from './optionalModule';

/** The widgets on the phone's home screen. */
export type HomeWidget = {
  /** Kinds that the user has placed; a list of texts. Missing in older builds. */
  getActiveKinds?(): Promise<unknown>;
  hasActiveWidgets(): Promise<boolean>;
  /** Takes JSON text. With `merge` only the named top-level keys are replaced. */
  updateSnapshot(json: string, merge: boolean): Promise<boolean>;
  clearSnapshot(): Promise<unknown>;
  /** False when the launcher cannot pin widgets. */
  requestPin(kind: string): Promise<boolean>;
  /** Address of a preview picture, which `AppImage` can draw. Missing in older builds. */
  getPreview?(kind: string, widthDp: number, heightDp: number): Promise<unknown>;
};

/** Null in a build without the module. */
export const homeWidget = optionalModule<HomeWidget>('HomeWidget');
