import { shuffled } from '@/core/lists';
import { oneLine } from '@/core/text';
import { random } from '../random';
import {
  evidenceOf,
  MOST_CARDS,
  optionsOf,
  type PackContent,
  type Sentence,
  sentencesOf,
  type WrittenQuestion,
} from './content';
import { type Fact, readNotes } from './facts';

/** Each is compared with the others, so a book is asked about a part at a time. */
const MOST_FACTS = 1_000;
const NOTE = '这道题按资料原句整理，没有经过模型改写。';

type Draft = Omit<WrittenQuestion, 'id'>;
type Maker = () => Draft | null;
/** All that may be asked of one point of the notes, one thing after the other. */
type Asked = { start: number; makers: Maker[] };

const explained = (sentence: Sentence) => ({
  explanation: `资料原文：「${oneLine(sentence.text)}」${NOTE}`,
  ...evidenceOf(sentence),
});

/** With fewer wrong options the right one is as good as told. */
const FEWEST_WRONG = 2;

function choice(sentence: Sentence, question: string, right: readonly string[], wrong: readonly string[]) {
  if (wrong.length < FEWEST_WRONG) return null;
  const options = optionsOf(shuffled([...right, ...wrong], random));
  const correct = options.filter(({ text }) => right.includes(text)).map(({ key }) => key);
  const type = right.length > 1 ? 'multiple' : 'single';
  return { type, question, options, correct, ...explained(sentence) } satisfies Draft;
}

// ── Wrong options ────────────────────────────────────────────────────────────────────────────────────────────────────

const overlap = (one: string, other: string) => one.includes(other) || other.includes(one);

/** The most alike of them, so that its length does not give the right one away. */
function likest(right: string, wrong: readonly string[]): string[] {
  const distance = (text: string) => Math.abs(text.length - right.length);
  return shuffled([...new Set(wrong)], random)
    .sort((a, b) => distance(a) - distance(b))
    .slice(0, 3);
}

/** Facts that say the same kind of thing, and something else. */
const siblings = (fact: Fact, facts: readonly Fact[]) =>
  facts.filter(
    ({ group, subject, rest }) => group === fact.group && !overlap(subject, fact.subject) && !overlap(rest, fact.rest),
  );

/** Who is named alike may be the same in wider words, unless the notes tell the same kind of thing of both. */
function rivals(fact: Fact, facts: readonly Fact[]): Fact[] {
  const near = siblings(fact, facts);
  if (fact.place !== undefined) return near;
  const isLike = ({ kind, place, subject }: Fact) =>
    place === undefined && kind === fact.kind && subject.includes('的') === fact.subject.includes('的');
  const isFar = ({ subject, rest }: Fact) =>
    fact.kind !== '' && subject.slice(-2) !== fact.subject.slice(-2) && !overlap(rest, fact.rest);
  return facts.filter((other) => isLike(other) && (near.includes(other) || isFar(other)));
}

// ── Questions about a fact ───────────────────────────────────────────────────────────────────────────────────────────

const placed = ({ place }: Fact) => (place ? `资料「${place}」部分` : '资料');

/** The rest as far as it does not repeat the subject's own words. */
function withoutHint({ subject, rest }: Fact): string {
  const words = Array.from({ length: Math.max(1, subject.length - 2) }, (_, at) => subject.slice(at, at + 3));
  const clauses = rest.split('，');
  const telling = clauses.findIndex((clause) => words.some((word) => clause.includes(word)));
  return clauses.slice(0, telling < 0 ? undefined : telling).join('，');
}

function askSubject(fact: Fact, facts: readonly Fact[]): Draft | null {
  const hint = withoutHint(fact);
  if (hint.length < 2) return null;
  const names = rivals(fact, facts)
    .map(({ subject }) => subject)
    .filter((name) => !overlap(name, fact.subject) && !fact.sentence.text.includes(name));
  const question = `根据${placed(fact)}，「____${fact.link}${hint}」，空格处是？`;
  return choice(fact.sentence, question, [fact.subject], likest(fact.subject, names));
}

/** Whether the notes say something of a subject, there or elsewhere. */
function saidOf({ subject }: Fact, facts: readonly Fact[]) {
  const told = facts.filter((other) => other.subject === subject || other.sentence.text.includes(subject));
  return (words: string) => told.some(({ sentence }) => sentence.text.includes(words));
}

/** What the notes say of others instead. Nothing where the right words name the subject. */
function otherRests(fact: Fact, facts: readonly Fact[]): string[] {
  if (withoutHint(fact) !== fact.rest) return [];
  const isSaid = saidOf(fact, facts);
  const rests = siblings(fact, facts).map(({ rest }) => rest);
  return likest(
    fact.rest,
    rests.filter((rest) => fact.place !== undefined || !isSaid(rest)),
  );
}

function askRest(fact: Fact, facts: readonly Fact[]): Draft | null {
  const question = `根据${placed(fact)}，「${fact.subject}${fact.link}____」，空格处是？`;
  return choice(fact.sentence, question, [fact.rest], otherRests(fact, facts));
}

function trueOrFalse(fact: Fact, facts: readonly Fact[]): Draft | null {
  const [swapped] = otherRests(fact, facts);
  if (!swapped) return null;
  const isTrue = random() < 0.5;
  return {
    type: 'true_false',
    question: `根据${placed(fact)}判断：${fact.subject}${fact.link}${isTrue ? fact.rest : swapped}。`,
    options: optionsOf(['正确', '错误']),
    correct: [isTrue ? 'A' : 'B'],
    ...explained(fact.sentence),
  };
}

/** "甲、乙、丙和丁" */
const itemsIn = ({ rest }: Fact) => {
  const items =
    rest.includes('、') && !/[，：（(]/u.test(rest) ? rest.split(/、|以及|(?<=[^、]{2})和(?=[^、]{2,}$)/u) : [];
  return items.every(({ length }) => length >= 2 && length <= 16) ? items : [];
};

/** The items of others that the notes never name together with the subject. */
function strangers(fact: Fact, items: readonly string[], facts: readonly Fact[]): string[] {
  const isSaid = saidOf(fact, facts);
  return siblings(fact, facts)
    .flatMap(itemsIn)
    .filter((item) => !isSaid(item) && !items.some((own) => overlap(own, item)));
}

function askStranger(fact: Fact, facts: readonly Fact[]): Draft | null {
  const items = itemsIn(fact);
  if (items.length < 3) return null;
  const [stranger] = likest(items[0], strangers(fact, items, facts));
  if (!stranger) return null;
  const question = `根据${placed(fact)}，「${fact.subject}${fact.link}」后面不该出现哪一项？`;
  return choice(fact.sentence, question, [stranger], shuffled(items, random).slice(0, 3));
}

function askItems(fact: Fact, facts: readonly Fact[]): Draft | null {
  const items = itemsIn(fact);
  if (items.length < 2) return null;
  const question = `根据${placed(fact)}，「${fact.subject}${fact.link}____」，空格处有哪几项？`;
  return choice(fact.sentence, question, items.slice(0, 4), likest(items[0], strangers(fact, items, facts)));
}

// ── Questions about a number ─────────────────────────────────────────────────────────────────────────────────────────

const UNIT =
  '(?:mmHg|mmol|[mμu]?g|kg|m?[lL]|pg|IU|U|[%％℃次天日周年岁倍]|个月|小时|分钟|h|min|cm|mm)(?![A-Za-z]*[\\d])';
const MEASURE = new RegExp(
  `(?<![\\d.~～/A-Za-z-])(?!(?:19|20)\\d\\d\\s?年)(\\d{1,4}(?:\\.\\d)?)(?=\\s?${UNIT})(?!\\s?[^\\s]{1,5}[~～])`,
  'gu',
);

/** Numbers that the same measure could have as well. */
function near(value: string): string[] {
  const number = Number(value);
  const decimals = value.split('.')[1]?.length ?? 0;
  const step = decimals > 0 ? 10 ** -decimals : 10 ** (/0*$/u.exec(value)?.[0].length ?? 0);
  const steps = [-2, -1, 1, 2].map((times) => number + times * step).filter((other) => other > 0);
  return (steps.length > 2 ? steps : [number / 2, ...steps]).map((other) => other.toFixed(decimals));
}

const askNumbers = (sentence: Sentence): Maker[] =>
  [...sentence.text.matchAll(MEASURE)].map(({ 0: value, index }) => () => {
    const said = `${sentence.text.slice(0, index)}____${sentence.text.slice(index + value.length)}`.replace(
      /；$/u,
      '。',
    );
    const isShare = /^\s?[%％]/u.test(sentence.text.slice(index + value.length));
    const wrong = near(value).filter((other) => !sentence.text.includes(other) && !(isShare && Number(other) > 100));
    return choice(sentence, `根据资料填空：${said}`, [value], shuffled(wrong, random).slice(0, 3));
  });

// ── The pack ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** What may be asked of each point of the notes, from the first to the last. */
function askedOf(text: string, facts: readonly Fact[]): Asked[] {
  const ways = [askRest, trueOrFalse, askSubject, askItems, askStranger];
  const aboutFacts = facts.map((fact, at) => ({
    start: fact.sentence.start,
    // Each begins with another way to ask.
    makers: ways.map((_, turn) => () => ways[(at + turn) % ways.length](fact, facts)),
  }));
  const aboutNumbers = sentencesOf(text)
    .filter(({ text: said }) => !/[\t|｜]|^(?:患者|病人|男|女)[^，]{0,3}，/u.test(said))
    .map((sentence) => ({ start: sentence.start, makers: askNumbers(sentence) }));
  return [...aboutFacts, ...aboutNumbers]
    .filter(({ makers }) => makers.length > 0)
    .sort((one, other) => one.start - other.start);
}

/** From the beginning to the end in as many steps, then between them. */
function strided<T>(list: readonly T[], steps: number): T[] {
  const stride = Math.max(1, Math.floor(list.length / steps));
  return Array.from({ length: stride }, (_, from) => list.filter((_, at) => at % stride === from)).flat();
}

/** So many of a list, from its beginning to its end. */
const spread = <T>(list: readonly T[], count: number) =>
  list.length <= count
    ? [...list]
    : Array.from({ length: count }, (_, at) => list[Math.floor((at * list.length) / count)]);

/** Every point has its turn before one is asked about again. */
function questionsOf(points: readonly Asked[], count: number, asked: ReadonlySet<string>): Draft[] {
  const drafts = new Map<string, Draft>();
  const order = strided(points, count);
  for (let turn = 0; order.some(({ makers }) => makers.length > turn); turn++) {
    for (const { makers } of order) {
      if (drafts.size >= count) return [...drafts.values()];
      const draft = makers[turn]?.();
      if (draft && !asked.has(draft.question)) drafts.set(draft.question, draft);
    }
  }
  return [...drafts.values()];
}

/** Questions and cards made of the text's own sentences, for when there is no model to write them. */
export function packByRule(
  text: string,
  count: number,
  { asked = new Set<string>(), mostCards = MOST_CARDS }: { asked?: ReadonlySet<string>; mostCards?: number } = {},
): PackContent {
  const { facts: all, points } = readNotes(text);
  const from = Math.floor(random() * Math.max(1, all.length - MOST_FACTS));
  const facts = all.slice(from, from + MOST_FACTS);
  const questions = questionsOf(askedOf(text, facts), count, asked);
  const sentences = sentencesOf(text);
  const plain = sentences.map((sentence) => ({
    title: oneLine(sentence.text, 14),
    content: sentence.text,
    sentence,
  }));
  const told = points.length > 0 ? points : plain;
  const cards = [...new Map(told.map((point) => [point.title, point])).values()];
  const labels = facts.length > 0 ? facts.map(({ subject }) => subject) : cards.map(({ title }) => title);
  const first = told.slice(0, 2).map(({ sentence }) => sentence.text);
  return {
    summary: {
      text: `原文要点：${oneLine(first.join(''), 160)}`,
      knowledgeLabels: spread([...new Set(labels)], 6),
    },
    cards: spread(cards, mostCards).map(({ title, content, sentence }, at) => ({
      id: `card-${at + 1}`,
      title,
      content,
      evidenceText: sentence.text,
    })),
    questions: questions.map((question, at) => ({ id: `q-${at + 1}`, ...question })),
  };
}
