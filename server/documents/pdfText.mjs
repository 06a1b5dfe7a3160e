// Runs in a thread of its own, which ends with it: a broken PDF can take any time and any memory. Plain JavaScript,
// because threads don't inherit what reads TypeScript.
import { parentPort, workerData } from 'node:worker_threads';
import { getDocumentProxy } from 'unpdf';

const { bytes, mostPages } = workerData;

/** How near to the margin, in characters, a line ends that goes on in the next one. */
const RAGGED = 2.5;
/** Lists have no margin of their own. */
const WIDE = 0.7;
const ENDS = /[。！？；：.!?;:]$/u;

/** The text of a page as it was written: a line for each paragraph, tabs between the cells of a table. */
function textOf(items, [left, , right]) {
  const lines = [{ text: '', end: 0, size: 0 }];
  let margin = left + WIDE * (right - left);
  for (const { str = '', transform = [], width = 0, height = 0, hasEOL } of items) {
    const line = lines.at(-1);
    const isBlank = str.trim() === '';
    line.text += isBlank && line.size > 0 && width > line.size ? '\t' : str;
    if (!isBlank) {
      line.end = transform[4] + width;
      line.size = height;
      margin = Math.max(margin, line.end);
    }
    if (hasEOL) lines.push({ text: '', end: 0, size: 0 });
  }
  const pieces = lines.map(({ text, end, size }) => {
    const line = text.trim();
    if (end <= margin - RAGGED * size || ENDS.test(line)) return `${line}\n`;
    return /[\w,]$/u.test(line) ? `${line} ` : line;
  });
  return pieces.join('');
}

async function read() {
  const document = await getDocumentProxy(bytes, { isEvalSupported: false, verbosity: 0 });
  if (document.numPages > mostPages) return { pageCount: document.numPages };
  const pages = [];
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    pages.push(textOf((await page.getTextContent()).items, page.view));
  }
  return { pageCount: pages.length, pages };
}

read().then(
  (answer) => parentPort.postMessage(answer),
  (error) => parentPort.postMessage({ problem: error?.name === 'PasswordException' ? 'locked' : 'broken' }),
);
