/*
 * Feeds hand-made requests and responses to the two parsers and pins the values they give back and
 * the exact sentences they refuse with. The fixtures build on one another: item fills in a
 * question, b1 and caseGroup wrap items in a group, and response wraps a group in an envelope that
 * fits it. A case then changes a few members, and problemsOf yields the sentences to compare. Most
 * comparisons take the whole list, so the order in which the parsers check is part of what is
 * pinned.
 */
import { describe, expect, it } from 'vitest';
import { parseExamQuestionGroupServingRequest, parseExamQuestionGroupServingResponse } from './examQuestionGroups';
import { problemsOf } from './testProblems';

/**
 * The excluded id has three characters, the shortest length the parser takes for a question id.
 */
const request = {
  schemaVersion: 2,
  supportsQuestionGroups: true,
  supportsOptionShuffle: true,
  examType: 'physician',
  subject: '内科学',
  unit: null,
  questionType: 'B1',
  difficulty: 'medium',
  itemCount: 4,
  sectionItemCount: 30,
  excludeQuestionIds: ['q-1'],
};

const scope = { examType: 'physician', subject: '内科学', unit: '第一单元' };
/**
 * Answer 1 is the last valid index for these two options. The spread comes last so that a case can
 * override the defaults.
 */
const item = (id: string, itemOrder: number, rest: object = {}) => ({
  questionId: id,
  itemOrder,
  question: '最可能的诊断是',
  options: ['肺炎', '肺结核'],
  answerMode: 'single',
  answer: 1,
  explanation: '',
  difficulty: 'medium',
  attemptId: `try-${id}`,
  ...rest,
});
const shared = {
  ...scope,
  groupId: 'group-1',
  sourceExamType: 'physician',
  sourceSubject: '内科学',
};
/**
 * The items stand in reverse so that the result can show the sorting by itemOrder.
 */
const b1 = {
  ...shared,
  questionType: 'B1',
  layoutMode: 'shared_options',
  optionMappingMode: 'shared',
  sharedOptions: ['肺炎', '肺结核'],
  sharedStem: null,
  items: [item('q-2', 1), item('q-1', 0)],
};
/**
 * The blanks around the stem are there to be trimmed. The second item has three options of its
 * own, which makes answer 2 valid; under B1 differing options would be refused.
 */
const caseGroup = {
  ...shared,
  questionType: 'A3A4',
  layoutMode: 'shared_stem',
  optionMappingMode: 'per_item',
  sharedOptions: null,
  sharedStem: ' 患者男，50岁，咳嗽三周。 ',
  items: [item('q-1', 0), item('q-2', 1, { options: ['甲', '乙', '丙'], answer: 2 })],
};
/**
 * The target takes its type from the group, so both fixtures fit it unchanged. returnedItemCount
 * is 2 for their two items; a case with another number of items must override it or expect one
 * more sentence.
 */
const response = (group: object, rest: object = {}) => ({
  schemaVersion: 2,
  inventoryPolicyVersion: 'exam-group-full-section-v1-2026-07-27',
  answerIndexSpace: 'display',
  optionShuffleRequested: true,
  target: { ...scope, questionType: 'questionType' in group ? group.questionType : 'B1', difficulty: 'medium' },
  requestedItemCount: 4,
  sectionItemCount: 30,
  returnedItemCount: 2,
  groups: [group],
  ...rest,
});

describe('the request for question groups', () => {
  it('is sent with trimmed texts', () => {
    expect(parseExamQuestionGroupServingRequest({ ...request, subject: ' 内科学 ' })).toEqual(request);
  });

  // The examType 5 gives two sentences: the failed string check leaves '', which is then too
  // short. The two ids are duplicates once ' q-1' is trimmed.
  it('names everything that is wrong with it, in order', () => {
    const wrong = {
      ...request,
      schemaVersion: 1,
      itemCount: 20,
      sectionItemCount: 10,
      examType: 5,
      excludeQuestionIds: ['q-1', ' q-1'],
      extra: 1,
    };
    expect(problemsOf(() => parseExamQuestionGroupServingRequest(wrong))).toEqual([
      'request.extra is not allowed',
      'request.schemaVersion is unsupported',
      'request.sectionItemCount must be greater than or equal to itemCount',
      'request.examType must be a string',
      'request.examType must contain 2-120 characters',
      'request.excludeQuestionIds must not contain duplicate ids',
    ]);
  });
});

describe('served question groups', () => {
  it('arrive with their items in order and the layout of their type', () => {
    const [group] = parseExamQuestionGroupServingResponse(response(b1)).groups;
    expect(group).toEqual({ ...b1, items: [item('q-1', 0), item('q-2', 1)] });
    const [other] = parseExamQuestionGroupServingResponse(response(caseGroup)).groups;
    expect(other).toEqual({ ...caseGroup, sharedStem: '患者男，50岁，咳嗽三周。' });
  });

  const at = 'response.groups[0]';
  // The change goes to the first item alone, so a problem in it is told under items[0].
  const first = (rest: object) => [item('q-1', 0, rest), item('q-2', 1)];
  it.each<[string, object, string[]]>([
    [
      'an answer outside the options',
      { items: first({ answer: 2 }) },
      [`${at}.items[0].answer must be an integer between 0 and 1`],
    ],
    [
      'options that look alike',
      { items: first({ options: ['Ｈｅｐ  A', 'hep a'] }) },
      [
        `${at}.items[0].options must not contain duplicate items`,
        `${at} B1 items must reuse the display sharedOptions`,
      ],
    ],
    [
      'half a group',
      { items: [item('q-2', 1)] },
      [
        `${at}.items must contain 2-6 items`,
        `${at}.items must use contiguous zero-based order`,
        'response.returnedItemCount must equal the group item total',
      ],
    ],
    [
      'the same question twice',
      { items: [item('q-1', 0), item('q-1', 1)] },
      [`${at}.items must have unique question ids`, 'response groups must not reuse question ids'],
    ],
    [
      'the layout of the other type',
      { layoutMode: 'shared_stem', sharedStem: '一段病例' },
      [`${at} B1 layoutMode/optionMappingMode must be shared_options/shared`, `${at}.sharedStem must be null for B1`],
    ],
    ['another subject', { subject: '外科学' }, ['response group group-1 is outside the target']],
    [
      'an order of options without a name',
      { items: first({ attemptId: null }) },
      ['response group group-1 must provide attempt ids when shuffle was requested'],
    ],
  ])('are refused for %s', (_case, change, issues) => {
    // The change replaces whole members of b1 while the envelope stays the same, which is why a
    // group of one item also breaks returnedItemCount.
    expect(problemsOf(() => parseExamQuestionGroupServingResponse(response({ ...b1, ...change })))).toEqual(issues);
  });

  // Two copies of b1 hold four items, so returnedItemCount 4 is right, and what remains is the
  // limit of 3 and the repeated ids.
  it('are refused beside a target or a count that they do not fit', () => {
    const groups = [b1, b1];
    expect(
      problemsOf(() =>
        parseExamQuestionGroupServingResponse(response(b1, { groups, returnedItemCount: 4, requestedItemCount: 3 })),
      ),
    ).toEqual([
      'response must not exceed requestedItemCount',
      'response.groups must have unique group ids',
      'response groups must not reuse question ids',
    ]);
    // Just this sentence is looked for; others may stand beside it.
    expect(problemsOf(() => parseExamQuestionGroupServingResponse('down'))).toContain('response must be an object');
  });
});
