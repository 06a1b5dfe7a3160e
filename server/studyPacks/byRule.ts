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

const explained = (sentence: Sentence) => ({
  explanation: `资料原文：「${oneLine(sentence.text)}」${NOTE}`,
  ...evidenceOf(sentence),
});

/** With fewer wrong options the right one is as good as told. */
const FEWEST_WRONG = 2;

function choice(sentence: Sentence, question: string, right: string, wrong: readonly string[]): Draft | null {
  if (wrong.length < FEWEST_WRONG) return null;
  const options = optionsOf(shuffled([right, ...wrong], random));
  const correct = options.filter(({ text }) => text === right).map(({ key }) => key);
  return { type: 'single', question, options, correct, ...explained(sentence) };
}

// ── Wrong options ────────────────────────────────────────────────────────────────────────────────────────────────────

const KINDS = [
  /剂|药|素|[酮酯胺嗪松钠定平汀]$|普利|洛尔|沙坦|[A-Z]{2,}/u,
  /[病症炎征瘤癌]$|衰竭|血压|休克|梗死|中毒|哮喘|水肿/u,
  /检查|图$|试验|测定|线$/u,
];
const kindOf = (term: string) => KINDS.findIndex((kind) => kind.test(term));

const overlap = (one: string, other: string) => one.includes(other) || other.includes(one);

/** The most alike of them, so that neither its length nor its kind gives the right one away. */
function likest(right: string, wrong: readonly string[]): string[] {
  const distance = (text: string) => (kindOf(text) === kindOf(right) ? 0 : 40) + Math.abs(text.length - right.length);
  return shuffled([...new Set(wrong)], random)
    .sort((a, b) => distance(a) - distance(b))
    .slice(0, 3);
}

const siblings = (fact: Fact, facts: readonly Fact[]) =>
  facts.filter(
    ({ group, subject, rest }) => group === fact.group && !overlap(subject, fact.subject) && !overlap(rest, fact.rest),
  );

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
  const near = siblings(fact, facts);
  const far = facts.filter(
    ({ place, subject }) =>
      place === undefined &&
      fact.place === undefined &&
      !overlap(subject, fact.subject) &&
      !fact.rest.includes(subject) &&
      subject.includes('的') === fact.subject.includes('的'),
  );
  const wrong = near.length >= FEWEST_WRONG ? near : far;
  const question = `根据${placed(fact)}，「____${fact.link}${hint}」，空格处是？`;
  const names = wrong.map(({ subject }) => subject);
  return choice(fact.sentence, question, fact.subject, likest(fact.subject, names));
}

/** What the notes say of others instead. Nothing where the right words name the subject. */
function otherRests(fact: Fact, facts: readonly Fact[]): string[] {
  if (withoutHint(fact) !== fact.rest) return [];
  const rests = siblings(fact, facts).map(({ rest }) => rest);
  return likest(fact.rest, rests);
}

function askRest(fact: Fact, facts: readonly Fact[]): Draft | null {
  const wrong = otherRests(fact, facts);
  return choice(
    fact.sentence,
    `根据${placed(fact)}，「${fact.subject}${fact.link}____」，空格处是？`,
    fact.rest,
    wrong,
  );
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
    rest.includes('、') && !/[，（(]/u.test(rest) ? rest.split(/、|以及|(?<=[^、]{2})和(?=[^、]{2,}$)/u) : [];
  return items.every(({ length }) => length >= 2 && length <= 16) ? items : [];
};

function askStranger(fact: Fact, facts: readonly Fact[]): Draft | null {
  const items = itemsIn(fact);
  if (items.length < 3) return null;
  const others = siblings(fact, facts)
    .flatMap(itemsIn)
    .filter((item) => !items.some((own) => overlap(own, item)));
  const [stranger] = likest(items[0], others);
  if (!stranger) return null;
  const listed = shuffled(items, random).slice(0, 3);
  const question = `根据${placed(fact)}，「${fact.subject}${fact.link}」后面不该出现哪一项？`;
  return choice(fact.sentence, question, stranger, listed);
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
    const said = `${sentence.text.slice(0, index)}____${sentence.text.slice(index + value.length)}`;
    const isShare = /^\s?[%％]/u.test(sentence.text.slice(index + value.length));
    const wrong = near(value).filter((other) => !sentence.text.includes(other) && !(isShare && Number(other) > 100));
    return choice(sentence, `根据资料填空：${said}`, value, shuffled(wrong, random).slice(0, 3));
  });

// ── The pack ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** What may be asked of each point of the notes, one thing after the other. */
function makersFor(text: string, facts: readonly Fact[]): Maker[][] {
  const ways = [askRest, trueOrFalse, askSubject, askStranger];
  const aboutFacts = facts.map((fact, at) => ways.map((_, turn) => () => ways[(at + turn) % ways.length](fact, facts)));
  const aboutNumbers = sentencesOf(text)
    .filter(({ text: said }) => !/[\t|｜]|^(?:患者|病人|男|女)[^，]{0,3}，/u.test(said))
    .map(askNumbers);
  return [...aboutFacts, ...aboutNumbers].filter((makers) => makers.length > 0);
}

/** Every point has its turn before one is asked about again. */
function questionsOf(makers: readonly Maker[][], count: number, asked: ReadonlySet<string>): Draft[] {
  const drafts = new Map<string, Draft>();
  for (let turn = 0; makers.some(({ length }) => length > turn); turn++) {
    for (const ways of shuffled(makers, random)) {
      if (drafts.size >= count) return [...drafts.values()];
      const draft = ways[turn]?.();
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
  const questions = questionsOf(makersFor(text, facts), count, asked);
  const sentences = sentencesOf(text);
  const plain = sentences.map((sentence) => ({
    title: oneLine(sentence.text, 14),
    content: sentence.text,
    sentence,
  }));
  const told = points.length > 0 ? points : plain;
  const cards = [...new Map(told.map((point) => [point.title, point])).values()].slice(0, mostCards);
  const labels = facts.length > 0 ? facts.map(({ subject }) => subject) : cards.map(({ title }) => title);
  const first = told.slice(0, 2).map(({ sentence }) => sentence.text);
  return {
    summary: {
      text: `原文要点：${oneLine(first.join(''), 160)}`,
      knowledgeLabels: [...new Set(labels)].slice(0, 6),
    },
    cards: cards.map(({ title, content, sentence }, at) => ({
      id: `card-${at + 1}`,
      title,
      content,
      evidenceText: sentence.text,
    })),
    questions: questions.map((question, at) => ({ id: `q-${at + 1}`, ...question })),
  };
}
