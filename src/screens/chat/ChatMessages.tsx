import { useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import type { MipoChatAvatar } from '@/chat/mipoChatAvatar';
import { createReplyScrollAnchor } from '@/chat/replyScrollAnchor';
import { ChatMessageRow } from '@/components/chat/ChatMessageRow';
import { SkillEnvelopeCard } from '@/components/chat/SkillEnvelopeCard';
import { ThinkingRow, TimeLabel } from '@/components/chat/ThinkingRow';
import { spacing } from '@/components/ui';
import { EndList, type EndListRef } from '@/components/ui/EndList';
import type { ChatMessage } from '@/contracts/chat';
import type { ChatPracticeQuestion, ChatSkillAction } from '@/contracts/skillEnvelope';
import { type ChatListItem, chatListItems } from './chatListItems';
import { CURATED_THINKING_LINES, MODEL_THINKING_LINES } from './chatScreenShared';
import { type ChatRoom, feedbackKeyOf } from './useChatRoom';

/**
 * Where the list stands: at its end for a new question, at the beginning of a reply that is taller than the window.
 * Whoever touches the list has the last word.
 */
export function useChatScroll() {
  const list = useRef<EndListRef<ChatListItem>>(null);
  const heights = useRef({ content: 0, window: 0 });
  const [anchoring, setAnchoring] = useState(false);
  const [anchor] = useState(() =>
    createReplyScrollAnchor({
      scrollToOffset(fromEnd) {
        const { content, window } = heights.current;
        list.current?.scrollToOffset({ offset: Math.max(0, content - window - fromEnd), animated: true });
        setAnchoring(false);
      },
      schedule: (task) => requestAnimationFrame(task),
    }),
  );
  const cancel = () => {
    anchor.cancel();
    setAnchoring(false);
  };
  return {
    list,
    anchor,
    /** The list leaves a reply that has just come to the anchor. */
    anchoring,
    cancel,
    scrollToLatest() {
      cancel();
      requestAnimationFrame(() => list.current?.scrollToEnd({ animated: true }));
    },
    scrollToReplyStart(messageId: string) {
      setAnchoring(true);
      anchor.request(messageId);
    },
    onContentSizeChange: (_: number, height: number) => {
      heights.current.content = height;
    },
    onLayout({ nativeEvent }: LayoutChangeEvent) {
      heights.current.window = nativeEvent.layout.height;
      anchor.setViewportHeight(nativeEvent.layout.height);
    },
  };
}

type ChatMessagesProps = {
  room: ChatRoom;
  scroll: ReturnType<typeof useChatScroll>;
  petName: string;
  petAvatar: MipoChatAvatar;
  /** What the pet is doing, when it is more than thinking. */
  doing: string | null;
  onLongPressMessage(message: ChatMessage): void;
  onTouch(): void;
  onAction(action: ChatSkillAction): void;
  onPracticeSelect(question: ChatPracticeQuestion, option: number): void;
  onPracticeSubmit(question: ChatPracticeQuestion): void;
  onSubmitMedicalFeedback(message: ChatMessage, helpful?: boolean): void;
};

const THINKING: ChatListItem = { id: '__thinking__', type: 'thinking' };
const keyOf = ({ id }: ChatListItem) => id;
const kindOf = ({ type }: ChatListItem) => type;

export function ChatMessages({ room, scroll, petName, petAvatar, doing, onTouch, ...on }: ChatMessagesProps) {
  const { messages, awaitingReply, curated, user, accountId, navigation } = room;
  const items = useMemo(() => chatListItems(messages), [messages]);
  const data = useMemo(() => (awaitingReply ? [...items, THINKING] : items), [items, awaitingReply]);
  const lines = curated ? CURATED_THINKING_LINES : MODEL_THINKING_LINES;
  const mySource = useMemo(() => (user?.avatarUrl ? { uri: user.avatarUrl } : null), [user?.avatarUrl]);
  const [myLetter = '我'] = (user?.displayName || user?.email || '我').trim().toUpperCase();

  const renderItem = ({ item }: { item: ChatListItem }) => {
    switch (item.type) {
      case 'time':
        return <TimeLabel text={item.text} />;
      case 'thinking':
        return (
          <ThinkingRow
            mipoAvatar={petAvatar}
            awaitingReply={awaitingReply}
            petName={petName}
            text={doing ?? `珀珀${lines[messages.length % lines.length]}`}
          />
        );
      case 'skill':
        return (
          <View
            onLayout={({ nativeEvent }) => scroll.anchor.measureTail(item.row.id, item.id, nativeEvent.layout.height)}
          >
            <SkillEnvelopeCard
              envelope={item.envelope}
              contentVersion={item.row.contentVersion}
              sending={awaitingReply}
              tokenStates={room.tokenStates.table}
              practiceAnswers={room.practiceAnswers.table}
              onAction={on.onAction}
              onPracticeSelect={on.onPracticeSelect}
              onPracticeSubmit={on.onPracticeSubmit}
            />
          </View>
        );
      case 'message':
        return (
          <ChatMessageRow
            msg={item.row}
            screenshotExpanded={room.openSources.table[item.id] === true}
            mipoAvatar={petAvatar}
            mood={room.moods.table[item.id]}
            meSource={mySource}
            meLetter={myLetter}
            assistantUserId={accountId ?? 'unknown'}
            medicalFeedback={room.ratings.table[feedbackKeyOf(item.row)]}
            onToggleScreenshotSource={(id) => room.openSources.set(id, room.openSources.get(id) ? undefined : true)}
            onLongPressMessage={on.onLongPressMessage}
            onOpenSettings={() => navigation.navigate('设置')}
            onMeasureReply={scroll.anchor.measureReply}
            onSubmitMedicalFeedback={on.onSubmitMedicalFeedback}
          />
        );
    }
  };

  return (
    <EndList
      ref={scroll.list}
      data={data}
      keyExtractor={keyOf}
      getItemType={kindOf}
      extraData={[
        room.tokenStates.table,
        room.practiceAnswers.table,
        room.ratings.table,
        room.openSources.table,
        doing,
      ]}
      renderItem={renderItem}
      follows={!scroll.anchoring}
      onContentSizeChange={scroll.onContentSizeChange}
      onLayout={scroll.onLayout}
      onTouchStart={scroll.cancel}
      onScrollBeginDrag={onTouch}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ paddingHorizontal: spacing.md, paddingVertical: spacing.md }}
    />
  );
}
