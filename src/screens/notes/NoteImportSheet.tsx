/*
 * Lets the user pick study records in a bottom sheet and turns them into one section of text for a
 * note. The parent holds `source`, which says what list is shown; the sheet asks for another list,
 * or to be closed, through `onShow`. `Records` matches each kind of source with its request, its
 * row text and its formatter, and hands them to the generic `Choice`, which keeps the marks and
 * calls `onInsert`. Card decks take one step more: `Decks` lists them, and choosing one shows its
 * cards.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { api } from '@/api';
import {
  AppBottomSheet,
  Button,
  createThemedStyles,
  DataState,
  ErrorLine,
  font,
  Icon,
  iconSize,
  NavRow,
  RowGroup,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import { shortDateLabel } from '@/core/days';
import { useLast } from '@/core/react';
import { formatChatMessagesForNote, formatMemoryCardsForNote, formatWrongQuestionsForNote } from '@/notes/importFormat';
import {
  cardsOf,
  chatMessagesOf,
  decksOf,
  type ImportedDeck,
  type ReviewKind,
  wrongQuestionsOf,
} from '@/notes/importSources';

/** What the sheet offers to choose from. */
export type ImportSource =
  | { kind: 'wrong' }
  | { kind: 'chat' }
  | { kind: 'decks'; reviewKind: ReviewKind }
  | { kind: 'cards'; deck: ImportedDeck };

/**
 * The switch has no default, so that a new kind of `ImportSource` without a title is caught by the
 * type check on the string to be returned.
 */
function titleOf(source: ImportSource): string {
  switch (source.kind) {
    case 'wrong':
      return '选择要整理的错题';
    case 'chat':
      return '选择要沉淀的对话';
    case 'decks':
      return source.reviewKind === 'memory_card' ? '选择记忆卡组' : '选择知识卡组';
    case 'cards':
      return source.deck.title;
  }
}

type NoteImportSheetProps = {
  /** Null closes the sheet. */
  source: ImportSource | null;
  onShow(source: ImportSource | null): void;
  /** Gets the chosen records as one section, and how many they are. */
  onInsert(section: string, count: number): void;
};

/** Study records to be added to a note. */
export function NoteImportSheet({ source, onShow, onInsert }: NoteImportSheetProps) {
  // `visible` follows `source`, but title and list follow `last`, so the sheet still has something
  // to draw while it closes and `source` is already null. As long as there is no last source,
  // nothing is rendered.
  const { last } = useLast(source);
  if (!last) return null;
  // Cards alone have a list to go back to. The deck carries its own `reviewKind`, so going back
  // leads to the decks of the same kind without the path being remembered.
  const back =
    last.kind === 'cards'
      ? {
          label: '返回卡组列表',
          onPress: () => onShow({ kind: 'decks', reviewKind: last.deck.reviewKind }),
        }
      : undefined;
  return (
    <AppBottomSheet
      visible={source !== null}
      title={titleOf(last)}
      back={back}
      onClose={() => onShow(null)}
      scrollable={false}
      spoken={{ close: '关闭导入' }}
    >
      {/* Another list is another question: what the last one still answers is dropped with it. */}
      <Records key={JSON.stringify(last)} source={last} onShow={onShow} onInsert={onInsert} />
    </AppBottomSheet>
  );
}

/**
 * Each case fixes the record type of its `Choice`: what `ask` resolves to is what `textOf` and
 * `format` receive. `textOf` shapes the row on the screen and `format` the text for the note, so
 * changing one leaves the other as it is.
 */
function Records({ source, onShow, onInsert }: NoteImportSheetProps & { source: ImportSource }) {
  switch (source.kind) {
    case 'wrong':
      return (
        <Choice
          ask={async (token) => wrongQuestionsOf(await api.getExamWrong(token, false, true))}
          failed="错题没拉取成功，请重试。"
          empty="错题本目前是空的。"
          textOf={({ question }) => question}
          format={(questions) => formatWrongQuestionsForNote(questions, shortDateLabel())}
          onInsert={onInsert}
        />
      );
    case 'chat':
      return (
        <Choice
          ask={async (token) => chatMessagesOf(await api.getChatMessages(token))}
          failed="聊天记录没拉取成功，请重试。"
          empty="最近还没有聊天记录。"
          textOf={({ role, content }) => `${role === 'user' ? '我' : '珀珀'}：${content}`}
          format={(messages) => formatChatMessagesForNote(messages, shortDateLabel())}
          onInsert={onInsert}
        />
      );
    case 'cards':
      return (
        <Choice
          ask={async (token) => cardsOf(await api.getMemoryCardDeckCards(token, source.deck.id))}
          failed="卡片没拉取成功，请重试。"
          empty="这个卡组里没有可导入的卡片。"
          textOf={({ front }) => front}
          format={(cards) => formatMemoryCardsForNote(source.deck.title, cards)}
          onInsert={onInsert}
        />
      );
    case 'decks':
      // Choosing a deck inserts nothing. It reports a new source, and the changed key above then
      // mounts a fresh `Choice` for that deck's cards.
      return <Decks reviewKind={source.reviewKind} onChoose={(deck) => onShow({ kind: 'cards', deck })} />;
  }
}

type DecksProps = { reviewKind: ReviewKind; onChoose(deck: ImportedDeck): void };

/**
 * One request serves both kinds of deck, and `decksOf` is told which kind is wanted. The `?.` on
 * `page.data` is needed because the rows are built here before `Loaded` decides whether to show
 * them, also while there is no data yet.
 */
function Decks({ reviewKind, onChoose }: DecksProps) {
  const page = useServerData({
    ask: async (token) => decksOf(await api.getMemoryCardDecks(token, 'active'), reviewKind),
    failed: '卡组没拉取成功，请重试。',
  });
  return (
    <Loaded page={page} empty="还没有这一类卡组。生成过的卡组会出现在这里。">
      <RowGroup>
        {page.data?.map((deck, at, decks) => (
          <NavRow
            key={deck.id}
            title={deck.title}
            subtitle={`${deck.cardCount} 张卡`}
            last={at === decks.length - 1}
            onPress={() => onChoose(deck)}
          />
        ))}
      </RowGroup>
    </Loaded>
  );
}

/**
 * `ask` gets the session token and resolves to the records themselves; `failed` and `empty` are
 * the texts for a request that failed and for a list without records.
 */
type ChoiceProps<T> = {
  ask(token: string): Promise<T[]>;
  failed: string;
  empty: string;
  textOf(item: T): string;
  format(chosen: T[]): string;
  onInsert(section: string, count: number): void;
};

/**
 * Marks are kept by object identity, which is why `T` must be an object: two records with equal
 * text can be marked separately. Objects from a new answer match no old marks, and `chosen` is
 * taken from `items`, so a record that is no longer listed is neither counted nor inserted. It
 * also follows the order of the list: marking the third and then the first inserts the first and
 * then the third.
 */
function Choice<T extends object>({ ask, failed, empty, textOf, format, onInsert }: ChoiceProps<T>) {
  useAppTheme();
  const page = useServerData({ ask, failed });
  const [marked, setMarked] = useState<ReadonlySet<T>>(new Set());
  const items = page.data ?? [];
  const chosen = items.filter((item) => marked.has(item));

  function toggle(item: T) {
    // A copy, since React would see no change in a set that was altered in place.
    const next = new Set(marked);
    // `delete` returns false when the item was not marked, and that is the case in which it gets
    // added.
    if (!next.delete(item)) next.add(item);
    setMarked(next);
  }

  // The first button clears only when everything is marked. With 3 of 5 records marked it marks
  // all 5; pressed again, it leaves none. Inserting is disabled at 0, so `format` gets no empty
  // list from here.
  const footer = (
    <View style={styles.footer}>
      <Button
        label="全选/清空"
        variant="ghost"
        onPress={() => setMarked(new Set(chosen.length === items.length ? [] : items))}
      />
      <Button
        label={`插入所选 ${chosen.length} 条`}
        disabled={chosen.length === 0}
        style={styles.fill}
        onPress={() => onInsert(format(chosen), chosen.length)}
      />
    </View>
  );
  return (
    <Loaded page={page} empty={empty} footer={footer}>
      {items.map((item, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the records have no name of their own, and keep their places
        <ItemRow key={place} text={textOf(item)} checked={marked.has(item)} onPress={() => toggle(item)} />
      ))}
    </Loaded>
  );
}

type LoadedProps = {
  page: { data: unknown[] | null; error: string | null; reload(): unknown };
  empty: string;
  footer?: ReactNode;
  children: ReactNode;
};

/** The list, or why there is none. */
function Loaded({ page, empty, footer, children }: LoadedProps) {
  // The order of the checks matters. An error counts here only while there is no data, so a list
  // that is already held stays in sight when a later request fails. Data that is still null goes
  // to `DataState`, and an empty array gets the `empty` text without a footer, as there is nothing
  // to choose.
  useAppTheme();
  if (!page.data && page.error) {
    return (
      <View style={styles.failed}>
        <ErrorLine text={page.error} />
        <Button
          label="重试"
          accessibilityLabel="重试加载导入内容"
          variant="secondary"
          size="sm"
          icon="refresh"
          style={styles.retry}
          onPress={page.reload}
        />
      </View>
    );
  }
  if (!page.data) return <DataState page={page} />;
  if (page.data.length === 0) return <Text style={styles.empty}>{empty}</Text>;
  return (
    <>
      <ScrollView keyboardShouldPersistTaps="handled" style={styles.list}>
        {children}
      </ScrollView>
      {footer}
    </>
  );
}

type ItemRowProps = { text: string; checked: boolean; onPress(): void };

/**
 * Long texts are cut to two lines on the screen only; the formatter works on the whole record.
 */
function ItemRow({ text, checked, onPress }: ItemRowProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityState={{ checked }}
      aria-checked={checked}
      onPress={onPress}
      style={({ pressed }) => [styles.item, pressed && styles.pressed]}
    >
      <Icon
        name={checked ? 'checkbox' : 'square-outline'}
        size={iconSize.xl}
        color={checked ? colors.brand : colors.muted}
      />
      <Text numberOfLines={2} style={styles.itemText}>
        {text}
      </Text>
    </Pressable>
  );
}

/**
 * `list` may shrink but not grow: a short list leaves no gap above the footer, and a long one
 * scrolls and leaves the footer its room. The sheet is set to `scrollable={false}` for this, so
 * that the list is what scrolls.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  list: { flexGrow: 0, flexShrink: 1 },
  empty: {
    paddingVertical: spacing.xxl,
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
    color: colors.muted,
  },
  failed: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xxl },
  retry: { alignSelf: 'center' },
  item: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 52, paddingVertical: spacing.sm },
  itemText: { flex: 1, fontSize: font.body, lineHeight: 21, color: colors.ink },
  footer: { flexDirection: 'row', gap: spacing.sm, paddingTop: spacing.md },
  pressed: { opacity: 0.6 },
}));
