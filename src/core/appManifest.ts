/*
 * Takes the version numbers from the app manifest; an absent Android code becomes null.
 */
import manifest from '../../app.json';

const app: { version: string; android: { versionCode?: number } } = manifest.expo;

export const appVersion = app.version;
export const versionCode = app.android.versionCode ?? null;
