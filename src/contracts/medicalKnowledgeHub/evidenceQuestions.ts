/*
 * Defines the paged exchange for a learner's wrong questions under one node. The request names a
 * target, a filter, a cursor and a page limit. A card joins the members of a question with those
 * of its review state. The parser of the answer is built for each request, because the page size,
 * target and filter it accepts come from there.
 */
import { identifier, integer, record, schemaVersion } from '../exactRecords';
import { checked, contract, nullable, oneOf } from '../reading';
import { answerContract, boolean, expectMapping, expectTarget, target } from './frame';
import { cursor, expectFullPage, isEmptyPage, pageOf } from './pages';
import { answerFirst, maybeEmpty, questionReader } from './question';

/** The learner's wrong questions under a node, all or those to be reviewed now. */
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTIONS_SCHEMA_VERSION = 1;
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTIONS_MAX_LIMIT = 20;

const filter = oneOf(['current_wrong', 'due_wrong']);

const parseRequest = record({
  schemaVersion,
  target,
  filter,
  cursor,
  limit: integer(1, MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTIONS_MAX_LIMIT),
});

/**
 * The wrongCount starts at 1 while the other counts start at 0, so a question that was never
 * answered wrongly cannot be a card here.
 */
const reviewMembers = {
  stage: nullable(integer(0, 100)),
  masteryLevel: nullable(integer(0, 100)),
  status: nullable(maybeEmpty(80)),
  reviewCount: integer(0),
  rememberedCount: integer(0),
  fuzzyCount: integer(0),
  forgottenCount: integer(0),
  nextReviewAt: nullable(integer(0)),
  wrongCount: integer(1),
  lastWrongAt: integer(0),
  due: boolean,
};

const parseCard = checked(
  questionReader((questionMembers) =>
    record({ ...questionMembers, ...reviewMembers }, { readFirst: [...answerFirst, 'status', 'due'] }),
  ),
  ({ due, nextReviewAt }, expect) => {
    // Only a due card needs a time. One that is not due may have null, and a time of 0 is enough
    // for a due one, as the comparison is with null.
    expect(!due || nextReviewAt !== null, '.nextReviewAt', 'timestamp for due card', nextReviewAt);
  },
);

export type MedicalKnowledgeHubEvidenceQuestionsRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubQuestionCard = ReturnType<typeof parseCard>;

/**
 * Takes the parsed request, so the limit can be relied on to be from 1 to 20.
 */
const answerTo = (request: MedicalKnowledgeHubEvidenceQuestionsRequest) =>
  checked(
    record({
      schemaVersion,
      target,
      filter,
      mappingState: oneOf(['mapped', 'unmapped']),
      knowledgeNodeId: nullable(identifier()),
      canonicalName: nullable(maybeEmpty(240)),
      items: pageOf(parseCard, request.limit, 'unique question IDs', (card) => card.questionId),
      nextCursor: cursor,
    }),
    (answer, expect, received) => {
      expectTarget(request.target, answer.target, expect);
      // The filter asked for is itself the expected text: a request for due_wrong answered with
      // current_wrong reports due_wrong at .filter.
      expect(answer.filter === request.filter, '.filter', request.filter, answer.filter);
      expectMapping(answer, isEmptyPage(answer), expect, received);
      expectFullPage(request.limit, answer, expect);
    },
  );

/**
 * The inner ReturnType is the parser made for a request, the outer one the answer that parser
 * gives.
 */
export type MedicalKnowledgeHubEvidenceQuestionsResponse = ReturnType<ReturnType<typeof answerTo>>;

export const parseMedicalKnowledgeHubEvidenceQuestionsRequest = contract(
  'medical knowledge hub evidence questions request',
  parseRequest,
);
/**
 * The factory is handed over uncalled, since there is no request to build a parser from until an
 * answer is checked.
 */
export const parseMedicalKnowledgeHubEvidenceQuestionsResponseForRequest = answerContract(
  'medical knowledge hub evidence questions response',
  parseMedicalKnowledgeHubEvidenceQuestionsRequest,
  answerTo,
);
