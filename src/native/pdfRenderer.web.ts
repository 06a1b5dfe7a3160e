/*
 * The browser gets the laid-out pages renderer, with its own message.
 */
import { laidOutPagesRenderer } from './laidOutPages';
import type { PdfRenderer } from './pdfRenderer.types';

export const readsPdf = false;

export const pdfRenderer: PdfRenderer = laidOutPagesRenderer('浏览器里暂时不能读取这份 PDF，请在手机上打开。');
