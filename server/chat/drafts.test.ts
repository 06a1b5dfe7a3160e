/*
 * Checks with a fixed clock which sentences become drafts, with which title and time, and which
 * get a question back or nothing. `drafted` flattens the result so that a row of the table can
 * state it in one line.
 */
import { expect, it } from 'vitest';
import { draftFrom } from './drafts';

/**
 * A Wednesday morning. Expectations such as 今晚, 下周五 or "today at nine is over" hang on this
 * moment.
 */
const now = Date.parse('2026-12-23T10:30:00+08:00');
/**
 * Takes day and time, so '24 15:00' is 15:00 on 24 December 2026. Rows that reach into January
 * spell out the full date.
 */
const at = (time: string) => Date.parse(`2026-12-${time.replace(' ', 'T')}:00+08:00`);

/**
 * Gives the type and then the other values in the order in which the draft was built, so
 * reordering a draft's properties breaks the table.
 */
function drafted(sentence: string) {
  const said = draftFrom(sentence, now);
  if (!said) return null;
  if (!said.draft) return 'a question back';
  const { type, ...draft } = said.draft.draft;
  return [type, ...Object.values(draft)];
}

it.each([
  ['明天下午三点提醒我交作业', ['create_reminder', '交作业', at('24 15:00'), 'none']],
  ['珀珀，帮我半小时后提醒一下喝水', ['create_reminder', '喝水', at('23 11:00'), 'none']],
  ['提醒我今晚八点半给妈妈打电话。', ['create_reminder', '给妈妈打电话', at('23 20:30'), 'none']],
  ['每天早上七点叫我起床', ['create_reminder', '起床', at('24 07:00'), 'daily']],
  ['明天六点半叫醒我', ['create_reminder', '起床', at('24 06:30'), 'none']],
  ['别忘了提醒我明天交作业', ['create_reminder', '交作业', at('24 09:00'), 'none']],
  ['可以今晚提醒我背单词吗', ['create_reminder', '背单词', at('23 20:00'), 'none']],
  ['过十分钟提醒我关火', ['create_reminder', '关火', at('23 10:40'), 'none']],
  ['记得后天带准考证', ['create_reminder', '带准考证', at('25 09:00'), 'none']],
  ['帮我定一个下午两点的闹钟', ['create_reminder', '闹钟', at('23 14:00'), 'none']],
  ['提醒我买橡皮', ['create_plan', '买橡皮']],
  ['把复习内科加到计划里', ['create_plan', '复习内科']],
  ['帮我记一下明天交作业', ['create_reminder', '交作业', at('24 09:00'), 'none']],
  ['把明天下午两点到四点的组会加到日程', ['create_schedule_event', '组会', at('24 14:00'), at('24 16:00'), 'none']],
  [
    '下周五下午两点到四点有个讲座，加到日程里',
    [
      'create_schedule_event',
      '讲座',
      Date.parse('2027-01-01T14:00:00+08:00'),
      Date.parse('2027-01-01T16:00:00+08:00'),
      'none',
    ],
  ],
  ['明天下午三点考试，帮我记一下', ['create_reminder', '考试', at('24 15:00'), 'none']],
  ['记住我复习时喜欢先看框架', ['save_memory', '我复习时喜欢先看框架']],
  ['明天三点提醒我', 'a question back'],
  ['今天上午九点提醒我交表', 'a question back'],
  ['怎么设置提醒', null],
  ['你会提醒我吗？', 'a question back'],
  ['每周一三五提醒我跑步', 'a question back'],
  ['老师叫我去办公室', null],
  ['谢谢你提醒我', null],
  ['别提醒我了', null],
  ['怎么记住脑神经', null],
  ['记住我的银行卡密码是 123456', null],
  ['明天下午三点有考试，好紧张', null],
])('makes of “%s”', (sentence, expected) => {
  expect(drafted(sentence)).toEqual(expected);
});

// A repeating time shows its rule and its first date, a single one just the date. At 10:30 on a
// Wednesday, 19:00 every Wednesday still begins today.
it.each([
  ['每周三晚上七点提醒我开组会', ['每周三 19:00', '今天 19:00']],
  ['每月1号提醒我交房租', ['每月1日 09:00', '1月1日 周五 09:00']],
  ['明天下午提醒我取快递', ['明天 15:00']],
])('says when “%s” will be', (sentence, times) => {
  expect(draftFrom(sentence, now)?.skill?.cards[0].items?.map(({ value }) => value)).toEqual(times);
});

it('shows a draft that the app lets the user confirm and cancel', () => {
  for (const sentence of ['明天提醒我交作业', '提醒我买橡皮', '明天三点的组会加到日程', '记住我喜欢先看框架']) {
    const said = draftFrom(sentence, now);
    const kinds = said?.skill?.actions.map(({ kind }) => kind);
    // The order counts as well, since the kinds are compared as a list.
    expect(kinds).toEqual(['confirm', 'cancel', 'navigate']);
  }
});
