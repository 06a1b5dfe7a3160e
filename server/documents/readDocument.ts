import { Worker } from 'node:worker_threads';
import { LARGEST_IMPORTED_PDF, MOST_IMPORTED_PAGES } from '@/contracts/studyImport';
import { ownEntry } from '@/core/text';
import { ApiFailure, badRequest } from '../errors';
import type { UploadedFile } from './uploads';
import { unpackOne } from './zip';

export type DocumentKind = 'txt' | 'docx' | 'pdf';
type Limit = { bytes: number; name: string };
export type DocumentLimits = Readonly<Record<'txt' | 'docx', Limit> & { pdf: Limit & { pages: number } }>;

export const DOCUMENT_LIMITS: DocumentLimits = {
  txt: { bytes: 512 * 1024, name: 'TXT 最大 512KB' },
  docx: { bytes: 5 * 1024 * 1024, name: 'Word 文档最大 5MB' },
  pdf: { bytes: 10 * 1024 * 1024, name: 'PDF 最大 10MB', pages: 20 },
};

/** For imports, which are read in more than one go. */
export const LONG_PDF: DocumentLimits['pdf'] = {
  bytes: LARGEST_IMPORTED_PDF,
  name: 'PDF 最大 12 MiB',
  pages: MOST_IMPORTED_PAGES,
};

/** What a Word file holds once it is unpacked. */
const LARGEST_TEXT = 40 * 1024 * 1024;
const PATIENCE_MS = 20_000;
/** A page with fewer characters is a picture of one. */
const TEXT_OF_A_PAGE = 12;

export type PdfPage = { pageIndex: number; text: string; requiresVision: boolean };
export type DocumentText = { sourceType: DocumentKind; text: string; pages?: PdfPage[] };

const unreadable = () =>
  badRequest('这个文件读不出来，可能已经损坏或加了密码。请换一个文件，或把文字粘贴进来。', 'unreadable_file');

export async function readDocument(
  { name, bytes }: UploadedFile,
  limits: DocumentLimits = DOCUMENT_LIMITS,
): Promise<DocumentText> {
  const kind = /\.([a-z]+)$/i.exec(name)?.[1].toLowerCase();
  if (kind !== 'txt' && kind !== 'docx' && kind !== 'pdf') {
    throw badRequest('请选择 TXT、DOCX 或 PDF 文件。', 'unsupported_file');
  }
  const limit = limits[kind];
  if (bytes.length > limit.bytes) throw new ApiFailure(413, `${limit.name}，请拆分后再导入。`, 'file_too_large');
  if (kind === 'pdf') return { sourceType: kind, ...(await readPdf(bytes, limits.pdf.pages)) };
  return { sourceType: kind, text: kind === 'txt' ? readText(bytes) : readWord(bytes) };
}

/** Chinese texts that are not in UTF-8 are in the national encoding, or in the one that begins with its own mark. */
export function readText(bytes: Buffer): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes.includes(0)) throw unreadable();
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('gb18030').decode(bytes);
  }
}

const ENTITIES: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

const characterOf = (name: string) => {
  if (!name.startsWith('#')) return ownEntry(ENTITIES, name) ?? '';
  const code = name[1] === 'x' ? Number.parseInt(name.slice(2), 16) : Number(name.slice(1));
  return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : '';
};

/** The text of a Word file, a line for each paragraph and each row of a table. */
function readWord(bytes: Buffer): string {
  let xml: string;
  try {
    const document = unpackOne(bytes, 'word/document.xml', LARGEST_TEXT);
    if (!document) throw new Error('no document');
    xml = document.toString('utf8');
  } catch {
    throw unreadable();
  }
  const pieces: string[] = [];
  const marks =
    /<w:t(?:\s[^<>]*)?>([^<]*)<\/w:t>|<w:(tab|br|cr)(?:\s[^<>]*)?\/>|(?:<\/w:p>\s*)?<\/w:(tc)>|<\/w:(?:p|tr)>/g;
  for (const [, text, space, cell] of xml.matchAll(marks)) {
    if (text !== undefined) pieces.push(text.replace(/&(#?\w+);/g, (_, name) => characterOf(name)));
    else pieces.push(space === 'tab' || cell ? '\t' : '\n');
  }
  return pieces
    .join('')
    .replace(/(?<!\t)\t+\n/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** Simplified forms that Unicode does not lead back to their characters by itself. */
const RADICALS =
  '⺠民⺬示⺶羊⻁虎⻄西⻅见⻆角⻉贝⻋车⻓长⻔门⻘青⻙韦⻚页⻛风⻜飞⻝食⻢马⻣骨⻤鬼⻥鱼⻦鸟⻧卤⻨麦⻩黄⻪黾⻬齐⻮齿⻰龙';

/** Many PDFs name the signs of radicals where the common characters are meant; nobody could search for those. */
const plainHan = (text: string) =>
  text.replace(/[\u2e80-\u2fd5]/g, (sign) => {
    const at = RADICALS.indexOf(sign);
    return at < 0 ? sign.normalize('NFKC') : RADICALS[at + 1];
  });

type PdfAnswer = { pageCount?: number; pages?: string[]; problem?: 'locked' | 'broken' };

async function readPdf(bytes: Buffer, mostPages: number): Promise<Pick<DocumentText, 'text' | 'pages'>> {
  const { pageCount = 0, pages, problem } = await inThread({ bytes: new Uint8Array(bytes), mostPages });
  if (problem === 'locked') throw badRequest('这份 PDF 有密码，请先解锁再导入。', 'encrypted_pdf');
  if (pageCount > mostPages) throw badRequest(`PDF 最多支持 ${mostPages} 页，请拆分后再导入。`, 'too_many_pages');
  if (!pages?.length) throw unreadable();
  const read = pages.map((page, pageIndex) => {
    const text = plainHan(page).trim();
    return { pageIndex, text, requiresVision: text.length < TEXT_OF_A_PAGE };
  });
  return {
    pages: read,
    text: read
      .map(({ text }) => text)
      .join('\n\n')
      .trim(),
  };
}

/** What takes too long or too much memory counts as broken. */
function inThread(workerData: object): Promise<PdfAnswer> {
  return new Promise((resolve) => {
    const worker = new Worker(new URL('./pdfText.mjs', import.meta.url), {
      workerData,
      execArgv: [],
      resourceLimits: { maxOldGenerationSizeMb: 256 },
    });
    const end = (answer: PdfAnswer) => {
      clearTimeout(timer);
      resolve(answer);
      void worker.terminate();
    };
    const timer = setTimeout(() => end({ problem: 'broken' }), PATIENCE_MS);
    worker.once('message', end);
    worker.once('error', () => end({ problem: 'broken' }));
    worker.once('exit', () => end({ problem: 'broken' }));
  });
}
