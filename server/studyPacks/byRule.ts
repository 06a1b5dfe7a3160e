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

/** "心衰是一组临床综合征。" says something of something. */
type Fact = { subject: string; link: string; rest: string; sentence: Sentence };

const FACT =
  /^([^，,：:、。（）()]{2,18}?)(是指|是|指的是|称为|又称|包括|分为|表现为|常见于|多见于|用于|适用于|可引起|可导致|导致|引起|提示|由)([^。！？!?；;]{4,120})[。！？!?；;]?$/u;
/** Words that only point at what was said before. */
const POINTING = /^(?:这|那|其|它|该|此|以下|上述|如果|因为|所以|但|而|也|并|不)/u;
const NOTE = '这道题按资料原句整理，没有经过模型改写。';

const factsIn = (sentences: readonly Sentence[]): Fact[] =>
  sentences.flatMap((sentence) => {
    const [, subject = '', link = '', rest = ''] = FACT.exec(sentence.text) ?? [];
    return subject && !POINTING.test(subject) ? [{ subject: subject.trim(), link, rest: rest.trim(), sentence }] : [];
  });

/** Others that could stand in the same place, and say something else. */
const others = (facts: readonly Fact[], fact: Fact, part: 'subject' | 'rest') =>
  [...new Set(shuffled(facts, random).map((other) => other[part]))]
    .filter((text) => !fact[part].includes(text) && !text.includes(fact[part]) && !fact.sentence.text.includes(text))
    .slice(0, 3);

type Draft = Omit<WrittenQuestion, 'id'>;

function choice(fact: Fact, question: string, right: string, wrong: readonly string[]): Draft[] {
  if (wrong.length < 2) return [];
  const options = optionsOf(shuffled([right, ...wrong], random));
  const correct = options.filter(({ text }) => text === right).map(({ key }) => key);
  const explanation = `资料原文：「${fact.sentence.text}」${NOTE}`;
  return [{ type: 'single', question, options, correct, explanation, ...evidenceOf(fact.sentence) }];
}

function trueOrFalse(fact: Fact, facts: readonly Fact[]): Draft[] {
  const [swapped] = others(facts, fact, 'rest');
  const isTrue = !swapped || random() < 0.5;
  const said = `${fact.subject}${fact.link}${isTrue ? fact.rest : swapped}`;
  return [
    {
      type: 'true_false',
      question: `根据资料判断：${said}。`,
      options: optionsOf(['正确', '错误']),
      correct: [isTrue ? 'A' : 'B'],
      explanation: `资料原文：「${fact.sentence.text}」${NOTE}`,
      ...evidenceOf(fact.sentence),
    },
  ];
}

/** Questions and cards made of the text's own sentences, for when there is no model to write them. */
export function packByRule(text: string, count: number, asked: ReadonlySet<string> = new Set()): PackContent {
  const sentences = sentencesOf(text);
  const facts = factsIn(sentences);
  const rounds: ((fact: Fact) => Draft[])[] = [
    (fact) =>
      choice(
        fact,
        `根据资料，「____${fact.link}${fact.rest}」，空格处是？`,
        fact.subject,
        others(facts, fact, 'subject'),
      ),
    (fact) => trueOrFalse(fact, facts),
    (fact) =>
      choice(fact, `资料里怎么说「${fact.subject}」？`, `${fact.link}${fact.rest}`, others(facts, fact, 'rest')),
  ];
  const questions = rounds
    .flatMap((round) => facts.flatMap(round))
    .filter(({ question }) => !asked.has(question))
    .slice(0, count);
  const told = facts.length > 0 ? facts.map(({ subject, sentence }) => ({ subject, sentence })) : [];
  const plain = sentences.map((sentence) => ({ subject: oneLine(sentence.text, 14), sentence }));
  const points = [
    ...new Map([...told, ...(told.length > 0 ? [] : plain)].map((point) => [point.subject, point])).values(),
  ];
  return {
    summary: {
      text: `原文要点：${oneLine(
        sentences
          .slice(0, 2)
          .map(({ text: said }) => said)
          .join(''),
        160,
      )}`,
      knowledgeLabels: points.slice(0, 6).map(({ subject }) => subject),
    },
    cards: points.slice(0, MOST_CARDS).map(({ subject, sentence }, at) => ({
      id: `card-${at + 1}`,
      title: subject,
      content: sentence.text,
      evidenceText: sentence.text,
    })),
    questions: questions.map((question, at) => ({ id: `q-${at + 1}`, ...question })),
  };
}
