/*
 * Lists the pet's long-term memories, lets the user add, edit, pin and delete them, and asks for a
 * decision on candidates noticed in chats. useMemories supplies the loaded page, the set of
 * running operations and every change, and its result is handed down to the header and the cards.
 * The components keep only local state: the text being typed and the memory being edited. A busy
 * key is either a memory id, a candidate id or 'add', so each control can show its own progress.
 */
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  EmptyState,
  ErrorLine,
  FormSheet,
  font,
  GlassHeaderScreen,
  Icon,
  iconSize,
  RoundButton,
  radius,
  SectionHeader,
  spacing,
  TextField,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import type { MemoryCandidate, MemoryItem } from '@/contracts/memory';
import { useAuth } from '@/session/authContext';
import { type MemoryRow, memoryKindOf, memoryRows } from './memoryRows';
import { type Memories, useMemories } from './useMemories';

/**
 * Shared by the field for adding and the editor, so a memory of full length can also be edited in
 * full.
 */
const LONGEST = 500;

/** What the pet knows about the user, who has the last word on it. */
export function MemoryScreen() {
  // The key gives each account its own page, so an open editor or half-typed text does not carry
  // over to another one.
  return <MemoryPage key={useAuth().accountId} />;
}

function MemoryPage() {
  const { goBack } = useNavigation();
  const dialog = useAppDialog();
  // The hook asks its questions through this dialog, which appears only because dialog.dialog is
  // rendered at the end of the page.
  const memories = useMemories(dialog);
  // The memory as it was when edit was tapped. Null removes the sheet entirely, so each opening
  // starts with that memory's text.
  const [editing, setEditing] = useState<MemoryItem | null>(null);
  const { data, error, reload } = memories.page;
  // Builds the mixed list of headings and memories again only when the loaded array changes, not
  // at every render.
  const rows = useMemo(() => memoryRows(data?.memories ?? []), [data?.memories]);
  // While loading, data is undefined and the comparison gives false, so the hint does not flash
  // up. It also stays away when candidates are waiting or the loading failed.
  const isEmpty = data?.candidates.length === 0 && !error;
  // The rows stay the same when a pin operation starts, so pinning goes in as extraData to have
  // the visible cards redrawn. getItemType keeps headings and cards apart, so the list does not
  // reuse one for the other.
  return (
    <GlassHeaderScreen eyebrow="记忆管理" title="珀珀记得的你" onBack={goBack}>
      <TopList<MemoryRow>
        data={rows}
        keyExtractor={({ key }) => key}
        getItemType={(row) => ('heading' in row ? 'heading' : 'memory')}
        extraData={memories.pinning}
        renderItem={({ item }) =>
          'heading' in item ? (
            <Heading text={item.heading} />
          ) : (
            <MemoryCard memory={item.memory} memories={memories} onEdit={() => setEditing(item.memory)} />
          )
        }
        gap={spacing.sm}
        header={<Above memories={memories} />}
        empty={
          isEmpty ? (
            <EmptyState
              icon="chatbubble-ellipses-outline"
              title="还没有长期记忆"
              hint="可以手动添加，也可以在聊天里说“记住我复习时喜欢先看框架”。"
            />
          ) : null
        }
        onRefresh={async () => reload()}
      />
      {editing ? (
        <EditSheet
          memory={editing}
          isSaving={memories.busy.has(editing.id)}
          onSave={async (text) => {
            // Closes only when the change was accepted. After a failure the sheet stays open with
            // the text still in it.
            if (await memories.rewrite(editing, text)) setEditing(null);
          }}
          onClose={() => setEditing(null)}
        />
      ) : null}
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * Sits in the list's header and scrolls with it. An error takes precedence over data, but memories
 * loaded earlier stay visible below the error card. The spinner appears only while there is
 * neither data nor an error. AddRow is there in all of these states.
 */
function Above({ memories }: { memories: Memories }) {
  const { colors } = useAppTheme();
  const { data, error, reload } = memories.page;
  return (
    <View style={styles.above}>
      <Card tone="flat" style={styles.intro}>
        <Icon name="shield-checkmark-outline" size={iconSize.md} color={colors.brandDark} />
        <Text style={styles.introText}>
          只在相关场景使用少量记忆。身份、生日和不确定信息会先等你确认；敏感信息和危机原话不会保存。
        </Text>
      </Card>
      {error ? (
        <Card tone="solid" style={styles.failed}>
          <ErrorLine text={error} />
          <Button label="重试" size="sm" variant="secondary" icon="refresh" onPress={() => void reload()} />
        </Card>
      ) : data ? null : (
        <ActivityIndicator accessibilityLabel="正在读取记忆" color={colors.brand} style={styles.loading} />
      )}
      <AddRow memories={memories} />
      {data && data.candidates.length > 0 ? (
        <View style={styles.candidates}>
          <SectionHeader
            title={`待你确认 · ${data.candidates.length}`}
            subtitle="珀珀从聊天中注意到了这些信息，但在你确认前不会当成确定事实。"
          />
          {data.candidates.map((candidate) => (
            <CandidateCard key={candidate.id} candidate={candidate} memories={memories} />
          ))}
        </View>
      ) : null}
      {data && data.memories.length > 0 ? <SectionHeader title={`已经记住 · ${data.memories.length}`} /> : null}
    </View>
  );
}

function AddRow({ memories }: { memories: Memories }) {
  // The result is not used. The call ties the component to the theme, because its styles come from
  // createThemedStyles.
  useAppTheme();
  const [text, setText] = useState('');
  const isSaving = memories.busy.has('add');
  async function handleAdd() {
    // The blank check is needed here as well, since submitting from the keyboard does not go
    // through the disabled button. The trimmed text is sent, but the field is compared with the
    // untrimmed text: " abc " is sent as "abc", and the field is cleared only if it still holds "
    // abc ".
    const content = text.trim();
    // What was typed meanwhile stays.
    if (content && (await memories.add(content))) setText((held) => (held === text ? '' : held));
  }
  return (
    <View style={styles.add}>
      <TextField
        accessibilityLabel="写一条想让珀珀记住的事"
        placeholder="写一条想让珀珀记住的事…"
        value={text}
        onChangeText={setText}
        maxLength={LONGEST}
        returnKeyType="done"
        onSubmitEditing={() => void handleAdd()}
        style={styles.fill}
      />
      <Button label="添加" loading={isSaving} disabled={text.trim() === ''} onPress={() => void handleAdd()} />
    </View>
  );
}

/**
 * Shows one noticed fact with its kind and the confidence as a whole percentage: 0.876 becomes
 * 88%.
 */
function CandidateCard({ candidate, memories }: { candidate: MemoryCandidate; memories: Memories }) {
  const { colors } = useAppTheme();
  const { label, icon } = memoryKindOf(candidate.kind);
  // Disables both buttons while the decision is being sent, so a candidate cannot be confirmed and
  // ignored at once.
  const busy = memories.busy.has(candidate.id);
  // Returns a handler instead of acting at once, so resolve(true) can be written directly as the
  // value of onPress.
  const resolve = (confirm: boolean) => () => void memories.resolveCandidate(candidate, confirm);
  return (
    <Card tone="solid" style={styles.candidate}>
      <View style={styles.line}>
        <Icon name={icon} size={iconSize.sm} color={colors.brandDark} />
        <Text style={[styles.kind, styles.fill]}>{label}</Text>
        <Text style={styles.quiet}>{`${Math.round(candidate.confidence * 100)}% 把握`}</Text>
      </View>
      <Text style={styles.content}>{candidate.content}</Text>
      <View style={[styles.line, styles.answers]}>
        <Button label="忽略" size="sm" variant="ghost" disabled={busy} onPress={resolve(false)} />
        <Button label="确认记住" size="sm" disabled={busy} onPress={resolve(true)} />
      </View>
    </Card>
  );
}

function Heading({ text }: { text: string }) {
  // Called for the theme alone, as in AddRow.
  useAppTheme();
  return (
    <Text accessibilityRole="header" style={styles.heading}>
      {text}
    </Text>
  );
}

/** 03/05 */
const dayOf = (time: number) => new Date(time).toLocaleDateString('zh-CN', { month: '2-digit', day: '2-digit' });

/**
 * onEdit takes no argument because the page has already bound it to this card's memory.
 */
type MemoryCardProps = { memory: MemoryItem; memories: Memories; onEdit(): void };

function MemoryCard({ memory, memories, onEdit }: MemoryCardProps) {
  const { colors } = useAppTheme();
  // A memory without updatedAt shows the day it was created. The default can use createdAt because
  // that is unpacked earlier in the same pattern.
  const { id, content, pinned, createdAt, updatedAt = createdAt, expiresAt } = memory;
  // Tells the card whose pin is changing from the rest. That card shows progress, while the others
  // have their pin button disabled until it is done, so only one pin changes at a time.
  const isPinning = memories.pinning === id;
  return (
    <View style={[styles.memory, pinned && styles.pinned]}>
      <Text style={styles.content}>{content}</Text>
      <View style={styles.line}>
        <Text style={[styles.quiet, styles.fill]}>{`${dayOf(updatedAt)}${expiresAt ? ' · 会自动过期' : ''}`}</Text>
        <RoundButton
          label={pinned ? '取消置顶' : '置顶'}
          icon={pinned ? 'bookmark' : 'bookmark-outline'}
          color={pinned ? colors.brand : colors.muted}
          busy={isPinning}
          disabled={memories.isPinning && !isPinning}
          onPress={() => void memories.togglePinned(memory)}
        />
        <RoundButton label="编辑" icon="create-outline" color={colors.muted} onPress={onEdit} />
        <RoundButton
          label="删除"
          icon="trash-outline"
          color={colors.dangerText}
          busy={memories.busy.has(id)}
          onPress={() => void memories.remove(memory)}
        />
      </View>
    </View>
  );
}

/**
 * onSave receives trimmed text that is not blank. The page decides whether the sheet then closes.
 */
type EditSheetProps = { memory: MemoryItem; isSaving: boolean; onSave(text: string): void; onClose(): void };

function EditSheet({ memory, isSaving, onSave, onClose }: EditSheetProps) {
  useAppTheme();
  // The memory is only the starting value. A list that reloads while the sheet is open does not
  // overwrite what is being typed.
  const [text, setText] = useState(memory.content);
  // Cancel only closes the sheet, and the typed text goes with it. Save stays disabled for blank
  // text, so a memory cannot be emptied here; removing one is done on its card.
  return (
    <FormSheet visible title="修改记忆" onClose={onClose}>
      <TextField
        accessibilityLabel="记忆内容"
        autoFocus
        multiline
        maxLength={LONGEST}
        value={text}
        onChangeText={setText}
        inputStyle={styles.editor}
      />
      <View style={[styles.line, styles.answers]}>
        <Button label="取消" variant="ghost" onPress={onClose} />
        <Button label="保存" loading={isSaving} disabled={text.trim() === ''} onPress={() => onSave(text.trim())} />
      </View>
    </FormSheet>
  );
}

/**
 * On a pinned card the pinned style follows memory in the style array and so replaces its border
 * and background colours. The border width stays the same, so pinning does not change the card's
 * size.
 */
const styles = createThemedStyles((colors) => ({
  above: { gap: spacing.md },
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  answers: { justifyContent: 'flex-end' },
  intro: { flexDirection: 'row', gap: spacing.sm },
  introText: { flex: 1, fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  loading: { paddingVertical: spacing.md },
  failed: { gap: spacing.md },
  add: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  candidates: { gap: spacing.sm },
  candidate: { gap: spacing.sm },
  kind: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  quiet: { fontSize: font.tiny, color: colors.muted },
  content: { fontSize: font.body, lineHeight: 22, color: colors.ink },
  heading: {
    marginTop: spacing.sm,
    paddingHorizontal: spacing.xs,
    fontSize: font.small,
    fontWeight: font.w_semibold,
    color: colors.muted,
  },
  memory: {
    paddingTop: spacing.md,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  pinned: { borderColor: colors.brandSoft, backgroundColor: colors.brandTint },
  editor: { minHeight: 96, maxHeight: 220 },
}));
