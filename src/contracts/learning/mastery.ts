/*
 * Turns an unchecked answer of the server into typed mastery data, or refuses it with sentences
 * that say what is wrong. Small readers for counts, evidence and events are built up into a page
 * and a detail, which share one reader for a state. The types are derived from the readers, so
 * changing a field's reader changes its type as well. Within a state the status is what decides
 * which values must be empty and which must be there.
 */
import { ContractSentencesError } from '../issues';
import { checked, isIntegerIn, nullable, optional, rule, sentenceContract } from '../reading';
import { among, boolean, contractVersion, itemsUpTo, real, record, text } from './fields';

/** How well the user knows each node of a program, worked out by the server from what was answered and reviewed. */
export const MASTERY_CONTRACT_VERSION = 1;
export const MASTERY_MAX_PAGE_SIZE = 100;
export const MASTERY_MAX_RECENT_EVIDENCE = 20;

export const MASTERY_STATUSES = ['no_evidence', 'learning', 'weak', 'stable'] as const;
export type MasteryStatus = (typeof MASTERY_STATUSES)[number];

export const KNOWLEDGE_NODE_TYPES = ['curriculum_unit', 'curriculum_subject', 'topic'] as const;

/** The kinds of learning that leave evidence, where it comes from, and how it went. */
export const LEARNING_EVENT_TYPES = [
  'question_answered',
  'memory_reviewed',
  'knowledge_node_practiced',
  'medical_note_recalled',
] as const;
export const LEARNING_EVENT_OUTCOMES = [
  'correct',
  'incorrect',
  'remembered',
  'fuzzy',
  'forgotten',
  'needs_review',
  'consolidated',
] as const;
export const LEARNING_EVENT_SOURCE_KINDS = [
  'exam_answer',
  'memorize_answer',
  'memory_review',
  'memory_card_review',
  'knowledge_tree_practice',
  'focus_session',
  'study_plan',
  'residency_completion_receipt',
  'medical_note_review',
] as const;

/**
 * The name tells a refused mastery answer apart from other errors built on the same base class.
 */
export class MasteryValidationError extends ContractSentencesError {
  override readonly name = 'MasteryValidationError';
}

/**
 * Serves for times as well as for amounts. Above Number.MAX_SAFE_INTEGER whole numbers are no
 * longer exact, so comparing or adding them could mislead.
 */
const count = rule<number>(
  'must be a non-negative safe integer',
  (value) => isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER),
  0,
);

/**
 * Only medicalNoteReviews may be missing, and then it counts as 0; null is still refused. The
 * three polarities are compared with evidenceCount in the state, the four channels are not.
 */
const parseEvidenceSummary = record({
  positive: count,
  negative: count,
  neutral: count,
  questionAnswers: count,
  memoryReviews: count,
  knowledgePractices: count,
  medicalNoteReviews: optional(count, 0),
});

/**
 * The readFirst list sets the order of reading and thereby the order of the sentences. Each check
 * stands after the fields it uses; fields not listed, such as stale, are read afterwards.
 */
const parseState = record(
  {
    knowledgeNodeId: text(200),
    domainId: text(160),
    programId: nullable(text(200)),
    status: among(MASTERY_STATUSES),
    score: nullable(real(100)),
    confidence: real(1),
    evidenceCount: count,
    firstEvidenceAt: nullable(count),
    lastEvidenceAt: nullable(count),
    stale: boolean('must be boolean'),
    modelVersion: text(160),
    evidence: parseEvidenceSummary,
  },
  {
    readFirst: [
      'status',
      'score',
      ({ status, score }, expect) => {
        // A score of 0 is a real score and passes with weak; null alone stands for having none.
        if (status === 'no_evidence') {
          expect(score === null, '.score', 'must be null when status is no_evidence', score);
        } else expect(score !== null, '.score', 'is required when evidence exists', score);
      },
      'evidenceCount',
      ({ status, evidenceCount }, expect) => {
        // Both sides must be true or both false: weak with a count of 0 gives false === true and
        // is refused, and so is no_evidence with a count of 5.
        const matches = (status === 'no_evidence') === (evidenceCount === 0);
        expect(matches, '.evidenceCount', 'does not match status', evidenceCount);
      },
      'confidence',
      'firstEvidenceAt',
      'lastEvidenceAt',
      'evidence',
      ({ status, confidence, firstEvidenceAt: first, lastEvidenceAt: last, evidence, evidenceCount }, expect) => {
        if (status === 'no_evidence') {
          expect(confidence === 0, '.confidence', 'must be 0 when status is no_evidence', confidence);
          // Both times are judged together, so the sentence is told once even if both are set.
          const untimed = first === null && last === null;
          expect(untimed, '.evidence', 'timestamps must be null when status is no_evidence', evidence);
        } else {
          // Equal times pass, as when there is a single piece of evidence. A first of 10 with a
          // last of 9 fails, and so does a null on either side.
          const inOrder = first !== null && last !== null && first <= last;
          expect(inOrder, '.evidence', 'timestamps are invalid', evidence);
        }
        const { positive, negative, neutral } = evidence;
        // This holds for every status. With no_evidence and a count of 0 it forces all three
        // polarities to 0, since none can be negative.
        const addsUp = positive + negative + neutral === evidenceCount;
        expect(addsUp, '.evidence', 'polarity counts must match evidenceCount', evidence);
      },
    ],
  },
);

const parsePage = record({
  contractVersion,
  modelVersion: text(160),
  states: itemsUpTo(MASTERY_MAX_PAGE_SIZE, parseState),
  nextCursor: nullable(text(500)),
});

const parseEvidenceEvent = record({
  eventId: text(200),
  type: among(LEARNING_EVENT_TYPES),
  outcome: among(LEARNING_EVENT_OUTCOMES),
  occurredAt: count,
  sourceKind: among(LEARNING_EVENT_SOURCE_KINDS),
  sourceId: text(300),
});

const parseDetail = checked(
  record({
    contractVersion,
    modelVersion: text(160),
    state: parseState,
    recentEvidence: itemsUpTo(MASTERY_MAX_RECENT_EVIDENCE, parseEvidenceEvent),
  }),
  ({ modelVersion, state }, expect) => {
    // The state carries a modelVersion of its own, which must be that of the detail around it. A
    // page does not compare its states in this way.
    const same = state.modelVersion === modelVersion;
    expect(same, '.state.modelVersion', 'must match mastery.modelVersion', state.modelVersion);
  },
);

export type MasteryState = ReturnType<typeof parseState>;
export type MasteryPage = ReturnType<typeof parsePage>;
export type MasteryEvidenceEvent = ReturnType<typeof parseEvidenceEvent>;
export type MasteryDetail = ReturnType<typeof parseDetail>;

/**
 * Both functions report under the same root, so a path alone does not tell whether a page or a
 * detail was read.
 */
export const parseMasteryListResponse = sentenceContract('mastery', parsePage, MasteryValidationError);
export const parseMasteryDetailResponse = sentenceContract('mastery', parseDetail, MasteryValidationError);
