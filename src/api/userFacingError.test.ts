/*
 * Checks which failures keep their own text, which are translated and which fall back to the
 * caller's sentence, with console.warn silenced and counted.
 */
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest';
import { ApiError, NetworkError } from './errors';
import { userFacingErrorMessage, userFacingErrorNotice } from './userFacingError';

let warn: MockInstance;
beforeEach(() => {
  warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
});

// The last column counts warnings: one for each text that was looked up and not found. Blank
// messages and texts with a Chinese character never reach the lookup, so they give none. The full
// stop 。 lies outside the range of characters that is tested.
it.each([
  ['a client text', new NetworkError(null, 'timeout'), '连接服务器超时，请稍后重试。', 0],
  ['a known server text', new ApiError(400, ' not enough coins '), '金币不够啦', 0],
  ['the same in other letters', 'Not enough coins', '没保存好', 1],
  ['a bare status', new ApiError(500, 'Request failed: 500'), '没保存好', 1],
  ['English with one Chinese character', 'HTTP 错', 'HTTP 错', 0],
  ['Chinese punctuation alone', 'oops。', '没保存好', 1],
  ['a plain record', { message: 'not found' }, '没找到', 0],
  ['the name of an inherited member', 'constructor', '没保存好', 1],
  ['a blank message', new Error('  '), '没保存好', 0],
  ['nothing', undefined, '没保存好', 0],
])('says %s in one sentence', (_, error, sentence, warnings) => {
  expect(userFacingErrorMessage(error, '没保存好')).toBe(sentence);
  expect(warn).toHaveBeenCalledTimes(warnings);
});

it('puts what it means for the user first', () => {
  const texts = { impact: '这次没有扣金币。', fallback: '稍后再试' };
  expect(userFacingErrorNotice(new Error('boom'), texts)).toBe('这次没有扣金币。\n稍后再试');
});
