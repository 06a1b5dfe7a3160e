// Runs in a thread of its own, which ends with it: a broken PDF can take any time and any memory. Plain JavaScript,
// because threads don't inherit what reads TypeScript.
import { parentPort, workerData } from 'node:worker_threads';
import { getDocumentProxy } from 'unpdf';

const { bytes, mostPages } = workerData;

async function read() {
  const document = await getDocumentProxy(bytes, { isEvalSupported: false, verbosity: 0 });
  if (document.numPages > mostPages) return { pageCount: document.numPages };
  const pages = [];
  for (let number = 1; number <= document.numPages; number++) {
    const { items } = await (await document.getPage(number)).getTextContent();
    pages.push(items.map(({ str = '', hasEOL }) => (hasEOL ? `${str}\n` : str)).join(''));
  }
  return { pageCount: pages.length, pages };
}

read().then(
  (answer) => parentPort.postMessage(answer),
  (error) => parentPort.postMessage({ problem: error?.name === 'PasswordException' ? 'locked' : 'broken' }),
);
