import { call, seg } from '../call';
import { uploadPersonalStudyPackSourceFile } from '../transfers';

export const studyPacks = {
  getPersonalStudyPackCapabilities: (token: string) => call('GET', '/personal-study-packs/capabilities', token),
  inspectPersonalStudyPackText: (token: string, sourceText: string) =>
    call('POST', '/personal-study-packs/inspect', token, { sourceText }),
  createPersonalStudyPack: (token: string, pack: object) => call('POST', '/personal-study-packs', token, pack),
  listPersonalStudyPacks: (token: string) => call('GET', '/personal-study-packs', token),
  getPersonalStudyPack: (token: string, packId: string) => call('GET', `/personal-study-packs/${seg(packId)}`, token),
  continuePersonalStudyPack: (token: string, packId: string, request: object) =>
    call('POST', `/personal-study-packs/${seg(packId)}/continue`, token, request),
  submitPersonalStudyPackAnswer: (token: string, packId: string, answer: object) =>
    call('POST', `/personal-study-packs/${seg(packId)}/answers`, token, answer),
  linkPersonalStudyPack: (token: string, packId: string, link: object) =>
    call('POST', `/personal-study-packs/${seg(packId)}/links`, token, link),
  deletePersonalStudyPack: (token: string, packId: string) =>
    call('DELETE', `/personal-study-packs/${seg(packId)}`, token),
  extractPersonalStudyPackFile: uploadPersonalStudyPackSourceFile,
};
