/*
 * Checks how the phone's chat rows are matched with the server's history, and how a row is traced
 * to its turn. Rows are written as short strings, and ids carry the meaning: a number with a role
 * is a row the phone added, while q and a with a number stand for the server's questions and
 * answers. Most cases compare ids or look for a field that only the phone's row had.
 */
import { expect, it } from 'vitest';
import type { ChatMessage } from '@/contracts/chat';
import { resolveAuthoritativeChatMessageId, resolveChatTurnStartIndex } from '@/contracts/chatTurnSelection';
import {
  isSameProjectedChatHistory,
  mergedHistory,
  reconcileAuthoritativeChatHistory as reconcile,
} from './chatScreenShared';

/** "1-user:你好" is a row: its id, and what it says. */
const row = (said: string, more: Partial<ChatMessage> = {}): ChatMessage => {
  const [id, content = ''] = said.split(':');
  // An id that contains user or starts with q makes a user's row; any other, such as greeting or
  // 3-error, the assistant's.
  return { id, content, role: /user|^q/u.test(id) ? 'user' : 'assistant', createdAt: 0, ...more };
};
const rows = (...said: string[]) => said.map((one) => row(one));
const idsOf = (list: readonly ChatMessage[]) => list.map(({ id }) => id);

/**
 * One shared array, since rows are compared by identity of their fields and an equal copy counts
 * as a change.
 */
const images = ['file:///1'];

it('gives rows the id of the server and leaves them what only the phone knows', () => {
  const local = [
    row('greeting'),
    row('1-user:好', { imageUris: images }),
    row('2-assistant:好的', { medicalSafetyFeedbackKey: '2-assistant' }),
    row('3-user:好', { engine: 'second' }),
    row('4-error:好的'),
    row('5-users:走了'),
  ];
  // The two rows saying 好 are matched in order, 1-user with q1 and 3-user with q2. The second q1
  // is dropped, as an id counts once.
  const server = rows('q1:好', 'a1:好的', 'q2:好', 'a2:好的', 'q1:又一次', 'q3:走了');
  const merged = reconcile(local, server);
  expect(merged).toEqual([
    row('q1:好', { imageUris: images }),
    row('a1:好的', { medicalSafetyFeedbackKey: '2-assistant' }),
    row('q2:好', { engine: 'second' }),
    row('a2:好的'),
    row('q3:走了'),
  ]);
  expect(reconcile(local, [])).toEqual([]);
});

it('does not take an earlier talk in the same words for the one of today', () => {
  const skill = { engine: 'with a card' };
  const held = [...rows('q8:早', 'a8:早呀'), row('1-user:你好'), row('2-assistant:你好呀', skill)];
  // The last id known to both is a8 at index 3, so only rows from index 4 on may take a local row
  // by its text. The card goes to a9, not a1.
  const merged = reconcile(held, rows('q1:你好', 'a1:你好呀', 'q8:早', 'a8:早呀', 'q9:你好', 'a9:你好呀'));
  expect(merged.filter(({ engine }) => engine)).toEqual([row('a9:你好呀', skill)]);

  const early = [row('greeting'), row('1-user:你好'), row('2-assistant:你好呀', skill)];
  // No id is shared here, so the search starts at 6 - 3 = 3, again past a1.
  const loaded = reconcile(early, rows('q1:你好', 'a1:你好呀', 'q8:早', 'a8:早呀', 'q9:你好', 'a9:你好呀'));
  expect(loaded.filter(({ engine }) => engine)).toEqual([row('a9:你好呀', skill)]);
});

it('keeps a line without a reply until the next one, unless the server has it after all', () => {
  const error = row('3-error:没有完成', { isError: true });
  const held = [...rows('q1:在吗', 'a1:在', '2-user:在吗'), error];
  expect(idsOf(mergedHistory(held, rows('q1:在吗', 'a1:在')))).toEqual(['q1', 'a1', '2-user', '3-error']);
  expect(idsOf(mergedHistory(held, rows('q1:在吗', 'a1:在', 'q2:在吗', 'a2:在')))).toEqual(['q1', 'a1', 'q2', 'a2']);
  // A question with no row after it counts as unanswered too.
  expect(idsOf(mergedHistory(held.slice(0, 3), rows('q1:在吗', 'a1:在')))).toEqual(['q1', 'a1', '2-user']);
  // The last question has a normal reply, so nothing is carried over and the server's history
  // stands alone.
  expect(idsOf(mergedHistory([...held, ...rows('4-user:好', '5-assistant:嗯')], rows('q1:在吗')))).toEqual(['q1']);
});

it('leaves the list as it is when nothing has changed, and each row that has not', () => {
  const held = [row('q1:在吗', { imageUris: images }), row('a1:在')];
  const again = () => [row('q1:在吗', { imageUris: images }), row('a1:在')];
  // Tests identity, not equality: the same array has to come back.
  expect(mergedHistory(held, again())).toBe(held);
  const longer = mergedHistory(held, [...again(), row('q2:好')]);
  expect([longer.length, longer[0], longer[1]]).toEqual([3, ...held]);
  expect(longer[0]).toBe(held[0]);
  expect(isSameProjectedChatHistory(held, [row('q1:在吗', { imageUris: [...images] }), held[1]])).toBe(false);
  const greeting = rows('greeting');
  expect(mergedHistory(greeting, [])).toBe(greeting);
  expect(idsOf(mergedHistory(held, []))).toEqual(['greeting']);
});

it('finds the turn of a row, and what the server calls it', () => {
  const local = rows('greeting', '1-user:好', '2-assistant:嗯', '3-user:好', '4-assistant:嗯');
  const startOf = (id: string) => resolveChatTurnStartIndex(local, id);
  expect(['greeting', '1-user', '2-assistant', '4-assistant', 'nobody'].map(startOf)).toEqual([0, 1, 1, 3, -1]);
  const onServer = (id: string, server: string[]) => resolveAuthoritativeChatMessageId(local, id, rows(...server));
  // The reply isn't on the server yet, so its question's id is expected instead.
  expect(onServer('4-assistant', ['q1:好', 'a1:嗯', 'q2:好'])).toBe('q2');
  // The server has only the first 好; the second must not be taken for it.
  expect(onServer('3-user', ['q1:好', 'a1:嗯'])).toBeNull();
  expect(onServer('greeting', ['q1:好'])).toBeNull();
});
