import { printToFileAsync } from 'expo-print';
import { appAddress } from './deviceFolders';
import type { HtmlPages, PrintRequest } from './htmlPages.types';
import { layOut } from './laidOutPages';
import { readsPdf } from './pdfRenderer';

async function print({ html, width, height }: PrintRequest) {
  const { uri, numberOfPages } = await printToFileAsync({ html, width, height, textZoom: 100 });
  return { uri: appAddress(uri), pageCount: numberOfPages };
}

export const htmlPages: HtmlPages = { print, layOut: readsPdf ? print : layOut };
