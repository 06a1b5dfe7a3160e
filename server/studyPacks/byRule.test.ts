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

二、高血压急症
基本病因：血压突然升高。
颈静脉征是右心衰竭的主要体征，肝颈静脉反流征阳性更具特征性。`;

it('reads what notes say, with every not and under its heading', () => {
  const said = readNotes(NOTES).facts.map(({ subject, link, rest, place = '-' }) =>
    [place, subject, link, rest].join(' '),
  );
  expect(said).toEqual([
    '- 心力衰竭 的基本病因是 原发性心肌损害；心脏负荷过重',
    '按LVEF分类 HFrEF ： LVEF≤40%',
    '按LVEF分类 HFmrEF ： LVEF 41%~49%',
    '按LVEF分类 HFpEF ： LVEF≥50%',
    'NYHA心功能分级 Ⅰ级 的表现是 日常活动不引起乏力、心悸',
    'NYHA心功能分级 Ⅱ级 的表现是 一般活动下可出现症状',
    'NYHA心功能分级 Ⅲ级 的表现是 低于一般活动即引起症状',
    '- ACEI 的主要副作用包括 低血压、高血钾、干咳和血管性水肿',
    '- ACEI 禁用于 双侧肾动脉狭窄、无尿性肾衰竭、妊娠期妇女',
    '- β受体拮抗剂 禁用于 支气管哮喘、严重心动过缓、二度及以上房室传导阻滞',
    '- 螺内酯 的不良反应为 高血钾和男性乳房发育',
    '- 洋地黄中毒最常见的心律失常 是 室性期前收缩',
    '- 高血压急症 的基本病因是 血压突然升高',
    '- 颈静脉征 是 右心衰竭的主要体征，肝颈静脉反流征阳性更具特征性',
  ]);
});

it('asks nothing that has two right answers or tells its own', () => {
  const { questions, cards } = packByRule(NOTES, 500);
  for (const { type, question, options, correct, evidenceText, evidenceStart } of questions) {
    const right = options.filter(({ key }) => correct.includes(key)).map(({ text }) => text);
    expect(right, question).toHaveLength(1);
    expect(new Set(options.map(({ text }) => text)).size, question).toBe(options.length);
    if (type === 'single') expect(question).not.toContain(right[0]);
    expect(NOTES.slice(evidenceStart, evidenceStart + evidenceText.length)).toBe(evidenceText);
  }
  const asked = questions.map(({ question }) => question);
  expect(asked).toContain('根据资料，「____是右心衰竭的主要体征」，空格处是？');
  expect(asked).toContain('根据资料，「ACEI禁用于」后面不该出现哪一项？');
  expect(asked).toContain('根据资料填空：硝普钠开始以____μg/min静滴，2023年指南没有改动。');
  expect(cards.find(({ title }) => title === 'NYHA心功能分级：Ⅱ级')?.content).toBe('表现：一般活动下可出现症状');
});

it('is done soon with a long text that says nothing', () => {
  for (const line of ['甲乙：丙丁\n', '。', '\n']) packByRule(`甲${line.repeat(60_000 / line.length)}乙`, 20);
});
