/*
 * Checks how failures of a renderer reach its callers. Stub renderers are handed to
 * `createMipoPdf`, so the real wrapper runs: inspecting and rendering must reject with a
 * translated error, while clearing the cache must resolve even when the renderer rejects.
 */
import { expect, it } from 'vitest';
import { laidOutPagesRenderer } from '@/native/laidOutPages';
import type { PdfRenderer } from '@/native/pdfRenderer.types';
import { createMipoPdf, MipoPdfRendererError } from './index';

const broken = (error: unknown): PdfRenderer => {
  const fail = () => Promise.reject(error);
  return { inspectPdf: fail, renderPage: fail, clearCache: fail };
};

// The second code contains both `STORAGE_LOW` and `PERMISSION`, so it holds the message table to
// its order. The last two rows match no entry: one keeps the error's own message, the other has
// none and gets the general text.
it.each([
  [{ code: 'ERR_PDF_PASSWORD' }, 'ERR_PDF_PASSWORD', /加密/u],
  [{ code: 'ERR_STORAGE_LOW_PERMISSION' }, 'ERR_STORAGE_LOW_PERMISSION', /空间不足/u],
  [Object.assign(new Error('奇怪'), { code: 'E_ODD' }), 'ERR_PDF_RENDER_FAILED', /^奇怪$/u],
  [undefined, 'ERR_PDF_RENDER_FAILED', /^PDF 暂时无法读取。$/u],
])('tells the user what %o means', async (error, code, message) => {
  // Catching into the value means that a call which wrongly succeeds still reaches the checks
  // below and fails there.
  const failure = await createMipoPdf(broken(error))
    .inspectMipoPdf('file:///cache/a.pdf')
    .catch((caught) => caught);
  expect(failure).toBeInstanceOf(MipoPdfRendererError);
  expect(failure).toMatchObject({ code, message: expect.stringMatching(message) });
});

it('says so when the build is without a renderer, and clears in silence', async () => {
  const { renderMipoPdfPage, clearMipoPdfCache } = createMipoPdf(laidOutPagesRenderer('请在下一版安装包中使用。'));
  await expect(renderMipoPdfPage('file:///cache/a.pdf', 'n', 'd', 0, 1800)).rejects.toThrow('下一版安装包');
  await expect(clearMipoPdfCache('n', 'd')).resolves.toBeUndefined();
  await expect(createMipoPdf(broken(new Error())).clearMipoPdfCache('n', 'd')).resolves.toBeUndefined();
});
