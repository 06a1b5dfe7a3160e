/*
 * Checks the text about the way to the next level and the rows of the title ladder. One profile at
 * level 4 is the base, and cases override just the fields they are about.
 */
import { expect, test } from 'vitest';
import type { CareerProfile } from '@/contracts/career';
import { buildCareerLevelCard, CAREER_RANK_COLORS, careerRankRows } from './career';

const career: CareerProfile = {
  role: '医学生',
  specialty: '临床医学',
  exp: 130,
  level: 4,
  title: { title: '见习生', border: '#306c50' },
  nextTitle: { title: '实习生', levelRequired: 5 },
  levelProgress: { currentExp: 30, nextLevelExp: 52, progressPercent: 58 },
};

// The base lacks 52 − 30 = 22 experience; at 5 for an answer that is 4.4, rounded up to 5. With 60
// of 52 nothing is lacking, yet the text still asks for one answer.
test.each<[string, Partial<CareerProfile>, string]>([
  ['the next level brings the next title', {}, '再答对约 5 题就到 LV5，同时升为「实习生」。'],
  [
    'the next title is further up',
    { nextTitle: { title: '规培生', levelRequired: 9 } },
    '再答对约 5 题就到 LV5；到 LV9 升为「规培生」。',
  ],
  ['the ladder ends here', { nextTitle: null }, '再答对约 5 题就到 LV5；「见习生」已是最高职称。'],
  [
    'the level is due',
    { nextTitle: null, levelProgress: { currentExp: 60, nextLevelExp: 52, progressPercent: 100 } },
    '再答对约 1 题就到 LV5；「见习生」已是最高职称。',
  ],
  ['nothing is left', { level: 100 }, '已是满级 LV100。'],
])('the way up: %s', (_name, change, first) => {
  const { summary } = buildCareerLevelCard({ career: { ...career, ...change } });
  expect(summary.split('\n')[0]).toBe(first);
});

test('the ladder goes by level, says where one stands, and keeps titles without a level at its end', () => {
  const ranks = [
    { title: '待定' },
    { title: '实习生', levelRequired: 5 },
    { title: '新生', levelRequired: 0 },
    { title: ' ' },
    { title: '见习生', expRequired: 3 },
  ];
  // The blank title drops out, and 见习生 is placed by expRequired since it has no levelRequired.
  const rows = careerRankRows(career, ranks);
  expect(rows.map(({ title, levelLabel, status }) => [title, levelLabel, status])).toEqual([
    ['新生', '起始职称', '已达到'],
    ['见习生', 'LV3', '当前职称'],
    ['实习生', 'LV5', '下一目标'],
    ['待定', '等级待同步', '待达到'],
  ]);
  // Four rows spread over nine colours: place × 8 / 3 gives 0, 2.67, 5.33 and 8, rounded to 0, 3,
  // 5 and 8.
  expect(rows.map(({ ink }) => CAREER_RANK_COLORS.findIndex((color) => color.ink === ink))).toEqual([0, 3, 5, 8]);
  // A title outside the ladder has no place, so nothing counts as reached; the next title is still
  // found by name.
  const stranger = careerRankRows({ ...career, title: { title: '别处', border: '#000000' } }, ranks);
  expect(stranger.map(({ status }) => status)).toEqual(['待达到', '待达到', '下一目标', '待达到']);
});
