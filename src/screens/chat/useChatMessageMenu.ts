/*
 * Holds the menu opened by a long press on a message and its actions: copy, edit, send again, and
 * delete from here on. Deleting is the long path. confirmDeleteMessage asks, remove takes the
 * `working` lock and outdates history reads in flight, and deleteFrom finds the row among the
 * server's, has it deleted and rebuilds the screen from what remains.
 */
import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { parseChatVisionContextMessage } from '@/chat/chatVisionDraft';
import type { ChatMessage } from '@/contracts/chat';
import { resolveAuthoritativeChatMessageId, resolveChatTurnStartIndex } from '@/contracts/chatTurnSelection';
import { takeUnits } from '@/core/text';
import { clipboard } from '@/native/clipboard';
import { keyboard } from '@/native/keyboard';
import { isAnswerLost } from './chatFailure';
import { greetingRow, plainRows, rowAsNow } from './chatScreenShared';
import { keepChatSnapshot } from './useChatHistory';
import { type ChatRoom, confirmationTokensIn } from './useChatRoom';

/** The message whose menu is open, and what the user had said before it. */
type MessageMenu = { message: ChatMessage; contextUserText: string };

const WIDEST = 640;
const EDGES = 32;
const GAP = 8;
const NARROWEST_TILE = 70;

/**
 * Fits one to four tiles in a row. Width 390 at font scale 1 leaves 358; (358 + 8) / (70 + 8)
 * gives 4 columns of (358 − 24) / 4 = 83.5. At scale 1.5 the narrowest tile is 105, so 366 / 113
 * gives 3 columns of 114. GAP is added to the room because a row has one gap fewer than tiles.
 */
export function messageMenuLayout(width: number, fontScale: number) {
  const room = Math.max(0, Math.min(width, WIDEST) - EDGES);
  const fitting = Math.floor((room + GAP) / (NARROWEST_TILE * Math.max(1, fontScale) + GAP));
  const columns = Math.min(4, Math.max(1, fitting));
  return { columns, itemWidth: Math.max(0, (room - GAP * (columns - 1)) / columns) };
}

const DELETES =
  '会永久删除这条消息所属的一轮，以及它之后的所有聊天；珀珀之后回答时不会再参考这些内容，还没确认的操作卡片也会一并取消。\n\n' +
  '已经确认的记忆、收藏、笔记，以及已经执行的计划或记账不会被删除，可以到各自的页面管理。';

/**
 * Thrown before any deletion is requested, which lets remove() say that the chat was not changed.
 */
class NotStoredYet extends Error {
  override message = '这条消息还没有同步完成，聊天记录已刷新，请再长按一次。';
}

/** An answer that got lost may have been a yes, which the history then shows. */
async function deleteOnServer(token: string, target: string, open: readonly string[], before: readonly ChatMessage[]) {
  try {
    return await api.deleteChatTurnAndAfter(token, target, open);
  } catch (error) {
    // Only a lost answer is worth checking against the history. If that cannot be read either, or
    // still holds the target, the first error goes on to the caller.
    const left = isAnswerLost(error) ? await api.getChatMessages(token).catch(() => null) : null;
    const there = new Set(plainRows(left).map(({ id }) => id));
    if (!left || there.has(target)) throw error;
    // Rebuilds the missing answer by comparison: of 10 rows before, with 6 of them still there, 4
    // count as deleted.
    const gone = before.map(({ id }) => id).filter((id) => !there.has(id));
    return { deletedMessageIds: gone, remainingMessages: left, deletedCount: gone.length };
  }
}

type Composer = { setDraft(text: string): void } | null;

/** What a long press on a message offers that acts on the conversation itself. */
export function useChatMessageMenu(
  room: ChatRoom,
  composer: () => Composer,
  handleSend: (text: string) => Promise<boolean>,
) {
  const { token, accountId, draft, dialog, showToast, setMessages, working, histories } = room;
  const { width, fontScale } = useWindowDimensions();
  const [menu, setMenu] = useState<MessageMenu | null>(null);
  const closeMessageMenu = () => setMenu(null);

  function openMessageMenu(message: ChatMessage) {
    const before = room.rows.current.slice(
      0,
      room.rows.current.findIndex(({ id }) => id === message.id),
    );
    // For a user's message the context is its own text; for a reply it is the nearest question
    // above it.
    const asked = message.role === 'user' ? message : before.findLast(({ role }) => role === 'user');
    keyboard.dismiss();
    setMenu({ message, contextUserText: asked?.content ?? '' });
  }

  async function copyMessage(text: string) {
    closeMessageMenu();
    await clipboard.setText(text).then(
      () => showToast('已复制到剪贴板'),
      () => showToast('复制失败了，请稍后再试'),
    );
  }

  function editUserMessage({ content, imageUris }: ChatMessage) {
    const picture = parseChatVisionContextMessage(content);
    closeMessageMenu();
    // A row keeps only the uris, so the pictures return to the draft as 'library', wherever they
    // first came from.
    if (picture && imageUris) draft.setImages(imageUris.map((uri) => ({ uri, source: 'library' })));
    else if (picture) showToast('原图没有保存在聊天记录里，请重新选择图片');
    // Waits a frame so the menu can close first. For a picture question only the question goes
    // back, not the description wrapped around it.
    requestAnimationFrame(() => composer()?.setDraft(picture?.question ?? content));
  }

  function resendUserMessage(text: string) {
    closeMessageMenu();
    // Only the preview is shortened to 80 units; the full text is sent.
    const shown = takeUnits(text, 80);
    dialog.showDialog({
      title: '再次发送？',
      icon: 'arrow-redo-outline',
      message: shown === text ? text : `${shown}…`,
      actions: [
        { label: '取消', cancel: true },
        { label: '再次发送', onPress: () => void handleSend(text) },
      ],
    });
  }

  /** Answers how many messages went; undefined when nobody is there any more to hear of it. */
  async function deleteFrom({ id }: ChatMessage): Promise<number | undefined> {
    if (!token) return undefined;
    const images = room.sentImages();
    // Taken before the request, so that projecting the rows can tell whether this read still
    // counts.
    const applies = images.captureHistoryRead();
    const server = plainRows(await api.getChatMessages(token));
    if (!draft.isCurrent()) return undefined;
    const local = room.rows.current;
    // Rows are told apart by counting equal ones. Before the whole talk has loaded, that would hit one of long ago.
    const isLoaded = server.length <= local.length;
    const counted = isLoaded ? resolveAuthoritativeChatMessageId(local, id, server) : null;
    // An exact id wins over counting. With 12 rows on the server and 10 on screen, counting is
    // skipped and only the exact id will do.
    const target = server.some((row) => row.id === id) ? id : counted;
    // Nothing is deleted in this case. The screen takes the server's rows, so a second long press
    // meets their ids.
    if (!target) {
      const known = await images.project(server, true, applies);
      setMessages(() => (known.length > 0 ? known : [greetingRow()]));
      throw new NotStoredYet();
    }
    const going = local.slice(resolveChatTurnStartIndex(local, id));
    // Tokens without a recorded state belong to cards nobody has settled yet; they go along with
    // the request.
    const open = confirmationTokensIn(going).filter((confirmation) => !room.tokenStates.get(confirmation));
    const answer = await deleteOnServer(token, target, open, server);
    // From here on the phone's own copies change, so the images must still belong to the same
    // session. The draft is checked only after the snapshot is stored, as the snapshot should be
    // right even if the chat was left.
    if (!images.current()) return undefined;

    // It is done. What fails from here on only concerns this phone, and the next history puts it right.
    const left = plainRows(answer.remainingMessages);
    await images.removeMessages(answer.deletedMessageIds).catch(() => undefined);
    const known = await images.project(left, false).catch(() => left);
    if (accountId) keepChatSnapshot(accountId, left);
    if (!draft.isCurrent()) return undefined;
    const rows = known.length > 0 ? known : [greetingRow()];
    setMessages(() => rows);
    room.forgetAllBut(rows);
    return answer.deletedCount;
  }

  async function remove(message: ChatMessage) {
    if (!token || !draft.isCurrent() || working.current) return;
    // While this is set the history poll does not start, and the bump below makes one already
    // waiting drop its answer. Otherwise an old history could bring the deleted rows back.
    working.current = true;
    room.setDeleting(true);
    room.sentImages().invalidateHistory();
    histories.bump();
    try {
      const count = await deleteFrom(message);
      // An undefined count means the session has gone, so no toast appears.
      if (count !== undefined) showToast(`已删除 ${count} 条聊天，后续上下文已同步更新`);
    } catch (error) {
      const why = userFacingErrorMessage(error, '请检查网络后再试一次。');
      const title = '没能删除';
      // An answer that got lost may have been a yes: the next history tells.
      const impact = error instanceof NotStoredYet ? '聊天记录没有改动。' : '聊天记录会以服务器为准，稍后自动更新。';
      if (draft.isCurrent()) dialog.showNotice({ title, tone: 'danger', message: `${impact}\n${why}` });
    } finally {
      working.current = false;
      if (draft.isCurrent()) room.setDeleting(false);
    }
  }

  function confirmDeleteMessage(message: ChatMessage) {
    closeMessageMenu();
    dialog.showDialog({
      title: '从这里删除后续对话？',
      tone: 'danger',
      message: DELETES,
      actions: [
        { label: '取消', cancel: true },
        { label: '删除这一轮及之后', tone: 'danger', onPress: () => void remove(message) },
      ],
    });
  }

  // The open menu follows its message as it is now and falls back to the stored copy once the row
  // has left the list. Error and crisis rows do not count as the last reply.
  return {
    menu: menu && { ...menu, message: rowAsNow(room.messages, menu.message) ?? menu.message },
    itemWidth: messageMenuLayout(width, fontScale).itemWidth,
    lastAssistantId: room.messages.findLast((row) => row.role === 'assistant' && !row.isError && !row.isCrisis)?.id,
    openMessageMenu,
    closeMessageMenu,
    copyMessage,
    editUserMessage,
    resendUserMessage,
    confirmDeleteMessage,
  };
}
