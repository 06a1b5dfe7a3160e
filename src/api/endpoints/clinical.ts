/*
 * Manages clinical cases with their materials and documents, and asks the server for drafts,
 * analysis and reviews. A case comes first, since materials and documents are created under its
 * id; a document is then addressed by its own id, and a section by document id plus key. Nothing
 * is cached, so a caller has to fetch again to see a change.
 */
import { call, seg } from '../call';

export const clinical = {
  getClinicalDocumentKinds: (token: string) => call('GET', '/clinical/document-kinds', token),
  getClinicalCases: (token: string) => call('GET', '/clinical/cases', token),
  createClinicalCase: (token: string, caseAlias: string, scenarioText: string) =>
    call('POST', '/clinical/cases', token, { caseAlias, scenarioText }),
  // Replaces only the scenario; the alias given at creation isn't part of this call.
  updateClinicalScenario: (token: string, caseId: string, scenarioText: string) =>
    call('PUT', `/clinical/cases/${seg(caseId)}/scenario`, token, { scenarioText }),
  // Archived cases have a list of their own below, and `unarchiveClinicalCase` is the opposite
  // call.
  archiveClinicalCase: (token: string, caseId: string) =>
    call('POST', `/clinical/cases/${seg(caseId)}/archive`, token, {}),
  unarchiveClinicalCase: (token: string, caseId: string) =>
    call('POST', `/clinical/cases/${seg(caseId)}/unarchive`, token, {}),
  deleteClinicalCase: (token: string, caseId: string) => call('DELETE', `/clinical/cases/${seg(caseId)}`, token),
  getArchivedClinicalCases: (token: string) => call('GET', '/clinical/cases/archived', token),
  getClinicalCaseDocuments: (token: string, caseId: string) =>
    call('GET', `/clinical/cases/${seg(caseId)}/documents`, token),
  getClinicalCaseMaterials: (token: string, caseId: string) =>
    call('GET', `/clinical/cases/${seg(caseId)}/materials`, token),
  createClinicalCaseMaterial: (token: string, caseId: string, material: object) =>
    call('POST', `/clinical/cases/${seg(caseId)}/materials`, token, material),
  // Needs both ids because a material is addressed within its case, unlike a document.
  deleteClinicalCaseMaterial: (token: string, caseId: string, materialId: string) =>
    call('DELETE', `/clinical/cases/${seg(caseId)}/materials/${seg(materialId)}`, token),
  // Only the materials named here are passed for analysis. The hint of 120,000 is twice the one
  // used for the account export.
  analyzeClinicalCaseForLearning: (token: string, caseId: string, materialIds: readonly unknown[]) =>
    call('POST', `/clinical/cases/${seg(caseId)}/learning-analysis`, token, { materialIds }, { hint: 120_000 }),
  // Takes a kind and no content; text is saved afterwards, section by section.
  createClinicalDocument: (token: string, caseId: string, documentKind: string) =>
    call('POST', `/clinical/cases/${seg(caseId)}/documents`, token, { documentKind }),
  getClinicalDocument: (token: string, documentId: string) =>
    call('GET', `/clinical/documents/${seg(documentId)}`, token),
  // Writes one section, so other sections of the document aren't part of the request.
  saveClinicalSection: (token: string, documentId: string, sectionKey: string, content: string) =>
    call('PUT', `/clinical/documents/${seg(documentId)}/sections/${seg(sectionKey)}`, token, { content }),
  // Without a choice of materials an empty list is sent, not a missing field. Unlike the analysis
  // and the polishing, this call sets no hint.
  aiDraftClinicalSection: (
    token: string,
    documentId: string,
    sectionKey: string,
    materialIds: readonly unknown[] = [],
  ) =>
    call('POST', `/clinical/documents/${seg(documentId)}/sections/${seg(sectionKey)}/ai-draft`, token, { materialIds }),
  // Templates are looked up by document kind and section key, not by a document's id, so they
  // aren't tied to one document.
  getClinicalSectionTemplates: (token: string, documentKind: string, sectionKey: string) =>
    call('GET', `/clinical/section-templates?documentKind=${seg(documentKind)}&sectionKey=${seg(sectionKey)}`, token),
  createClinicalSectionTemplate: (token: string, template: object) =>
    call('POST', '/clinical/section-templates', token, template),
  deleteClinicalSectionTemplate: (token: string, templateId: string) =>
    call('DELETE', `/clinical/section-templates/${seg(templateId)}`, token),
  // Works on the whole document by id; the empty body means that unsaved text in the caller's
  // hands isn't included.
  polishClinicalDocument: (token: string, documentId: string) =>
    call('POST', `/clinical/documents/${seg(documentId)}/polish`, token, {}, { hint: 120_000 }),
  getClinicalSelfCheck: (token: string, documentId: string) =>
    call('GET', `/clinical/documents/${seg(documentId)}/self-check`, token),
  deleteClinicalDocument: (token: string, documentId: string) =>
    call('DELETE', `/clinical/documents/${seg(documentId)}`, token),
  // Takes plain text, so it needs neither a case nor a document.
  aiReviewClinicalRecord: (token: string, text: string) =>
    call('POST', '/clinical/proofread/ai-review', token, { text }),
};
