/*
 * Reads the board's catalog and takes a template through saving, deletion, restoring, submission,
 * withdrawal and use. `care` holds the same calls with the same paths, so a change to one has to
 * be made in the other as well.
 */
import { call, seg } from '../call';

export const communicationBoard = {
  getCommunicationBoardCatalog: (token: string) => call('GET', '/communication-board/catalog', token),
  saveCommunicationBoardTemplate: (token: string, template: object) =>
    call('POST', '/communication-board/templates', token, template),
  // The counterpart of `restoreCommunicationBoardTemplate`; the permanent variant has a separate
  // path.
  deleteCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('DELETE', `/communication-board/templates/${seg(templateId)}`, token),
  restoreCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/restore`, token, {}),
  permanentlyDeleteCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('DELETE', `/communication-board/templates/${seg(templateId)}/permanent`, token),
  // Submitting and withdrawing send just the id, so edits must be saved beforehand.
  submitCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/submit`, token, {}),
  withdrawCommunicationBoardTemplate: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/withdraw`, token, {}),
  recordCommunicationBoardTemplateUse: (token: string, templateId: string) =>
    call('POST', `/communication-board/templates/${seg(templateId)}/use`, token, {}),
};
