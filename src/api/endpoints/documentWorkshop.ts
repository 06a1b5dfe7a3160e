/*
 * Reads the workshop's capabilities and posts generate requests through `call`, while rendering a
 * file goes straight to `requestDocumentWorkshopFile`.
 */
import { call } from '../call';
import { requestDocumentWorkshopFile } from '../transfers';

export const documentWorkshop = {
  getDocumentWorkshopCapabilities: (token: string) => call('GET', '/document-workshop/capabilities', token),
  generateDocumentWorkshop: (token: string, request: object) =>
    call('POST', '/document-workshop/generate', token, request),
  renderDocumentWorkshopFile: requestDocumentWorkshopFile,
};
