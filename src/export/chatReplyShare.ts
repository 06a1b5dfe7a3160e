/*
 * Makes shareable pictures of a chat reply: HTML is laid out as a PDF, each page is rendered to
 * PNG, copied into the account's folder and labelled there. One check, combining the closed state
 * with the account's lease, runs between the asynchronous steps, so work stops soon after the
 * share is no longer wanted. Temporary files go in every case, the pictures only on failure or
 * dispose.
 */
import { clearMipoPdfCache, inspectMipoPdf, renderMipoPdfPage } from '@modules/mipo-pdf-renderer/src';
import { beginFootprintShareRender, footprintShareAccountDirectory } from '@/footprint/shareCache';
import { files } from '@/native/files';
import { htmlPages } from '@/native/htmlPages';
import { random } from '@/native/random';
import { aigcMetadata } from './aigcPng';
import { chatReplyShareHtml } from './chatReplyHtml';
import { cssPxPageSize } from './printPageSize';
import { labelPicture, type StillWanted } from './shareCard';
import { FOOTPRINT_SHARE_MAX_PAGES, type LocalSharePage, renderEveryFootprintSharePage } from './sharePages';

const NAMESPACE = 'chat-reply-share';
/**
 * Twice the 900px page width, so pictures come out at double resolution.
 */
const PAGE_WIDTH = 1800;

export const SHARE_CLOSED = '分享已关闭，请重新打开。';

export type ChatReplyShareArtifact = {
  pages: readonly LocalSharePage[];
  /** Throws once the pages are gone or belong to an account that has left. */
  assertCurrent: StillWanted;
  dispose(): void;
};

type ChatReplyShareRequest = {
  content: string;
  userId: string;
  assertCurrent: StillWanted;
  onProgress?(done: number, total: number): void;
};

/** Prints a reply and turns every page into a labelled picture in the account's private share folder. */
export async function renderChatReplyShare({
  content,
  userId,
  assertCurrent,
  onProgress,
}: ChatReplyShareRequest): Promise<ChatReplyShareArtifact> {
  assertCurrent();
  // An empty or overlong reply throws here, before there is a lease, a folder or a PDF to clean
  // up.
  const html = chatReplyShareHtml(content);
  const documentId = `reply-${random.uuid()}`;
  const lease = beginFootprintShareRender(userId, assertCurrent);
  const folder = `${footprintShareAccountDirectory(userId)}/${documentId}`;
  let disposed = false;

  const check = () => {
    if (disposed) throw new Error(SHARE_CLOSED);
    lease.assertCurrent();
  };
  // The flag is set first, so a render still running stops at its next check. Deletion is not
  // awaited, and its failure is only logged.
  const dispose = () => {
    disposed = true;
    files.delete(folder).catch((error: unknown) => console.warn('chat reply share pictures remain', error));
  };

  async function renderPage(pdf: string, index: number): Promise<LocalSharePage> {
    const { uri: rendered, width, height } = await renderMipoPdfPage(pdf, NAMESPACE, documentId, index, PAGE_WIDTH);
    check();
    const fileName = `珀珀回复-${documentId}-${index + 1}.png`;
    // The name holds Chinese characters, so it is encoded for the address, while the returned
    // fileName stays readable.
    const uri = `${folder}/${encodeURIComponent(fileName)}`;
    await files.copy(rendered, uri, { replace: true });
    check();
    // The label counts from 0 and the file name from 1: the first page is labelled "…-0" and named
    // "…-1.png".
    await labelPicture(uri, aigcMetadata(`${documentId}-${index}`, 'chat-reply'), '图片标识校验失败，请重试。');
    check();
    return Object.freeze({ uri, fileName, mimeType: 'image/png', width, height, index });
  }

  let pdf: string | null = null;
  try {
    await files.makeDirectory(folder);
    const { uri } = await htmlPages.layOut({ html, ...cssPxPageSize(900, 1350) });
    // Noted before the check, so that the finally block deletes the PDF even when the check
    // throws.
    pdf = uri;
    check();
    const pages = await renderEveryFootprintSharePage({
      async inspect() {
        const { pageCount } = await inspectMipoPdf(uri);
        // The message spells out 32, so it has to change along with the constant.
        if (pageCount > FOOTPRINT_SHARE_MAX_PAGES) throw new Error('回复超过32张图片，请存入笔记后分段导出。');
        return pageCount;
      },
      render: (index) => renderPage(uri, index),
      assertCurrent: check,
      onProgress,
    });
    check();
    return { pages, assertCurrent: check, dispose };
  } catch (error) {
    dispose();
    throw error;
  } finally {
    // A failed deletion is swallowed so that it cannot replace the result or the original error.
    if (pdf) await files.delete(pdf).catch(() => undefined);
    await clearMipoPdfCache(NAMESPACE, documentId);
    lease.finish();
  }
}
