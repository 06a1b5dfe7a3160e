/*
 * Draws the conversation as one list of time labels, messages, skill cards and a thinking row. The
 * messages of the room are first turned into list items; while a reply is awaited one more item is
 * added at the end. Each item type has its own row, which reads its extra state, such as ratings
 * or practice answers, from tables in the room. Reply and card heights are reported to the scroll
 * anchor, and what the user does goes out through callbacks or back into the room.
 */
import { useMemo } from 'react';
import { useWindowDimensions, View } from 'react-native';
import type { MipoChatAvatar } from '@/chat/mipoChatAvatar';
import { ChatMessageRow } from '@/components/chat/ChatMessageRow';
import { SkillEnvelopeCard } from '@/components/chat/SkillEnvelopeCard';
import { ThinkingRow, TimeLabel } from '@/components/chat/ThinkingRow';
import { spacing } from '@/components/ui';
import { EndList } from '@/components/ui/EndList';
import type { ChatMessage } from '@/contracts/chat';
import type { ChatPracticeQuestion, ChatSkillAction } from '@/contracts/skillEnvelope';
import { CHAT_COLUMN } from './ChatComposerStage';
import { type ChatListItem, chatListItems } from './chatListItems';
import { CURATED_THINKING_LINES, MODEL_THINKING_LINES } from './chatScreenShared';
import { type ChatRoom, feedbackKeyOf } from './useChatRoom';
import type { ReplyAnchor } from './useReplyAnchor';

type ChatMessagesProps = {
  room: ChatRoom;
  scroll: ReplyAnchor;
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

/**
 * One constant object, so the row keeps the same identity and key through every render of the
 * wait.
 */
const THINKING: ChatListItem = { id: '__thinking__', type: 'thinking' };
const keyOf = ({ id }: ChatListItem) => id;
const kindOf = ({ type }: ChatListItem) => type;

export function ChatMessages({ room, scroll, petName, petAvatar, doing, onTouch, ...on }: ChatMessagesProps) {
  const { messages, awaitingReply, curated, user, accountId, navigation } = room;
  const items = useMemo(() => chatListItems(messages), [messages]);
  // Built apart from the items, so that starting or ending a wait does not convert all messages
  // again.
  const data = useMemo(() => (awaitingReply ? [...items, THINKING] : items), [items, awaitingReply]);
  const lines = curated ? CURATED_THINKING_LINES : MODEL_THINKING_LINES;
  // Memoised on the address so that the image source stays the same object between renders. An
  // empty address gives null, as does a missing one.
  const mySource = useMemo(() => (user?.avatarUrl ? { uri: user.avatarUrl } : null), [user?.avatarUrl]);
  // Takes the first character of the name, or of the email when the name is empty: 'anna' gives
  // 'A'. Destructuring a string goes by code points, so an emoji is not cut in half. A name of
  // spaces trims to nothing and falls back to '我'.
  const [myLetter = '我'] = (user?.displayName || user?.email || '我').trim().toUpperCase();

  const { width } = useWindowDimensions();
  // Centres the column by padding instead of narrowing the list, so the whole width still scrolls.
  // A window 200 wider than CHAT_COLUMN adds 100 to the normal spacing on each side; a narrower
  // one adds nothing.
  const side = spacing.md + Math.max(0, (width - CHAT_COLUMN) / 2);

  const renderItem = ({ item }: { item: ChatListItem }) => {
    switch (item.type) {
      case 'time':
        return <TimeLabel text={item.text} />;
      // A given activity text wins over the stock lines. Otherwise the message count picks the
      // line, so it stays put while the count does: with 7 messages and 3 lines it would be the
      // one at index 1.
      case 'thinking':
        return (
          <ThinkingRow
            mipoAvatar={petAvatar}
            awaitingReply={awaitingReply}
            petName={petName}
            text={doing ?? `珀珀${lines[messages.length % lines.length]}`}
          />
        );
      // The card's height is reported under both the message id and the item id, so the anchor can
      // tell which reply a card belongs to and which card it is.
      case 'skill':
        return (
          <View onLayout={({ nativeEvent }) => scroll.measureTail(item.row.id, item.id, nativeEvent.layout.height)}>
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
      // An opened source is stored as true and closed again by setting undefined, so only an exact
      // true counts as expanded. Ratings are looked up by feedbackKeyOf and not by the item id.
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
            onMeasureReply={scroll.measureReply}
            onSubmitMedicalFeedback={on.onSubmitMedicalFeedback}
          />
        );
    }
  };

  // The anchor's props are spread first, so props written after them win if names collide. The
  // tables and the activity text can change while data remains the same array, so extraData has to
  // name them for visible rows to be drawn again.
  return (
    <EndList
      {...scroll.listProps}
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
      onScrollBeginDrag={onTouch}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ paddingHorizontal: side, paddingVertical: spacing.md }}
    />
  );
}
