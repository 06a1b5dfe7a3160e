/*
 * Pins down where a tapped notification leads and which receipt links are refused.
 */
import { expect, it } from 'vitest';
import { parseBookkeepingReceiptLink } from './receiptRoute';
import { resolveNotificationDestination } from './routing';

/**
 * Midnight UTC of the same date, so it is 5 March both there and at +08:00.
 */
const morning = Date.parse('2026-03-05T08:00:00+08:00');
/**
 * The offset of -1 makes the receipt about 4 March, as `route` expects.
 */
const receipt = { kind: 'bookkeeping_receipt', userId: 'u1', bookId: 'b1', sourceDayOffset: -1, enabledAt: 1 };
const route = {
  bookId: 'b1',
  receiptFromDate: '2026-03-04',
  receiptToDate: '2026-03-04',
  receiptRequestId: 'receipt:b1:2026-03-04',
};

// Ids are trimmed and a blank one leads nowhere, but a focus without a session still opens. For
// receipts, a wish switched on one millisecond after the notification is enough to refuse it.
it.each([
  [
    { kind: 'task', taskId: ' 42 ' },
    { kind: 'task', taskId: '42' },
  ],
  [{ kind: 'task', taskId: '  ' }, { kind: 'none' }],
  [{ kind: 'focus_active' }, { kind: 'focus', sessionId: undefined }],
  [
    { type: 'schedule', occurrenceStartAt: '17' },
    { kind: 'schedule', occurrenceStartAt: 17 },
  ],
  [receipt, { kind: 'bookkeeping_receipt', userId: 'u1', route }],
  [{ ...receipt, enabledAt: morning + 1 }, { kind: 'none' }],
  [{ ...receipt, userId: '../u1' }, { kind: 'none' }],
  [['task'], { kind: 'none' }],
])('%j leads to the right place', (data, destination) => {
  // `toEqual` passes over undefined fields, so the schedule row needn't name the missing
  // `eventId`.
  expect(resolveNotificationDestination(data, morning)).toEqual(destination);
});

it('reads receipt links strictly', () => {
  const link = 'exp+zounpet-mobile://quick/bookkeeping-receipt?receiptFromDate=2026-02-01&receiptToDate=2026-02-28';
  expect(parseBookkeepingReceiptLink(`${link}&receiptRequestId=r1`)?.receiptToDate).toBe('2026-02-28');
  // In turn: no request id, a fragment, an unknown name, and a book id that decodes to `../`.
  for (const broken of [
    '',
    '&receiptRequestId=r1#x',
    '&receiptRequestId=r1&x=1',
    '&receiptRequestId=r1&bookId=..%2F',
  ]) {
    expect(parseBookkeepingReceiptLink(link + broken)).toBeNull();
  }
  expect(parseBookkeepingReceiptLink(`${link.replace('02-28', '02-30')}&receiptRequestId=r1`)).toBeNull();
});
