/*
 * Checks the years on offer and then walks through the gate: picking, cancelling, sending, being
 * refused and leaving. Session calls are mocks, so the test sees exactly what is sent.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/api/errors';
import { renderInSession } from '../testScreen';
import { BirthYearGate } from './BirthYearGate';
import { birthYears } from './YearMonthPicker';

// 18 years before 2026 is 2008, and the list runs down to 1940. For 90 it would have to begin at
// 1936, before its own end, so it is empty.
test('only years are offered in which one can have turned 18', () => {
  const years = birthYears(18, 2026);
  expect([years[0], years.at(-1)]).toEqual([2008, 1940]);
  expect(birthYears(90, 2026)).toEqual([]);
});

test('the month of birth is picked and sent; whom the server refuses can only leave', async () => {
  const submitBirthYear = vi.fn().mockRejectedValue(new ApiError(403, '暂时只向成年用户开放。'));
  const logout = vi.fn().mockResolvedValue(undefined);
  renderInSession(<BirthYearGate />, { submitBirthYear, logout });
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
  // Whoever was born 19 calendar years ago is already 18, whatever the month.
  const year = new Date().getFullYear() - 19;

  press('选择出生年月');
  fireEvent.click(screen.getByText('7月'));
  press('取消');
  press('选择出生年月');
  // The cancelled July is forgotten: the picker opens on January again.
  expect(screen.getByText('1月').closest('[role=radio]')?.getAttribute('aria-checked')).toBe('true');
  fireEvent.click(screen.getByText(`${year}年`));
  fireEvent.click(screen.getByText('9月'));
  press('确定');

  press('确认并继续');
  expect(await screen.findByText('暂时只向成年用户开放。')).toBeTruthy();
  expect(submitBirthYear.mock.calls).toEqual([[year, 9]]);
  press('我知道了');
  await waitFor(() => expect(logout).toHaveBeenCalled());
});
