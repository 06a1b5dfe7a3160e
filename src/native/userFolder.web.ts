/*
 * Imitates a picked folder in the browser. Creating a document only makes up an address; copying
 * to it starts the download and remembers the file, which opening then looks up.
 */
import { downloadFile } from './download.web';
import type { ContentUriFile, UserFolder } from './userFolder.types';
import { webFile } from './webFile.web';

export type { ContentUriFile } from './userFolder.types';

const DOWNLOADS = 'content://com.android.externalstorage.documents/tree/browser-downloads';

/** What was downloaded in this visit, to open it again. */
const downloaded = new Map<string, Blob>();
let count = 0;

export const userFolder: UserFolder = {
  pick: async () => DOWNLOADS,
  async createDocument(folderUri, name) {
    count += 1;
    // The count keeps two documents of one name apart. Encoding turns a slash in the name into
    // %2F, so the copy step finds the whole name after the last slash.
    return `${folderUri}/document/${count}/${encodeURIComponent(name)}`;
  },
};

/** Null in a build without the module. */
export const contentUriFile: ContentUriFile | null = {
  async copyPrivateFileToContentUri(fileUri, contentUri) {
    const file = await webFile(fileUri);
    const [name, ending] = [contentUri.split('/').pop() ?? '', /\.[^.]+$/u.exec(file.name)?.[0] ?? ''];
    const wanted = decodeURIComponent(name);
    // "report" filled from notes.pdf downloads as report.pdf, while "Report.PDF" keeps its name.
    downloadFile(file, wanted.toLowerCase().endsWith(ending.toLowerCase()) ? wanted : wanted + ending);
    downloaded.set(contentUri, file);
    return true;
  },
  async openSavedDocument(contentUri, mimeType) {
    const file = downloaded.get(contentUri);
    // Other kinds would only be downloaded once more.
    if (!file || !/^(application\/pdf|image\/)/u.test(mimeType)) return false;
    const url = URL.createObjectURL(file);
    setTimeout(() => URL.revokeObjectURL(url), 60_000);
    return window.open(url, '_blank') !== null;
  },
};
