import { clearMipoPdfCache, renderMipoPdfPage } from '@modules/mipo-pdf-renderer/src';
import { oneLine, takeUnits } from '@/core/text';
import { files } from '@/native/files';
import { gallery } from '@/native/gallery';
import { htmlPages } from '@/native/htmlPages';
import { shareSheet } from '@/native/shareSheet';
import { type AigcMetadata, embedAigcMetadataInPng, readAigcMetadataFromPng } from './aigcPng';
import type { PageSize } from './printPageSize';

export type HtmlShareCardRequest = {
  /** A whole document. Its own page rule gives the same size as `pageSize`; what spills over is cut. */
  html: string;
  pageSize: PageSize;
  /** Two cards that are made at once need different ids, since each clears its own pages. */
  namespace: string;
  documentId: string;
  /** The folder below the app's cache that takes the picture. */
  cacheDirectory: string;
  /** Without an ending. */
  fileName: string;
  renderWidth?: number;
  /** Labels the picture as generated. */
  aigcMetadata?: AigcMetadata;
};

export type LocalShareCard = Readonly<{ uri: string; fileName: string; mimeType: 'image/png' }>;

export function safeShareFileName(name: string, fallback: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is taken out
  const safe = name.normalize('NFKC').replace(/[\\/:*?"<>|\u0000-\u001f]/gu, '_');
  return takeUnits(oneLine(safe), 42) || fallback;
}

/** Writes the label into the file and makes sure that file and label are there as they were meant. */
export async function labelPicture(uri: string, metadata: AigcMetadata, failure: string): Promise<void> {
  const labelled = embedAigcMetadataInPng(await files.readBytes(uri), metadata);
  await files.write(uri, labelled);
  const written = await files.readBytes(uri);
  const whole = written.length === labelled.length && written.every((byte, at) => byte === labelled[at]);
  const label = JSON.stringify(readAigcMetadataFromPng(written));
  if (!whole || label !== JSON.stringify(metadata)) throw new Error(failure);
}

/** Draws one HTML card as a picture. */
export async function renderHtmlShareCard(request: HtmlShareCardRequest): Promise<LocalShareCard> {
  const { html, pageSize, namespace, cacheDirectory, renderWidth = 2160, aigcMetadata } = request;
  const documentId = safeShareFileName(request.documentId, 'share-card');
  const { uri: pdf } = await htmlPages.layOut({ html, ...pageSize });
  try {
    await clearMipoPdfCache(namespace, documentId);
    const page = await renderMipoPdfPage(pdf, namespace, documentId, 0, renderWidth);
    const fileName = `${safeShareFileName(request.fileName, '澄屿分享卡')}.png`;
    const uri = files.uri('cache', cacheDirectory, fileName);
    await files.copy(page.uri, uri, { replace: true });
    if (aigcMetadata) await labelPicture(uri, aigcMetadata, '分享卡 AI 内容标识写入失败');
    return Object.freeze({ uri, fileName, mimeType: 'image/png' });
  } finally {
    await files.delete(pdf).catch(() => undefined);
    await clearMipoPdfCache(namespace, documentId);
  }
}

/** Throws once the screen, the account or the content is no longer the one that asked. */
export type StillWanted = () => void;
const always: StillWanted = () => {};

export type GalleryRefusals = { now: string; forGood: string };
const REFUSALS: GalleryRefusals = {
  now: '需要照片权限才能把分享卡保存到系统相册。',
  forGood: '系统相册保存权限被拒绝了，请到系统设置里允许澄屿保存到相册后再试。',
};

export async function requireGallery(check: StillWanted = always, { now, forGood }: GalleryRefusals = REFUSALS) {
  const permission = await gallery.requestPermission();
  check();
  if (!permission.granted) throw new Error(permission.canAskAgain ? now : forGood);
}

export async function saveLocalShareCard(card: LocalShareCard, check: StillWanted = always): Promise<void> {
  check();
  await requireGallery(check);
  await gallery.save(card.uri);
  check();
}

export async function shareLocalShareCard(card: LocalShareCard, dialogTitle: string, check: StillWanted = always) {
  check();
  const available = await shareSheet.available();
  check();
  if (!available) throw new Error('当前设备没有可用的系统分享功能');
  await shareSheet.share(card.uri, { mimeType: card.mimeType, dialogTitle });
  check();
}
