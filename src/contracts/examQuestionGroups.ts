import { isRecord, sameTexts } from '@/core/text';
import { type ContractIssue, ContractSentencesError, contractIssue } from './issues';
import {
  allDifferent,
  checked,
  type Expect,
  exactly,
  isIntegerIn,
  listOf,
  mapped,
  memberReader,
  nullable,
  oneOf,
  type Reader,
  recordIn,
  rule,
  sentenceContract,
} from './reading';

/**
 * Some questions only make sense together: B1 items share their options, A3A4 items share a case. A mock exam asks the
 * server for whole groups of them, one section and one batch at a time.
 */
export const EXAM_QUESTION_GROUP_SERVING_SCHEMA_VERSION = 2;
/**
 * Bounds the batch in the request, and in the response both the requested and the returned count.
 */
export const EXAM_QUESTION_GROUP_SERVING_MAX_ITEMS = 30;
/**
 * Bounds what a section still needs, which may take many batches: 300 items are ten batches of 30.
 */
export const EXAM_QUESTION_GROUP_SECTION_MAX_ITEMS = 300;
/**
 * The response must carry exactly this text; another policy version is refused as unsupported.
 */
export const EXAM_QUESTION_GROUP_INVENTORY_POLICY_VERSION = 'exam-group-full-section-v1-2026-07-27';
/** The server's refusal (409) when its whole groups cannot fill the section. */
export const EXAM_QUESTION_GROUP_INVENTORY_UNAVAILABLE_CODE = 'grouped_question_inventory_below_section_threshold';
/**
 * Also the lower bound of both item counts, since a smaller batch could not hold one whole group.
 */
export const EXAM_QUESTION_GROUP_MIN_ITEMS = 2;
/**
 * The highest itemOrder follows from this: with six items it is 5.
 */
export const EXAM_QUESTION_GROUP_MAX_ITEMS = 6;
export const EXAM_QUESTION_GROUP_MIN_OPTIONS = 2;
export const EXAM_QUESTION_GROUP_MAX_OPTIONS = 5;
export const EXAM_QUESTION_GROUP_TYPES = ['B1', 'A3A4'] as const;
export const EXAM_QUESTION_GROUP_DIFFICULTIES = ['easy', 'medium', 'hard'] as const;

/**
 * A longer list of excluded ids is told as one problem of length, without reading its ids one by
 * one.
 */
const MOST_EXCLUDED = 300;
/**
 * Matches the other limits: a full batch of 30 items in groups of the smallest size, 2, makes 15
 * groups. Raise it together with the batch limit.
 */
const MOST_GROUPS = 15;
const LONGEST_EXPLANATION = 5000;

/**
 * Shared by the request and the response parser; the first word of a sentence, "request" or
 * "response", tells which one failed.
 */
export class ExamQuestionGroupServingValidationError extends ContractSentencesError {
  override readonly name = 'ExamQuestionGroupServingValidationError';
}

// ── Values ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const record = recordIn({ object: 'must be an object', unknownKey: 'is not allowed' });
/**
 * The '' that replaces a wrong value lets later steps, such as trim, run without a type check of
 * their own.
 */
const anyText = rule('must be a string', (value) => typeof value === 'string', '');

/**
 * The length is counted after trimming, so a text of blanks has length 0 and fails for min 1.
 * Callers receive the trimmed text.
 */
const text = (min: number, max: number): Reader<string> =>
  checked(
    mapped(anyText, (value) => value.trim()),
    (value, expect) =>
      expect(value.length >= min && value.length <= max, '', `must contain ${min}-${max} characters`, value),
  );

/**
 * Both bounds are included. A wrong value is replaced by min, so the checks across members still
 * have a number to compare.
 */
const integer = (min: number, max: number) =>
  rule(`must be an integer between ${min} and ${max}`, (value) => isIntegerIn(value, min, max), min);

const boolean = rule('must be a boolean', (value) => typeof value === 'boolean', false);
/**
 * The const type parameter keeps the literal strings, so the type read is a union such as 'B1' |
 * 'A3A4' and not string.
 */
const among = <const T extends string>(values: readonly [T, ...T[]]) => oneOf(values, 'is outside the allowed values');

const groupType = among(EXAM_QUESTION_GROUP_TYPES);
const difficulty = among(EXAM_QUESTION_GROUP_DIFFICULTIES);
const schemaVersion = exactly(EXAM_QUESTION_GROUP_SERVING_SCHEMA_VERSION, 'is unsupported');
/**
 * Null is a value of its own here; an empty text is still refused.
 */
const unit = nullable(text(1, 160));
/**
 * Trimming happens before ids are compared, so 'q-1' and ' q-1' are one id.
 */
const questionId = text(3, 160);
const batchItemCount = integer(EXAM_QUESTION_GROUP_MIN_ITEMS, EXAM_QUESTION_GROUP_SERVING_MAX_ITEMS);
const sectionItemCount = integer(EXAM_QUESTION_GROUP_MIN_ITEMS, EXAM_QUESTION_GROUP_SECTION_MAX_ITEMS);

/** A batch is never larger than what its section still needs. */
function sectionHoldsBatch<K extends string>(batch: K) {
  // The key is a parameter because the request calls the batch itemCount and the response
  // requestedItemCount. A section of 10 against a batch of 20 fails; equal counts pass. Both
  // counts must have been read before this runs.
  return (read: Record<K | 'sectionItemCount', number>, expect: Expect) => {
    const fits = read.sectionItemCount >= read[batch];
    expect(fits, '.sectionItemCount', `must be greater than or equal to ${batch}`, read.sectionItemCount);
  };
}

/** Two options that look the same to a reader are the same. */
const optionKey = (option: string) => option.normalize('NFKC').replace(/\s+/gu, ' ').toLowerCase();

/**
 * Checks the number alone. A wrong number or a value that is no list becomes [], so the reader of
 * the texts has nothing further to report.
 */
const fewOrManyOptions = rule<unknown[]>(
  `must contain ${EXAM_QUESTION_GROUP_MIN_OPTIONS}-${EXAM_QUESTION_GROUP_MAX_OPTIONS} items`,
  (value) =>
    Array.isArray(value) && isIntegerIn(value.length, EXAM_QUESTION_GROUP_MIN_OPTIONS, EXAM_QUESTION_GROUP_MAX_OPTIONS),
  [],
);
/**
 * Reads the single texts, trimmed, once the number of options has been checked.
 */
const optionTexts = listOf(text(1, 1000));
/**
 * Runs in three steps: number, texts, duplicates. The normalized keys serve the comparison alone,
 * and the list keeps its own spelling: 'Ｈｅｐ  A' and 'hep a' both have the key 'hep a', so they are
 * refused as duplicates.
 */
const options: Reader<string[]> = checked(
  (value, path, issues) => optionTexts(fewOrManyOptions(value, path, issues), path, issues),
  (list, expect) => expect(allDifferent(list.map(optionKey)), '', 'must not contain duplicate items', list),
);

// ── The request ──────────────────────────────────────────────────────────────────────────────────────────────────────

const readRequest = record(
  {
    schemaVersion,
    supportsQuestionGroups: exactly(true, 'must be true'),
    supportsOptionShuffle: boolean,
    examType: text(2, 120),
    subject: text(1, 200),
    unit,
    questionType: groupType,
    difficulty,
    /** Wanted in this batch, and still missing in the whole section. */
    itemCount: batchItemCount,
    sectionItemCount,
    excludeQuestionIds: checked(
      listOf(questionId, {
        max: MOST_EXCLUDED,
        excess: 'drop',
        expected: `must be an array with at most ${MOST_EXCLUDED} items`,
      }),
      (ids, expect) => expect(allDifferent(ids), '', 'must not contain duplicate ids', ids),
    ),
  },
  {
    readFirst: [
      'schemaVersion',
      'supportsQuestionGroups',
      'supportsOptionShuffle',
      'itemCount',
      'sectionItemCount',
      sectionHoldsBatch('itemCount'),
    ],
  },
);

/**
 * Derived from the reader, so a member added there appears here too.
 */
export type ExamQuestionGroupServingRequest = ReturnType<typeof readRequest>;
/**
 * Gives back the request with its texts trimmed, or throws one error with the sentences in the
 * order of reading.
 */
export const parseExamQuestionGroupServingRequest = sentenceContract(
  'request',
  readRequest,
  ExamQuestionGroupServingValidationError,
);

// ── The response ─────────────────────────────────────────────────────────────────────────────────────────────────────

const readItem = record(
  {
    questionId,
    itemOrder: integer(0, EXAM_QUESTION_GROUP_MAX_ITEMS - 1),
    question: text(1, 2000),
    options,
    answerMode: exactly('single', 'must be single'),
    /** Counts in the options as they are shown. */
    answer: (value) => value as number,
    explanation: mapped(
      rule(
        `must be a string up to ${LONGEST_EXPLANATION} characters`,
        (value) => typeof value === 'string' && value.length <= LONGEST_EXPLANATION,
        '',
      ),
      (value) => value.trim(),
    ),
    difficulty,
    /** The server's name for this order of the options; it travels with the answer. */
    attemptId: nullable(text(3, 160)),
  },
  {
    readFirst: [
      'options',
      'answerMode',
      'questionId',
      'itemOrder',
      'question',
      'answer',
      (item, expect) => {
        // For two options the last index is 1. Options that failed to be read may be empty, and
        // Math.max then keeps the range at 0 to 0 instead of ending at -1.
        const last = Math.max(item.options.length - 1, 0);
        // This is the one check of the answer: its reader merely casts, because the range is
        // unknown until the options are read.
        expect(isIntegerIn(item.answer, 0, last), '.answer', `must be an integer between 0 and ${last}`, item.answer);
      },
    ],
  },
);

/**
 * Checks the rules between the items of one group. They do not depend on the order received, so
 * sorting can wait until the group is read.
 */
const readItems = checked(
  listOf(readItem, {
    min: EXAM_QUESTION_GROUP_MIN_ITEMS,
    max: EXAM_QUESTION_GROUP_MAX_ITEMS,
    excess: 'read',
    expected: `must contain ${EXAM_QUESTION_GROUP_MIN_ITEMS}-${EXAM_QUESTION_GROUP_MAX_ITEMS} items`,
  }),
  (items, expect) => {
    // map makes a new array, so sort leaves the items themselves where they were.
    const orders = items.map((item) => item.itemOrder).sort((a, b) => a - b);
    // Told once for the group; the response then checks the ids again across its groups.
    expect(allDifferent(items.map((item) => item.questionId)), '', 'must have unique question ids', items);
    // After sorting, each order must equal its index: 1, 0 passes, while a lone 1, a repeated 0 or
    // a gap as in 0, 2 fails.
    expect(
      orders.every((order, index) => order === index),
      '',
      'must use contiguous zero-based order',
      items,
    );
    // At most one, not exactly one, so that an empty list is not blamed for its difficulty as well
    // as for its length.
    expect(new Set(items.map((item) => item.difficulty)).size <= 1, '', 'must use one difficulty', items);
  },
);

/** Where a group keeps what its items share. */
export const EXAM_QUESTION_GROUP_LAYOUTS = {
  B1: { layoutMode: 'shared_options', optionMappingMode: 'shared' },
  A3A4: { layoutMode: 'shared_stem', optionMappingMode: 'per_item' },
} as const;
export type ExamQuestionGroupType = keyof typeof EXAM_QUESTION_GROUP_LAYOUTS;

/**
 * Builds the check for one type from the table above, so the sentence and the comparison cannot
 * drift apart.
 */
function layoutOf<T extends ExamQuestionGroupType>(type: T) {
  const layout = EXAM_QUESTION_GROUP_LAYOUTS[type];
  const { layoutMode, optionMappingMode } = layout;
  // The rule looks at the whole group because the two modes are valid only as a pair; one or both
  // being wrong gives a single sentence. Callers take just the two modes from the result.
  return rule<(typeof EXAM_QUESTION_GROUP_LAYOUTS)[T]>(
    `${type} layoutMode/optionMappingMode must be ${layoutMode}/${optionMappingMode}`,
    (group) => isRecord(group) && group.layoutMode === layoutMode && group.optionMappingMode === optionMappingMode,
    layout,
  );
}
const b1Layout = layoutOf('B1');
const caseLayout = layoutOf('A3A4');
/**
 * These members must be present as null in the type that does not use them.
 */
const noStem = exactly(null, 'must be null for B1');
const noOptions = exactly(null, 'must be null for A3A4');
/**
 * Trimmed like the other texts, so the eight characters are counted without blanks at the ends.
 */
const caseStem = text(8, 5000);

/**
 * Lets a member through unchecked where its rule depends on questionType. The member must still be
 * listed in the record, or it would be refused as an unknown key.
 */
const asReceived: Reader<unknown> = (value) => value;
const readAnyGroup = record(
  {
    groupId: text(3, 120),
    examType: text(2, 120),
    subject: text(1, 200),
    sourceExamType: text(2, 120),
    sourceSubject: text(1, 200),
    unit,
    items: mapped(readItems, (items) => [...items].sort((a, b) => a.itemOrder - b.itemOrder)),
    questionType: groupType,
    layoutMode: asReceived,
    optionMappingMode: asReceived,
    sharedOptions: asReceived,
    sharedStem: asReceived,
  },
  { readFirst: ['questionType', 'items'] },
);

/**
 * Reads in two stages: first what both types have in common, then the layout and the shared
 * members by the rules of the type. The result is a union that questionType tells apart.
 */
const readGroup = (value: unknown, path: string, issues: ContractIssue[]) => {
  const group = readAnyGroup(value, path, issues);
  // Reads further members of the same group under its path, so their problems look like those of
  // the first stage.
  const read = memberReader(group, path, issues);
  if (group.questionType === 'A3A4') {
    const { layoutMode, optionMappingMode } = caseLayout(group, path, issues);
    const sharedOptions = read('sharedOptions', noOptions);
    const sharedStem = read('sharedStem', caseStem);
    // questionType is written again after the spread because the comparison narrows that property
    // and not the group; without it the union would lose its literal type.
    return { ...group, questionType: group.questionType, layoutMode, optionMappingMode, sharedOptions, sharedStem };
  }
  // Layout, stem, options: the order in which problems of a B1 group are told.
  const { layoutMode, optionMappingMode } = b1Layout(group, path, issues);
  const sharedStem = read('sharedStem', noStem);
  const sharedOptions = read('sharedOptions', options);
  // Needs both the items and the shared options to be read. As each item repeats the shared list,
  // one answer index means the same option throughout the group.
  if (!group.items.every((item) => sameTexts(item.options, sharedOptions))) {
    issues.push(contractIssue(path, 'B1 items must reuse the display sharedOptions', sharedOptions));
  }
  return { ...group, questionType: group.questionType, layoutMode, optionMappingMode, sharedOptions, sharedStem };
};
export type ServedExamQuestionGroup = ReturnType<typeof readGroup>;

const readTarget = record({ examType: text(2, 120), subject: text(1, 200), unit, questionType: groupType, difficulty });

/**
 * A target without a unit accepts groups from whichever unit; a target with one needs the same
 * unit, so a group with null then fails. sourceExamType and sourceSubject take no part.
 */
function fitsTarget(group: ServedExamQuestionGroup, target: ReturnType<typeof readTarget>): boolean {
  return (
    group.examType === target.examType &&
    group.subject === target.subject &&
    group.questionType === target.questionType &&
    (target.unit === null || group.unit === target.unit) &&
    group.items.every((item) => item.difficulty === target.difficulty)
  );
}

const readResponse = checked(
  record(
    {
      schemaVersion,
      inventoryPolicyVersion: exactly(EXAM_QUESTION_GROUP_INVENTORY_POLICY_VERSION, 'is unsupported'),
      answerIndexSpace: exactly('display', 'must be display'),
      optionShuffleRequested: boolean,
      target: readTarget,
      requestedItemCount: batchItemCount,
      sectionItemCount,
      returnedItemCount: integer(0, EXAM_QUESTION_GROUP_SERVING_MAX_ITEMS),
      groups: listOf(readGroup, {
        max: MOST_GROUPS,
        excess: 'read',
        expected: `must be an array with at most ${MOST_GROUPS} groups`,
      }),
    },
    {
      readFirst: [
        'schemaVersion',
        'inventoryPolicyVersion',
        'answerIndexSpace',
        'optionShuffleRequested',
        'target',
        'requestedItemCount',
        'sectionItemCount',
        sectionHoldsBatch('requestedItemCount'),
        'groups',
      ],
    },
  ),
  ({ returnedItemCount, requestedItemCount, optionShuffleRequested, target, groups }, expect) => {
    // The counts and the ids are checked over the items of all groups together, since a batch is
    // measured in items.
    const items = groups.flatMap((group) => group.items);
    expect(returnedItemCount === items.length, '.returnedItemCount', 'must equal the group item total', items);
    // Fewer items than requested are fine: 2 for a request of 4 passes.
    expect(returnedItemCount <= requestedItemCount, '', 'must not exceed requestedItemCount', returnedItemCount);
    expect(allDifferent(groups.map((group) => group.groupId)), '.groups', 'must have unique group ids', groups);
    // A question repeated inside one group is therefore told twice, once by the group's items and
    // once here.
    expect(allDifferent(items.map((item) => item.questionId)), '', 'groups must not reuse question ids', groups);
    for (const group of groups) {
      // The id stands in the sentence itself because the problem is placed on the response and not
      // under groups[0].
      const name = `group ${group.groupId}`;
      expect(fitsTarget(group, target), '', `${name} is outside the target`, group);
      // Attempt ids are all or nothing: with shuffle each item needs one, and without it a single
      // id is enough to refuse the group.
      if (optionShuffleRequested) {
        const allNamed = group.items.every((item) => item.attemptId !== null);
        expect(allNamed, '', `${name} must provide attempt ids when shuffle was requested`, group);
      } else {
        const noneNamed = group.items.every((item) => item.attemptId === null);
        expect(noneNamed, '', `${name} must not provide attempt ids without shuffle opt-in`, group);
      }
    }
  },
);

export type ExamQuestionGroupServingResponse = ReturnType<typeof readResponse>;
/**
 * The groups given back have their items sorted by itemOrder, whatever order they arrived in.
 */
export const parseExamQuestionGroupServingResponse = sentenceContract(
  'response',
  readResponse,
  ExamQuestionGroupServingValidationError,
);
