import { ownEntry } from '@/core/text';

const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  heic: 'image/heic',
  svg: 'image/svg+xml',
  pdf: 'application/pdf',
  json: 'application/json',
  txt: 'text/plain',
  md: 'text/markdown',
  csv: 'text/csv',
  html: 'text/html',
  ics: 'text/calendar',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
};

/** The type that a file's ending stands for; "application/octet-stream" for any other. */
export function mimeTypeOf(name: string): string {
  const ending = /\.([A-Za-z0-9]+)$/u.exec(name)?.[1].toLowerCase() ?? '';
  return ownEntry(TYPES, ending) ?? 'application/octet-stream';
}
