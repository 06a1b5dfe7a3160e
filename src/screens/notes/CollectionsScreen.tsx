/*
 * Lists the account's collected items, narrowed by a category and a submitted search. These two
 * make up the key of the server data, while the sheet and the search field merely change them.
 * Reading and saving both go through the collection reader, which is given `setCaptured`; whatever
 * lands in `captured` opens the note modal. A removal is confirmed first, and then the held page
 * is edited instead of being fetched again.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { errorCodeOf, NetworkError } from '@/api/errors';
import { COLLECTION_CATEGORIES, type CollectionCategory } from '@/collections/kinds';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import {
  Button,
  createThemedStyles,
  EmptyState,
  font,
  GlassHeaderScreen,
  Icon,
  iconSize,
  radius,
  SearchField,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { DataList } from '@/components/ui/DataList';
import { useServerData } from '@/components/useServerData';
import type { CollectionItem } from '@/contracts/collections';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useStableCallback } from '@/core/react';
import { openDestination } from '@/navigation/pendingNavigation';
import { useAuth } from '@/session/authContext';
import { CollectionCard } from './CollectionCard';
import { CollectionCategorySheet } from './CollectionCategorySheet';
import { CollectionReader } from './CollectionReader';
import { sourceOf } from './collectionSource';
import { useCollectionReader } from './useCollectionReader';

/**
 * The limit of the one request made for a key. No further page is asked for, so the count line
 * speaks of the loaded items, not of all that the account may hold.
 */
const MOST_SHOWN = 100;

/**
 * Each entry is spread into `EmptyState`, so its fields have to be props of that component. The
 * network hint doubles as the mark by which its error is recognised later.
 */
const PROBLEMS = {
  signedOut: {
    icon: 'person-circle-outline',
    title: '登录后查看收藏',
    hint: '收藏会跟随你的澄屿账号保存，请先登录后再试。',
  },
  network: {
    icon: 'cloud-offline-outline',
    title: '暂时连接不上服务器',
    hint: '请检查网络后重试，已经收藏的内容不会因此丢失。',
  },
  unknown: {
    icon: 'alert-circle-outline',
    title: '收藏夹暂时没有加载出来',
    hint: '请稍后重试；如果持续出现，可以通过“关于澄屿”里的联系方式反馈。',
  },
} as const;

/** What was collected all over the app: to be found, read, kept as a note, and followed back to where it came from. */
export function CollectionsScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const { token } = useAuth();
  const [category, setCategory] = useState<CollectionCategory>(COLLECTION_CATEGORIES[0]);
  const [choosing, setChoosing] = useState(false);
  const [search, setSearch] = useState('');
  // `search` follows the typing and `query` changes on submit or clear. Only `query` is part of
  // the key, so typing sends no requests.
  const [query, setQuery] = useState('');
  const [captured, setCaptured] = useState<CapturedNoteSource | null>(null);
  const reader = useCollectionReader(setCaptured);

  // As a JSON array the two parts stay apart whatever the learner types.
  const page = useServerData({
    key: JSON.stringify([category.key, query]),
    ask: async (asker) => {
      // "all" is a choice of this screen; the request expresses it by leaving out the kind.
      const kind = category.key === 'all' ? undefined : category.key;
      try {
        return await api.getCollections(asker, { kind, q: query, limit: MOST_SHOWN });
      } catch (error) {
        // The error comes back from the page as text, so a lost connection is given a known
        // message that can be compared below. Other errors pass through and end up as the unknown
        // problem.
        throw error instanceof NetworkError ? new Error(PROBLEMS.network.hint) : error;
      }
    },
    failed: PROBLEMS.unknown.hint,
  });
  const { error } = page;
  const missed = error === PROBLEMS.network.hint ? PROBLEMS.network : PROBLEMS.unknown;
  // Being signed out goes before any error. With a token and no error there is no problem.
  const problem = token ? error && missed : PROBLEMS.signedOut;
  // A problem empties the rows, so that it takes the place of items held from before. Undefined,
  // unlike an empty list, means that nothing has been loaded yet.
  const items = problem ? [] : page.data?.items;

  // The card callbacks are wrapped to keep their identity, or the memoised cards would render
  // again with each letter typed.
  const openSource = useStableCallback((item: CollectionItem) => {
    const source = sourceOf(item);
    // An item that leads nowhere shows what is known of it instead; a missing summary or detail
    // leaves no blank lines.
    if (source) openDestination(source);
    else dialog.showNotice({ title: item.title, message: [item.summary, item.detail].filter(Boolean).join('\n\n') });
  });

  const remove = useStableCallback((item: CollectionItem) => {
    dialog.showDialog({
      title: '取消收藏？',
      message: '只会从收藏夹移除，不会删除原聊天、错题或笔记。',
      tone: 'danger',
      actions: [
        { label: '取消', cancel: true },
        { label: '移除', tone: 'danger', onPress: () => void removeNow(item) },
      ],
    });
  });

  async function removeNow({ id }: CollectionItem) {
    if (!token) return;
    try {
      await api.deleteCollection(token, id);
    } catch (failure) {
      // Gone already, such as after an answer that was lost.
      if (errorCodeOf(failure) !== 'not_found') {
        dialog.showNotice({ title: '暂时没移除', tone: 'danger', message: '收藏还在，请稍后再试。' });
        return;
      }
    }
    // Reached after a success and after `not_found` alike, since the item is gone in both cases.
    // Filtering by id does no harm if it has left the list already.
    page.adopt((held) => ({ items: held.items.filter((item) => item.id !== id) }));
  }

  // The flag tells the reader whether the item was opened to be read or to be saved. A retry
  // passes on the flag of the reading that failed.
  const read = useStableCallback((item: CollectionItem) => void reader.open(item, false));
  const save = useStableCallback((item: CollectionItem) => void reader.open(item, true));

  // The signed-out state has no reload button, because asking again cannot help without a token.
  return (
    <GlassHeaderScreen title="收藏夹" onBack={navigation.goBack}>
      <DataList
        page={page}
        rows={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <CollectionCard item={item} onRead={read} onSave={save} onOpenSource={openSource} onRemove={remove} />
        )}
        header={
          <View style={styles.head}>
            <SearchField
              value={search}
              onChangeText={setSearch}
              onClear={() => setQuery('')}
              onSubmitEditing={() => setQuery(search.trim())}
              placeholder="搜索聊天、题目或知识点"
            />
            <CategoryButton category={category} open={choosing} onPress={() => setChoosing(true)} />
            {items && !problem ? <Text style={styles.count}>{countLine(items)}</Text> : null}
          </View>
        }
        empty={
          problem ? (
            <EmptyState
              {...problem}
              action={
                problem === PROBLEMS.signedOut ? null : (
                  <Button label="重新加载" variant="secondary" size="sm" icon="refresh" onPress={page.reload} />
                )
              }
            />
          ) : (
            <EmptyState
              icon="bookmarks-outline"
              title="还没有收藏"
              hint="长按珀珀消息，或在答题解析下选择“收藏到收藏夹”。长期记忆仍只用来让珀珀记住你的偏好。"
            />
          )
        }
      />
      <CollectionCategorySheet
        visible={choosing}
        categories={COLLECTION_CATEGORIES}
        selectedKey={category.key}
        onClose={() => setChoosing(false)}
        onSelect={(key) => {
          const chosen = COLLECTION_CATEGORIES.find((one) => one.key === key);
          // The sheet hands back a plain string. A key without a category leaves the choice as it
          // was and the sheet open.
          if (!chosen) return;
          setCategory(chosen);
          setChoosing(false);
        }}
      />
      <CollectionReader
        reading={reader.reading}
        onClose={reader.close}
        onRetry={(reading) => void reader.open(reading.item, reading.save)}
        onOpenSource={(item) => {
          // The reader closes first, so that its modal does not cover the source or the notice
          // that comes up instead.
          reader.close();
          openSource(item);
        }}
        onSave={reader.keepAsNote}
      />
      <SaveToMipoNotesModal
        visible={captured !== null}
        token={token}
        source={captured}
        onClose={() => setCaptured(null)}
        onSaved={() => dialog.showNotice({ title: '已保存到珀珀笔记', tone: 'success' })}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/** 共 6 条 · 4 道题 · 2 条聊天 */
function countLine(items: readonly CollectionItem[]): string {
  const count = (...kinds: string[]) => items.filter(({ kind }) => kinds.includes(kind)).length;
  // Wrong questions count as questions. Other kinds appear in the total alone, so the parts may
  // add up to less: two questions, one wrong question and two items of another kind give "共 5 条 ·
  // 3 道题".
  const questions = count('question', 'wrong_question');
  const chats = count('chat_message');
  // A count of zero yields false, which the filter removes together with its separator.
  return [`共 ${items.length} 条`, questions > 0 && `${questions} 道题`, chats > 0 && `${chats} 条聊天`]
    .filter(Boolean)
    .join(' · ');
}

type CategoryButtonProps = { category: CollectionCategory; open: boolean; onPress(): void };

function CategoryButton({ category: { label, icon }, open, onPress }: CategoryButtonProps) {
  const { colors } = useAppTheme();
  // The spoken label names the current category, and the expanded state follows the sheet that the
  // button opens.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`选择收藏分类，当前${label}`}
      accessibilityState={{ expanded: open }}
      aria-expanded={open}
      onPress={onPress}
      style={({ pressed }) => [styles.category, pressed && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.lg} color={colors.brand} />
      <View style={styles.fill}>
        <Text style={styles.caption}>收藏分类</Text>
        <Text style={styles.chosen}>{label}</Text>
      </View>
      <Text style={styles.caption}>点此选择</Text>
      <Icon name="chevron-down" size={iconSize.md} color={colors.muted} />
    </Pressable>
  );
}

/**
 * The category button has a minimum height instead of a fixed one, so it can grow with larger
 * text.
 */
const styles = createThemedStyles((colors) => ({
  head: { gap: spacing.md },
  category: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 56,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  fill: { flex: 1 },
  caption: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  chosen: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.ink },
  count: { fontSize: font.small, color: colors.muted },
  pressed: { opacity: 0.6 },
}));
