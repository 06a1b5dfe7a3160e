import { expect, it } from 'vitest';
import { packByRule } from './byRule';
import { sentencesOf } from './content';
import { factsIn } from './facts';

it('finds who is spoken of, where words run into each other', () => {
  const told = (text: string) => factsIn(sentencesOf(text)).map(({ subject, verb }) => [subject, verb]);
  expect(told('心律失常见于多数急性心梗患者。')).toEqual([['心律失常', '见于']]);
  expect(told('硝酸甘油禁用于右心室梗死。')).toEqual([['硝酸甘油', '禁用于']]);
  expect(told('白细胞增多见于细菌感染。')).toEqual([['白细胞增多', '见于']]);
  expect(told('• 普萘洛尔：非选择性β受体阻断药，哮喘禁用')).toEqual([['普萘洛尔', '：']]);
  // Nobody, something said before, and nothing that tells one from the other.
  expect(told('饱餐特别是进食大量脂肪后；其特点是周期性发作。消化性溃疡是一种全球性常见病。')).toEqual([]);
});

const NOTES = `第三章 消化性溃疡
消化性溃疡是指胃肠道黏膜被自身消化而形成的溃疡。十二指肠溃疡表现为空腹痛或夜间痛，进食后缓解。胃溃疡表现为餐后痛。
幽门梗阻表现为呕吐宿食。穿孔表现为突发的剧烈腹痛。胃镜检查是诊断的首选方法。钡剂造影是不能做胃镜时的选择。
呼气试验是根除治疗后复查的首选方法。质子泵抑制剂用于抑制胃酸分泌。枸橼酸铋钾用于保护胃黏膜。阿莫西林用于根除幽门螺杆菌。
铋剂四联疗法的疗程为10～14天。胃溃疡的疗程为6～8周，停药4周后复查。十二指肠溃疡的疗程为4周左右。出血后7天内再出血的风险最高。停药28天后做呼气试验。`;

it('asks only what has one right answer, among things of the same kind', () => {
  const { questions } = packByRule(NOTES, 20);
  expect(questions.length).toBeGreaterThan(12);
  const kinds = [/溃疡|梗阻|穿孔/u, /检查|造影|试验/u, /抑制剂|铋钾|西林/u, /^[\d～]+天$/u];
  for (const { type, question, options, correct } of questions) {
    expect(correct, question).toHaveLength(1);
    const texts = options.map(({ text }) => text);
    expect(new Set(texts).size, question).toBe(texts.length);
    if (type === 'true_false') continue;
    expect(
      texts.filter((text) => question.includes(text)),
      question,
    ).toEqual([]);
    if (!question.includes('「____')) continue;
    const named = kinds.filter((kind) => texts.some((text) => kind.test(text)));
    expect(named, `${question} ${texts}`).toHaveLength(1);
  }
});

it('asks for all items of a list, between those of another', () => {
  const { questions } = packByRule('左心衰竭表现为呼吸困难、咳粉红色泡沫痰。右心衰竭表现为下肢水肿、颈静脉怒张。', 20);
  const right = questions
    .filter(({ type }) => type === 'multiple')
    .map(({ options, correct }) => options.flatMap(({ key, text }) => (correct.includes(key) ? [text] : [])).sort());
  expect(right.sort()).toEqual([
    ['下肢水肿', '颈静脉怒张'],
    ['呼吸困难', '咳粉红色泡沫痰'],
  ]);
});

it('covers a long text from end to end, and asks nothing twice', () => {
  const first = packByRule(NOTES, 5);
  const last = first.questions.at(-1);
  expect(last?.evidenceStart).toBeGreaterThan(NOTES.length / 2);
  const asked = new Set(first.questions.map(({ question }) => question));
  const next = packByRule(NOTES, 20, asked).questions;
  expect(next.filter(({ question }) => asked.has(question))).toEqual([]);
});
