import { utf8Bytes } from '@/core/bytes';
import { takeUnits } from '@/core/text';

/** The file systems of phones take names of 255 bytes, and a Chinese character has three. Room stays for a prefix. */
const MAX_NAME_BYTES = 230;

/** Takes out what no file system allows, above all the slashes by which a name would leave its folder. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is taken out
const withoutSigns = (name: string) => name.replace(/[\\/:*?"<>|\u0000-\u001f]/gu, '_');

/** The name that the server gives a document; without one, its title. */
export function documentFileName(contentDisposition: string | null, title: unknown, format: string): string {
  const encoded = /filename\*\s*=\s*UTF-8''([^;]*)/iu.exec(contentDisposition ?? '')?.[1].trim();
  const given = withoutSigns(decodeURIComponent(encoded ?? ''));
  const own = takeUnits(withoutSigns(typeof title === 'string' ? title : ''), 80) || '澄屿文稿';
  return shorten(given || `${own}.${format}`);
}

/** The name under which a picked file is sent. */
export function uploadFileName(name: string, uri: string): string {
  const ending = /\.[^./]+$/u.exec(uri)?.[0] ?? '';
  return takeUnits(withoutSigns(name).trim() || `学习资料${ending}`, 180);
}

function shorten(name: string): string {
  const ending = /\.[A-Za-z0-9]{1,8}$/u.exec(name)?.[0] ?? '';
  let stem = name.slice(0, name.length - ending.length);
  while (utf8Bytes(stem + ending).length > MAX_NAME_BYTES) stem = takeUnits(stem, stem.length - 1);
  return stem + ending;
}
