/*
 * Covers the message that carries a question about pictures together with their description:
 * building it, reading it back, and using it in later turns. It also checks which questions ask
 * for a transcript, what part of a conversation is told again, and when a line refers to earlier
 * pictures. One message built at the top serves most tests, so its layout is not written out here.
 */
import { describe, expect, it } from 'vitest';
import {
  buildChatVisionContextMessage,
  buildChatVisionConversation,
  chatVisionFollowUpImages,
  isChatVisionContextMessage,
  isChatVisionTranscriptionQuestion,
  parseChatVisionContextMessage,
} from './chatVisionDraft';

const message = buildChatVisionContextMessage('图里是什么', '一只猫\n坐在书上');
const user = (content: string, more = {}) => ({ role: 'user' as const, content, ...more });
const pet = (content: string, more = {}) => ({ role: 'assistant' as const, content, ...more });

describe('a question about pictures', () => {
  it('comes back from its text, however its lines end', () => {
    const asked = { question: '图里是什么', description: '一只猫\n坐在书上' };
    expect(parseChatVisionContextMessage(message)).toEqual(asked);
    expect(parseChatVisionContextMessage(`  \n${message.replaceAll('\n', '\r\n')} `)).toEqual(asked);
  });

  // Each text spoils one part of the valid message; the long description comes to 3,006
  // characters.
  it.each([
    ['a missing last line', message.slice(0, message.lastIndexOf('\n'))],
    ['a blank question', message.replace('图里是什么', ' ')],
    ['a description that is too long', message.replace('一只猫', '猫'.repeat(3_001))],
  ])('is none with %s', (_what, text) => {
    expect(parseChatVisionContextMessage(text)).toBeNull();
    // Still recognised as such a message, even with a space in front, although it can't be read
    // back.
    expect(isChatVisionContextMessage(` ${text}`)).toBe(true);
  });

  it('has its bounds', () => {
    // Returns a function, because toThrow has to make the call itself.
    const build = (question: string, description: string) => () => buildChatVisionContextMessage(question, description);
    expect(build('问'.repeat(201), '猫')).toThrow('vision text exceeds 200 characters');
    expect(build('', ' \0 ')).toThrow('vision description is empty');
    // A blank question is replaced by a default one, whereas a blank description is refused.
    expect(parseChatVisionContextMessage(build(' ', '猫')())?.question).toBe('请帮我看懂这张图片。');
  });
});

// A negation counts only for what it refers to: '不用翻译' leaves the request to copy standing, '不要抄录'
// cancels it.
it.each([
  ['请把图片里的文字提取出来', true],
  ['提取图中表格的内容', true],
  ['把图里的字转写出来', true],
  ['不用翻译，直接抄录原文', true],
  ['不要抄录，总结一下图片内容', false],
  ['怎么提取图片里的文字', false],
  ['不要提取文字，帮我解释一下', false],
  ['这张图讲了什么', false],
])('“%s” asks for a transcript: %s', (question, expected) => {
  expect(isChatVisionTranscriptionQuestion(question)).toBe(expected);
});

it('tells the last three questions and answers, without what went wrong', () => {
  const rows = [
    pet('你好呀'),
    user('一'),
    pet('1'),
    user('坏了'),
    pet('没有网络', { isError: true }),
    user('二'),
    pet('2'),
    user('难受'),
    pet('我在', { isCrisis: true }),
    user(message),
    pet('猫'),
    user('四'),
    pet('长'.repeat(3_001)),
  ];
  const said = buildChatVisionConversation(rows);
  // The failed and the crisis exchange drop out with their questions. Four remain, so '一' is too
  // old, and the picture message is told by its question alone.
  expect(said.map(({ content }) => content)).toEqual(['二', '2', '图里是什么', '猫', '四', expect.any(String)]);
  // 3,001 characters are cut to 2,988 plus the eight of the mark, 2,996 in all.
  expect(said[5].content).toBe(`${'长'.repeat(2_988)}［此前内容节选］`);
});

it('finds the pictures that a line points back to', () => {
  const ask = (text: string, ...rows: Parameters<typeof chatVisionFollowUpImages>[1][]) =>
    chatVisionFollowUpImages(text, rows.flat());
  const shown = [user(message, { imageUris: ['file:///a', 'file:///b'] }), pet('猫')];
  expect(ask('图里那个是什么', shown)).toEqual(['file:///a', 'file:///b']);
  // Null means that the line points at a picture whose files are not there; an empty list, as
  // below, that it points at none.
  expect(ask('图里那个是什么', [user(message)])).toBeNull();
  // Another question has come in between, so the pictures are no longer meant.
  expect(ask('图里那个是什么', shown, [user('你好')])).toEqual([]);
  expect(ask('那个是什么', shown)).toEqual([]);
});
