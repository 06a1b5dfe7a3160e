/*
 * Defines the paged exchange for what a learner did about a node. Every event has the same fields
 * whatever its activity, and a table says which results fit an activity and which details must be
 * null. An event is first checked field by field and then against its row in that table. The
 * answer is parsed by a parser made for its request, which checks the target, the mapping and the
 * page together.
 */
import { identifier, integer, record, schemaVersion } from '../exactRecords';
import { checked, contract, nullable, oneOf, rule } from '../reading';
import { answerContract, expectMapping, expectTarget, isName, targetMembers } from './frame';
import { cursor, expectFullPage, isEmptyPage, pageOf } from './pages';

/** What the learner did about a node. */
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_SCHEMA_VERSION = 1;
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_MAX_LIMIT = 20;
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_ACTIVITIES = [
  'question_answer',
  'wrong_question_review',
  'knowledge_practice',
  'note_review',
] as const;
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_RESULTS = [
  'correct',
  'incorrect',
  'remembered',
  'fuzzy',
  'forgotten',
  'needs_review',
  'consolidated',
] as const;

/**
 * Both types come from the lists above, and the table below must have a row for each activity. A
 * new activity without a row does not compile.
 */
type Activity = (typeof MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_ACTIVITIES)[number];
type Result = (typeof MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_RESULTS)[number];

/** How each activity can end, and what is never told of it. */
const SHAPES: Record<
  Activity,
  { results: readonly Result[]; absent: readonly ('questionId' | 'wrongCount' | 'wasDue')[] }
> = {
  question_answer: { results: ['correct', 'incorrect'], absent: ['wrongCount', 'wasDue'] },
  wrong_question_review: { results: ['remembered', 'fuzzy', 'forgotten'], absent: ['wrongCount'] },
  knowledge_practice: { results: ['needs_review', 'consolidated'], absent: ['questionId', 'wasDue'] },
  note_review: { results: ['remembered', 'fuzzy', 'forgotten'], absent: ['questionId', 'wrongCount'] },
};

/**
 * Identifiers may have 300 characters here, not the 200 of the evidence answer. The target is
 * built with the same limit, so it must not be swapped for the shared one.
 */
const longIdentifier = identifier(300);
const target = record(targetMembers(300));

const parseRequest = record({
  schemaVersion,
  target,
  cursor,
  limit: integer(1, MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_MAX_LIMIT),
});

const parseEvent = checked(
  record(
    {
      eventId: longIdentifier,
      activity: oneOf(MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_ACTIVITIES),
      result: oneOf(MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_RESULTS),
      occurredAt: integer(0),
      questionId: nullable(longIdentifier),
      wrongCount: nullable(integer(0)),
      wasDue: nullable(rule<boolean | null>('boolean|null', (value) => typeof value === 'boolean', null)),
    },
    { readFirst: ['activity', 'result'] },
  ),
  (event, expect, received) => {
    const { results, absent } = SHAPES[event.activity];
    // Being a known result is not enough: fuzzy is in the list, but for question_answer only
    // correct and incorrect pass.
    expect(results.includes(event.result), '.result', `result valid for ${event.activity}`, event.result);
    // This looks only at what must be absent. A detail the activity may have can still be null, so
    // a question_answer without a questionId passes. A false or a 0 in an absent field is refused,
    // as only null counts as not told.
    const isShaped = absent.every((name) => event[name] === null);
    expect(isShaped, '', `field shape valid for ${event.activity}`, received);
  },
);

export type MedicalKnowledgeHubEvidenceTimelineRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubTimelineEvent = ReturnType<typeof parseEvent>;

/**
 * The request supplies the page limit while the parser is built and the target when the answer is
 * checked. Unlike in the evidence answer, the canonicalName is checked but not trimmed.
 */
const answerTo = (request: MedicalKnowledgeHubEvidenceTimelineRequest) =>
  checked(
    record({
      schemaVersion,
      target,
      mappingState: oneOf(['mapped', 'unmapped']),
      knowledgeNodeId: nullable(longIdentifier),
      canonicalName: nullable(rule<string | null>('non-empty text(1-240)|null', isName, null)),
      items: pageOf(parseEvent, request.limit, 'unique event IDs', (event) => event.eventId),
      nextCursor: cursor,
    }),
    (answer, expect, received) => {
      // These checks need the whole answer and run after its fields have been read. A name refused
      // there is already null here, so the mapping check can report it a second time.
      expectTarget(request.target, answer.target, expect);
      expectMapping(answer, isEmptyPage(answer), expect, received);
      expectFullPage(request.limit, answer, expect);
    },
  );

export type MedicalKnowledgeHubEvidenceTimelineResponse = ReturnType<ReturnType<typeof answerTo>>;

export const parseMedicalKnowledgeHubEvidenceTimelineRequest = contract(
  'medical knowledge hub evidence timeline request',
  parseRequest,
);
/**
 * Callers pass the request along with the answer, because the answer alone cannot show whether it
 * fits the target and limit asked for.
 */
export const parseMedicalKnowledgeHubEvidenceTimelineResponseForRequest = answerContract(
  'medical knowledge hub evidence timeline response',
  parseMedicalKnowledgeHubEvidenceTimelineRequest,
  answerTo,
);
