/*
 * Turns a learning action into a link and back, with one schema deciding what is valid in both
 * directions. A link is first checked as text, then split into pairs whose keys must match its
 * version exactly, and the decoded values go through the same value parser that plain objects use.
 * That parser lifts version 1 to version 2 before the schema sees it, so callers get version 2 or
 * null. Building checks the action first and throws if it is invalid.
 */
import { QUICK_LINK_BASE } from '@/core/links';
import { form } from '@/core/query';
import { isRecord } from '@/core/text';
import {
  LEARNING_RECOMMENDATION_ACTIVITIES,
  LEARNING_TASK_DURATIONS,
  LEARNING_TASK_QUESTION_TARGETS,
} from './learning/recommendation';
import { exactly, isFilledText, nullable, oneOf, readOrNull, recordIn, rule } from './reading';

/**
 * One step of learning as a link: practise questions of a subject, or review its knowledge cards. The server puts such
 * links into tasks, steps of a plan and cards of the chat. Anything but a fully valid one is no link at all.
 */
export const LEARNING_ACTION_QUICK_LINK_BASE = `${QUICK_LINK_BASE}learning-action`;
export const LEARNING_ACTION_QUICK_LINK_VERSION = 2;
const LONGEST_LINK = 4096;

/**
 * Text with blanks around it is refused, not trimmed: 'heart' passes and ' heart' does not.
 */
const trimmed = (max: number) =>
  rule<string>(`trimmed text(1-${max})`, (value) => isFilledText(value, max) && value === value.trim(), '');

const parseAction = recordIn()({
  version: exactly(LEARNING_ACTION_QUICK_LINK_VERSION),
  activityType: oneOf(LEARNING_RECOMMENDATION_ACTIVITIES),
  programId: trimmed(160),
  knowledgeNodeId: trimmed(160),
  nodeName: trimmed(200),
  examType: trimmed(120),
  subject: trimmed(200),
  knowledgeCardId: nullable(trimmed(160)),
  recommendationId: nullable(trimmed(200)),
  durationMinutes: oneOf(LEARNING_TASK_DURATIONS),
  questionTarget: oneOf(LEARNING_TASK_QUESTION_TARGETS),
  retestQuestionTarget: exactly(3),
  difficulty: oneOf(['easy', 'medium']),
});

export type LearningActionQuickLink = ReturnType<typeof parseAction>;

/** What version 1 did not say yet. */
const IMPLIED = {
  version: LEARNING_ACTION_QUICK_LINK_VERSION,
  recommendationId: null,
  durationMinutes: 15,
  questionTarget: 10,
  retestQuestionTarget: 3,
  difficulty: 'medium',
};

export function parseLearningActionQuickLinkValue(value: unknown): LearningActionQuickLink | null {
  // The order of the spreads matters: the implied values come last and replace both the version
  // and whatever stood in the other fields. For a version 1 link those are NaN or undefined, as
  // its keys do not tell them.
  return readOrNull(parseAction, isRecord(value) && value.version === 1 ? { ...value, ...IMPLIED } : value);
}

const KEYS_OF_VERSION_1 = ['v', 'activity', 'program', 'node', 'name', 'exam', 'subject', 'card'];
/**
 * Version 2 has these 13 keys, version 1 only the first 8. Parsing compares the number of pairs
 * with the length of the list, so a key added here makes links without it invalid.
 */
const KEYS = [...KEYS_OF_VERSION_1, 'recommendation', 'duration', 'target', 'retest', 'difficulty'];

export function parseLearningActionQuickLink(link: unknown): LearningActionQuickLink | null {
  if (typeof link !== 'string' || link.length > LONGEST_LINK || link.includes('#')) return null;
  // The question mark is part of the prefix, so a longer path that merely begins with the base is
  // refused.
  if (!link.startsWith(`${LEARNING_ACTION_QUICK_LINK_BASE}?`)) return null;
  // The slice keeps the leading question mark, which URLSearchParams drops. It also decodes the
  // values, a + becoming a blank.
  const pairs = [...new URLSearchParams(link.slice(LEARNING_ACTION_QUICK_LINK_BASE.length))];
  const told = new Map(pairs);
  const version = told.get('v');
  const keys = version === '1' ? KEYS_OF_VERSION_1 : KEYS;
  // The array of pairs keeps repeated keys while the map merges them. The right count together
  // with every key being there means that each key occurs exactly once and no other key does.
  if (pairs.length !== keys.length || !keys.every((key) => told.has(key))) return null;
  // The version is compared as text, so 02 gives null and fails, while a duration of 010 goes
  // through Number and is read as 10. An empty card or recommendation becomes null, as that is how
  // building writes null.
  return parseLearningActionQuickLinkValue({
    version: version === '1' || version === '2' ? Number(version) : null,
    activityType: told.get('activity'),
    programId: told.get('program'),
    knowledgeNodeId: told.get('node'),
    nodeName: told.get('name'),
    examType: told.get('exam'),
    subject: told.get('subject'),
    knowledgeCardId: told.get('card') || null,
    recommendationId: told.get('recommendation') || null,
    durationMinutes: Number(told.get('duration')),
    questionTarget: Number(told.get('target')),
    retestQuestionTarget: Number(told.get('retest')),
    difficulty: told.get('difficulty'),
  });
}

export function buildLearningActionQuickLink(action: LearningActionQuickLink): string {
  const clean = parseLearningActionQuickLinkValue(action);
  if (!clean) throw new Error('invalid learning action');
  // Null is written as an empty value instead of being left out, because the parser wants all 13
  // keys present.
  const pairs = form({
    v: clean.version,
    activity: clean.activityType,
    program: clean.programId,
    node: clean.knowledgeNodeId,
    name: clean.nodeName,
    exam: clean.examType,
    subject: clean.subject,
    card: clean.knowledgeCardId ?? '',
    recommendation: clean.recommendationId ?? '',
    duration: clean.durationMinutes,
    target: clean.questionTarget,
    retest: clean.retestQuestionTarget,
    difficulty: clean.difficulty,
  });
  return `${LEARNING_ACTION_QUICK_LINK_BASE}?${pairs}`;
}
