/*
 * Turns a chat message into something to keep or to work on. Collections, memories and review
 * reminders are written to the server through `write`, which lets one run at a time and reports
 * the outcome in a toast. The other actions stay on the phone or hand over: they open a note
 * draft, send a follow-up question, start a quiz, or open another screen with its fields filled
 * in.
 */
import { useState } from 'react';
import { api } from '@/api';
import { buildMessageActionHistory, formatMessageActionContext, messageActionTitle } from '@/chat/messageActions';
import type { ChatMessage, ChatTurnMessage } from '@/contracts/chat';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useBusyAction } from '@/core/react';
import { oneLine, takeUnits } from '@/core/text';
import type { ChatRoom } from './useChatRoom';
import type { SendMessage } from './useChatSend';

const DAY_MS = 86_400_000;
const PLAINER = '能不能换个更通俗、好懂的方式，再把刚才说的内容解释一遍？';

export type CreateKind = 'flowchart' | 'diagram' | 'document' | 'disease-mindmap' | 'quiz';
type Busy = 'collection' | 'memory' | 'review';

/**
 * oneLine runs first, so the limit counts the text as it will be shown.
 */
const cut = (text: string, count: number) => takeUnits(oneLine(text), count);

/** What can be made of a message: something kept, something learned, something drawn. */
export function useChatQuickActions(
  room: ChatRoom,
  sendMessage: SendMessage,
  handleGenerateQuestions: (messages: readonly ChatTurnMessage[], count: number) => Promise<boolean>,
) {
  const { token, curated, dialog, navigation, showToast } = room;
  const { run } = useBusyAction();
  const [quickBusy, setQuickBusy] = useState<Busy | null>(null);
  const [noteCapture, setNoteCapture] = useState<CapturedNoteSource | null>(null);

  /** One at a time; the menu shows which. */
  const write = (kind: Busy, failed: string, work: (token: string) => Promise<string>) =>
    run(async () => {
      // Signed out, the action ends without a busy mark or a toast.
      if (!token) return;
      setQuickBusy(kind);
      // The text a job resolves to is its toast. The second handler turns a failure into the
      // `failed` toast, so nothing is thrown here and the busy mark below is cleared either way.
      await work(token).then(showToast, () => showToast(failed));
      setQuickBusy(null);
    });

  return {
    quickBusy,
    noteCapture,
    closeNoteCapture: () => setNoteCapture(null),

    handleSaveCollection: ({ id, role, content }: ChatMessage, contextText: string) =>
      void write('collection', '收藏失败了，待会儿再试', async (asker) => {
        // Only a reply needs the question before it to be understood; the user's own words are
        // kept without context.
        const isReply = role === 'assistant';
        const { created } = await api.addCollection(asker, {
          kind: 'chat_message',
          sourceType: 'chat',
          sourceId: id,
          title: isReply ? '珀珀的回复' : '我的聊天内容',
          summary: cut(content, 1_000),
          detail: content,
          route: '聊天',
          routeParams: {
            collectionSnapshotVersion: 1,
            collectionContext: isReply ? takeUnits(contextText, 500) : '',
          },
        });
        // The same message can be saved again; `created` tells a new entry from an updated one.
        return created ? '已加入收藏夹' : '收藏内容已更新';
      }),

    handleSaveMemory: (text: string) =>
      void write('memory', '这次没记住，待会儿再试', async (asker) => {
        await api.addMemory(asker, cut(text, 400));
        return '珀珀记住了，可在偏好·记忆里管理';
      }),

    handleAddReview: (text: string) =>
      void write('review', '加入复习提醒失败了，待会儿再试', async (asker) => {
        // Due 86,400,000 ms from now, which is 24 hours: a tap at 15:00 reminds at 15:00 the next
        // day unless the clocks change. The text is cut to 40 units to serve as a title.
        await api.addTask(asker, `📚 复习：${cut(text, 40)}`, Date.now() + DAY_MS, 'none', 'study_review');
        return '已加入复习提醒，明天这个点提醒你～';
      }),

    openChatNoteCapture({ id, role, content }: ChatMessage, contextText: string) {
      const isReply = role === 'assistant';
      const text = content.trim();
      const context = contextText.trim();
      // This only fills the capture state; no server call is made here. The excerpt is limited to
      // 1,000 units, while the detail keeps the whole text and, for a reply with context, the
      // question behind it.
      setNoteCapture({
        id,
        type: 'chat',
        title: isReply ? '珀珀聊天摘录' : '我的聊天摘录',
        excerpt: takeUnits(text, 1_000),
        detail: isReply && context ? `${text}\n\n对话背景：\n${context}` : text,
        route: 'Tabs',
        routeParams: { screen: '聊天' },
      });
    },

    handleReexplain: () => void sendMessage(PLAINER),

    reportMessage(content: string) {
      // The same word goes into the dialog and the report, so both name an automatic reply as such
      // when the room is curated.
      const what = curated ? '自动回复' : 'AI 回复';
      // Ends with an empty reason heading, so the user can go on writing right below it. At most
      // 500 units of the reply are quoted.
      const prefill = `【被举报的${what}】\n${takeUnits(content.trim(), 500)}\n\n【举报理由】\n`;
      dialog.showDialog({
        title: '举报此回复',
        tone: 'danger',
        message: `把珀珀的这条${what}作为不当/错误内容举报给我们？`,
        actions: [
          { label: '取消', cancel: true },
          {
            label: '举报此回复',
            tone: 'danger',
            onPress: () => navigation.navigate('反馈', { initialCategory: 'content_report', prefill }),
          },
        ],
      });
    },

    runMessageCreateAction(kind: CreateKind, message: ChatMessage) {
      // Read from the ref when tapped, so rows that arrived since the last render are included.
      const history = buildMessageActionHistory(room.rows.current, message.id);
      const text = formatMessageActionContext(history);
      const title = messageActionTitle(message.content, kind === 'quiz' ? '聊天练习' : '聊天创作');
      // A quiz takes the history as messages and asks for 2 questions; the other kinds take it as
      // one formatted text.
      if (kind === 'quiz') void handleGenerateQuestions(history, 2);
      else if (kind === 'document') navigation.navigate('文档工坊', { initialTitle: title, initialRequest: text });
      else if (kind === 'disease-mindmap') {
        // The ending is removed before it is added, so a title that already has it does not get it
        // twice: “高血压思维导图” stays as it is, and “高血压” becomes the same.
        const initialTitle = takeUnits(`${title.replace(/思维导图$/u, '')}思维导图`, 30);
        const disease = { experience: 'disease', templateId: 'disease', initialTitle, initialInputText: text };
        navigation.navigate('疾病思维导图', disease);
      } else {
        // Two kinds are left here: a flowchart uses the 'decision' template and a diagram
        // 'classic_mind'. A new CreateKind without its own branch would also end up with
        // 'classic_mind'.
        const templateId = kind === 'flowchart' ? 'decision' : 'classic_mind';
        navigation.navigate('图示工坊', { templateId, initialTitle: title, initialInputText: text });
      }
    },
  };
}
