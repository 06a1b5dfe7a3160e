import { expect, it } from 'vitest';
import { extractSpeechSegments } from './studyText';

/** What stands in a study text, and what is heard of it. */
const heard: [written: string, ...heard: string[]][] = [
  // Signs of medicine change a dose when they go missing.
  ['对乙酰氨基酚 5~10 mg/kg，血钾 3.5~5.5 mmol/L', '对乙酰氨基酚 5~10 mg/kg，血钾 3.5~5.5 mmol/L'],
  ['BNP>100 pg/mL 且 LVEF<40%，心率 >100 次/分', 'BNP>100 pg/mL 且 LVEF<40%，心率 >100 次/分'],
  ['血压<90 且心率>100', '血压<90 且心率>100'],
  ['a<b 且 c>d，pH<p 时 K+>5.5', 'a<b 且 c>d，pH<p 时 K+>5.5'],
  ['收缩压\n>=140 mmHg', '收缩压 >=140 mmHg'],
  ['体温 38.5 ℃，HBsAg(+)，−2 至 +2', '体温 38.5 ℃，HBsAg(+)，−2 至 +2'],
  // Formulas.
  ['BMI=体重(kg)/身高(m)^2，2*3*4=24', 'BMI=体重(kg)/身高(m)^2，2*3*4=24'],
  ['CrCl=(140-年龄)*体重*(0.85)/(72*Scr)', 'CrCl=(140-年龄)*体重*(0.85)/(72*Scr)'],
  ['*P<0.05，**P<0.01；IL_6 与 TNF_a', '*P<0.05，**P<0.01；IL_6 与 TNF_a'],
  ['H<sub>2</sub>O<br/>第二行', 'H 2 O 第二行'],
  // Emphasis, links and code.
  ['**注意. 剂量**加倍，~~旧~~ __新__ *很* _重要_', '注意.', '剂量加倍，旧 新 很 重要'],
  ['***三联***：见[指南. 第 2 版](https://a.b/c)![图](x.png)`code`', '三联：见指南.', '第 2 版'],
  ['<a href="https://a.b">说明</a><!-- 草稿 --> <https://a.b>', '说明'],
  // Lists and headings lose their marks, also before they are parted into sentences.
  ['1. 发热\n2) 咳嗽\n   - 干咳\n      * 夜间', '发热 咳嗽 干咳 夜间'],
  ['## 诊断\n\n> 1. 病史\n> 2. 体征', '诊断', '病史 体征'],
  // Tables, rules and diagrams are for the eyes.
  ['前\n| 指标 | 值 |\n|:--|--:|\n| 钾 | 4 |\n后', '前', '后'],
  ['前\n---\n中\n***\n```mermaid\ngraph TD\n\nA-->B\n```\n~~~\nx\n~~~\n后', '前', '中', '后'],
  // Sentences part where a blank follows.
  ['第一句。第二句！', '第一句。第二句！'],
  ['One dose. Two doses? 好。 完', 'One dose.', 'Two doses?', '好。', '完'],
  [' \n\t\n '],
];

it.each(heard)('%j', (written, ...pieces) => {
  expect(extractSpeechSegments(written)).toEqual(pieces);
});

it('cuts what has no end into pieces and reads no more than a book holds', () => {
  expect(extractSpeechSegments('字'.repeat(2000)).map(({ length }) => length)).toEqual([900, 900, 200]);
  expect(extractSpeechSegments('一句。 '.repeat(600))).toHaveLength(500);
});
