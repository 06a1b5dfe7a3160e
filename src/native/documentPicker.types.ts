export type PickedDocument = {
  /** In the app's cache, readable with `files`. */
  uri: string;
  name: string;
  mimeType: string | null;
  sizeBytes: number;
};

/** Files that the user chooses. Nothing chosen gives an empty list. */
export interface DocumentPicker {
  pick(options?: { types?: string[]; multiple?: boolean }): Promise<PickedDocument[]>;
}
