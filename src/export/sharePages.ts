import type { LocalShareCard, StillWanted } from './shareCard';

export type LocalSharePage = LocalShareCard & Readonly<{ width: number; height: number; index: number }>;

export const FOOTPRINT_SHARE_MAX_PAGES = 32;

type PageSource = {
  inspect(): Promise<number>;
  render(index: number): Promise<LocalSharePage>;
  assertCurrent: StillWanted;
  onProgress?(done: number, total: number): void;
};

/** Renders all pages of one share, one after another, for as long as somebody wants them. */
export async function renderEveryFootprintSharePage({
  inspect,
  render,
  assertCurrent,
  onProgress,
}: PageSource): Promise<readonly LocalSharePage[]> {
  assertCurrent();
  const total = await inspect();
  assertCurrent();
  if (!Number.isInteger(total) || total < 1 || total > FOOTPRINT_SHARE_MAX_PAGES) {
    throw new Error('内容超过 32 张分享图容量，请减少选择的回应后重试。');
  }
  onProgress?.(0, total);
  const pages: LocalSharePage[] = [];
  while (pages.length < total) {
    assertCurrent();
    const page = await render(pages.length);
    assertCurrent();
    pages.push(page);
    onProgress?.(pages.length, total);
  }
  return Object.freeze(pages);
}

type PageTarget = {
  assertCurrent: StillWanted;
  /** Fails when the gallery may not be written. */
  requestPermission(): Promise<void>;
  save(page: LocalSharePage): Promise<void>;
  onSaved(index: number): void;
  /** Pages that an earlier try has brought home. The caller adds what `onSaved` tells. */
  alreadySaved: ReadonlySet<number>;
};

export async function saveEveryFootprintSharePage(
  pages: readonly LocalSharePage[],
  { assertCurrent, requestPermission, save, onSaved, alreadySaved }: PageTarget,
): Promise<void> {
  assertCurrent();
  await requestPermission();
  assertCurrent();
  for (const page of pages.filter(({ index }) => !alreadySaved.has(index))) {
    assertCurrent();
    await save(page);
    assertCurrent();
    onSaved(page.index);
  }
}
