import { LONGEST_IMPORT_TEXT, MOST_IMPORTED_PAGES, type StudyContentImportFile } from '@/contracts/studyImport';
import { documentPicker } from '@/native/documentPicker';
import { files } from '@/native/files';
import { pdfRenderer, readsPdf } from '@/native/pdfRenderer';

const WORD = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
const UNTYPED = 'application/octet-stream';
const TYPES = ['image/png', 'image/jpeg', 'image/webp', 'application/pdf', WORD, 'text/plain'];

export function importFormatOf(name: string, mimeType: string): StudyContentImportFile['format'] | null {
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  if (['png', 'jpg', 'jpeg', 'webp'].includes(extension) && mimeType.startsWith('image/')) return 'image';
  if (extension === 'pdf' && mimeType === 'application/pdf') return 'pdf';
  if (extension === 'docx' && mimeType === WORD) return 'docx';
  return extension === 'txt' && [UNTYPED, 'text/plain'].includes(mimeType) ? 'txt' : null;
}

/** Null when the user thinks better of it. One file that is no good drops the whole choice. */
export async function pickStudyContentImportFiles(): Promise<StudyContentImportFile[] | null> {
  const picked = await documentPicker.pick({ types: TYPES, multiple: true });
  if (picked.length === 0) return null;
  const chosen: StudyContentImportFile[] = [];
  for (const { uri, name, mimeType: reported, sizeBytes } of picked) {
    const mimeType = reported ?? UNTYPED;
    const format = importFormatOf(name, mimeType);
    if (!format || !(sizeBytes > 0)) throw new Error(`“${name}”的格式或大小无法确认，请重新选择。`);
    // Where pages can't be drawn, the server counts them when it reads the text.
    const counted = format === 'pdf' && readsPdf ? (await pdfRenderer.inspectPdf(uri)).pageCount : undefined;
    chosen.push({ uri, name, mimeType, format, sizeBytes, pageCount: format === 'image' ? 1 : counted });
  }
  return chosen;
}

export type StagedStudyImportPdfTranscript = {
  originalUri: string;
  text: string;
  pageCount: number;
  /** Whether a model looked at the pages; else the file had its text with it. */
  seen: boolean;
  file: StudyContentImportFile;
  /** Never fails. */
  dispose(): Promise<void>;
};

type Transcript = {
  fullText?: string;
  truncated: boolean;
  pageCount?: number;
  extractionMethod: 'direct' | 'vision';
};

const LARGEST_TRANSCRIPT = 1024 * 1024;
/** Names of files may hold 255 bytes, and a Chinese character takes three. */
const LONGEST_NAME = { characters: 120, bytes: 240 };
const END = '.vision.txt';
// biome-ignore lint/suspicious/noControlCharactersInRegex: no file name may hold them
const UNSAFE = /[\\/:*?"<>|\u0000-\u001f]/g;

function stagedName(name: string): string {
  let kept = '';
  for (const character of name.replace(UNSAFE, '_').slice(0, LONGEST_NAME.characters)) {
    if (new TextEncoder().encode(kept + character).length + END.length > LONGEST_NAME.bytes) break;
    kept += character;
  }
  return kept + END;
}

/** The text of a PDF as a file of its own, which is uploaded in its place. */
export async function stageStudyImportPdfTranscript(
  pdf: StudyContentImportFile,
  { fullText = '', truncated, pageCount, extractionMethod }: Transcript,
): Promise<StagedStudyImportPdfTranscript> {
  const text = fullText.trim();
  const seen = extractionMethod === 'vision';
  const isOther = pdf.pageCount !== undefined && pdf.pageCount !== pageCount;
  if (!text || truncated || !pageCount || isOther || pageCount > MOST_IMPORTED_PAGES) {
    throw new Error('PDF 还没有完整读取，不会上传不完整的来源。请继续未完成的页。');
  }
  if (text.length > LONGEST_IMPORT_TEXT) throw new Error('全文超过这次导入的 120,000 字上限，请拆分资料。');

  const folder = `source-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
  const place = files.uri('cache', 'StudyImportPdfVisual', folder);
  const dispose = () => files.delete(place).catch(() => undefined);
  try {
    const name = stagedName(pdf.name);
    const uri = files.uri('cache', 'StudyImportPdfVisual', folder, name);
    await files.write(
      uri,
      `【来源：${pdf.name}；PDF ${seen ? '视觉' : '文字'}逐页读取，共 ${pageCount} 页】\n\n${text}`,
    );
    const sizeBytes = files.size(uri);
    if (sizeBytes <= 0 || sizeBytes > LARGEST_TRANSCRIPT) {
      throw new Error('全文超出 TXT 导入上限，请拆分原文件后重试。');
    }
    const file = { uri, name, mimeType: 'text/plain', format: 'txt', sizeBytes } as const;
    return { originalUri: pdf.uri, text, pageCount, seen, file, dispose };
  } catch (error) {
    await dispose();
    throw error;
  }
}
