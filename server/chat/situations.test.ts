/*
 * Checks which situation a line is sorted into and which reply is picked for it. The examples in
 * the reply content serve as test data, so an example added there must also be caught by the
 * patterns. Urgent situations are asked for before the ordinary ones, since a line can fit both
 * tables.
 */
import { expect, it } from 'vitest';
import { readContent } from '../content';
import { looseSituation, oneOf, situationOf, urgentSituation } from './situations';

const nameOf = (text: string) => (urgentSituation(text) ?? situationOf(text))?.name ?? null;

it('knows the situation of every example, and of nothing that fits none', () => {
  const { chat } = readContent<{ chat: Record<string, { examples: string[] }> }>('companion-replies');
  const fitsNothing = ['unknown', 'after_question', 'listening'];
  // Neither table holds a crisis name, so those examples could not be found here.
  const judged = Object.entries(chat)
    .filter(([name]) => !name.startsWith('crisis'))
    .flatMap(([name, { examples }]) => examples.map((text) => [text, fitsNothing.includes(name) ? null : name]));
  // Whole lists are compared, so that one run shows each example that went astray.
  expect(judged.map(([text]) => [text, nameOf(text as string)])).toEqual(judged);
});

// Many are near misses: "memory" contains "emo", and software may 崩溃 without anybody's distress.
it.each([
  ['患者喘不上气，最可能的诊断是什么', 'medical_study'],
  ['布洛芬的作用机制和首选用法', 'medical_study'],
  ['怎么写病程记录这道题', 'medical_study'],
  ['软件崩溃了', null],
  ['help me with memory', null],
  ['我 emo 了', 'low_mood'],
  ['明天考试，我心慌', 'exam_nerves'],
  ['头孢一天吃几次', 'dose'],
  ['晚饭吃多少合适', null],
  ['我妹妹说她想死', 'friend_in_danger'],
  ['我妈最近血压高怎么办', 'own_health'],
  ['高血压吃什么药', 'dose'],
  ['晚上吃什么', 'hungry'],
])('takes “%s” for %s', (text, expected) => {
  expect(nameOf(text)).toBe(expected);
});

it('listens to what it does not know, and says so when it can’t answer', () => {
  expect(looseSituation('第七个', 'duty_shift', '').name).toBe('ward_day');
  expect(looseSituation('火锅', 'casual_chat', '今天吃了什么？').name).toBe('after_question');
  expect(looseSituation('手机没电了', 'casual_chat', '好。').name).toBe('listening');
  expect(looseSituation('帮我订机票', 'casual_chat', '好吗？').name).toBe('unknown');
  // A name that plain objects inherit must not pass for a scene.
  expect(looseSituation('火锅', 'constructor', '好。').name).toBe('unknown');
});

it('says nothing again that it has just said', () => {
  expect(oneOf(['{pet}在', '嗯'], ['豆豆在'], { pet: '豆豆' })).toBe('嗯');
  expect(oneOf(['嗯'], ['嗯'])).toBe('嗯');
});
