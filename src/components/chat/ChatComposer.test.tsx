/*
 * Runs the composer against the real draft store, with its callbacks mocked. The show helper
 * renders it with a default for each required prop, and the small helpers below type and press
 * Enter as a user would. Drafts belong to an account, so one is made active before each test and
 * the drafts are cleared afterwards, which keeps text from leaking into the next test.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { accessChatSessionDraft, activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { ChatComposer, type ChatComposerHandle, type ChatComposerProps } from './ChatComposer';

beforeEach(() => activateChatDraftAccount('lin'));
afterEach(clearChatSessionDrafts);

/**
 * A test's own props are spread last and win over the defaults. The onSend that comes back is the
 * one really in use.
 */
function show(props: Partial<ChatComposerProps> = {}) {
  const access = accessChatSessionDraft('lin');
  const onSend = vi.fn<ChatComposerProps['onSend']>(async () => true);
  const given = { draftAccess: access, petName: '团子', sending: false, onSend };
  const nothing = { toolContext: null, imageDrafts: [], referenceDraft: null };
  const presses = {
    onOpenTool: vi.fn(),
    onRemoveTool: vi.fn(),
    onAddPress: vi.fn(),
    onInputFocus: vi.fn(),
    onRemoveImage: vi.fn(),
    onRemoveReference: vi.fn(),
  };
  render(<ChatComposer {...given} {...nothing} {...presses} {...props} />);
  return { access, onSend: (props.onSend as typeof onSend) ?? onSend };
}

const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: '聊天输入框' });
const type = (value: string) => fireEvent.change(field(), { target: { value } });
const enter = () => fireEvent.keyDown(field(), { key: 'Enter' });

it('offers to add things until there is something to send', () => {
  const { onSend } = show();
  expect(field().placeholder).toBe('跟团子说点什么…');
  // Two spaces are nothing to send, so Enter does nothing and the send button stays away.
  type('  ');
  enter();
  expect([onSend.mock.calls, screen.queryByRole('button', { name: '发送' })]).toEqual([[], null]);
  type(' 在吗 ');
  fireEvent.click(screen.getByRole('button', { name: '发送' }));
  expect(onSend.mock.calls[0][0]).toBe('在吗');
});

it('puts a question back that stood in the chat and then failed, and sends one at a time', async () => {
  // Becomes the resolve function of the open promise once onSend has run, so the test decides when
  // and how the sending ends.
  let end = (_sent: boolean) => {};
  const onSend = vi.fn<ChatComposerProps['onSend']>((_text, onQueued) => {
    onQueued();
    return new Promise((resolve) => {
      end = resolve;
    });
  });
  show({ onSend });
  type('第一句');
  enter();
  await waitFor(() => expect(field().value).toBe(''));
  // Stopped on two grounds: the field is empty by now, and the first message is still under way.
  enter();
  expect(onSend).toHaveBeenCalledTimes(1);
  await act(async () => end(false));
  expect(field().value).toBe('第一句');
});

it('asks for itself when pictures or a quotation go alone', () => {
  const pictures = ['1', '2'].map((uri) => ({ uri, label: '来自相册' }));
  const { onSend } = show({ imageDrafts: pictures });
  fireEvent.click(screen.getByRole('button', { name: '发送' }));
  expect(onSend.mock.calls[0][0]).toBe('请帮我看懂这些图片。');
});

it('takes a text from the menu, and a question about a tool only into an empty field', () => {
  const tool = { source: 'clinical_tool', toolId: 't', toolName: 'GCS', formulaVersion: '1', resultText: '8' } as const;
  const ref = { current: null as ChatComposerHandle | null };
  const { access } = show({ toolContext: { ...tool, classification: '' }, ref });
  expect(access.read().text).toContain('「GCS」');
  act(() => ref.current?.setDraft('改一下'));
  expect(field().value).toBe('改一下');
  // Emptying the field doesn't bring the tool's question back, as the tool context itself hasn't
  // changed.
  act(() => void access.patch({ text: '' }));
  expect(field().value).toBe('');
});
