/*
 * Turns an unknown value into a `ChatSkillEnvelope` or null, and offers two helpers for showing
 * one. Where a fault lies decides what it costs: in the version, disclosure, intent or source it
 * refuses the whole, a faulty card or action is dropped alone, and a faulty optional member is
 * left out. The readers build on each other, from `text` up to `cardOf` and `actionOf`, and mostly
 * give null for what they can't use. Cards must be read before actions, because `offeredActions`
 * judges writes by the cards that remain. Nothing is kept between calls.
 */
import { blankControls, isRecord, takeUnits } from '@/core/text';

/**
 * What a chat reply may carry beside its text: cards to show and actions to take. Nothing of it is used as received.
 * `normalizeChatSkillEnvelope` hands out a clean copy: texts cut to their limits, and whatever is faulty dropped.
 */
export type ChatSkillEnvelope = {
  schemaVersion: 1;
  /** Says who wrote it; the server's envelopes all carry `SERVER_DISCLOSURE`. */
  disclosure: string;
  intent: {
    id: string;
    label: string;
    /** "read_only" never holds a write to confirm; the other two are alike. */
    risk: (typeof RISKS)[number];
    /**
     * Must hold some text, or the whole envelope is refused.
     */
    matchedRule: string;
  };
  cards: ChatSkillCard[];
  actions: ChatSkillAction[];
  source: ChatSkillSource;
};

/**
 * The keys of `PROVENANCE_TEXTS` serve as the type, as the test of what is accepted and as the
 * source of the shown text, so a new provenance needs an entry there and nothing else here.
 */
export type ChatSkillSource = { label: string; provenance: keyof typeof PROVENANCE_TEXTS; version?: string };

export type ChatSkillMetric = { label: string; value: string; detail?: string; tone?: (typeof TONES)[number] };
/** Has a value, a detail or both. */
export type ChatSkillItem = { label: string; value?: string; detail?: string };

/**
 * `id`, `type` and `title` are always filled. The other members are absent when they would be
 * empty, so nobody has to test for an empty list or text.
 */
export type ChatSkillCard = {
  id: string;
  type: (typeof CARD_TYPES)[number];
  title: string;
  body?: string;
  badge?: string;
  metrics?: ChatSkillMetric[];
  items?: ChatSkillItem[];
  practiceQuestion?: ChatPracticeQuestion;
  source?: ChatSkillSource;
};

/**
 * Holds two to five options, none of them empty. The indexes count within these options, not
 * within the list as it was received.
 */
export type ChatPracticeQuestion = {
  questionId: string;
  examType: string;
  subject: string;
  questionType: string;
  options: string[];
  /** Index of the right option, or of the first one. */
  answer: number;
  /**
   * 'single' comes with exactly one right answer, 'multiple' with two or more.
   */
  answerMode: 'single' | 'multiple';
  /** Ascending. */
  correctAnswers: number[];
  explanation: string;
  /** Whether the answer counts for the user's learning. */
  recordAnswer: boolean;
};

export type ChatSkillParams = Record<string, string | number | boolean | null>;

/**
 * `offeredActions` tells writes from other actions by the presence of `confirmationToken`, so no
 * other kind may have a member of that name.
 */
export type ChatSkillAction = { id: string; label: string; style?: (typeof STYLES)[number] } & (
  | { kind: 'navigate'; route: ChatSkillNavigateRoute; params?: ChatSkillParams }
  | { kind: 'send_message'; message: string }
  /** Settles a write that the server has prepared. */
  | { kind: 'confirm' | 'cancel'; confirmationToken: string }
);

/**
 * Compared as a whole with the trimmed text of the envelope: any other wording makes the
 * normalizer return null.
 */
export const SERVER_DISCLOSURE = '系统预设模板自动回复';

/** Where an action may lead. */
export const CHAT_SKILL_NAVIGATE_ROUTES = [
  '宠物',
  '足迹',
  '任务',
  '学习',
  '设置',
  '记忆',
  '我的职业',
  '提醒设置',
  '关于',
  '反馈',
  '错题记忆复习',
  '知识树',
  '专注陪学',
  '成就墙',
  '临床工具',
  '学习目标',
  '记账',
  '天气关怀',
  '珀珀小屋',
  '珀珀日程',
  '病历模拟',
  '用药学习卡',
  '笔记',
  '图示工坊',
  '记忆卡',
  '收藏夹',
  '人格探索',
  '小游戏中心',
  '刷卡学习',
  '资料学习包',
  '文档工坊',
  '病历校对',
  '沟通大字板',
  '中医运气学习盘',
  '珀珀花园',
  '足迹时光回看',
  '珀珀彩蛋册',
  '桌面小组件',
  '个人学习内容',
  '疾病思维导图',
] as const;
export type ChatSkillNavigateRoute = (typeof CHAT_SKILL_NAVIGATE_ROUTES)[number];

const RISKS = ['read_only', 'draft_write', 'confirmed_write'] as const;
const CARD_TYPES = ['summary', 'metrics', 'list', 'knowledge', 'confirmation'] as const;
const TONES = ['default', 'positive', 'warning'] as const;
const STYLES = ['primary', 'secondary', 'danger'] as const;
/**
 * Looked up by a key from outside, so it has to be tested for own keys before use.
 */
const PROVENANCE_TEXTS = {
  account_data: '账号真实数据',
  reviewed_content: '审核规则内容',
  official_static: '静态知识资料',
  question_bank: '现有题库',
  ai_generated: 'AI 即时生成',
  system_help: '应用功能说明',
} as const;

/** A skill that the app no longer offers. */
const RETIRED_SKILL = 'drug_label_lookup';
/**
 * This and the limits below count the entries that are looked at, faulty ones included, not those
 * that are kept.
 */
const MAX_CARDS = 8;
const MAX_ACTIONS = 8;
const MAX_METRICS = 12;
const MAX_ITEMS = 16;
const MAX_OPTIONS = 5;
const MAX_PARAMS = 8;

// ── Small readers ────────────────────────────────────────────────────────────────────────────────────────────────────

/** Empty when there is no text. */
const text = (value: unknown, max: number): string =>
  typeof value === 'string' ? takeUnits(blankControls(value).trim(), max) : '';

/**
 * The text is cut before it is tested, so an id of 200 letters passes as its first 160. Patterns
 * must come without the g flag, with which `test` would start the next call where the last one
 * ended.
 */
const matching = (value: unknown, max: number, pattern: RegExp): string => {
  const found = text(value, max);
  return pattern.test(found) ? found : '';
};
/**
 * Letters here are those of ASCII, and blanks inside are refused: 'two words' reads as empty.
 */
const identifier = (value: unknown, max = 160) => matching(value, max, /^[\w.:-]{1,160}$/);

/**
 * Compares strictly and returns the entry of the list, which gives the result its narrow type
 * without a cast.
 */
const among = <T>(values: readonly T[], value: unknown): T | undefined => values.find((known) => known === value);

/** Only the first `max` are looked at, so a faulty one makes no room for another. */
const each = <T>(value: unknown, max: number, read: (item: unknown) => T | null): T[] =>
  Array.isArray(value)
    ? value
        .slice(0, max)
        .map(read)
        .filter((item) => item !== null)
    : [];

/**
 * What `filled` leaves: any member may be absent, but none is null. Numbers, if given, would stay,
 * 0 included, since they have no length.
 */
type Filled<T> = { [K in keyof T]?: NonNullable<T[K]> };

/** Leaves out the members that say nothing. */
const filled = <T extends object>(members: T): Filled<T> =>
  Object.fromEntries(
    Object.entries(members).filter(([, value]) => value !== undefined && value !== null && value.length !== 0),
  ) as Filled<T>;

// ── Cards ────────────────────────────────────────────────────────────────────────────────────────────────────────────

function sourceOf(value: unknown): ChatSkillSource | null {
  if (!isRecord(value)) return null;
  const label = text(value.label, 120);
  const provenance = typeof value.provenance === 'string' ? value.provenance : '';
  // `in` would also find inherited names such as 'toString', for which there is no text to show.
  if (!label || !Object.hasOwn(PROVENANCE_TEXTS, provenance)) return null;
  return {
    label,
    provenance: provenance as ChatSkillSource['provenance'],
    ...filled({ version: text(value.version, 80) }),
  };
}

function metricOf(value: unknown): ChatSkillMetric | null {
  if (!isRecord(value)) return null;
  // `text` takes strings alone, so a value sent as the number 72 reads as empty and the metric is
  // dropped.
  const metric = { label: text(value.label, 80), value: text(value.value, 120) };
  if (!metric.label || !metric.value) return null;
  return { ...metric, ...filled({ detail: text(value.detail, 240), tone: among(TONES, value.tone) }) };
}

function itemOf(value: unknown): ChatSkillItem | null {
  if (!isRecord(value)) return null;
  const label = text(value.label, 100);
  const told = filled({ value: text(value.value, 400), detail: text(value.detail, 600) });
  // A label with nothing to tell is no item.
  return label && (told.value || told.detail) ? { label, ...told } : null;
}

/** Indexes come as numbers or as text; an index that is missing must not pass for the first option. */
function indexOf(value: unknown): number {
  // `Number(' ')` is 0, hence the test for a blank text first.
  if (typeof value === 'string') return value.trim() ? Number(value) : Number.NaN;
  // True counts as 1, but false and null are turned away because `Number` would make them 0. NaN
  // equals no index, so it selects nothing.
  return typeof value === 'number' || value === true ? Number(value) : Number.NaN;
}

/**
 * Works on places: the options are read with their gaps, the right ones are found by their
 * received index, and both are then renumbered together. Without a full set of names, two options
 * and enough right answers there is no question at all.
 */
function questionOf(value: unknown): ChatPracticeQuestion | null {
  if (!isRecord(value)) return null;
  const named = {
    questionId: identifier(value.questionId),
    examType: text(value.examType, 80),
    subject: text(value.subject, 120),
    questionType: text(value.questionType, 40),
  };
  // The reader returns an empty text, never null, for a faulty option. Otherwise `each` would drop
  // it here and the received indexes would no longer fit.
  const received = each(value.options, MAX_OPTIONS, (option) => text(option, 240));
  const options = received.filter(Boolean);
  if (!Object.values(named).every(Boolean) || options.length < 2) return null;

  // Empty options go, and the right ones move up with the others.
  const kept = received.flatMap((option, index) => (option ? [index] : []));
  const answerMode = value.answerMode === 'multiple' ? 'multiple' : 'single';
  // Each mode reads its own member and ignores the other: 'single' looks at `answer`, 'multiple'
  // at `correctAnswers`.
  const key =
    answerMode === 'single' ? [value.answer] : Array.isArray(value.correctAnswers) ? value.correctAnswers : [];
  // As a set, a repeated index counts once.
  const asked = new Set(key.map(indexOf));
  // From ['', 'x', 'y'] with the answer 2, `kept` is [1, 2]; the 2 stands at place 1, so the
  // result is [1]. Walking through `kept` gives ascending order whatever the order received, and
  // an index without an option finds no match.
  const correctAnswers = kept.flatMap((index, place) => (asked.has(index) ? [place] : []));
  if (correctAnswers.length < (answerMode === 'single' ? 1 : 2)) return null;
  return {
    ...named,
    options,
    answer: correctAnswers[0],
    answerMode,
    correctAnswers,
    explanation: text(value.explanation, 2000),
    recordAnswer: value.recordAnswer !== false,
  };
}

/**
 * A faulty question, source or list entry doesn't cost the card, as those readers give null or a
 * shorter list and `filled` leaves out what is empty.
 */
function cardOf(value: unknown): ChatSkillCard | null {
  if (!isRecord(value)) return null;
  const id = identifier(value.id);
  const type = among(CARD_TYPES, value.type);
  const title = text(value.title, 160);
  if (!id || !type || !title) return null;
  return {
    id,
    type,
    title,
    ...filled({
      body: text(value.body, 2000),
      badge: text(value.badge, 80),
      metrics: each(value.metrics, MAX_METRICS, metricOf),
      items: each(value.items, MAX_ITEMS, itemOf),
      practiceQuestion: questionOf(value.practiceQuestion),
      source: sourceOf(value.source),
    }),
  };
}

// ── Actions ──────────────────────────────────────────────────────────────────────────────────────────────────────────

function paramsOf(value: unknown): ChatSkillParams | undefined {
  if (!isRecord(value)) return undefined;
  const params: ChatSkillParams = {};
  // Cut before the names and values are tested, so a refused parameter still takes one of the
  // eight places.
  for (const [name, param] of Object.entries(value).slice(0, MAX_PARAMS)) {
    // Besides odd names this stops '__proto__', which the assignments below would treat as the
    // prototype of `params` and not as a member.
    if (!/^[A-Za-z][A-Za-z0-9_]{0,39}$/.test(name)) continue;
    if (typeof param === 'string') params[name] = text(param, name === 'learningActionLink' ? 1200 : 160);
    else if (param === null || typeof param === 'boolean' || Number.isFinite(param)) {
      // `Number.isFinite` refuses NaN, infinities and anything that is no number, but doesn't
      // narrow the type, hence the cast.
      params[name] = param as number | boolean | null;
    }
  }
  // Undefined instead of an empty object, so that `filled` leaves the member out of the action.
  return Object.keys(params).length > 0 ? params : undefined;
}

/**
 * The kind decides which one further member is required: a known route, a message or a token.
 * Without it the action is dropped, whereas an unknown style or unusable parameters are just left
 * out.
 */
function actionOf(value: unknown): ChatSkillAction | null {
  if (!isRecord(value)) return null;
  const named = { id: identifier(value.id), label: text(value.label, 100) };
  if (!named.id || !named.label) return null;
  const style = filled({ style: among(STYLES, value.style) });
  const { kind } = value;
  if (kind === 'navigate') {
    const route = among(CHAT_SKILL_NAVIGATE_ROUTES, text(value.route, 40));
    return route ? { ...named, kind, route, ...filled({ params: paramsOf(value.params) }), ...style } : null;
  }
  if (kind === 'send_message') {
    const message = text(value.message, 500);
    return message ? { ...named, kind, message, ...style } : null;
  }
  if (kind === 'confirm' || kind === 'cancel') {
    // The pattern sets the minimum of 20 signs; a longer token is cut to 120 before it is tested.
    const confirmationToken = matching(value.confirmationToken, 120, /^[\w-]{20,120}$/);
    return confirmationToken ? { ...named, kind, confirmationToken, ...style } : null;
  }
  return null;
}

/** A write can be confirmed only where a card shows it, and where it can be called off as well. */
function offeredActions(
  actions: ChatSkillAction[],
  cards: ChatSkillCard[],
  risk: ChatSkillEnvelope['intent']['risk'],
): ChatSkillAction[] {
  // All tokens are gathered before any action is judged, since a cancel may stand after its
  // confirm.
  const tokens = { confirm: new Set<string>(), cancel: new Set<string>() };
  for (const action of actions) if ('confirmationToken' in action) tokens[action.kind].add(action.confirmationToken);
  // Looks at the cards that passed, so a confirmation card that was faulty or came ninth doesn't
  // count.
  const isShown = risk !== 'read_only' && cards.some((card) => card.type === 'confirmation');
  return actions.filter((action) => {
    if (!('confirmationToken' in action)) return true;
    const { confirmationToken: token } = action;
    // The same test applies to both kinds, so a pair stays or goes together: a confirm with token
    // A and a cancel with token B both vanish.
    return isShown && tokens.confirm.has(token) && tokens.cancel.has(token);
  });
}

// ── The envelope ─────────────────────────────────────────────────────────────────────────────────────────────────────

export function normalizeChatSkillEnvelope(value: unknown): ChatSkillEnvelope | null {
  // The version is compared strictly: the text '1' is refused.
  if (!isRecord(value) || !isRecord(value.intent) || value.schemaVersion !== 1) return null;
  const id = identifier(value.intent.id, 80);
  const label = text(value.intent.label, 120);
  const risk = among(RISKS, value.intent.risk);
  const matchedRule = text(value.intent.matchedRule, 120);
  const source = sourceOf(value.source);
  if (text(value.disclosure, 120) !== SERVER_DISCLOSURE || !source) return null;
  if (!id || id === RETIRED_SKILL || !label || !risk || !matchedRule) return null;

  const cards = each(value.cards, MAX_CARDS, cardOf);
  // The limit applies before the pairing: if a cancel stands ninth it isn't read, and its confirm
  // in the first eight is dropped with it.
  const actions = offeredActions(each(value.actions, MAX_ACTIONS, actionOf), cards, risk);
  const intent = { id, label, risk, matchedRule };
  // Built member by member, so keys that the type doesn't know are not carried over.
  return { schemaVersion: 1, disclosure: SERVER_DISCLOSURE, intent, cards, actions, source };
}

/** The line that says where a card comes from. */
export function chatSkillSourceText({ provenance, label, version }: ChatSkillSource): string {
  // An absent or empty version is filtered out, so no separator is left hanging at the end.
  return [PROVENANCE_TEXTS[provenance], label, version].filter(Boolean).join(' · ');
}

/**
 * Counted in UTF-16 units after trimming, for label and value separately: nine still fit, ten
 * don't.
 */
const LONGEST_IN_HALF_A_ROW = 9;

/** Long metrics need a row of their own. */
export function metricsPreferRows(metrics: readonly Pick<ChatSkillMetric, 'label' | 'value'>[]): boolean {
  // One long label or value is enough to give every metric of the list its own row; an empty list
  // needs none.
  return metrics.some(({ label, value }) =>
    [label, value].some((shown) => shown.trim().length > LONGEST_IN_HALF_A_ROW),
  );
}
