import { identifier, isCleanText, record } from '../exactRecords';
import { contract, type Expect, isFilledText, mapped, oneOf, type Reader, rule } from '../reading';

/**
 * What the exchanges of the medical knowledge hub share. Each names a node of a knowledge tree, its target. The server
 * maps it to a node of its own medical knowledge and answers with what it knows there; an unmapped target gets an
 * answer that holds nothing.
 */

export const boolean = rule<boolean>('boolean', (value) => typeof value === 'boolean', false);

export const sha256 = rule<string>(
  'lowercase sha256',
  (value) => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value),
  '',
);

/** A name of one line. */
export const isName = (value: unknown): value is string =>
  isFilledText(value, 240) && isCleanText(value, 240) && !/[\t\n\r]/.test(value);

/** A text that is not empty, without the blanks around it. */
export const text = (max: number) =>
  mapped(
    rule<string>(`text(1-${max})`, (value) => isFilledText(value, max) && isCleanText(value, max), ''),
    (found) => found.trim(),
  );

// ── Targets ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export const targetMembers = (longestIdentifier?: number) => ({
  scope: oneOf(['private', 'public']),
  treeId: identifier(longestIdentifier),
  nodeId: identifier(longestIdentifier),
});
export const target = record(targetMembers());

/** A node of the user's own tree ("private") or of a public one. */
export type MedicalKnowledgeTarget = ReturnType<typeof target>;

export const isSameTarget = (one: MedicalKnowledgeTarget, other: MedicalKnowledgeTarget) =>
  one.scope === other.scope && one.treeId === other.treeId && one.nodeId === other.nodeId;

// ── Answers ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Reads an answer together with the request that it must fit; a faulty request is told first. */
export function answerContract<Q, A>(
  name: string,
  parseRequest: (value: unknown) => Q,
  answerTo: (request: Q) => Reader<A>,
) {
  return (request: unknown, response: unknown): A => {
    const asked = parseRequest(request);
    return contract(name, answerTo(asked))(response);
  };
}

export function expectTarget(asked: MedicalKnowledgeTarget, answered: MedicalKnowledgeTarget, expect: Expect) {
  expect(isSameTarget(asked, answered), '.target', 'target bound to request', answered);
}

export const areNull = (...values: unknown[]) => values.every((value) => value === null);
export const areSet = (...values: unknown[]) => values.every(Boolean);

type Mapping = { mappingState: 'mapped' | 'unmapped'; knowledgeNodeId: string | null; canonicalName: string | null };

/** A mapped answer names its node; an unmapped one names nothing and is empty. */
export function expectMapping(answer: Mapping, isEmpty: boolean, expect: Expect, received: unknown) {
  const { mappingState, knowledgeNodeId, canonicalName } = answer;
  if (mappingState === 'mapped') {
    expect(areSet(knowledgeNodeId, canonicalName), '', 'mapped canonical identity', received);
  } else {
    expect(areNull(knowledgeNodeId, canonicalName) && isEmpty, '', 'zeroed unmapped response', received);
  }
}
