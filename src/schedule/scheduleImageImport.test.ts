/*
 * Runs the picture import on short texts and checks what comes out: titles with their times, and
 * the exact list of warnings. Everything is reckoned from one fixed local time, so the weekday
 * rows and the rows without a year give the same days whenever the tests run.
 */
import { expect, test } from 'vitest';
import { buildScheduleImageImportPreview } from './scheduleImageImport';

/** A Wednesday. */
const BASE = new Date(2026, 2, 4, 9).getTime();
const NOTHING = '没有找到同时包含名称和明确起止时间的安排，请手动新建，避免错写日程。';
const WEEKDAY_ONLY = '图片只注明周几，暂按当前选择的日期起七天内定位，请核对具体日期。';
const NO_YEAR = '日期未注明年份，暂按 2026 年预览，请核对。';
const noDate = (title: string) => `“${title}”没有明确日期，暂按当前选择的日期预览，请核对后再保存。`;

/**
 * Local time, as in the importer, so the rows hold in whatever time zone the tests run.
 */
function label(at: number): string {
  const date = new Date(at);
  return `${date.getMonth() + 1}/${date.getDate()} ${date.toTimeString().slice(0, 5)}`;
}

// Each row holds the text, the candidates and the warnings in order; " / " stands for a line
// break. In the first, Monday is five days after the base Wednesday, so 9 March, and the repeated
// lesson appears once.
test.each<[string, string[], string[]]>([
  [
    '周一 / 08:00-09:40 病理生理学 A201 / 10:00-11:40 解剖学 / 10:00-11:40 解剖学',
    ['病理生理学 A201 3/9 08:00 3/9 09:40', '解剖学 3/9 10:00 3/9 11:40'],
    [WEEKDAY_ONLY],
  ],
  ['3月10日 急诊夜班 20:00-08:00', ['急诊夜班 3/10 20:00 3/11 08:00'], [NO_YEAR]],
  ['2026年2月30日 08:00-09:00 复诊', [], ['“复诊”的日期无法成立，请核对原图后手动填写。', NOTHING]],
  ['课程表 / 第1-2节 / 08:00-09:40 / 生理学', ['生理学 3/4 08:00 3/4 09:40'], [noDate('生理学')]],
  ['08:00-09:40 / 上午', [], ['识别到时间“08:00-09:40”，但没有可靠识别出课程或班次名称。', NOTHING]],
  [
    '周五 08:00-09:40 药理学 / 10:00-11:40 内科学',
    ['药理学 3/6 08:00 3/6 09:40', '内科学 3/4 10:00 3/4 11:40'],
    [WEEKDAY_ONLY, noDate('内科学')],
  ],
  ['日期：3月6日 / 14:00～15:30 实验课', ['实验课 3/6 14:00 3/6 15:30'], [NO_YEAR]],
  ['第1节08:00-08:45 组胚', [], [NOTHING]],
  ['24:00-25:00 夜班', [], [NOTHING]],
])('%s', (text, candidates, warnings) => {
  const preview = buildScheduleImageImportPreview(text.replaceAll(' / ', '\n'), BASE);
  expect(preview.candidates.map((each) => `${each.title} ${label(each.startAt)} ${label(each.endAt)}`)).toEqual(
    candidates,
  );
  expect(preview.warnings).toEqual(warnings);
});

// The source is quoted from the normalised lines, with the date header put before the line, while
// the raw text is only trimmed and keeps its full-width signs.
test('says where each arrangement was read', () => {
  const { candidates, rawText } = buildScheduleImageImportPreview(' 日期：3月6日\n14:00～15:30 实验课\n', BASE);
  expect(candidates[0].sourceText).toBe('日期:3月6日 14:00~15:30 实验课');
  expect(rawText).toBe('日期：3月6日\n14:00～15:30 实验课');
});
