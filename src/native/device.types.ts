export interface Device {
  platform: 'android' | 'web';
  /** The API level of Android; null in a browser. */
  apiLevel: number | null;
  /** Release version from the app's manifest, such as "3.1.62". */
  appVersion: string;
  /** Build number from the app's manifest, where one is set. */
  versionCode: number | null;
  /** How much larger than usual the user wants texts. */
  fontScale(): number;
}
