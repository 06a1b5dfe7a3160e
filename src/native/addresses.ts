/**
 * Every file of the app has an address below one of two roots, the same on the phone and in the browser:
 * `file:///document/…` is kept, `file:///cache/…` may be cleared by the system. Names are percent-encoded.
 */
export type FileRoot = 'document' | 'cache';

const ROOTS: readonly FileRoot[] = ['document', 'cache'];

/** Joins names below a root. Each name is one folder or file, whatever characters it has. */
export function fileAddress(root: FileRoot, ...names: string[]): string {
  return `file:///${[root, ...names.map(encodeName)].join('/')}`;
}

/** The one spelling of an address, without a slash at its end. Throws when it leads out of the two roots. */
export function canonicalAddress(address: string): string {
  const names = /^file:\/\/\/([^?#]+)$/u.exec(address)?.[1].replace(/\/+$/u, '').split('/');
  if (!names || !ROOTS.includes(names[0] as FileRoot)) throw new Error('Not an address of the app’s files');
  return `file:///${names.map((name) => encodeName(decodeName(name))).join('/')}`;
}

export function isAppAddress(address: string): boolean {
  return ROOTS.some((root) => address === `file:///${root}` || address.startsWith(`file:///${root}/`));
}

/** The folders above an address, nearest first, without the root itself. */
export function parentAddresses(canonical: string): string[] {
  const parents: string[] = [];
  for (let at = canonical.lastIndexOf('/'); at > 'file:///'.length; at = canonical.lastIndexOf('/', at - 1)) {
    const parent = canonical.slice(0, at);
    if (!ROOTS.some((root) => parent === `file:///${root}`)) parents.push(parent);
  }
  return parents;
}

export function addressName(address: string): string {
  return decodeName(address.replace(/\/+$/u, '').split('/').pop() ?? '');
}

export type DeviceFolders = Record<FileRoot, string>;

/** Where the phone keeps an address. Addresses of other places (content:, a folder of the user) stay as they are. */
export function toDeviceAddress(address: string, folders: DeviceFolders): string {
  if (!isAppAddress(address)) return address;
  const canonical = canonicalAddress(address);
  const root = canonical.startsWith('file:///document') ? 'document' : 'cache';
  return trimSlashes(folders[root]) + canonical.slice(`file:///${root}`.length);
}

/** The app's address of a file that the phone names, by address or path. Outside the two roots it stays the phone's. */
export function fromDeviceAddress(named: string, folders: DeviceFolders): string {
  const address = named.startsWith('/') ? `file://${named.split('/').map(encodeURIComponent).join('/')}` : named;
  for (const root of ROOTS) {
    const folder = trimSlashes(folders[root]);
    if (address === folder || address.startsWith(`${folder}/`)) {
      return canonicalAddress(`file:///${root}${address.slice(folder.length)}`);
    }
  }
  return address;
}

/** Release builds keep pictures as drawable resources, which have a name but no file. */
export const isAndroidDrawableResourceId = (value: string) => /^[a-z0-9_]+$/u.test(value.trim());

const trimSlashes = (text: string) => text.replace(/\/+$/u, '');

function encodeName(name: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: a NUL would cut the name short on the phone
  if (name === '' || name === '.' || name === '..' || /[/\u0000]/u.test(name)) throw new Error('Not a file name');
  return encodeURIComponent(name);
}

function decodeName(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
