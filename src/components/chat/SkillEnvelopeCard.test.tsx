/*
 * Renders the envelope card and checks what the user sees and what the callbacks receive, for a
 * reminder, a ledger entry, a weather report and a practice question. Each test builds its data
 * with `envelope` and renders it through `show`, which fills in the other props with fresh mocks.
 * The mocks change nothing on screen, so a test moves the card on by passing new token states or
 * answers to `update`, as an owner would.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { type ChatSkillEnvelope, SERVER_DISCLOSURE } from '@/contracts/skillEnvelope';
import { SkillEnvelopeCard, type SkillEnvelopeCardProps } from './SkillEnvelopeCard';

/**
 * Shared by cancel and confirm, so one entry in `tokenStates` changes the state of both.
 */
const TOKEN = 'token-token-token-token';

/**
 * `more` is spread last, so the cards and actions of a test replace the empty lists.
 */
function envelope(id: string, label: string, more: Partial<ChatSkillEnvelope>): ChatSkillEnvelope {
  return {
    schemaVersion: 1,
    disclosure: SERVER_DISCLOSURE,
    intent: { id, label, risk: 'draft_write', matchedRule: 'rule' },
    cards: [],
    actions: [],
    source: { label: '澄屿', provenance: 'account_data' },
    ...more,
  };
}

/**
 * Confirm stands last here, which lets the ledger test see that it is moved to the front. The
 * navigate action has no token and so stays when the draft is settled.
 */
const writes: Partial<ChatSkillEnvelope> = {
  cards: [{ id: 'c', type: 'confirmation', title: '复习心衰', items: [{ label: '时间', value: '明天 15:00' }] }],
  actions: [
    { id: 'no', label: '先不用', kind: 'cancel', confirmationToken: TOKEN },
    { id: 'open', label: '打开任务页', kind: 'navigate', route: '任务' },
    { id: 'yes', label: '确认保存', kind: 'confirm', confirmationToken: TOKEN },
  ],
};

function show(props: Partial<SkillEnvelopeCardProps> & { envelope: ChatSkillEnvelope }) {
  const given: SkillEnvelopeCardProps = {
    sending: false,
    tokenStates: {},
    practiceAnswers: {},
    onAction: vi.fn(),
    onPracticeSelect: vi.fn(),
    onPracticeSubmit: vi.fn(),
    ...props,
  };
  const view = render(<SkillEnvelopeCard {...given} />);
  // Each update starts again from the first props, not from the update before it, so a change
  // lasts for one render only.
  const update = (change: Partial<SkillEnvelopeCardProps>) =>
    view.rerender(<SkillEnvelopeCard {...given} {...change} />);
  return { ...given, update };
}

/**
 * In document order, and an empty list when there is no button, as `queryAllByRole` does not
 * throw.
 */
const labels = () => screen.queryAllByRole('button').map((button) => button.getAttribute('aria-label'));

it('follows a draft from the question to the answer', () => {
  const reminder = envelope('reminder_draft', '提醒', writes);
  const { update, onAction } = show({ envelope: reminder });
  // A query that finds nothing gives null, so a list without null means that both texts are there.
  expect([screen.queryByText('提醒草稿'), screen.queryByText('待确认')]).not.toContain(null);
  fireEvent.click(screen.getByRole('button', { name: '确认保存' }));
  // The callback gets the action object of the envelope; index 2 is the confirm action.
  expect(onAction).toHaveBeenCalledWith(reminder.actions[2]);

  update({ tokenStates: { [TOKEN]: 'busy' } });
  // The match is on the whole text, so the status word 处理中, which has no dots, is not counted.
  expect(screen.getAllByText('处理中…')).toHaveLength(2);
  fireEvent.click(screen.getByRole('button', { name: '确认保存' }));
  // Still one call: the press made while busy must not reach the owner.
  expect(onAction).toHaveBeenCalledTimes(1);

  update({ tokenStates: { [TOKEN]: 'confirmed' } });
  // Cancel and confirm are both gone, as they share the settled token.
  expect([labels(), screen.queryByText('已完成') !== null]).toEqual([['打开任务页'], true]);
});

it('shows an entry for the ledger with what is known of it, the main step first', () => {
  // The amount has no value, and no item names a category or the account the money leaves; the
  // card still has to show texts for them.
  const items = [
    { label: '金额', detail: '没写' },
    { label: '转入账户', value: ' 零钱 ' },
  ];
  const cards = [{ id: 'a', type: 'confirmation' as const, title: '记一笔', items }];
  show({ envelope: envelope('bookkeeping_entry', '记账', { ...writes, cards }) });
  for (const text of ['记账草稿', '待补充', '未分类', '转出账户', '零钱']) expect(screen.getByText(text)).toBeTruthy();
  expect(labels()).toEqual(['确认保存', '打开任务页', '先不用']);
});

it('draws one weather for the whole report and puts the way to more in the place of the third figure', () => {
  // Three figures, so that there is a third place to give up. The title says 晴 while one label is
  // 降雨, and the expected picture is rain because the text of the whole report is looked at.
  const metrics = ['气温', '降雨', '湿度'].map((label) => ({ label, value: '1' }));
  const { onAction } = show({
    envelope: envelope('weather_today', '今日天气', {
      cards: [{ id: 'w', type: 'metrics', title: '上海 · 晴', metrics }],
      actions: [{ id: 'open-weather-detail', label: '详情', kind: 'navigate', route: '天气关怀' }],
    }),
  });
  expect([screen.queryByRole('img', { name: '下雨' }) !== null, screen.queryByText('湿度')]).toEqual([true, null]);
  // A single button proves that the action moved into the figures is not repeated in the row
  // below.
  expect(labels()).toEqual(['看24小时与7天天气']);
  fireEvent.click(screen.getByRole('button'));
  expect(onAction).toHaveBeenCalledOnce();
});

it('asks a question, and shows the right answers only once it is answered', () => {
  const question = {
    // A name that every object has.
    questionId: 'constructor',
    examType: 'e',
    subject: 's',
    questionType: 'X',
    options: ['甲', '乙', '丙', '丁'],
    answer: 1,
    answerMode: 'multiple' as const,
    correctAnswers: [1, 3],
    explanation: '',
    recordAnswer: true,
  };
  const cards = [{ id: 'q', type: 'knowledge' as const, title: '哪些是利尿剂？', practiceQuestion: question }];
  const { update, onPracticeSelect } = show({ envelope: envelope('existing_question', '练一题', { cards }) });
  expect(screen.getByRole('button', { name: '提交多选答案' }).getAttribute('aria-disabled')).toBe('true');
  fireEvent.click(screen.getByRole('button', { name: 'B，乙' }));
  expect(onPracticeSelect).toHaveBeenCalledWith(question, 1);

  // Options 0 and 1 are picked and 1 and 3 are right: B and D get a tick, A gets a cross, and the
  // untouched C gets neither. That makes two ticks and one cross.
  update({ practiceAnswers: { constructor: { selected: [0, 1], submitted: true } } as never });
  expect(screen.getByText('这题没有选对 · 正确答案 B、D')).toBeTruthy();
  expect([screen.getAllByText('✓').length, screen.getAllByText('✕').length]).toEqual([2, 1]);
});
