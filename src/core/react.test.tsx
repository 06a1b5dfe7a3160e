import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useFields } from './react';

it('gives each value with a setter that stays the same', () => {
  const { result } = renderHook(() => useFields({ title: '', days: [1], picked: null as number | null }));
  const { setTitle } = result.current;
  act(() => {
    setTitle('夜班');
    result.current.setDays((days) => [...days, 2]);
    result.current.setPicked(3);
  });
  expect(result.current).toMatchObject({ title: '夜班', days: [1, 2], picked: 3 });
  expect(result.current.setTitle).toBe(setTitle);
});
