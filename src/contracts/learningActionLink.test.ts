/*
 * Checks that a learning action survives being built into a link and parsed back, that version 1
 * links and values are brought up to version 2, and that anything malformed gives null. The faulty
 * links are made by replacing one piece of text in a valid one, so each case should fail for a
 * single reason. Building is the one direction that throws.
 */
import { describe, expect, it } from 'vitest';
import {
  LEARNING_ACTION_QUICK_LINK_BASE as BASE,
  buildLearningActionQuickLink as build,
  type LearningActionQuickLink,
  parseLearningActionQuickLink as parse,
  parseLearningActionQuickLinkValue as parseValue,
} from './learningActionLink';

const action: LearningActionQuickLink = {
  version: 2,
  activityType: 'practice_questions',
  programId: 'p1',
  knowledgeNodeId: 'heart',
  nodeName: '心力衰竭 & 休克',
  examType: '执业医师',
  subject: '内科学',
  knowledgeCardId: null,
  recommendationId: 'r1',
  durationMinutes: 5,
  questionTarget: 3,
  retestQuestionTarget: 3,
  difficulty: 'easy',
};
/**
 * Built once while the file loads. The replacements below rely on its exact spelling, such as
 * duration=5: a pattern that is not found would leave the link valid and its case would fail.
 */
const link = build(action);
const oldLink = `${BASE}?v=1&activity=review_knowledge&program=p1&node=heart&name=%E5%BF%83&exam=e&subject=s&card=c1`;

it('carries an action in a link, in any order of its keys', () => {
  expect(parse(link)).toEqual(action);
  const [base, query] = link.split('?');
  // The trailing & adds no pair, since URLSearchParams skips empty ones, so the count of keys
  // still fits.
  expect(parse(`${base}?${query.split('&').reverse().join('&')}&`)).toEqual(action);
  expect(parse(link.replace('duration=5', 'duration=010'))?.durationMinutes).toBe(10);
  expect(() => build({ ...action, nodeName: ' ' })).toThrow('invalid learning action');
});

it('fills in what version 1 did not say', () => {
  const implied = {
    version: 2,
    recommendationId: null,
    durationMinutes: 15,
    questionTarget: 10,
    retestQuestionTarget: 3,
    difficulty: 'medium',
  };
  expect(parse(oldLink)).toMatchObject({ ...implied, activityType: 'review_knowledge', knowledgeCardId: 'c1' });
  // The implied values win over those the action holds: its 5 minutes become 15 and its
  // recommendation r1 becomes null.
  expect(parseValue({ ...action, version: 1 })).toEqual({ ...action, ...implied });
});

describe('is no link at all', () => {
  // Some cases get past the earlier checks on purpose. Replacing difficulty by a second v keeps 13
  // pairs, so only the missing key gives it away. Padding with & adds no pairs, so only the length
  // refuses that link. The + decodes to a blank, which leaves the name untrimmed.
  it.each([
    ['with a key too many', `${oldLink}&duration=5`],
    ['with a key missing', link.replace('&difficulty=easy', '')],
    ['with a key twice', link.replace('difficulty=easy', 'v=2')],
    ['with a key in capitals', link.replace('v=2', 'V=2')],
    ['of another version', link.replace('v=2', 'v=3')],
    ['of a version written otherwise', link.replace('v=2', 'v=02')],
    ['with a fragment', `${link}#top`],
    ['inside something else', ` ${link}`],
    ['that is too long', link.padEnd(4097, '&')],
    ['of another length', link.replace('duration=5', 'duration=20')],
    ['of another retest', link.replace('retest=3', 'retest=6')],
    ['with a blank before a name', link.replace('name=', 'name=+')],
    ['but a number', 7],
  ])('%s', (_, value) => {
    expect(parse(value)).toBeNull();
  });

  // A card must be null rather than undefined, the version a number rather than text, and a name
  // of 201 characters is one over the limit.
  it.each([{ knowledgeCardId: undefined }, { version: '2' }, { nodeName: '心'.repeat(201) }])('with %o', (changes) => {
    expect(parseValue({ ...action, ...changes })).toBeNull();
  });
});
