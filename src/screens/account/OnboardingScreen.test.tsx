/*
 * Tests the first choice of a new account and the bar that follows an explorer. The interest lies
 * in timing: two quick presses, and an account that changes while a choice is still being carried
 * out.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { isCurrentFeatureGuideSeen } from '@/onboarding/featureGuideSeen';
import { lin, renderInSession } from '../testScreen';
import { OnboardingExplorationBar } from './OnboardingExploration';
import { OnboardingScreen } from './OnboardingScreen';

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

test('the first of two quick choices counts, and a new account is not told what is new', async () => {
  const completeOnboarding = vi.fn();
  const onDone = vi.fn();
  // A name of blanks alone is treated as none, hence the greeting 同学.
  renderInSession(<OnboardingScreen onDone={onDone} />, { completeOnboarding, user: { ...lin, displayName: '  ' } });
  expect(screen.getByText('你好，同学')).toBeTruthy();
  press('背单词');
  // Pressed while the first choice is still being carried out; it must leave no trace in onDone.
  press('制作一份文档');
  await waitFor(() => expect(onDone).toHaveBeenCalled());
  expect(onDone.mock.calls).toEqual([[{ route: '刷卡学习' }]]);
  expect(completeOnboarding).toHaveBeenCalledTimes(1);
  expect(await isCurrentFeatureGuideSeen('lin')).toBe(true);
});

test('a choice is not carried out for the account that comes after', async () => {
  const completeOnboarding = vi.fn();
  const onDone = vi.fn();
  const view = renderInSession(<OnboardingScreen onDone={onDone} />, { completeOnboarding });
  press('背单词');
  view.change({ token: 'other', user: { ...lin, id: 'zhou' } });
  // Gives the abandoned choice 50 ms to finish; checked at once, the absence of a call would prove
  // nothing.
  await act(() => new Promise((settled) => setTimeout(settled, 50)));
  expect(onDone).not.toHaveBeenCalled();
  // The new account is not locked by the choice of the old one.
  press('先看看搭子主页');
  await waitFor(() => expect(onDone.mock.calls).toEqual([[{ tab: '宠物' }]]));
});

test('an explorer can change the purpose, stay, or end', async () => {
  const onChoose = vi.fn();
  const onEnd = vi.fn();
  renderInSession(<OnboardingExplorationBar currentRouteName="学习" onChoose={onChoose} onEnd={onEnd} />);
  press('返回选择其他功能');
  press('选一组练习');
  // The practice choice belongs to 学习, where the explorer already is, so the sheet closes without
  // a call.
  expect(onChoose).not.toHaveBeenCalled();
  press('返回选择其他功能');
  press('先和珀珀聊聊');
  expect(onChoose.mock.calls).toEqual([[{ tab: '聊天' }]]);

  press('结束新手探索');
  // This is the confirming button of the dialog; the one in the bar has the accessible name
  // 结束新手探索.
  fireEvent.click(await screen.findByRole('button', { name: '结束探索' }));
  await waitFor(() => expect(onEnd).toHaveBeenCalledTimes(1));
});
