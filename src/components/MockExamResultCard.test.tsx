/*
 * Renders one card through three states of its answer list: not loaded, loaded without a wrong
 * answer, and loaded with more wrong answers than are drawn at first.
 */
import { NavigationContainer } from '@react-navigation/native';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { MockExamAnswerDetail } from '@/contracts/mockExam';
import { MockExamResultCard } from './MockExamResultCard';

const result = {
  score: 60,
  totalScore: 100,
  scoreBandMessage: '再来一组',
  correctCount: 6,
  answeredQuestions: 9,
  totalQuestions: 10,
  expReward: 0,
  coinReward: 5,
};
const answer = (questionId: string, isCorrect: boolean): MockExamAnswerDetail => ({
  questionId,
  isCorrect,
  subject: '内科学',
  question: `第${questionId}题`,
  options: ['甲', '乙'],
  correctAnswer: 1,
  selectedAnswer: null,
  explanation: '',
});

it('waits for the answers, then lists the wrong ones or says that there are none', async () => {
  const view = render(<MockExamResultCard result={result} wrongDetail={null} detailLoading />);
  expect(screen.getByRole('progressbar')).toBeTruthy();
  // Five coins are enough to show the reward line, so the zero experience is printed beside them.
  expect(view.container.textContent).toBe('60 / 100 分再来一组答对 6/9 题（已答）· 共 10 题🎁 获得 0 经验 · 5 金币');

  view.rerender(<MockExamResultCard result={result} wrongDetail={[answer('1', true)]} detailLoading={false} />);
  expect(screen.getByText('🎉 全部答对，太棒了！')).toBeTruthy();

  // Only entry 0 is right, which leaves 11 wrong. The navigation container is needed from here on,
  // because a wrong answer's card calls useNavigation.
  const many = Array.from({ length: 12 }, (_, at) => answer(String(at), at === 0));
  view.rerender(
    <NavigationContainer>
      <MockExamResultCard result={result} wrongDetail={many} detailLoading={false} />
    </NavigationContainer>,
  );
  expect(screen.getByText('本次答错的题目（11）')).toBeTruthy();
  // The last entry may be drawn later than the first batch, hence the wait.
  expect(await screen.findByText('第11题')).toBeTruthy();
  expect(screen.queryByText('第0题')).toBeNull();
});
