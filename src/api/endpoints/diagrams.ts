/*
 * Sends note text to be made into a diagram or refined, both with a `hint` of 90_000; only
 * refining sets `noFallback`.
 */
import { call } from '../call';

export const diagrams = {
  generateNotesDiagram: (
    token: string,
    kind: string,
    text: string,
    references: readonly unknown[] = [],
    templateId?: string,
  ) => call('POST', '/notes/diagram', token, { kind, text, references, templateId }, { hint: 90_000 }),
  refineNotesDiagram: (token: string, request: object) =>
    call('POST', '/notes/diagram/refine', token, request, { hint: 90_000, noFallback: true }),
};
