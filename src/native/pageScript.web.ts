import { toBase64 } from '@/core/bytes';
import { layOutPages, pagePng } from './pageLayout.web';

/**
 * What runs in the phone's hidden page: the phone's code has no document of its own to lay out. The build makes one
 * text of this file and all that it imports.
 */
export type PageTask = { layOut: Parameters<typeof layOutPages> } | { draw: Parameters<typeof pagePng> };
export type DrawnPage = { base64: string; width: number; height: number };

async function work() {
  const task: PageTask = JSON.parse(document.getElementById('task')?.textContent ?? '');
  if ('layOut' in task) return layOutPages(...task.layOut);
  const { bytes, width, height } = await pagePng(...task.draw);
  return { base64: toBase64(bytes), width, height } satisfies DrawnPage;
}

type Bridge = { ReactNativeWebView: { postMessage(text: string): void } };

work()
  .then(
    (answer) => ({ answer }),
    (error: unknown) => ({ failure: String(error) }),
  )
  .then((told) => (window as unknown as Bridge).ReactNativeWebView.postMessage(JSON.stringify(told)));
