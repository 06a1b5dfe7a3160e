/*
 * Renders the mock exam, the quiz session and the goal sheet with mocked callbacks and drives them
 * by role and by the text on the screen. In the first two tests the first sending fails with a
 * NetworkError, and the next one must carry the same request ids. The goal sheet is run through a
 * table: each row gives a goal, a change made on the sheet, and the draft that saving must hand
 * over, or null where saving must hand over nothing.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { NetworkError } from '@/api/errors';
import type { WordbookGoal } from '@/contracts/words';
import { createLearningMockExamDraft } from '@/words/learningMockExam';
import { testGoal, testPaper, testQuizSet, testWordbook } from '@/words/testWords';
import { renderScreen } from '../testScreen';
import { LearningMockExamSession } from './LearningMockExamSession';
import { LearningQuizSession } from './LearningQuizSession';
import { WordbookGoalSheet } from './WordbookGoalSheet';

/**
 * findByRole waits for the element to appear, so a press can directly follow a step that is still
 * settling. The options of a question are found under the role radio.
 */
const press = async (name: string | RegExp, role = 'button') =>
  fireEvent.click(await screen.findByRole(role, { name }));
const seen = (text: string | RegExp) => screen.findByText(text);
const nothing = () => undefined;

it('hands a paper in by itself when its time is over, and again under the same ids after a failure', async () => {
  // One of the paper's 17 questions is answered, hence the 16 open ones and the score of 1 / 17
  // further down. The 0 makes the paper overdue as soon as it is rendered, so the first submission
  // comes without a press.
  const draft = { ...createLearningMockExamDraft(testPaper(), 0), answers: { 'set-cloze:q1': 2 }, currentIndex: 8 };
  const onSubmit = vi
    .fn()
    .mockRejectedValueOnce(new NetworkError())
    .mockResolvedValue({ 'set-cloze:q1': { correct: true } });
  const onClearDraft = vi.fn().mockResolvedValue(undefined);
  renderScreen(() => (
    <LearningMockExamSession
      initialDraft={draft}
      onPersist={nothing}
      onClearDraft={onClearDraft}
      onSubmit={onSubmit}
      onExit={nothing}
    />
  ));
  await seen('时间已到，答卷还没交上');
  await press('知道了');
  // A failed submission must leave the stored draft alone, because its answers still have to be
  // sent.
  expect(onClearDraft).not.toHaveBeenCalled();

  await press('提前交卷');
  await seen('还有 16 题未作答');
  await press('确认交卷');
  await seen('答对 1 / 17 · 作答 1 题');
  expect(onSubmit).toHaveBeenCalledTimes(2);
  // Equal arguments mean that the second attempt repeats the request ids of the first.
  expect(onSubmit.mock.calls[1]).toEqual(onSubmit.mock.calls[0]);
  expect(onClearDraft).toHaveBeenCalledTimes(1);
});

it('sends a changed answer under the id of the lost one, and believes the verdict where no right option is named', async () => {
  const onAnswer = vi.fn().mockRejectedValueOnce(new NetworkError()).mockResolvedValue({ correct: true });
  renderScreen(() => (
    <LearningQuizSession
      title="完形填空"
      set={testQuizSet('cloze', 1)}
      source="cache"
      onAnswer={onAnswer}
      onExit={nothing}
    />
  ));
  await seen('共享题库');
  await press('A，first', 'radio');
  await press('提交答案');
  await seen('这次答案还没提交');
  await press('知道了');
  await press('B，second', 'radio');
  await press('提交答案');
  await seen('答对啦');
  await seen('why 1');
  const [first, second] = onAnswer.mock.calls;
  expect([first.slice(0, 2), second.slice(0, 2)]).toEqual([
    ['q1', 0],
    ['q1', 1],
  ]);
  // The option went from 0 to 1, yet the third argument, the request id, has to stay the same.
  expect(second[2]).toBe(first[2]);
  await press('查看结果');
  await seen(/^答对 1 \/ 1/);
});

/**
 * Date.UTC counts months from 0, so this is 1 March 2026, 04:00 UTC, which is noon in China.
 * Against it the target date 2026-02-28 has passed and is refused, while 2026-03-01 is today and
 * still accepted.
 */
const NOON = Date.UTC(2026, 2, 1, 4);
const custom = '自定义每日新词数量';
const fill = async (name: string, text: string) =>
  fireEvent.change(await screen.findByRole('textbox', { name }), { target: { value: text } });

it.each<[string, Partial<WordbookGoal> | null, () => Promise<unknown>, object | null]>([
  ['starts with twenty words a day', null, async () => undefined, { targetKind: 'cet4', dailyNewWords: 20 }],
  ['keeps a number of one’s own', { dailyNewWords: 35 }, async () => undefined, { dailyNewWords: 35 }],
  ['refuses too many words', { dailyNewWords: 35 }, () => fill(custom, '150'), null],
  ['takes the least number of words', { dailyNewWords: 35 }, () => fill(custom, '5'), { dailyNewWords: 5 }],
  [
    'names the goal without blanks around it',
    null,
    () => fill('自定义目标名称', ' 考研冲刺 '),
    { targetKind: 'custom', customLabel: '考研冲刺' },
  ],
  ['does not aim at a date that is not set', null, () => press('按什么时候背完', 'radio'), null],
  [
    'does not aim at a day that has passed',
    { pace: 'target_date', targetDate: '2026-02-28' },
    async () => undefined,
    null,
  ],
  [
    'leaves the number to the date',
    { pace: 'target_date', targetDate: '2026-03-01' },
    async () => undefined,
    { pace: 'target_date', dailyNewWords: null, targetDate: '2026-03-01' },
  ],
  [
    'goes back to a daily number without the date',
    { pace: 'target_date', targetDate: '2026-03-01', dailyNewWords: 50 },
    () => press('清除日期'),
    { pace: 'daily_words', dailyNewWords: 50, targetDate: null },
  ],
])('%s', async (_, goal, change, draft) => {
  const onSubmit = vi.fn();
  renderScreen(() => (
    <WordbookGoalSheet
      visible
      goal={goal && testGoal(goal)}
      saving={false}
      wordbooks={[testWordbook('one')]}
      selectedWordbookId="one"
      now={NOON}
      onSubmit={onSubmit}
      onClose={nothing}
    />
  ));
  await change();
  await press('保存词书与目标');
  // objectContaining lets a row name just the fields it is about, such as dailyNewWords: 5,
  // without spelling out the whole draft.
  if (draft) expect(onSubmit).toHaveBeenCalledWith(expect.objectContaining({ wordbookId: 'one', ...draft }));
  else expect(onSubmit).not.toHaveBeenCalled();
});
