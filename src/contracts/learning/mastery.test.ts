/*
 * Feeds hand-built pages and details of mastery to the two parse functions and compares what comes
 * back, or the exact list of sentences they refuse with. A state without evidence and a weak one
 * are the base; each case changes a few keys and leaves the rest valid, so the sentences told stem
 * from those keys alone. The sentences are compared as ordered lists, so moving a field or a check
 * within the readers can break these tests even when the same problems are found.
 */
import { describe, expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import { parseMasteryDetailResponse, parseMasteryListResponse } from './mastery';

const noCounts = {
  positive: 0,
  negative: 0,
  neutral: 0,
  questionAnswers: 0,
  memoryReviews: 0,
  knowledgePractices: 0,
  medicalNoteReviews: 0,
};
/**
 * Without evidence the score and both times are null, while confidence and the counts are 0. The
 * two kinds of emptiness are not interchangeable.
 */
const untouched = {
  knowledgeNodeId: 'lung',
  domainId: 'medicine',
  programId: null,
  status: 'no_evidence',
  score: null,
  confidence: 0,
  evidenceCount: 0,
  firstEvidenceAt: null,
  lastEvidenceAt: null,
  stale: false,
  modelVersion: 'm1',
  evidence: noCounts,
};
/**
 * The polarities do add up to the count, 1 + 3 + 1 = 5, and two equal times of 10 still pass as
 * ordered.
 */
const weak = {
  ...untouched,
  knowledgeNodeId: 'heart',
  status: 'weak',
  score: 37.5,
  confidence: 1,
  evidenceCount: 5,
  firstEvidenceAt: 10,
  lastEvidenceAt: 10,
  // The channels need not add up to the count.
  evidence: { ...noCounts, positive: 1, negative: 3, neutral: 1, questionAnswers: 9 },
};
const page = { contractVersion: 1, modelVersion: 'm1', states: [weak, untouched], nextCursor: null };
const event = {
  eventId: 'e1',
  type: 'question_answered',
  outcome: 'incorrect',
  occurredAt: 10,
  sourceKind: 'focus_session',
  sourceId: 's1',
};
const detail = { contractVersion: 1, modelVersion: 'm1', state: weak, recentEvidence: [event] };

it('reads a page and a detail, without further keys', () => {
  // The added note must vanish and the missing medicalNoteReviews must come back as 0, so the
  // result equals the page from before the change.
  const told = changed(page, { 'states.0.note': 'x', 'states.1.evidence.medicalNoteReviews': undefined });
  expect(parseMasteryListResponse(told)).toEqual(page);
  expect(parseMasteryDetailResponse(detail)).toEqual(detail);
});

describe('a state of mastery', () => {
  // Paths are relative to the state. One changed key may break several rules: an evidenceCount of
  // 0 contradicts the status weak and also the polarity sum of 5.
  it.each<[object, string[]]>([
    [{ score: null }, ['.score is required when evidence exists']],
    [
      { score: 100.5, confidence: 1.2 },
      ['.score must be a finite number from 0 to 100', '.confidence must be a finite number from 0 to 1'],
    ],
    [
      { evidenceCount: 0 },
      ['.evidenceCount does not match status', '.evidence polarity counts must match evidenceCount'],
    ],
    [{ evidenceCount: 6 }, ['.evidence polarity counts must match evidenceCount']],
    [{ lastEvidenceAt: 9 }, ['.evidence timestamps are invalid']],
    [{ firstEvidenceAt: null }, ['.evidence timestamps are invalid']],
    [{ 'evidence.medicalNoteReviews': null }, ['.evidence.medicalNoteReviews must be a non-negative safe integer']],
    [
      { status: 'no_evidence' },
      [
        '.score must be null when status is no_evidence',
        '.evidenceCount does not match status',
        '.confidence must be 0 when status is no_evidence',
        '.evidence timestamps must be null when status is no_evidence',
      ],
    ],
    // An unknown status reads as "no_evidence".
    [
      { knowledgeNodeId: ' ', status: 'good', stale: 0, confidence: 0, firstEvidenceAt: null, lastEvidenceAt: null },
      [
        '.status is outside the allowed values',
        '.score must be null when status is no_evidence',
        '.evidenceCount does not match status',
        '.knowledgeNodeId must be a non-empty string up to 200 characters',
        '.stale must be boolean',
      ],
    ],
  ])('refuses %o', (changes, problems) => {
    // The changed state stands alone in the page, so its sentences carry index 0.
    const read = () => parseMasteryListResponse({ ...page, states: [changed(weak, changes)] });
    expect(problemsOf(read)).toEqual(problems.map((problem) => `mastery.states[0]${problem}`));
  });
});

// Each reading is wrapped in a function so that it runs, and throws, within problemsOf and not
// while the table is being built.
it.each<[string, () => unknown, string[]]>([
  [
    'nothing',
    () => parseMasteryListResponse(undefined),
    [
      'mastery must be an object',
      'mastery.contractVersion must be 1',
      'mastery.modelVersion must be a non-empty string up to 160 characters',
      'mastery.states must be an array',
      'mastery.nextCursor must be a non-empty string up to 500 characters',
    ],
  ],
  [
    'too many states, reading none beyond the limit',
    () => parseMasteryListResponse({ ...page, states: [...Array(100).fill(weak), null] }),
    ['mastery.states must contain at most 100 items'],
  ],
  [
    'evidence of an unknown source',
    () => parseMasteryDetailResponse(changed(detail, { 'recentEvidence.0.sourceKind': 'dream' })),
    ['mastery.recentEvidence[0].sourceKind is outside the allowed values'],
  ],
  [
    'a detail of two models',
    () => parseMasteryDetailResponse({ ...detail, modelVersion: 'm2' }),
    ['mastery.state.modelVersion must match mastery.modelVersion'],
  ],
])('refuses %s', (_, read, problems) => {
  expect(problemsOf(read)).toEqual(problems);
});
