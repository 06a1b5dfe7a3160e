/*
 * Checks how the phone's voices are titled, numbered, filtered and cut to a list, and when a
 * stored voice is given up. The voices are plain records, so no phone is asked.
 */
import { expect, it } from 'vitest';
import { describeSystemVoiceOptions, planStoredVoiceRepair, systemVoiceTitle } from './systemVoices';

const voice = (name: string, language: string, networkRequired = false) => ({
  name,
  language,
  networkRequired,
  displayName: name,
});

it('names voices by language and region, and numbers those of one name', () => {
  const voices = [
    voice('a', 'zh-CN'),
    voice('cloud', 'zh-CN', true),
    voice(' b ', 'cmn-Hans-CN'),
    voice('a', 'zh-CN'),
    voice('c', 'en_GB'),
    voice('d', 'ja-JP'),
  ];
  // Only the Japanese voice counts as filtered out. The network voice and the second 'a' are
  // passed over without being counted, and ' b ' is listed under its trimmed name.
  expect(describeSystemVoiceOptions(voices, 'auto')).toEqual({
    options: [
      { name: 'a', title: '中文（普通话）', subtitle: '声音 1' },
      { name: 'b', title: '中文（普通话）', subtitle: '声音 2' },
      { name: 'c', title: '英语（英国）' },
    ],
    filteredOutCount: 1,
    truncatedCount: 0,
  });
  expect(describeSystemVoiceOptions(voices, 'zh-CN').filteredOutCount).toBe(2);
  // The British voice is listed for 'en-US' too, because the setting picks a language and not a
  // region.
  expect(describeSystemVoiceOptions(voices, 'en-US').options).toHaveLength(1);
  const many = Array.from({ length: 20 }, (_, at) => voice(`${at}`, 'zh'));
  expect(describeSystemVoiceOptions(many, 'auto')).toMatchObject({ options: { length: 12 }, truncatedCount: 8 });
  // 'Hant' is passed over on the way to 'TW', and 001 is a region without a name here, so its
  // title stays plain.
  expect(['yue-HK', 'zh-Hant-TW', 'zh', 'en-001', 'en'].map(systemVoiceTitle)).toEqual([
    '中文（粤语）',
    '中文（台湾）',
    '中文',
    '英语',
    '英语',
  ]);
});

it('gives up a stored voice only when it speaks another language', () => {
  const voices = [voice('Amélie', 'fr-FR'), voice('a', 'yue')];
  // 'gone' is not among the voices and null names none, so neither is reset. Cantonese counts as
  // Chinese.
  expect(['Amélie', 'a', 'gone', null].map((stored) => planStoredVoiceRepair(voices, stored))).toEqual([
    'reset',
    'keep',
    'keep',
    'keep',
  ]);
});
