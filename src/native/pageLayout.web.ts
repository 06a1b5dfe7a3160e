import { canvasBlob, drawPicture } from './canvas.web';
import type { PageLayout, PagePng } from './pageLayout.types';

const PIXELS_PER_UNIT: Record<string, number> = { px: 1, pt: 4 / 3, in: 96, cm: 96 / 2.54, mm: 96 / 25.4 };
/** What browsers add themselves when they print: a table's head that stays whole is repeated on every page. */
const LIKE_PAPER = 'thead,tfoot{break-inside:avoid}';
const LONGEST_SIDE = 16_384;
const MOST_PIXELS = 200_000_000;

export async function layOutPages(html: string, width: number, height: number): Promise<PageLayout> {
  const { content, css } = cleaned(html);
  const layout: PageLayout = { width, height, margin: pageMargin(css), pageCount: 1, background: '#ffffff', content };
  await inFrame(pageSvg(layout, 0, 1), width, height, (page) => {
    const root = page.querySelector('foreignObject html') ?? page.documentElement;
    const body = root.querySelector('body') ?? root;
    // A box that runs over several columns has one rectangle in each.
    layout.pageCount = Math.max(1, root.getClientRects().length, body.getClientRects().length);
    const view = page.defaultView;
    const colours = [root, body].map((box) => view?.getComputedStyle(box).backgroundColor ?? '');
    layout.background = colours.find((colour) => colour && !/^(transparent|rgba\(.*, 0\))$/u.test(colour)) ?? '#ffffff';
  });
  return layout;
}

export async function drawPage(layout: PageLayout, index: number, wantedWidth: number): Promise<HTMLCanvasElement> {
  const ratio = layout.height / layout.width;
  // A page that is too large for the browser comes out narrower.
  const width = Math.floor(Math.min(wantedWidth, LONGEST_SIDE, LONGEST_SIDE / ratio, Math.sqrt(MOST_PIXELS / ratio)));
  const height = Math.round(width * ratio);
  const picture = new Image();
  // Only data addresses leave the canvas readable.
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(pageSvg(layout, index, width / layout.width))}`;
  await picture.decode();
  return drawPicture(width, height, (context) => {
    context.fillStyle = layout.background;
    context.fillRect(0, 0, width, height);
    context.drawImage(picture, 0, 0, width, height);
  });
}

export async function pagePng(layout: PageLayout, index: number, width: number): Promise<PagePng> {
  const canvas = await drawPage(layout, index, width);
  const blob = await canvasBlob(canvas, 'image/png');
  return { bytes: new Uint8Array(await blob.arrayBuffer()), width: canvas.width, height: canvas.height };
}

/** The document without what could run or load, and with what is meant for paper said in terms of columns. */
function cleaned(html: string): { content: string; css: string } {
  const page = new DOMParser().parseFromString(html, 'text/html');
  for (const element of page.querySelectorAll('script, link, meta, base, title, iframe, object, embed'))
    element.remove();
  for (const element of page.querySelectorAll('[src], [srcset]')) {
    element.removeAttribute('srcset');
    if (!element.getAttribute('src')?.startsWith('data:')) element.removeAttribute('src');
  }
  let css = '';
  for (const style of page.querySelectorAll('style')) {
    const text = style.textContent ?? '';
    css += text;
    style.textContent = text
      .replace(/@media\s+print\b/giu, '@media all')
      .replace(/(?:page-)?break-(before|after)\s*:\s*(?:always|page|left|right)\b/giu, 'break-$1: column');
  }
  const content = new XMLSerializer()
    .serializeToString(page.documentElement)
    .toWellFormed()
    // biome-ignore lint/suspicious/noControlCharactersInRegex: XML knows no control characters
    .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/gu, '');
  return { content, css };
}

function pageMargin(css: string): PageLayout['margin'] {
  const rule = /@page\s*\{([^}]*)\}/iu.exec(css)?.[1] ?? '';
  const given = /(?:^|[;\s])margin\s*:\s*([^;]+)/iu.exec(rule)?.[1].trim().split(/\s+/u) ?? [];
  const sizes = given.map((size) => {
    const [, number, unit] = /^([\d.]+)([a-z]*)$/iu.exec(size) ?? [];
    return Number(number ?? 0) * (PIXELS_PER_UNIT[unit?.toLowerCase()] ?? 0);
  });
  const [top = 0, right = top, bottom = top, left = right] = sizes;
  return { top, right, bottom, left };
}

function pageSvg({ width, height, margin, content }: PageLayout, index: number, scale: number): string {
  const inside = { width: width - margin.left - margin.right, height: height - margin.top - margin.bottom };
  const paper = `position:relative;width:${width}px;height:${height}px;overflow:hidden`;
  const columns = [
    'position:absolute',
    `left:${margin.left - index * width}px`,
    `top:${margin.top}px`,
    `width:${inside.width}px`,
    `height:${inside.height}px`,
    `column-width:${inside.width}px`,
    `column-gap:${margin.left + margin.right}px`,
    'column-fill:auto',
  ].join(';');
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width * scale}" height="${height * scale}"`,
    ` viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}">`,
    `<div xmlns="http://www.w3.org/1999/xhtml" style="${paper}"><style>${LIKE_PAPER}</style>`,
    `<div style="${columns}">${content}</div></div>`,
    '</foreignObject></svg>',
  ].join('');
}

/**
 * Shows a picture's document where nobody sees it and no script runs, and hands it over once all is there. It is built
 * in place, since a locked page may load no address.
 */
async function inFrame(svg: string, width: number, height: number, look: (page: Document) => void): Promise<void> {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', 'allow-same-origin');
  frame.setAttribute('aria-hidden', 'true');
  frame.tabIndex = -1;
  frame.style.cssText = `position:fixed;left:-${width + 9}px;top:0;width:${width}px;height:${height}px;border:0`;
  document.body.append(frame);
  try {
    const page = frame.contentDocument;
    const picture = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
    if (!page || !picture.querySelector('foreignObject')) throw new Error('The document could not be laid out');
    // With a doctype it follows the same rules as the picture.
    page.open();
    page.write('<!doctype html>');
    page.close();
    page.replaceChild(page.adoptNode(picture), page.documentElement);
    await Promise.all([...page.querySelectorAll('img')].map((image) => image.decode().catch(() => undefined)));
    await page.fonts.ready;
    look(page);
  } finally {
    frame.remove();
  }
}
