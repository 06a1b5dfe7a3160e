/**
 * A folder outside the app that the user picks, and documents in it. They have addresses of the phone's (`content:`),
 * which `files` can delete and look up too. A browser has one such folder, its downloads: copying into it downloads.
 */
export interface UserFolder {
  /** Null when the user picked none. */
  pick(): Promise<string | null>;
  /** Makes an empty document and gives its address. */
  createDocument(folderUri: string, name: string, mimeType: string): Promise<string>;
}

/** The app's own module for such documents. Older builds lack one operation or both. */
export interface ContentUriFile {
  /** True when all bytes of one of the app's files were written into the document. */
  copyPrivateFileToContentUri?(fileUri: string, contentUri: string): Promise<boolean>;
  /** True when the system opened the document in a viewer. */
  openSavedDocument?(contentUri: string, mimeType: string): Promise<boolean>;
}
