import { useEffect, useMemo } from 'react';
import { currentImageRecognitionPlan, recognizeSelectedImages } from '@/ai/imageRecognition';
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import type { AppDialogApi } from '@/components/ui';
import type { PackSource, PersonalStudyPackInspection } from '@/contracts/studyPacks';
import { isRecord } from '@/core/text';
import { documentPicker } from '@/native/documentPicker';
import { files } from '@/native/files';
import { pdfRenderer, readsPdf } from '@/native/pdfRenderer';
import { type MaterialPdfPage, materialPdfPages, readMaterialPdfPages } from '@/studyContent/materialPdf';
import { chooseImageRecognitionPlan } from './imageRecognitionChoice';

export type MaterialDocumentFile = { uri: string; name: string; mimeType?: string; size?: number };

export type MaterialDocumentImportOptions = {
  maxPages?: number;
  maxBytes?: number;
  maxExtractedChars?: number;
  /** Leaves out the look for personal data, which only texts up to the length of a pack go through. */
  fullTextOnly?: boolean;
};

export type MaterialDocumentImportResult = PersonalStudyPackInspection & {
  sourceType?: PackSource;
  pdfPages?: MaterialPdfPage[];
  /** Before the server has looked through it. */
  fullText?: string;
  extractionMethod: 'direct' | 'vision';
};

type Extracted = PersonalStudyPackInspection & { pdfPages?: MaterialPdfPage[] };

/** The file that is under way, with the pages that were read: none is read twice. */
type Pending = {
  file: MaterialDocumentFile;
  extracted?: Extracted;
  pageCount?: number;
  completed: Map<number, string>;
};

export const MATERIAL_DOCUMENT_TYPES = [
  'text/plain',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/pdf',
];

const CACHE = 'material-vision-import';
const PAGE_WIDTH = 2048;
const ASKED_FROM = 7;
const LEAST_TEXT = 80;
const SCANNED = ['scanned_pdf_not_supported', 'pdf_vision_required'];

type ShowDialog = AppDialogApi['showDialog'];

const isReadable = (uri: string, maxBytes = 10 * 1024 * 1024) => files.size(uri) > 0 && files.size(uri) <= maxBytes;

const uninspected = (text: string): PersonalStudyPackInspection => ({
  text,
  originalCharCount: text.length,
  acceptedCharCount: text.length,
  truncated: false,
  issues: [],
  requiresReview: false,
});

const choosePdfPages = (pageCount: number, showDialog: ShowDialog): Promise<number[] | null> => {
  const all = Array.from({ length: pageCount }, (_, index) => index);
  if (pageCount < ASKED_FROM) return Promise.resolve(all);
  return new Promise((resolve) =>
    showDialog({
      layout: 'buttons',
      title: '逐页读取 PDF',
      message: `共 ${pageCount} 页，将按原顺序逐页读取。每一页都会在确认后交给视觉模型；全部完成后才加入资料。中途失败可以继续未完成的页。`,
      actions: [
        { label: `全部 ${pageCount} 页（逐页处理）`, onPress: () => resolve(all) },
        { label: '取消', cancel: true, onPress: () => resolve(null) },
      ],
    }),
  );
};

/** Whether pages can be drawn and looked at here. Without that, a PDF is read as far as it has text. */
const canSeePages = () => readsPdf && currentImageRecognitionPlan('transcribe').kind !== 'blocked';

/**
 * Turns a file that the user picks (a text, a Word file, a PDF) into text for the page that asks. What was read of a PDF
 * stays until the page closes, so that a failure on the way costs nothing twice.
 */
export function useMaterialDocumentImport(token: string | null, userId: string | null, showDialog: ShowDialog) {
  const own = useMemo(() => createMaterialImport(token, userId, showDialog), [token, userId, showDialog]);
  useEffect(() => {
    own.open();
    return own.close;
  }, [own]);
  return own;
}

function createMaterialImport(token: string | null, userId: string | null, showDialog: ShowDialog) {
  let active = true;
  let pending: Pending | null = null;

  function assertCurrent() {
    if (!active) throw new Error('资料页面已切换，请在当前页面重新导入。');
  }

  async function transcribe(file: Pending, pages: MaterialPdfPage[], selected: number[], most?: number) {
    const needsEyes = pages.some(({ pageIndex, requiresVision }) => requiresVision && selected.includes(pageIndex));
    const plan = needsEyes ? await chooseImageRecognitionPlan('transcribe', showDialog) : null;
    assertCurrent();
    if (needsEyes && !plan) return null;
    const documentId = `import-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
    try {
      return await readMaterialPdfPages({
        pages,
        selectedPageIndexes: selected,
        maxExtractedChars: most,
        async transcribePage(pageIndex) {
          const held = file.completed.get(pageIndex);
          if (held) return held;
          if (!plan || !token || !userId) return '';
          const { uri } = await pdfRenderer.renderPage(file.file.uri, CACHE, documentId, pageIndex, PAGE_WIDTH);
          assertCurrent();
          const { text } = await recognizeSelectedImages({
            plan,
            uris: [uri],
            token,
            userId,
            imageConsent: true,
            question: `逐字读取第 ${pageIndex + 1} 页，保留表格对应关系、数值、单位和否定词。图示只描述可见内容，不推测或补写。看不清处标记[无法辨认]；空白页标记[空白页]。`,
          });
          assertCurrent();
          if (text.trim()) file.completed.set(pageIndex, text);
          return text;
        },
      });
    } finally {
      pdfRenderer.clearCache(CACHE, documentId).catch(() => undefined);
    }
  }

  /** The server's reading. A scanned PDF has none, which is no failure where its pages can be looked at. */
  async function extract(file: Pending, purpose?: string, maxBytes?: number): Promise<Extracted | undefined> {
    if (file.extracted || !token) return file.extracted;
    try {
      const { uri, name, mimeType } = file.file;
      const source = { uri, name, mimeType };
      file.extracted = (await api.extractPersonalStudyPackFile(token, source, purpose, {
        pdfPages: true,
        maxBytes,
      })) as Extracted;
      return file.extracted;
    } catch (error) {
      const code = error instanceof ApiError && isRecord(error.payload) ? error.payload.code : null;
      if (!SCANNED.includes(String(code))) throw error;
      return undefined;
    }
  }

  async function importFile(
    asking: string,
    file: MaterialDocumentFile,
    purpose?: string,
    { maxPages, maxBytes, maxExtractedChars, fullTextOnly = false }: MaterialDocumentImportOptions = {},
  ): Promise<MaterialDocumentImportResult | null> {
    assertCurrent();
    if (asking !== token) throw new Error('账号已切换，请重新选择资料。');
    const mine = pending?.file.uri === file.uri ? pending : { file, completed: new Map<number, string>() };
    pending = mine;
    const isPdf = /\.pdf$/i.test(file.name);
    const sees = isPdf && canSeePages();
    // A file whose pages are all looked at here has nothing to do on the server.
    const extracted = sees && fullTextOnly ? undefined : await extract(mine, purpose, maxBytes);
    assertCurrent();
    if (sees && fullTextOnly && !isReadable(file.uri, maxBytes)) {
      throw new Error('PDF 文件不可读取或超过当前入口的大小上限，请重新选择。');
    }
    if (!isPdf) {
      if (!extracted) throw new Error('没有可导入的内容，原有资料已保留。');
      pending = null;
      return { ...extracted, extractionMethod: 'direct' };
    }

    const pageCount = sees ? (await pdfRenderer.inspectPdf(file.uri)).pageCount : (extracted?.pageCount ?? 0);
    assertCurrent();
    mine.pageCount = pageCount;
    if (extracted?.pageCount && extracted.pageCount !== pageCount) {
      throw new Error('PDF 页数已变化，请重新选择文件。');
    }
    const found = materialPdfPages(pageCount, extracted?.pdfPages, maxPages);
    const pages = sees ? found.map((page) => ({ ...page, requiresVision: true })) : found;
    if (!sees && pages.some(({ requiresVision }) => requiresVision)) {
      throw new Error('这份 PDF 里有扫描的页面，要由 AI 看图读取。请先开启 AI 看图，或把文字粘贴进来。');
    }
    const selected = sees ? await choosePdfPages(pages.length, showDialog) : pages.map(({ pageIndex }) => pageIndex);
    assertCurrent();
    const read = selected && (await transcribe(mine, pages, selected, maxExtractedChars));
    if (!read) return null;

    const inspected = fullTextOnly ? uninspected(read.text) : await api.inspectPersonalStudyPackText(asking, read.text);
    assertCurrent();
    if (!inspected.text.trim()) throw new Error('没有可导入的内容，原有资料已保留。');
    if (!purpose && inspected.acceptedCharCount < LEAST_TEXT) throw new Error('有效文字太少，至少需要 80 个字。');
    pending = null;
    return {
      ...inspected,
      sourceType: 'pdf',
      pageCount,
      pdfPages: pages,
      fullText: read.text,
      truncated: inspected.truncated || read.partial,
      extractionMethod: read.usedVision ? 'vision' : 'direct',
    };
  }

  const goOnWith = ({ file, pageCount, completed }: Pending): Promise<'pending' | 'other' | null> => {
    const pages = pageCount ? ` · 共 ${pageCount} 页，已完成 ${completed.size} 页视觉读取` : '';
    return new Promise((resolve) =>
      showDialog({
        layout: 'list',
        title: '继续上次的资料',
        message: `${file.name}${pages}。未完成内容还没有加入正文；可以继续当前文件，已完成的页不会重复识别。`,
        actions: [
          { label: '继续当前文件', onPress: () => resolve('pending') },
          { label: '选择其他文件', onPress: () => resolve('other') },
          { label: '取消', cancel: true, onPress: () => resolve(null) },
        ],
      }),
    );
  };

  /** Null when nothing was chosen. */
  async function pickDocument(types = MATERIAL_DOCUMENT_TYPES): Promise<MaterialDocumentFile | null> {
    assertCurrent();
    if (pending) {
      const chosen = await goOnWith(pending);
      assertCurrent();
      if (!chosen) return null;
      if (chosen === 'pending') return pending.file;
      pending = null;
    }
    const [file] = await documentPicker.pick({ types });
    assertCurrent();
    return file ? { uri: file.uri, name: file.name, mimeType: file.mimeType ?? undefined, size: file.sizeBytes } : null;
  }

  return {
    open() {
      active = true;
    },
    close() {
      active = false;
      pending = null;
    },
    pickDocument,
    importFile,
    discardPending() {
      pending = null;
    },
  };
}
