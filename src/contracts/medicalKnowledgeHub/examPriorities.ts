/*
 * Reads requests for exam points under a tree node, and the answers to them. An answer reader is
 * built anew for a given request, because the request's limit caps the items and its target must
 * come back unchanged. Members are read first; then the mapping state decides which identities
 * must be present, and the page is checked against its cursor.
 */
import { identifier, integer, record, schemaVersion } from '../exactRecords';
import { checked, contract, nullable, oneOf } from '../reading';
import { answerContract, areNull, areSet, expectTarget, sha256, target, text } from './frame';
import { cursor, expectFullPage, inOrder, isEmptyPage, pageOf } from './pages';

/** What exams like to ask about a node, most important first. */
export const MEDICAL_KNOWLEDGE_HUB_EXAM_PRIORITIES_SCHEMA_VERSION = 1;
export const MEDICAL_KNOWLEDGE_HUB_EXAM_PRIORITIES_MAX_LIMIT = 20;

const parseRequest = record({
  schemaVersion,
  target,
  cursor,
  limit: integer(1, MEDICAL_KNOWLEDGE_HUB_EXAM_PRIORITIES_MAX_LIMIT),
});

/**
 * The hash is read ahead of the other members, so its problem is told first. Rank stays within
 * 1000, which fits the four digits to which inOrder pads numbers.
 */
const parseItem = record(
  {
    pointKnowledgeNodeId: identifier(),
    pointCanonicalName: text(240),
    pointTreeNodeId: nullable(identifier()),
    level: oneOf(['high_frequency']),
    rank: integer(1, 1000),
    rationale: text(2000),
    reviewStatus: oneOf(['editorial_reviewed', 'human_reviewed']),
    sourceKind: oneOf(['exam_blueprint', 'past_exam_analysis', 'editorial_review']),
    sourceVersion: text(200),
    sourceContentHash: sha256,
  },
  { readFirst: ['sourceContentHash'] },
);

export type MedicalKnowledgeHubExamPrioritiesRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubExamPriorityItem = ReturnType<typeof parseItem>;

/**
 * One point may appear twice if the source hashes differ. Order goes by rank, then node, then
 * hash: ranks 2 and 10 become "0002" and "0010" and so compare as numbers do. Hash and node are
 * part of the sort key, so two items with equal keys would already share an identity that pageOf
 * refuses.
 */
const parseItems = (limit: number) =>
  inOrder(
    pageOf(
      parseItem,
      limit,
      'unique source and point identities',
      (item) => `${item.sourceContentHash} ${item.pointKnowledgeNodeId}`,
    ),
    'rank and identity ascending order',
    (item) => [item.rank, item.pointKnowledgeNodeId, item.sourceContentHash],
  );

const answerTo = (request: MedicalKnowledgeHubExamPrioritiesRequest) =>
  checked(
    record({
      schemaVersion,
      target,
      mappingState: oneOf(['mapped', 'no_program', 'unmapped']),
      knowledgeNodeId: nullable(identifier()),
      canonicalName: nullable(text(240)),
      programId: nullable(identifier()),
      programName: nullable(text(240)),
      items: parseItems(request.limit),
      nextCursor: cursor,
    }),
    (answer, expect, received) => {
      expectTarget(request.target, answer.target, expect);
      const node = [answer.knowledgeNodeId, answer.canonicalName];
      const program = [answer.programId, answer.programName];
      // Both states without a program need this: null program members, no items and no further
      // page. They differ in whether the node itself is named.
      const hasNoProgram = areNull(...program) && isEmptyPage(answer);
      if (answer.mappingState === 'mapped') {
        // An empty list is accepted here, so a mapped node with a program may have no points. The
        // empty path places the problem on the answer as a whole, since several members take part.
        expect(areSet(...node, ...program), '', 'mapped canonical and exam program identity', received);
      } else if (answer.mappingState === 'no_program') {
        const expected = 'canonical identity with zeroed unavailable program';
        expect(areSet(...node) && hasNoProgram, '', expected, received);
      } else {
        expect(areNull(...node) && hasNoProgram, '', 'zeroed unmapped response', received);
      }
      // Applies in each mapping state. With a limit of 2, one item and a cursor are refused, while
      // two items may come with a cursor or with null.
      expectFullPage(request.limit, answer, expect);
    },
  );

export type MedicalKnowledgeHubExamPrioritiesResponse = ReturnType<ReturnType<typeof answerTo>>;

export const parseMedicalKnowledgeHubExamPrioritiesRequest = contract(
  'medical knowledge hub exam priorities request',
  parseRequest,
);
/**
 * Takes the exported request parser rather than the bare reader, so that a faulty request is
 * reported under the request's own name.
 */
export const parseMedicalKnowledgeHubExamPrioritiesResponseForRequest = answerContract(
  'medical knowledge hub exam priorities response',
  parseMedicalKnowledgeHubExamPrioritiesRequest,
  answerTo,
);
