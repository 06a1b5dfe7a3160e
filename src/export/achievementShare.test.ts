/*
 * Checks the milestone card from loose input to finished HTML: cleaning and defaults, dates,
 * escaping, shrinking of long texts, and file names.
 */
import { expect, it } from 'vitest';
import '@/components/ui/theme';
import { achievementShareFileText, achievementShareHtml, createAchievementShareSnapshot } from './achievementShare';
import { resolveBrandSignature } from './brandSignature';

// The icon's limit is 12 UTF-16 units and each health worker takes 5, so two whole ones and the
// bare woman's 2 units fit. The seedling would take units 64 and 65 of a title limited to 64, so
// it is dropped whole instead of being halved.
it.each([
  [{ title: ' 第一次\n满分\t' }, { title: '第一次 满分', nickname: '澄屿同学', value: null, unit: null }],
  [
    { title: ' \u0007 ', value: 0, unit: '题' },
    { title: '学习里程碑', value: '0', unit: '题' },
  ],
  [
    { value: '  ', icon: '👩‍⚕️👩‍⚕️👩‍⚕️' },
    { value: '', icon: '👩‍⚕️👩‍⚕️👩' },
  ],
  [{ title: `${'长'.repeat(63)}🌱` }, { title: '长'.repeat(63) }],
  [{ achievedAt: Date.UTC(2026, 0, 5, 20) }, { achievedAt: Date.UTC(2026, 0, 5, 20) }],
])('cleans what a page knows of a milestone: %j', (input, expected) => {
  expect(createAchievementShareSnapshot({ template: 'badge', ...input })).toMatchObject(expected);
});

it.each([undefined, 0, -3, '昨天', Number.NaN])('dates a card today when its time is %s', (achievedAt) => {
  const before = Date.now();
  expect(createAchievementShareSnapshot({ template: 'badge', achievedAt }).achievedAt).toBeGreaterThanOrEqual(before);
});

it('shows what people wrote as text, and a number only where there is one', async () => {
  const signature = await resolveBrandSignature({ enabled: true, qrMode: 'website', placement: 'footer' });
  const card = (input: object) =>
    achievementShareHtml({
      snapshot: createAchievementShareSnapshot({
        template: 'graduation',
        achievedAt: Date.UTC(2026, 0, 5, 20),
        ...input,
      }),
      signature,
      mascotDataUri: 'data:image/webp;base64,AA==',
    });
  const html = card({ title: '<img src=x> & "我"', value: 7, unit: '天' });
  expect(html).toContain('<h1>&lt;img src=x&gt; &amp; &quot;我&quot;</h1>');
  expect(html).toContain('<b>7</b><span>天</span>');
  // 20:00 UTC on 5 January is already the 6th in China. The card uses local time, so this needs a
  // time zone at least four hours ahead of UTC.
  expect(html).toContain('达成于 2026年01月06日');
  expect(html).toContain('澄屿学习成长纪念');
  expect(card({ value: ' ' })).not.toContain('class="metric"');
  // The longest texts are written smaller, or they would push the name and the code off the card.
  expect(html).toContain('--scale: 1"');
  // These lengths bring the scale to 0.6, as the diploma leaves less height.
  expect(card({ title: '长'.repeat(64), subtitle: '长'.repeat(120), value: 100 })).toContain('--scale: 0.');
});

it('keeps a name of a file within its folder', () => {
  // Dots stay; only the separators and other reserved characters become underscores.
  expect(achievementShareFileText('../a:b?')).toBe('.._a_b_');
  expect(achievementShareFileText('  ')).toBe('学习里程碑');
});
