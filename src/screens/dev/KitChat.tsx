/*
 * Exercises the chat list with generated messages and buttons that append, prepend, lengthen and
 * scroll. The messages live in one state array ordered by rising id, and the ids double as list
 * keys. Each bubble reports its height to useReplyAnchor, which also supplies the list props and
 * the scroll calls.
 */
import { useNavigation } from '@react-navigation/native';
import { memo, useState } from 'react';
import { Text, View } from 'react-native';
import { AppHeader, Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { EndList } from '@/components/ui/EndList';
import { useReplyAnchor } from '../chat/useReplyAnchor';

type Message = { id: number; mine: boolean; text: string };

/**
 * Repeated 0 to 10 times in a generated message: 7919 leaves 10 when divided by 11, so id 1 gets
 * ten copies, id 2 nine and id 11 none.
 */
const SENTENCE = '先把今天最难的一张卡片看完，其余的慢慢来。';

/** Long and short ones in an order that looks like chance but is the same each time. */
const message = (id: number): Message => ({
  id,
  mine: id % 3 === 0,
  text: `第 ${id} 条。${SENTENCE.repeat(Math.abs(id * 7919) % 11)}`,
});

/** A conversation of 5,000 messages. */
export function KitChat() {
  useAppTheme();
  const { goBack } = useNavigation();
  const { listProps, scrollToLatest, scrollToReplyStart, measureReply } = useReplyAnchor();
  // The function form builds the 5,000 messages on the first render only.
  const [messages, setMessages] = useState(() => Array.from({ length: 5000 }, (_, id) => message(id)));
  // The id is read from the held array inside the update, so two quick presses still get
  // consecutive ids.
  const add = () => setMessages((held) => [...held, message((held.at(-1)?.id ?? 0) + 1)]);
  const reply = () => {
    // Worked out before the update because scrollToReplyStart needs the same id, as the string the
    // list uses for its key.
    const id = (messages.at(-1)?.id ?? 0) + 1;
    setMessages((held) => [...held, { id, mine: false, text: `珀珀的长回答。${SENTENCE.repeat(60)}` }]);
    scrollToReplyStart(String(id));
  };
  // Ids count down past zero: the first press adds -30 to -1 in front of 0, the next -60 to -31.
  // Keys stay unique, and message takes the absolute value so the repeat count is not negative.
  const earlier = () =>
    setMessages((held) => [...Array.from({ length: 30 }, (_, at) => message(held[0].id - 30 + at)), ...held]);
  // Only the last message is replaced, which imitates a reply that is still being written.
  const grow = () =>
    setMessages((held) => held.map((one, at) => (at < held.length - 1 ? one : { ...one, text: one.text + SENTENCE })));
  return (
    <View style={styles.page}>
      <AppHeader title="对话列表" eyebrow={`${messages.length} 条`} onBack={goBack} />
      <EndList
        {...listProps}
        data={messages}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => <Bubble {...item} onMeasure={measureReply} />}
        contentContainerStyle={styles.list}
      />
      <View style={styles.actions}>
        <Button label="来一条" size="sm" onPress={add} />
        <Button label="长回答" size="sm" onPress={reply} />
        <Button label="说下去" size="sm" variant="secondary" onPress={grow} />
        <Button label="更早的" size="sm" variant="secondary" onPress={earlier} />
        <Button label="到最新" size="sm" variant="ghost" onPress={scrollToLatest} />
      </View>
    </View>
  );
}

type BubbleProps = Message & { onMeasure(id: string, height: number): void };

/**
 * The row spreads its item, so memo compares id, mine, text and onMeasure separately. When the
 * last message grows, the other bubbles can skip rendering as long as onMeasure stays the same
 * function.
 */
const Bubble = memo(function Bubble({ id, mine, text, onMeasure }: BubbleProps) {
  useAppTheme();
  return (
    <View
      onLayout={({ nativeEvent }) => onMeasure(String(id), nativeEvent.layout.height)}
      style={[styles.bubble, mine && styles.mine]}
    >
      <Text style={[styles.text, mine && styles.myText]}>{text}</Text>
    </View>
  );
});

const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  list: { padding: spacing.lg },
  bubble: {
    alignSelf: 'flex-start',
    maxWidth: '84%',
    marginBottom: spacing.md,
    padding: spacing.md,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  mine: { alignSelf: 'flex-end', backgroundColor: colors.brand },
  text: { color: colors.ink, fontSize: font.body, lineHeight: 22 },
  myText: { color: colors.onBrand },
  actions: { flexDirection: 'row', justifyContent: 'center', gap: spacing.sm, padding: spacing.md },
}));
