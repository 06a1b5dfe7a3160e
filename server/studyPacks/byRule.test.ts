/*
 * Checks how Chinese medical notes are read into facts and made into questions without a model.
 * Facts are compared exactly, but options are shuffled and true-or-false statements drawn at
 * random, so the question tests mostly check rules that must hold for whatever comes out.
 */
import { expect, it } from 'vitest';
import { packByRule } from './byRule';
import { readNotes } from './facts';

/** As a student writes them down: headings, lists, tables, numbers and abbreviations. */
const NOTES = `内科复习笔记

一、心力衰竭（HF）
基本病因：原发性心肌损害；心脏负荷过重。
按LVEF分类：
- HFrEF：LVEF≤40%
- HFmrEF：LVEF 41%~49%
- HFpEF：LVEF≥50%

NYHA心功能分级
分级\t表现
Ⅰ级\t日常活动不引起乏力、心悸
Ⅱ级\t一般活动下可出现症状
Ⅲ级\t低于一般活动即引起症状

1. 治疗
(1) ACEI的主要副作用包括低血压、高血钾、干咳和血管性水肿。
(2) ACEI禁用于双侧肾动脉狭窄、无尿性肾衰竭、妊娠期妇女。
(3) β受体拮抗剂禁用于支气管哮喘、严重心动过缓、二度及以上房室传导阻滞。
(4) 螺内酯的不良反应为高血钾和男性乳房发育。
洋地黄中毒最常见的心律失常是室性期前收缩。
* 它是考试常考的内容，老师强调了三遍。
硝普钠开始以10μg/min静滴，2023年指南没有改动。

高血压急症
【基本病因】血压突然升高。
颈静脉征是右心衰竭的主要体征，肝颈静脉反流征阳性更具特征性。`;

it('reads what notes say, with every not and under its heading', () => {
  // A fact without a place shows as "-", which keeps it apart from one under a heading.
  const said = readNotes(NOTES).facts.map(({ subject, link, rest, place = '-' }) =>
    [place, subject, link, rest].join(' '),
  );
  expect(said).toEqual([
    '- 心力衰竭 的基本病因： 原发性心肌损害；心脏负荷过重',
    '按LVEF分类 HFrEF ： LVEF≤40%',
    '按LVEF分类 HFmrEF ： LVEF 41%~49%',
    '按LVEF分类 HFpEF ： LVEF≥50%',
    'NYHA心功能分级 Ⅰ级 的表现： 日常活动不引起乏力、心悸',
    'NYHA心功能分级 Ⅱ级 的表现： 一般活动下可出现症状',
    'NYHA心功能分级 Ⅲ级 的表现： 低于一般活动即引起症状',
    '- ACEI 的主要副作用包括 低血压、高血钾、干咳和血管性水肿',
    '- ACEI 禁用于 双侧肾动脉狭窄、无尿性肾衰竭、妊娠期妇女',
    '- β受体拮抗剂 禁用于 支气管哮喘、严重心动过缓、二度及以上房室传导阻滞',
    '- 螺内酯 的不良反应为 高血钾和男性乳房发育',
    '- 洋地黄中毒最常见的心律失常 是 室性期前收缩',
    '- 高血压急症 的基本病因： 血压突然升高',
    '- 颈静脉征 是 右心衰竭的主要体征，肝颈静脉反流征阳性更具特征性',
  ]);
});

it('asks nothing that has two right answers or tells its own', () => {
  // 500 is more than these notes can yield, so no way of asking is cut short and the wordings
  // expected below do not depend on chance.
  const { questions, cards } = packByRule(NOTES, 500);
  for (const { type, question, options, correct, evidenceText, evidenceStart } of questions) {
    const right = options.filter(({ key }) => correct.includes(key)).map(({ text }) => text);
    expect(right.length > 1, question).toBe(type === 'multiple');
    expect(new Set(options.map(({ text }) => text)).size, question).toBe(options.length);
    if (type === 'single') expect(question).not.toContain(right[0]);
    // The evidence must be an exact slice of the notes at its stated start, not a tidied copy.
    expect(NOTES.slice(evidenceStart, evidenceStart + evidenceText.length)).toBe(evidenceText);
  }
  const asked = questions.map(({ question }) => question);
  // The second clause of the sentence is cut because it contains 颈静脉, three characters of the
  // answer 颈静脉征.
  expect(asked).toContain('根据资料，「____是右心衰竭的主要体征」，空格处是？');
  expect(asked).toContain('根据资料，「ACEI禁用于」后面不该出现哪一项？');
  // The year stays as it is, since 1900 to 2099 before 年 is no measure. For 10 the candidates are
  // 5, 20 and 30; 20 falls out because 2023 contains it, and the two left are just enough.
  expect(asked).toContain('根据资料填空：硝普钠开始以____μg/min静滴，2023年指南没有改动。');
  expect(cards.find(({ title }) => title === 'NYHA心功能分级：Ⅱ级')?.content).toBe('表现：一般活动下可出现症状');
});

it('is done soon with a long text that says nothing', () => {
  // Nothing is expected beyond each call returning in time without an error. Every line length
  // divides 60,000, so repeat gets a whole number.
  for (const line of ['甲乙：丙丁\n', '-|-\n', '。', '\n']) packByRule(`甲${line.repeat(60_000 / line.length)}乙`, 20);
});

it('finds who is spoken of, where words run into each other', () => {
  const told = (text: string) => readNotes(text).facts.map(({ subject, link }) => [subject, link]);
  // 常见于 must not be taken as the link, or the subject would lose its last character.
  expect(told('心律失常见于多数急性心梗患者。')).toEqual([['心律失常', '见于']]);
  // Reading only 用于 here would turn a contraindication into a use.
  expect(told('硝酸甘油禁用于右心室梗死。')).toEqual([['硝酸甘油', '禁用于']]);
  expect(told('白细胞增多见于细菌感染。')).toEqual([['白细胞增多', '见于']]);
  expect(told('• 普萘洛尔：非选择性β受体阻断药，哮喘禁用')).toEqual([['普萘洛尔', '：']]);
  // Nobody, something said before, and nothing that tells one from the other.
  expect(told('饱餐特别是进食大量脂肪后；其特点是周期性发作。消化性溃疡是一种全球性常见病。')).toEqual([]);
});

const ULCERS = `第三章 消化性溃疡
消化性溃疡是指胃肠道黏膜被自身消化而形成的溃疡。十二指肠溃疡表现为空腹痛或夜间痛，进食后缓解。胃溃疡表现为餐后痛。
幽门梗阻表现为呕吐宿食。穿孔表现为突发的剧烈腹痛。胃镜检查是诊断的首选方法。钡剂造影是不能做胃镜时的选择。
呼气试验是根除治疗后复查的首选方法。质子泵抑制剂用于抑制胃酸分泌。枸橼酸铋钾用于保护胃黏膜。阿莫西林用于根除幽门螺杆菌。
铋剂四联疗法的疗程为10～14天。胃溃疡的疗程为6～8周，停药4周后复查。十二指肠溃疡的疗程为4周左右。出血后7天内再出血的风险最高。停药28天后做呼气试验。`;

it('asks only what has one right answer, among things of the same kind', () => {
  const { questions } = packByRule(ULCERS, 20);
  expect(questions.length).toBeGreaterThan(12);
  // One pattern for each kind of thing: diseases, examinations, drugs and durations in days.
  const kinds = [/溃疡|梗阻|穿孔/u, /检查|造影|试验/u, /抑制剂|铋钾|西林/u, /^[\d～]+天$/u];
  for (const { type, question, options, correct } of questions) {
    // The text has no 、 and therefore no item lists, so no question here can have several answers.
    expect(correct, question).toHaveLength(1);
    const texts = options.map(({ text }) => text);
    expect(new Set(texts).size, question).toBe(texts.length);
    if (type === 'true_false') continue;
    expect(
      texts.filter((text) => question.includes(text)),
      question,
    ).toEqual([]);
    if (!question.includes('「____')) continue;
    // Options that mix a disease with an examination would match two kinds and fail.
    const named = kinds.filter((kind) => texts.some((text) => kind.test(text)));
    expect(named, `${question} ${texts}`).toHaveLength(1);
  }
});

it('asks for all items of a list, between those of another', () => {
  const { questions } = packByRule('左心衰竭表现为呼吸困难、咳粉红色泡沫痰。右心衰竭表现为下肢水肿、颈静脉怒张。', 20);
  // Options come shuffled, so the right ones are sorted before comparing. Each list has two items,
  // exactly the fewest wrong options the other question needs.
  const right = questions
    .filter(({ type }) => type === 'multiple')
    .map(({ options, correct }) => options.flatMap(({ key, text }) => (correct.includes(key) ? [text] : [])).sort());
  expect(right.sort()).toEqual([
    ['下肢水肿', '颈静脉怒张'],
    ['呼吸困难', '咳粉红色泡沫痰'],
  ]);
});

it('covers a long text from end to end, and asks nothing twice', () => {
  const first = packByRule(ULCERS, 5);
  const last = first.questions.at(-1);
  // Points are taken in strides over the whole text, so even five questions must reach its second
  // half.
  expect(last?.evidenceStart).toBeGreaterThan(ULCERS.length / 2);
  const asked = new Set(first.questions.map(({ question }) => question));
  const next = packByRule(ULCERS, 20, { asked }).questions;
  expect(next.filter(({ question }) => asked.has(question))).toEqual([]);
});
