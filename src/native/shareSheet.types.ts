export type ShareOptions = { mimeType?: string; dialogTitle?: string };

/** The system's way to hand a file to another app. Closing it without a choice is no failure. */
export interface ShareSheet {
  available(): Promise<boolean>;
  share(uri: string, options?: ShareOptions): Promise<void>;
}
