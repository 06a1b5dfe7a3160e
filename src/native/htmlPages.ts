import { printToFileAsync } from 'expo-print';
import { appAddress } from './deviceFolders';
import type { HtmlPages } from './htmlPages.types';

export const htmlPages: HtmlPages = {
  async print({ html, width, height }) {
    const { uri, numberOfPages } = await printToFileAsync({ html, width, height, textZoom: 100 });
    return { uri: appAddress(uri), pageCount: numberOfPages };
  },
};
