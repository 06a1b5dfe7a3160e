/*
 * Turns one table into a file and hands it to the device, as a picture for the gallery or as a PDF
 * for the share sheet. Both ways use the same layout, HTML and file name; they part where the
 * picture goes through the share card renderer and the PDF through the native print call.
 */
import { takeUnits } from '@/core/text';
import { files } from '@/native/files';
import { gallery } from '@/native/gallery';
import { htmlPages } from '@/native/htmlPages';
import { random } from '@/native/random';
import { shareSheet } from '@/native/shareSheet';
import { tablePageSize } from './printPageSize';
import { renderHtmlShareCard, requireGallery } from './shareCard';
import {
  type StructuredTable,
  safeStructuredTableFileName,
  structuredTableExportHtml,
  structuredTableExportLayout,
} from './tableExport';

export type StructuredTableExportRequest = StructuredTable & { format: 'image' | 'pdf' };

const FOLDER = 'TableExports';
const REFUSALS = {
  now: '需要照片权限才能把表格图片保存到系统相册。',
  forGood: '系统相册保存权限被拒绝了，请到系统设置里允许澄屿保存到相册后再试。',
};
/** Leaves room for the time in what a file name may hold. */
const MAX_NAME = 28;

/** Puts the table as a picture into the gallery, or hands it over as a PDF. */
export async function exportStructuredTableArtifact({ format, ...table }: StructuredTableExportRequest) {
  // Asked before anything is laid out, so a refusal costs no rendering. The `undefined` keeps the
  // default check and replaces just the wording.
  if (format === 'image') await requireGallery(undefined, REFUSALS);
  const { widthMm, heightMm } = structuredTableExportLayout(table);
  const html = structuredTableExportHtml(table);
  const pageSize = tablePageSize(widthMm, heightMm);
  const title = table.title || '对比表格';
  // The time takes a hyphen and 13 digits, so 28 + 14 gives 42, just what `safeShareFileName` lets
  // through for the picture. A longer title would push digits of the time over that limit.
  const fileName = `${takeUnits(safeStructuredTableFileName(title), MAX_NAME)}-${Date.now()}`;

  if (format === 'image') {
    const picture = await renderHtmlShareCard({
      html,
      pageSize,
      namespace: 'chat-structured-table-export',
      // Two tables may be drawn at the same time.
      documentId: random.uuid(),
      cacheDirectory: FOLDER,
      fileName,
      renderWidth: 1800,
    });
    await gallery.save(picture.uri);
    return;
  }
  if (!(await shareSheet.available())) throw new Error('当前设备不支持系统文件导出');
  const { uri: printed } = await htmlPages.print({ html, ...pageSize });
  try {
    const uri = files.uri('cache', FOLDER, `${fileName}.pdf`);
    await files.copy(printed, uri, { replace: true });
    await shareSheet.share(uri, { mimeType: 'application/pdf', dialogTitle: `导出 ${title}` });
  } finally {
    // A failed delete is swallowed, so that it can't hide the outcome of the copy or the share.
    await files.delete(printed).catch(() => undefined);
  }
}
