/*
 * Checks which actions the message menu offers for different messages and chat states, and what
 * two of them do when pressed. Each case renders the menu with a harmless default message and
 * state, overrides only what matters to it, and reads the buttons by their spoken labels. The
 * mocked actions are handed back so that a case can look at arguments and call order.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { buildChatVisionContextMessage } from '@/chat/chatVisionDraft';
import type { ChatMessage } from '@/contracts/chat';
import { isBuilt } from '@/navigation/notHereYet';
import { renderInSession } from '@/screens/testScreen';
import { ChatMessageMenu, type ChatMessageMenuProps } from './ChatMessageMenu';

/**
 * Built anew for each render, so calls counted in one case cannot leak into another.
 */
const act = () => ({
  closeMessageMenu: vi.fn(),
  copyMessage: vi.fn(),
  editUserMessage: vi.fn(),
  resendUserMessage: vi.fn(),
  confirmDeleteMessage: vi.fn(),
  handleSaveCollection: vi.fn(),
  openChatNoteCapture: vi.fn(),
  handleSaveMemory: vi.fn(),
  handleReexplain: vi.fn(),
  handleAddReview: vi.fn(),
  reportMessage: vi.fn(),
  runMessageCreateAction: vi.fn(),
  onShareReply: vi.fn(),
});

/**
 * By default the message is the last assistant reply with nothing pending. The overrides in now
 * are spread last and so win over both the defaults and the mocked actions.
 */
function show(message: Partial<ChatMessage>, now: Partial<ChatMessageMenuProps> = {}, contextUserText = '') {
  const actions = act();
  renderInSession(
    <ChatMessageMenu
      menu={{
        message: { id: 'a', role: 'assistant', content: '先**休息**', createdAt: 0, ...message },
        contextUserText,
      }}
      itemWidth={80}
      awaitingReply={false}
      deleteBusy={false}
      quickBusy={null}
      curatedMode={false}
      lastAssistantId="a"
      {...actions}
      {...now}
    />,
  );
  return actions;
}

/**
 * The backdrop and the cancel button belong to the sheet, not to the message, so they are left out
 * of the comparison.
 */
const SPOKEN_APART = ['关闭消息菜单', '取消'];
/**
 * Buttons come in document order, so comparing the lists checks the order of the tiles as well as
 * their presence.
 */
const offered = () =>
  screen
    .getAllByRole('button')
    .map((button) => button.getAttribute('aria-label') ?? '')
    .filter((label) => !SPOKEN_APART.includes(label));

/**
 * Follows the same isBuilt checks as the menu, so the expectation stays right whether or not a
 * workshop page is built. The quiz depends on no page.
 */
const creations = [
  ...(isBuilt('图示工坊') ? ['创建流程图', '创建通用图示'] : []),
  ...(isBuilt('文档工坊') ? ['创建文档'] : []),
  ...(isBuilt('疾病思维导图') ? ['创建疾病思维导图'] : []),
  '根据这段对话生成题目',
];
const picture = buildChatVisionContextMessage('这里正常吗？', '一张心电图');

// Each row holds a name, the message overrides, the chat state and the expected labels. The
// greeting row runs in curated mode, which is why it lists no creations; the row after it names
// another message as the last reply, which removes the tile for answering differently.
it.each<[string, Partial<ChatMessage>, Partial<ChatMessageMenuProps>, string[]]>([
  ['an error', { isError: true }, {}, ['复制整条']],
  ['a crisis', { isCrisis: true }, {}, ['复制整条', '举报此回复', '删除这一轮及之后']],
  [
    'the greeting',
    { id: 'greeting' },
    { lastAssistantId: 'greeting', curatedMode: true },
    ['复制整条', '收藏到收藏夹', '以图片分享这条回复', '保存到珀珀笔记', '让珀珀记住', '换个方式回答', '举报此回复'],
  ],
  [
    'a reply before the last',
    {},
    { lastAssistantId: 'b' },
    [
      ...['复制整条', '收藏到收藏夹', '以图片分享这条回复', ...creations],
      ...['保存到珀珀笔记', '让珀珀记住', '举报此回复', '删除这一轮及之后'],
    ],
  ],
  [
    'a question about a picture',
    { role: 'user', content: picture },
    {},
    ['复制整条', '重新编辑', '收藏到收藏夹', '保存到珀珀笔记', '删除这一轮及之后'],
  ],
])('offers what fits %s', (_what, message, now, labels) => {
  show(message, now);
  expect(offered()).toEqual(labels);
});

it('copies a question about a picture without what the model saw', () => {
  // The message content carries the picture description along with the question, and only the
  // question may reach the clipboard.
  const { copyMessage } = show({ role: 'user', content: picture });
  fireEvent.click(screen.getByRole('button', { name: '复制整条' }));
  expect(copyMessage).toHaveBeenCalledWith('图片提问：这里正常吗？');
});

it('offers to repeat what was learnt, and closes before it acts', () => {
  const actions = show({}, {}, '考研内科怎么复习');
  expect(screen.getByText('先休息')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: '加入复习提醒' }));
  expect(actions.handleAddReview).toHaveBeenCalledWith('先**休息**');
  // The call order numbers are shared by all mocks, so a smaller one means an earlier call even
  // across two different functions.
  const [closed] = actions.closeMessageMenu.mock.invocationCallOrder;
  expect(closed).toBeLessThan(actions.handleAddReview.mock.invocationCallOrder[0]);
});
