/** What importing a picture of the app gives: a number on the phone, an address in the browser. */
export type PackagedFile = string | number;

/** Where the way from the app's package to a readable file has ended. */
export type PackagedFileFailure = 'not_packaged' | 'not_unpacked' | 'empty';

export class PackagedFileError extends Error {
  override name = 'PackagedFileError';
  constructor(readonly reason: PackagedFileFailure) {
    super(reason);
  }
}

/** Reads a file that ships inside the app. `type` is its ending, without a dot. */
export type ReadPackagedFile = (file: PackagedFile) => Promise<{ base64: string; type: string }>;
