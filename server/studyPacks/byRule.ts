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
import { type Fact, factsIn, pointsBack } from './facts';

type Draft = Omit<WrittenQuestion, 'id'>;

const MOST_WRONG = 3;
const NOTE = '这道题按资料原句整理，没有经过模型改写。';

/** A whole book has too many sentences to ask about each, and to compare it with all others. */
const MOST_TRIED = 500;
const NEAR = 150;
const around = <T>(list: readonly T[], at: number) => list.slice(Math.max(0, at - NEAR), at + NEAR);
/** So many of a list, from its beginning to its end. */
const spread = <T>(list: readonly T[], count: number) =>
  list.length <= count
    ? [...list]
    : Array.from({ length: count }, (_, at) => list[Math.floor((at * list.length) / count)]);

const pairsOf = (text: string) => Array.from({ length: text.length - 1 }, (_, at) => text.slice(at, at + 2));
const overlap = (a: string, b: string) => a.includes(b) || b.includes(a);
/** What is said first; what follows the comma often speaks of something else. */
const pointOf = ({ rest }: Fact) => rest.split(/[，,]/u)[0];
const hasPoint = ({ rest }: Fact) => !/^[在当经随]/u.test(rest);

const isDenied = ({ verb }: Fact) => /[不禁]/u.test(verb);

const LISTS = ['shows', 'causes', 'holds'];
/** The items of a list; of anything else, all that is said. */
function itemsOf(fact: Fact): string[] {
  const point = pointOf(fact);
  const items = point.replace(/等$/u, '').split('、');
  return LISTS.includes(fact.says) && items.every((item) => /^.{1,14}[^性的或]$/u.test(item)) ? items : [point];
}

const explained = (sentence: Sentence) => ({
  explanation: `资料原文：「${sentence.text}」${NOTE}`,
  ...evidenceOf(sentence),
});

function choice(sentence: Sentence, stem: string, right: readonly string[], others: readonly string[]): Draft[] {
  const wrong = shuffled([...new Set(others)], random).slice(0, MOST_WRONG);
  if (wrong.length < 2) return [];
  const options = optionsOf(shuffled([...right, ...wrong], random));
  const correct = options.filter(({ text }) => right.includes(text)).map(({ key }) => key);
  const several = right.length > 1;
  const question = `根据资料，「${stem}」，空格处${several ? '有哪几项' : '是'}？`;
  return [{ type: several ? 'multiple' : 'single', question, options, correct, ...explained(sentence) }];
}

/**
 * Facts that can lend a wrong answer: about something of the same sort, so that nothing gives it away, and not true of
 * this one too. Who is named alike may be the same in wider words, unless the text tells the same sort of thing of both.
 */
function rivalsOf(fact: Fact, facts: readonly Fact[]): Fact[] {
  const rivals = facts.filter(
    (other) =>
      other.kind === fact.kind &&
      !overlap(other.subject, fact.subject) &&
      !overlap(other.rest, fact.rest) &&
      (other.says === fact.says || (fact.kind !== '' && other.subject.slice(-2) !== fact.subject.slice(-2))),
  );
  // Of what no ending is known, those that end alike are the most alike.
  const alike = rivals.filter(({ kind, subject }) => !kind && subject.at(-1) === fact.subject.at(-1));
  return alike.length >= 2 ? alike : rivals;
}

function whoIsMeant(fact: Fact, rivals: readonly Fact[]): Draft[] {
  const told = pairsOf(fact.subject).filter((pair) => fact.rest.includes(pair));
  const names = rivals
    .map(({ subject }) => subject)
    .filter((name) => !fact.sentence.text.includes(name) && told.every((pair) => name.includes(pair)));
  return choice(fact.sentence, `____${fact.verb}${fact.rest}`, [fact.subject], names);
}

function whatIsSaid(fact: Fact, parallel: readonly Fact[]): Draft[] {
  const [first, ...more] = itemsOf(fact);
  const others = parallel.flatMap(itemsOf);
  const ask = (...right: string[]) => choice(fact.sentence, `${fact.subject}${fact.verb}____`, right, others);
  return [...ask(first), ...(more.length > 0 ? ask(first, ...more.slice(0, 3)) : [])];
}

/** Only where the text itself says otherwise, so that "wrong" is wrong. The same fact always gives the same question. */
function trueOrFalse(fact: Fact, parallel: readonly Fact[]): Draft[] {
  const at = fact.sentence.text.length;
  const other = parallel[at % parallel.length];
  if (!other) return [];
  const isTrue = at % 2 === 0;
  return [
    {
      type: 'true_false',
      question: `根据资料判断：${fact.subject}${fact.verb}${pointOf(isTrue ? fact : other)}。`,
      options: optionsOf(['正确', '错误']),
      correct: [isTrue ? 'A' : 'B'],
      ...explained(fact.sentence),
    },
  ];
}

const AMOUNT =
  /\d+(?:\.\d+)?%?(?:[～~–—-]\d+(?:\.\d+)?)?(%|℃|个月|小时|分钟|mmHg|mmol\/L|mg|ml|cm|mm|次\/分|[天日周年岁倍])/gu;
const numbersIn = (text: string): string[] => text.match(/\d+(?:\.\d+)?/gu) ?? [];

/** A figure of the text, among others of the same unit. */
function howMuch(sentence: Sentence, sentences: readonly Sentence[]): Draft[] {
  const [first] = sentence.text.matchAll(AMOUNT);
  if (!first || pointsBack(sentence.text)) return [];
  const shown = numbersIn(sentence.text);
  const others = sentences
    .flatMap(({ text }) => [...text.matchAll(AMOUNT)])
    .filter(([amount, unit]) => unit === first[1] && !numbersIn(amount).some((number) => shown.includes(number)))
    .map(([amount]) => amount);
  const stem = sentence.text.replace(first[0], '____').replace(/[。；;]$/u, '');
  return choice(sentence, stem, [first[0]], others);
}

function draftsOfFact(fact: Fact, facts: readonly Fact[], sentences: readonly Sentence[]): Draft[] {
  const rivals = rivalsOf(fact, facts);
  const told = sentences.filter(({ text }) => text.includes(fact.subject));
  const isToldOfBoth = (item: string) => told.some(({ text }) => text.includes(item));
  const parallel = rivals
    .filter((other) => other.says === fact.says && isDenied(other) === isDenied(fact) && hasPoint(other))
    .filter((other) => !itemsOf(other).some(isToldOfBoth));
  return [
    ...whoIsMeant(fact, rivals),
    ...(hasPoint(fact) ? [...whatIsSaid(fact, parallel), ...trueOrFalse(fact, parallel)] : []),
  ];
}

/** All that can be asked about one sentence. Each begins with another way to ask. */
function draftsOf(at: number, sentences: readonly Sentence[], facts: readonly Fact[]): Draft[] {
  const near = around(sentences, at);
  const place = facts.findIndex(({ sentence }) => sentence === sentences[at]);
  const drafts = [
    ...(place < 0 ? [] : draftsOfFact(facts[place], around(facts, place), near)),
    ...howMuch(sentences[at], near),
  ];
  return drafts.map((_, turn) => drafts[(at + turn) % drafts.length]);
}

/** Questions and cards made of the text's own sentences, for when there is no model to write them. */
export function packByRule(text: string, count: number, asked: ReadonlySet<string> = new Set()): PackContent {
  const sentences = sentencesOf(text);
  const facts = factsIn(sentences);
  const drafts = spread([...sentences.keys()], MOST_TRIED).map((at) => draftsOf(at, sentences, facts));
  const questions: Draft[] = [];
  // No sentence is asked about twice before all have had their turn.
  for (let turn = 0; questions.length < count && drafts.some((own) => turn < own.length); turn++) {
    const fresh = drafts.flatMap((own) => own.slice(turn, turn + 1)).filter(({ question }) => !asked.has(question));
    questions.push(...spread(fresh, count - questions.length));
  }
  const cards = facts.length > 0 ? facts.map(cardOf) : sentences.map(plainCard);
  const points = cards.slice(0, 2).map(({ content }) => content.replace(/[。；;]$/u, ''));
  return {
    summary: {
      text: `原文要点：${oneLine(points.join('；'), 160)}`,
      knowledgeLabels: spread([...new Set(facts.map(({ subject }) => subject))], 6),
    },
    cards: spread(cards, MOST_CARDS).map((card, at) => ({ id: `card-${at + 1}`, ...card })),
    questions: questions.map((question, at) => ({ id: `q-${at + 1}`, ...question })),
  };
}

const plainCard = (sentence: Sentence) => ({
  title: oneLine(sentence.text, 14),
  content: sentence.text,
  evidenceText: sentence.text,
});
/** The front asks for what the back says. */
const cardOf = ({ subject, verb, says, sentence }: Fact) => ({
  ...plainCard(sentence),
  title: says === 'note' ? subject : `${subject}${verb}…`,
});
