/*
 * Lays out and draws pages by running a bundled script in a hidden page. Each call builds a new
 * page around one task and waits for its one answer, so a layout has to be handed in again with
 * every draw.
 */
import { script } from '@assets/generated/pageScript.json';
import { fromBase64 } from '@/core/bytes';
import { runHiddenPage } from './HiddenPage';
import type { PageLayout, PagePng } from './pageLayout.types';
import type { DrawnPage, PageTask } from './pageScript.web';

/**
 * Only inline code and `data:` pictures and fonts load, so the document fetches nothing from
 * outside.
 */
const POLICY =
  "default-src 'none'; script-src 'unsafe-inline'; style-src 'unsafe-inline'; img-src data:; font-src data:";

async function run<T>(task: PageTask): Promise<T> {
  // Nothing in the task may end the element that holds it.
  const json = JSON.stringify(task).replaceAll('<', '\\u003c');
  const told = await runHiddenPage(
    `<!doctype html><html><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${POLICY}">` +
      `</head><body><script id="task" type="application/json">${json}</script><script>${script}</script></body></html>`,
  );
  // An error crosses as text in `failure` and is thrown again here.
  const { answer, failure } = JSON.parse(told);
  if (failure) throw new Error(failure);
  return answer;
}

export const layOutPages = (...task: [html: string, width: number, height: number]) =>
  run<PageLayout>({ layOut: task });

export async function pagePng(...task: [layout: PageLayout, index: number, wantedWidth: number]): Promise<PagePng> {
  const { base64, width, height } = await run<DrawnPage>({ draw: task });
  return { bytes: fromBase64(base64), width, height };
}
