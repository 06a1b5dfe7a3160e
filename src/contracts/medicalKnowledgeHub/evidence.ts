/*
 * Defines and checks the exchange in which a client asks about a list of targets and gets one item
 * of mastery evidence for each. Small rules for counts, scores and names make up the item, whose
 * fields are then checked against each other, depending on whether it is mapped. The response
 * parser alone knows nothing of the request. The last function parses both and then binds each
 * item to its target by position.
 */
import { identifier, record, schemaVersion } from '../exactRecords';
import { type ContractIssue, contractIssue } from '../issues';
import {
  allDifferent,
  checked,
  contract,
  finish,
  isIntegerIn,
  listOf,
  mapped,
  nullable,
  oneOf,
  rule,
} from '../reading';
import { areNull, areSet, boolean, isName, isSameTarget, target, targetMembers } from './frame';

/** How well the learner masters up to 100 targets, and the evidence for it. */
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_SCHEMA_VERSION = 1;
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_MAX_TARGETS = 100;

const count = rule<number>('non-negative safe integer', (value) => isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER), 0);
/**
 * Fractions are allowed, so a score of 62.5 passes. NaN fails, since both comparisons with it are
 * false.
 */
const upTo = (max: number) =>
  rule<number>(`number(0-${max})`, (value) => typeof value === 'number' && value >= 0 && value <= max, 0);
/**
 * The text is checked first and trimmed afterwards. A refused name counts as null from then on,
 * which also fails the identity of a mapped item.
 */
const name = mapped(nullable(rule<string | null>('text(1-240)', isName, null)), (text) => text?.trim() ?? null);

const parseRequest = record({
  schemaVersion,
  targets: checked(
    listOf(target, { min: 1, max: MEDICAL_KNOWLEDGE_HUB_EVIDENCE_MAX_TARGETS, expected: 'array(1-100)' }),
    (targets, expect) => {
      // The scope is part of the key, so the same node may be asked for once as private and once
      // as public.
      const keys = targets.map(({ scope, treeId, nodeId }) => `${scope} ${treeId} ${nodeId}`);
      expect(allDifferent(keys), '', 'unique knowledge targets', targets);
    },
  ),
});

const parseCounts = checked(
  record({
    questionAnswers: count,
    memoryReviews: count,
    knowledgePractices: count,
    medicalNoteReviews: count,
    currentWrongQuestions: count,
    dueWrongQuestions: count,
  }),
  ({ currentWrongQuestions, dueWrongQuestions }, expect) => {
    // Due questions are a part of the wrong ones: 2 of 2 passes, 1 of 0 does not.
    const fits = dueWrongQuestions <= currentWrongQuestions;
    expect(fits, '.dueWrongQuestions', 'at most currentWrongQuestions', dueWrongQuestions);
  },
);

const parseItem = checked(
  record({
    ...targetMembers(),
    mappingState: oneOf(['mapped', 'unmapped']),
    knowledgeNodeId: nullable(identifier()),
    canonicalName: name,
    domainId: nullable(identifier()),
    programId: nullable(identifier()),
    masteryStatus: oneOf(['no_evidence', 'learning', 'weak', 'stable']),
    masteryScore: nullable(upTo(100)),
    confidence: upTo(1),
    stale: boolean,
    lastLearningAt: nullable(count),
    counts: parseCounts,
  }),
  (item, expect, received) => {
    const { knowledgeNodeId, canonicalName, domainId, programId, masteryScore, lastLearningAt } = item;
    const isUnknown = item.masteryStatus === 'no_evidence';
    if (item.mappingState === 'mapped') {
      // The programId is left out here on purpose of the rule: a mapped item may have none.
      expect(areSet(knowledgeNodeId, canonicalName, domainId), '', 'mapped canonical identity', received);
      // This holds both ways: no_evidence needs a null score, and every other status needs a
      // number. The comparison is with null, so a weak item with a score of 0 passes.
      expect(isUnknown === (masteryScore === null), '.masteryScore', 'score matching mastery status', masteryScore);
      return;
    }
    // An unmapped item may not claim anything about the learner. Whichever field breaks this, a
    // single problem is reported for the whole item.
    const isZeroed =
      areNull(knowledgeNodeId, canonicalName, domainId, programId, masteryScore, lastLearningAt) &&
      isUnknown &&
      item.confidence === 0 &&
      !item.stale &&
      Object.values(item.counts).every((found) => found === 0);
    expect(isZeroed, '', 'zeroed unmapped item', received);
  },
);

const parseResponse = record({
  schemaVersion,
  modelVersion: identifier(),
  items: listOf(parseItem, { max: MEDICAL_KNOWLEDGE_HUB_EVIDENCE_MAX_TARGETS, expected: 'array(0-100)' }),
});

export type MedicalKnowledgeHubEvidenceRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubEvidenceCounts = ReturnType<typeof parseCounts>;
export type MedicalKnowledgeHubEvidenceItem = ReturnType<typeof parseItem>;
export type MedicalKnowledgeHubEvidenceResponse = ReturnType<typeof parseResponse>;

export const parseMedicalKnowledgeHubEvidenceRequest = contract('medical knowledge hub evidence request', parseRequest);
export const parseMedicalKnowledgeHubEvidenceResponse = contract(
  'medical knowledge hub evidence response',
  parseResponse,
);

/** One item for each target, in the order of the request. */
export function parseMedicalKnowledgeHubEvidenceResponseForRequest(request: unknown, response: unknown) {
  // The request is parsed first, so a faulty one fails before the response is looked at.
  const { targets } = parseMedicalKnowledgeHubEvidenceRequest(request);
  const answer = parseMedicalKnowledgeHubEvidenceResponse(response);
  const { items } = answer;
  const issues: ContractIssue[] = [];
  // The loop below runs over the targets, so surplus items would go unnoticed without this check
  // on the length.
  if (items.length !== targets.length) issues.push(contractIssue('$.items', 'one item per requested target', items));
  for (const [index, asked] of targets.entries()) {
    const item = items[index];
    // A missing item is undefined and falls through to the issue, just like one for another
    // target.
    if (item && isSameTarget(item, asked)) continue;
    issues.push(contractIssue(`$.items[${index}]`, 'item bound to requested target', item));
  }
  // Without issues the parsed answer is returned, trimmed names included; otherwise this throws
  // with the paths collected above.
  return finish('medical knowledge hub evidence response binding', answer, issues);
}
