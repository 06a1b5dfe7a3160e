/*
 * Takes study packs from source material through creation, continuation, answers and links to
 * deletion. Text can be inspected or a file extracted before a pack is created, but nothing here
 * enforces that order. The later steps need a `packId`, which comes from an earlier answer. None
 * of the requests made through `call` sets `noFallback`.
 */
import type {
  PersonalStudyPack,
  PersonalStudyPackAnswerRequest,
  PersonalStudyPackAnswerResult,
  PersonalStudyPackCapabilities,
  PersonalStudyPackContinueRequest,
  PersonalStudyPackCreateRequest,
  PersonalStudyPackInspection,
  PersonalStudyPackLinkRequest,
} from '@/contracts/studyPacks';
import { call, seg } from '../call';
import { uploadPersonalStudyPackSourceFile } from '../transfers';

/**
 * The envelope around a single pack, shared by creating, reading and continuing; callers unwrap it
 * themselves. The list uses `packs` instead.
 */
type Pack = { pack: PersonalStudyPack };

export const studyPacks = {
  getPersonalStudyPackCapabilities: (token: string) =>
    call<PersonalStudyPackCapabilities>('GET', '/personal-study-packs/capabilities', token),
  // Answers with an inspection, not with a pack; creating one is a request of its own that takes
  // its own body.
  inspectPersonalStudyPackText: (token: string, sourceText: string) =>
    call<PersonalStudyPackInspection>('POST', '/personal-study-packs/inspect', token, { sourceText }),
  createPersonalStudyPack: (token: string, pack: PersonalStudyPackCreateRequest) =>
    call<Pack>('POST', '/personal-study-packs', token, pack),
  listPersonalStudyPacks: (token: string) =>
    call<{ packs: PersonalStudyPack[] }>('GET', '/personal-study-packs', token),
  getPersonalStudyPack: (token: string, packId: string) =>
    call<Pack>('GET', `/personal-study-packs/${seg(packId)}`, token),
  continuePersonalStudyPack: (token: string, packId: string, request: PersonalStudyPackContinueRequest) =>
    call<Pack>('POST', `/personal-study-packs/${seg(packId)}/continue`, token, request),
  // Answers with the result of the answer and not in the `{ pack }` envelope, so code that
  // replaces its pack after `continuePersonalStudyPack` cannot do the same here.
  submitPersonalStudyPackAnswer: (token: string, packId: string, answer: PersonalStudyPackAnswerRequest) =>
    call<PersonalStudyPackAnswerResult>('POST', `/personal-study-packs/${seg(packId)}/answers`, token, answer),
  linkPersonalStudyPack: (token: string, packId: string, link: PersonalStudyPackLinkRequest) =>
    call('POST', `/personal-study-packs/${seg(packId)}/links`, token, link),
  deletePersonalStudyPack: (token: string, packId: string) =>
    call('DELETE', `/personal-study-packs/${seg(packId)}`, token),
  extractPersonalStudyPackFile: uploadPersonalStudyPackSourceFile,
};
