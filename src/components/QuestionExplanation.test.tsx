/*
 * Checks the whole text that an explanation draws for given props, and that the options of an
 * answered question can't be picked any more.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { QuestionExplanation, type QuestionExplanationProps } from './QuestionExplanation';
import { QuestionOptions } from './QuestionOptions';

/** Without the signs of the icon font. */
const shown = (props: QuestionExplanationProps) =>
  render(<QuestionExplanation {...props} />).container.textContent?.replace(/\p{Co}/gu, '');

// Each row holds a name, the props and the expected text. textContent joins the pieces without
// gaps, so an additional label, a missing one or a changed order fails the row.
it.each<[string, QuestionExplanationProps, string]>([
  ['nothing', { explanation: ' ', commonMistake: '易错点：' }, ''],
  ['only a tip', { explanation: ' ', memoryTip: ' 先排除夹层 ' }, '答案解析记忆提示先排除夹层'],
  [
    'every option, without reasons',
    { explanation: '心衰', options: ['甲', '乙'], answer: 1, selectedAnswer: 0 },
    '答案解析逐项辨析A甲你的选择 · 错误B乙正确选项解析思路心衰',
  ],
  [
    'the text alone where no option has a reason',
    { explanation: '心衰', options: ['甲', '乙'], optionAnalysisMode: 'reason_only' },
    '答案解析心衰',
  ],
  [
    'no verdict while the right options are not known',
    { explanation: '各选项分析：\nA. 旧', options: ['甲'], answer: 0, correctAnswers: [], selectedAnswer: 0 },
    '答案解析逐项辨析A甲选项判断依据旧',
  ],
  [
    'the reasons of a record in place of those in the text',
    {
      explanation: 'A. 旧',
      options: ['甲'],
      detailExplanation: 'A. 更旧',
      explanationLayout: { schemaVersion: 1, optionReasons: ['新'], detailOptionReasons: ['更新'] },
    },
    '答案解析逐项辨析A甲选项判断依据新深入理解A甲选项判断依据更新',
  ],
])('explains with %s', (_what, props, text) => {
  expect(shown(props)).toBe(text);
});

it('locks the options of an answered question', () => {
  const onPick = vi.fn();
  // The letter before 、 is split off: the second button is named B，乙 and shows B beside 乙.
  const options = { role: 'button', options: ['A、甲', 'B、乙'], selected: [0], onPick } as const;
  const { rerender } = render(<QuestionOptions {...options} />);
  fireEvent.click(screen.getByRole('button', { name: 'B，乙' }));
  expect(onPick).toHaveBeenCalledExactlyOnceWith(1);
  // mark writes the outcome into the text, where it can be compared: option 0 was picked but
  // option 1 is right.
  rerender(<QuestionOptions {...options} locked correct={[1]} mark={(label, outcome) => `${outcome} ${label}`} />);
  expect(screen.getAllByRole('button').map((button) => button.textContent)).toEqual(['wrong A甲', 'right B乙']);
  fireEvent.click(screen.getByRole('button', { name: 'B，乙' }));
  // Still the one call from before the lock.
  expect(onPick).toHaveBeenCalledOnce();
});
