/*
 * Checks that headings, lists, tables and callouts collapse into one line, and that seven marks in
 * a row are no heading and stay.
 */
import { expect, it } from 'vitest';
import { collectionPreview } from './reading';

it.each([
  ['## 利尿剂\n\n- 呋塞米\n- **螺内酯**\n\n---\n1、 先补钾', '利尿剂 • 呋塞米 • 螺内酯 1. 先补钾'],
  ['| 药物 | 作用 |\n|---|---|\n| A | B |', '药物 · 作用 A · B'],
  ['> [!TIP] 复习顺序\n> 先看图', '实用提示 复习顺序 先看图'],
  ['利尿剂 ## 1. 机制 ####### C# 与 #标签', '利尿剂 1. 机制 ####### C# 与 #标签'],
])('puts %j on one line', (text, line) => {
  expect(collectionPreview(text)).toBe(line);
});
