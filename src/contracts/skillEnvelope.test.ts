/*
 * Checks what `normalizeChatSkillEnvelope` keeps, changes or refuses, starting from one sound
 * envelope that each case alters in a few places. The tests go from the whole envelope to its
 * cards, the practice question and the actions, and end with the two display helpers. A fault in
 * the frame must give null, whereas one further in must cost no more than the part it sits in. The
 * fixtures are already in normalized form, so input and expected output can share them.
 */
import { describe, expect, it } from 'vitest';
import { STACK_ROUTES, TAB_ROUTES } from '@/navigation/routes';
import {
  CHAT_SKILL_NAVIGATE_ROUTES,
  chatSkillSourceText,
  metricsPreferRows,
  normalizeChatSkillEnvelope as normalize,
} from './skillEnvelope';
import { changed } from './testProblems';

const source = { label: '执业医师题库', provenance: 'question_bank' };
/**
 * Holds just what the normalizer would write itself: `correctAnswers` repeats `answer`, and the
 * empty explanation stays, as a question keeps that member even when it says nothing.
 */
const question = {
  questionId: 'q1',
  examType: '执业医师',
  subject: '内科学',
  questionType: 'A1',
  options: ['水肿', '气促', '肝大', '发绀'],
  answer: 1,
  answerMode: 'single',
  correctAnswers: [1],
  explanation: '',
  recordAnswer: true,
};
const card = { id: 'c1', type: 'summary', title: '一题' };
const confirmation = { id: 'c2', type: 'confirmation', title: '记一笔' };
const open = { id: 'a1', label: '打开', kind: 'navigate', route: '学习' };
/**
 * Has 21 signs, one more than a token needs at least.
 */
const token = 'token-of-twenty-signs';
const confirm = { id: 'a2', label: '确认', kind: 'confirm', confirmationToken: token, style: 'primary' };
const cancel = { id: 'a3', label: '取消', kind: 'cancel', confirmationToken: token };
/**
 * Confirm and cancel survive here because everything they depend on is present: a risk other than
 * 'read_only', a confirmation card, and the same token on both.
 */
const envelope = {
  schemaVersion: 1,
  disclosure: '系统预设模板自动回复',
  intent: { id: 'existing_question_preview', label: '来一题', risk: 'draft_write', matchedRule: 'question' },
  cards: [{ ...card, practiceQuestion: question, source: { ...source, version: '3' } }, confirmation],
  actions: [open, confirm, cancel],
  source,
};

// Lists that are absent or no arrays read as empty ones; they don't make the envelope invalid.
it('hands a sound envelope through, and takes one that holds nothing', () => {
  expect(normalize(envelope)).toEqual(envelope);
  expect(normalize({ ...envelope, cards: undefined, actions: 'none' })).toEqual({
    ...envelope,
    cards: [],
    actions: [],
  });
});

// The version must be the number 1, and the risk must match in case. 'toString' is a name that
// every plain object inherits, so it shows that the provenance is looked up among own keys.
it.each([
  { schemaVersion: '1' },
  { disclosure: '由模型生成' },
  { intent: null },
  { 'intent.id': 'two words' },
  { 'intent.id': 'drug_label_lookup' },
  { 'intent.risk': 'READ_ONLY' },
  { 'intent.label': ' ' },
  { 'source.provenance': 'toString' },
])('takes no envelope with %o', (changes) => {
  expect(normalize(changed(envelope, changes))).toBeNull();
});

// The body has 1999 units and a sign of two, 2001 in all against a limit of 2000. Cutting at 2000
// would split that sign, so it goes whole. The unknown tone costs the metric nothing but its tone,
// while the item without value or detail leaves an empty list, which is left out too.
it('cleans and cuts texts, and leaves out what says nothing', () => {
  const [read] =
    normalize({
      ...envelope,
      cards: [
        {
          ...card,
          title: ` 一\u0007题 `,
          body: `${'长'.repeat(1999)}🐾`,
          badge: ' ',
          metrics: [{ label: '心率', value: '72', tone: 'loud' }, { label: '血压', value: '' }, 7],
          items: [{ label: '只有名字' }],
          source: { label: '题库' },
        },
      ],
    })?.cards ?? [];
  expect(read).toEqual({
    ...card,
    title: '一 题',
    body: '长'.repeat(1999),
    metrics: [{ label: '心率', value: '72' }],
  });
});

// The faulty c1 is dropped after the cut to eight, so c8 doesn't move up and seven cards remain.
it('looks at the first eight cards only', () => {
  const cards = Array.from({ length: 10 }, (_, index) => ({ ...card, id: `c${index}` }));
  const read = normalize({ ...envelope, cards: changed(cards, { '1.type': 'poster' }) });
  expect(read?.cards.map(({ id }) => id)).toEqual(['c0', 'c2', 'c3', 'c4', 'c5', 'c6', 'c7']);
});

describe('a practice question', () => {
  const read = (changes: object) =>
    normalize({ ...envelope, cards: [{ ...card, practiceQuestion: { ...question, ...changes } }] })?.cards[0];

  // In the second case the empty option at 0 goes, so the answer 2 becomes 1, which is what
  // `question` already holds. In the third the repeated 2 counts once, 7 points at no option, and
  // `answer` becomes the first of the sorted indexes.
  it.each<[string, object, object]>([
    ['takes an answer that is written as text', { answer: ' 1 ' }, {}],
    [
      'keeps its right option when an empty one before it goes',
      { options: ['', '水肿', '气促'], answer: 2 },
      { options: ['水肿', '气促'] },
    ],
    [
      'puts several answers in order',
      { answerMode: 'multiple', correctAnswers: [2, 0, 2, 7] },
      { answerMode: 'multiple', answer: 0, correctAnswers: [0, 2] },
    ],
    ['is recorded unless told otherwise', { recordAnswer: 'false' }, {}],
  ])('%s', (_, changes, expected) => {
    expect(read(changes)?.practiceQuestion).toEqual({ ...question, ...expected });
  });

  // `Number` turns null, false and a blank text into 0, which would make the first option the
  // right one. With three options the answer 1 points at the blank one, and [1, null] leaves one
  // right answer where 'multiple' needs two.
  it.each([
    { answer: null },
    { answer: false },
    { answer: ' ' },
    { answer: undefined },
    { answer: 4 },
    { options: ['水肿', ' ', '肝大'] },
    { options: ['水肿'], answer: 0 },
    { answerMode: 'multiple', correctAnswers: [1, null] },
    { subject: '' },
  ])('goes without a right answer or a part of it: %o', (changes) => {
    // The card itself stays; it merely loses its question.
    expect(read(changes)).toEqual(card);
  });
});

describe('actions', () => {
  const actionsOf = (changes: object) => normalize({ ...envelope, ...changes })?.actions;

  it('lead only to places that exist', () => {
    const places: readonly string[] = [...STACK_ROUTES, ...TAB_ROUTES];
    // Comparing the routes that are left over with an empty list makes a failure show their names.
    expect(CHAT_SKILL_NAVIGATE_ROUTES.filter((route) => !places.includes(route))).toEqual([]);
    expect(actionsOf({ actions: [{ ...open, route: '聊天' }, { ...open, kind: 'erase' }, open] })).toEqual([open]);
  });

  // `list` and 'not-a-name' are dropped but still use up two of the eight places, so `ninth` is
  // not reached. The link may be longer than other texts, which are cut at 160.
  it('pass on plain parameters, eight at most', () => {
    const params = {
      learningActionLink: 'x'.repeat(1000),
      topic: 'x'.repeat(161),
      none: null,
      list: [1],
      'not-a-name': 1,
      empty: '',
      count: 2,
      last: true,
      ninth: 1,
    };
    const { learningActionLink, none, empty, count, last } = params;
    expect(actionsOf({ actions: [{ ...open, params }] })).toEqual([
      { ...open, params: { learningActionLink, topic: 'x'.repeat(160), none, empty, count, last } },
    ]);
  });

  // Each case takes away one condition for a write. Both halves must then vanish, the cancel along
  // with the confirm, and the plain navigation must stay.
  it.each<[string, object]>([
    ['a skill that only reads', { intent: { ...envelope.intent, risk: 'read_only' } }],
    ['no card to confirm', { cards: [card] }],
    ['a confirmation that comes too late', { cards: [...Array(8).fill(card), confirmation] }],
    ['no way to cancel the same write', { actions: [open, confirm, { ...cancel, confirmationToken: `${token}-2` }] }],
    [
      'a short token',
      { actions: [open, ...[confirm, cancel].map((action) => ({ ...action, confirmationToken: 'x'.repeat(19) }))] },
    ],
  ])('offer no write with %s', (_, changes) => {
    expect(actionsOf(changes)).toEqual([open]);
  });
});

it('names the source, and gives long metrics a row each', () => {
  expect(chatSkillSourceText({ label: '内科', provenance: 'question_bank', version: '3' })).toBe('现有题库 · 内科 · 3');
  expect(chatSkillSourceText({ label: '内科', provenance: 'question_bank', version: '' })).toBe('现有题库 · 内科');
  // Nine signs still fit half a row; the ten of the last case don't, and one such metric decides
  // for all.
  const short = { label: '一二三四五六七八九', value: '72' };
  expect(metricsPreferRows([])).toBe(false);
  expect(metricsPreferRows([short])).toBe(false);
  expect(metricsPreferRows([short, { label: '心率', value: '1234567890' }])).toBe(true);
});
