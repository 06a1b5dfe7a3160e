/*
 * Shows a bottom sheet in which the user picks one of their own footprints, notes or collected
 * things to go with a question. The outer component decides which tab an opening starts on and
 * gives each opening a fresh inner shelf. The shelf holds the chosen tab and the search text,
 * feeds them to the loading hook, and shows either one status message or the rows that came back.
 * Tapping a row hands its reference to the parent, which also has to close the sheet.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { CHAT_USER_REFERENCE_LABELS } from '@/chat/chatReferences';
import {
  AppBottomSheet,
  accentWash,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  SearchField,
  spacing,
  Tabs,
  useAppTheme,
} from '@/components/ui';
import type { ChatUserReferenceDraft } from '@/contracts/chatContext';
import { useLast } from '@/core/react';
import { blankControls, oneLine, takeUnits } from '@/core/text';
import { REFERENCE_ICONS } from './referenceIcons';
import { useChatReferences } from './useChatReferences';

type Kind = ChatUserReferenceDraft['kind'];
/**
 * The order of the tabs.
 */
const KINDS: readonly Kind[] = ['footprint', 'note', 'collection'];
/**
 * Limits only the preview in a row. The reference that is handed over keeps its whole excerpt.
 */
const EXCERPT = 180;

type ChatReferencePickerProps = {
  visible: boolean;
  token: string | null;
  accountId: string | null;
  /**
   * Null starts on footprints.
   */
  initialKind: Kind | null;
  onClose(): void;
  onSelect(reference: ChatUserReferenceDraft): void;
};

/** The user's own footprints, notes and collected things, one of which goes along with the next question. */
export function ChatReferencePicker({ visible, initialKind, onClose, ...rest }: ChatReferencePickerProps) {
  // Each opening starts afresh.
  const { last, count } = useLast(visible ? (initialKind ?? 'footprint') : null);
  // The key joins the kind and the count, as in 'note2', so a change of either mounts a new shelf
  // and drops the old tab and search text.
  return (
    <AppBottomSheet
      visible={visible}
      title="引用我的内容"
      subtitle="只把你选中的这一条交给珀珀，不会自动翻看其它私人内容"
      maxHeight="86%"
      onClose={onClose}
    >
      {last ? <Shelf key={`${last}${count}`} visible={visible} firstKind={last} {...rest} /> : null}
    </AppBottomSheet>
  );
}

type ShelfProps = Pick<ChatReferencePickerProps, 'visible' | 'token' | 'accountId' | 'onSelect'> & { firstKind: Kind };

/**
 * The first kind is read only when the shelf is mounted. After that the tab is the shelf's own
 * state, and a new first kind takes effect through the key above.
 */
function Shelf({ visible, firstKind, token, accountId, onSelect }: ShelfProps) {
  const { colors } = useAppTheme();
  const [kind, setKind] = useState(firstKind);
  const [search, setSearch] = useState('');
  // Loading, the typing pause and the dropping of late answers are left to this hook. The raw
  // search text goes in with each keystroke.
  const { items, loading, error } = useChatReferences({ visible, kind, search, token, accountId });
  const label = CHAT_USER_REFERENCE_LABELS[kind];

  // The order matters: loading hides an older error, and an error hides items. Null means that
  // there are rows to show. With no items, a search of two spaces is trimmed to nothing, so the
  // message says that there is nothing yet and not that nothing matched.
  const told = loading
    ? `正在整理你的${label}…`
    : (error ?? (items.length > 0 ? null : search.trim() ? `没有找到匹配的${label}` : `还没有可引用的${label}`));
  return (
    <View style={styles.shelf}>
      <Tabs
        choices={KINDS.map((value) => ({
          value,
          label: CHAT_USER_REFERENCE_LABELS[value],
          icon: REFERENCE_ICONS[value],
        }))}
        chosen={kind}
        onChoose={(next) => {
          // Both updates happen in one event and are drawn together, so the new kind is not asked
          // for with the search text of the old one.
          setKind(next);
          setSearch('');
        }}
      />
      <SearchField value={search} onChangeText={setSearch} placeholder={`搜索${label}`} />
      {told ? (
        <View accessibilityLiveRegion="polite" style={styles.told}>
          {loading ? (
            <ActivityIndicator color={colors.brandSoft} />
          ) : (
            <Icon name={error ? 'alert-circle-outline' : REFERENCE_ICONS[kind]} size={28} color={colors.faint} />
          )}
          <Text style={styles.toldText}>{told}</Text>
        </View>
      ) : (
        items.map((item) => <ReferenceRow key={item.id} reference={item} onPress={() => onSelect(item)} />)
      )}
    </View>
  );
}

function ReferenceRow({ reference, onPress }: { reference: ChatUserReferenceDraft; onPress(): void }) {
  const { colors } = useAppTheme();
  // The excerpt is cleaned of control characters and line breaks before it is cut, so the limit
  // counts what can be seen. The row then shows at most two lines of it.
  const { kind, title, excerpt } = reference;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`引用${CHAT_USER_REFERENCE_LABELS[kind]}：${title}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.bubble}>
        <Icon name={REFERENCE_ICONS[kind]} size={iconSize.md} color={colors.brandDark} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text numberOfLines={2} style={styles.excerpt}>
          {takeUnits(oneLine(blankControls(excerpt)), EXCERPT)}
        </Text>
      </View>
      <Icon name="add-circle-outline" size={iconSize.xl} color={colors.brand} />
    </Pressable>
  );
}

/**
 * The least width of 0 on the texts lets them shrink inside the row, so that a long title is
 * shortened and does not push the add icon out.
 */
const styles = createThemedStyles((colors) => ({
  // The sheet keeps its height while lists of different lengths come and go.
  shelf: { gap: spacing.md, minHeight: 420 },
  told: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xxxl },
  toldText: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  pressed: { opacity: 0.75 },
  bubble: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: accentWash(colors),
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  title: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.ink },
  excerpt: { fontSize: font.small, lineHeight: 18, color: colors.muted },
}));
