/*
 * Checks how notices of new versions are recognised, compared, shortened and thinned out, and how
 * links to study packs are read. Installed versions are passed in as text, so the results don't
 * change with the app's own version.
 */
import { describe, expect, it } from 'vitest';
import { WEBSITE_URL } from '@/core/hosts';
import {
  compareReleaseVersions,
  isAlreadyInstalledReleaseNotice,
  isReleaseRequiredForCurrent,
  isReleaseUpdateNotice,
  releasePopupDescription,
  summarizeReleaseNotice,
  visibleReleaseTasks,
} from './releaseNotices';
import { parsePersonalStudyPackLink } from './task';

const page = 'https://norvane.example/download';

describe('release notices', () => {
  // Parts are compared as numbers, so 10 is above 9 and 063 equals 63. Suffixes don't count, and a
  // leading V makes the text unreadable as a version, which gives 0.
  it.each([
    ['3.10.0', '3.9.9', 1],
    ['3.1.62-beta', '3.1.62', 0],
    ['V3.1.63', '3.1.62', 0],
    ['3.1.063', '3.1.62', 1],
  ])('compares %s with %s', (a, b, result) => {
    expect(compareReleaseVersions(a, b)).toBe(result);
  });

  // A link to an apk file is enough by itself. Otherwise the text needs a version and a word such
  // as 更新, and the link a download path.
  it.each([
    ['任何话', 'https://x.example/a.APK?x=1', true],
    ['任何话', 'https://x.example/a.apk/b', false],
    ['3.1.63 更新', page, true],
    ['3.1.63 更新', 'https://x.example/releases', false],
    ['新的活动', page, false],
  ])('takes %s with %s for a release notice: %s', (description, link, expected) => {
    expect(isReleaseUpdateNotice(description, link)).toBe(expected);
  });

  it('knows what is installed and what is required', () => {
    expect(isAlreadyInstalledReleaseNotice('澄屿 V3.1.62 更新', page, '3.1.62')).toBe(true);
    expect(isAlreadyInstalledReleaseNotice('澄屿 V3.1.63 更新', page, '3.1.62')).toBe(false);
    const release = { latestVersion: '3.1.63', minimumSupportedVersion: undefined, required: false };
    // A minimum above the installed version forces the update even though the flag is off; the
    // flag alone forces nothing once the latest version is installed.
    expect(isReleaseRequiredForCurrent({ ...release, minimumSupportedVersion: '3.2.0' }, '3.1.62')).toBe(true);
    expect(isReleaseRequiredForCurrent(release, '3.1.62')).toBe(false);
    expect(isReleaseRequiredForCurrent({ ...release, required: true }, '3.1.63')).toBe(false);
  });

  // The sixth point is over the limit and a repeated one is dropped. A bare leading number is
  // stripped like a list number before the version pattern runs, so 正式更新 stays; after a V the
  // pattern takes it away too.
  it.each([
    ['1、修复A；2、修复B；3、修复C；4、修复D；5、修复E；6、修复F', ['修复A', '修复B', '修复C', '修复D', '修复E']],
    ['- **新增** 纪念日提醒\n- **新增** 纪念日提醒', ['新增 纪念日提醒']],
    ['3.1.63 正式更新：修复了若干问题', ['正式更新：修复了若干问题']],
    ['V3.1.63 正式更新：修复了若干问题', ['修复了若干问题']],
    ['[下载](https://x.example)', ['本次更新包含体验与稳定性改进']],
  ])('summarises %j', (text, points) => {
    expect(summarizeReleaseNotice(text)).toEqual(points);
  });

  it('writes the popup of a release and leaves other notices alone', () => {
    expect(releasePopupDescription('澄屿 V3.1.63 更新：修复登录问题；优化计划页。', page)).toBe(
      '版本 3.1.63\n• 修复登录问题\n• 优化计划页\n详细内容请到官网下载页查看。',
    );
    expect(releasePopupDescription('今晚有讲座。', page)).toBe('今晚有讲座。');
  });
});

// Among equal versions the later notice wins, and on a full tie the one that comes first.
// 'overtaken' is the youngest of all but has a lower version. A notice from another host, or a
// task of another category, is never judged and so stays.
it('keeps the newest notice above the installed version, and every other task', () => {
  const official = `${WEBSITE_URL}/download/`;
  const notice = (id: string, version: string, createdAt = 0, link = official) => ({
    id,
    description: `澄屿 ${version} 更新`,
    category: 'system_notice',
    link,
    repeat: 'none' as const,
    done: false,
    createdAt,
    remindedCount: 0,
  });
  const tasks = [
    notice('installed', '3.1.62'),
    notice('overtaken', '3.1.63', 9),
    notice('first', '3.1.64', 5),
    notice('newest', '3.1.64', 7),
    notice('as new', '3.1.64', 7),
    notice('elsewhere', '3.1.60', 0, 'https://x.example/download/'),
    { ...notice('no notice', '3.1.60'), category: 'manual_task' },
  ];
  const kept = (list: typeof tasks) => visibleReleaseTasks(list, '3.1.62').map(({ id }) => id);
  expect(kept(tasks)).toEqual(['newest', 'elsewhere', 'no notice']);
  // With nothing newer than the installed version, no official notice is left.
  expect(kept(tasks.slice(0, 1))).toEqual([]);
});

// Query and fragment are cut off and percent escapes decoded, but a plus stays a plus. A second
// path part, a broken escape or 181 characters give null.
it.each([
  [' norvane://personal-study-pack/abc%20def/?from=share', 'abc def'],
  ['EXP+zounpet-mobile://personal-study-pack/a+b#x', 'a+b'],
  ['norvane://personal-study-pack/a/b', null],
  ['norvane://personal-study-pack/%E0%A4%A', null],
  [`norvane://personal-study-pack/${'a'.repeat(181)}`, null],
])('reads the study pack of %s', (link, packId) => {
  expect(parsePersonalStudyPackLink(link)).toBe(packId);
});
