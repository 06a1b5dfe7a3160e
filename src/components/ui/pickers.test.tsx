/*
 * Drives the option, time and date pickers through their accessible names and checks what they
 * show and hand back. Small helpers press buttons, fill fields and read the radio labels in order,
 * while `Form` keeps the chosen key in state, so a choice returns to the selector as its
 * `selected` prop.
 */
import { fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { renderInSession } from '@/screens/testScreen';
import { AppDatePicker } from './AppDatePicker';
import { AppTimePicker } from './AppTimePicker';
import { OptionSelector } from './OptionSelector';

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));
const type = (label: string, text: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value: text } });
const radios = () => screen.getAllByRole('radio').map((radio) => radio.getAttribute('aria-label'));

const SUBJECTS = ['内科', '外科', '儿科', '眼科', '骨科', '口腔', '影像', '检验', '护理'].map((label) => ({
  key: label,
  label,
  disabled: label === '护理',
}));

function Form({ count }: { count: number }) {
  const [subject, setSubject] = useState('');
  return (
    <OptionSelector
      label="科目"
      options={SUBJECTS.slice(-count)}
      selected={subject}
      onSelect={({ key }) => setSubject(key)}
    />
  );
}

test('a choice closes the picker, a disabled one does nothing, and each opening starts without a search', () => {
  renderInSession(<Form count={9} />);
  press('科目：请选择，点击选择');
  // The dialog has to survive this press, or the next line would find no search field.
  fireEvent.click(screen.getByRole('radio', { name: '护理' }));
  type('搜索选择科目', '骨');
  expect(radios()).toEqual(['骨科']);
  fireEvent.click(screen.getByRole('radio', { name: '骨科' }));
  expect(screen.queryByRole('dialog')).toBeNull();

  press('科目：骨科，点击选择');
  expect(radios()).toHaveLength(9);
  // Fifth in `SUBJECTS`, yet first here, since the chosen option leads while nothing is searched.
  expect(radios()[0]).toBe('骨科');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.queryByRole('dialog')).toBeNull();
});

// The boundary: nine options bring a search field in the test above, eight do not.
test('few options need no search', () => {
  renderInSession(<Form count={8} />);
  press(/科目/);
  expect(screen.queryByRole('textbox')).toBeNull();
});

test('a time is confirmed once, and only when it is one', () => {
  const onConfirm = vi.fn();
  const onCancel = vi.fn();
  renderInSession(<AppTimePicker value="23:05" onConfirm={onConfirm} onCancel={onCancel} />);
  // The hour wraps from 23 to 0, which shows only in the `00:07` confirmed later.
  press('增加小时');
  type('分钟，0 到 59', '');
  press('确定时间');
  expect(screen.queryByText('小时填 0–23，分钟填 0–59。')).not.toBeNull();
  expect(onConfirm).not.toHaveBeenCalled();

  // The stray letter is dropped and the minute padded, so `7x` is handed back as `07`.
  type('分钟，0 到 59', '7x');
  press('确定时间');
  press('确定时间');
  press('取消');
  expect(onConfirm.mock.calls).toEqual([['00:07']]);
  expect(onCancel).not.toHaveBeenCalled();
});

test('a day is chosen within its range, also in a month that is far away', () => {
  const onConfirm = vi.fn();
  const day = (name: RegExp) => fireEvent.click(screen.getByRole('radio', { name }));
  renderInSession(
    <AppDatePicker value="" firstDay="2031-05-10" lastDay="2032-02-20" onConfirm={onConfirm} onCancel={vi.fn()} />,
  );
  // One day before `firstDay`; neither this press nor the month before it may leave anything to
  // confirm.
  day(/5月9日/);
  press('上个月');
  press('确定日期');
  expect(onConfirm).not.toHaveBeenCalled();

  press(/选择年月/);
  press('下一年');
  // March lies after `lastDay`; the press must leave the list of months open for February.
  press('2032年3月');
  press('2032年2月');
  // One day too late, while the 20th itself still counts.
  day(/2月21日/);
  day(/2月20日，星期五/);
  press('确定日期');
  press('确定日期');
  expect(onConfirm.mock.calls).toEqual([['2032-02-20']]);
});
