/*
 * Shows the study content that imports have produced and lets a signed-in user switch between that
 * list and the import panel. The list holds the chosen source, the submitted query and the opened
 * item, and takes its rows, batches and paging from one hook. Opening a row mounts a modal card
 * that sends changes by token and item id. A successful change closes the card and reloads the
 * list, so rows are not patched locally. Account and intent form the React key of both views, so a
 * change of either drops the state they hold.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { AssistantMessageText } from '@/components/AssistantMessageText';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  Button,
  Card,
  createThemedStyles,
  EmptyState,
  ErrorLine,
  font,
  ScrollableModalCard,
  SearchField,
  spacing,
  Tabs,
  TextField,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import type {
  ImportIntent,
  StudyContentImportBatch,
  StudyContentLibraryItem,
  StudyContentLibrarySource,
} from '@/contracts/studyImport';
import { useBusyAction } from '@/core/react';
import { ownEntry } from '@/core/text';
import { optionLabel } from '@/exam/optionLabels';
import { useAuth } from '@/session/authContext';
import {
  confirmStudyContentImportCandidate,
  deleteStudyContentImportCandidate,
  editStudyContentImportCard,
  withdrawStudyContentImportCandidate,
} from '@/studyContent/importProtocol';
import { answerOf, candidateCopy, optionsOf } from './candidateCopy';
import { StudyContentImportPanel } from './StudyContentImportPanel';
import { useStudyContentLibrary } from './useStudyContentLibrary';

/**
 * Wording for the batch states. When the lookup finds no entry, the batch line falls back to 处理中,
 * so a status added elsewhere still renders.
 */
const BATCH_STATUS: Readonly<Record<string, string>> = {
  awaiting_upload: '等待上传',
  uploaded: '待处理',
  queued: '排队中',
  processing: '审核中',
  completed: '已完成',
  failed: '未完成，可重新导入',
  cancelled: '已取消',
  expired: '已过期',
};

/**
 * The heading sits under `front` for a knowledge card and under `question` otherwise. `??` covers
 * a missing or null value and `||` an empty string, so both end as 未命名内容, while a text of spaces
 * stays as it is.
 */
const titleOf = (item: StudyContentLibraryItem) =>
  String(item.content[item.kind === 'knowledge_card' ? 'front' : 'question'] ?? '') || '未命名内容';

/** What was made of imported files: one's own cards, or the questions that learners have given each other. */
export function StudyContentLibraryPanel({ intent }: { intent: ImportIntent }) {
  useAppTheme();
  const { token, accountId } = useAuth();
  const [importing, setImporting] = useState(false);
  // This return stands below the hooks, because React needs them to run in the same order before
  // and after signing in.
  if (!token || !accountId) return <Text style={styles.hint}>登录后查看导入与共创内容。</Text>;
  return (
    <View style={styles.panel}>
      <Button
        label={importing ? '返回内容列表' : '导入新文件'}
        icon={importing ? 'chevron-back' : 'cloud-upload-outline'}
        variant={importing ? 'secondary' : 'primary'}
        onPress={() => setImporting(!importing)}
      />
      {importing ? (
        <StudyContentImportPanel key={`${accountId} ${intent}`} intent={intent} />
      ) : (
        <LibraryContents key={`${accountId} ${intent}`} intent={intent} />
      )}
    </View>
  );
}

function LibraryContents({ intent }: { intent: ImportIntent }) {
  const { colors } = useAppTheme();
  // Starts at the intent. With a private intent it stays 'private', since the tabs that could
  // change it are then not rendered.
  const [source, setSource] = useState<StudyContentLibrarySource>(intent);
  // `draft` follows the typing and `query` follows the submitted search, so the library hook gets
  // a new query on submit or clear and not on each key press. Typing " 细胞 " and submitting sends
  // "细胞".
  const [draft, setDraft] = useState('');
  const [query, setQuery] = useState('');
  const library = useStudyContentLibrary(source, query);
  // Holds the item as it was when tapped. A reload brings new rows but does not touch this copy.
  const [open, setOpen] = useState<StudyContentLibraryItem | null>(null);
  const { items, batches, loading, error } = library;
  const search = () => setQuery(draft.trim());
  return (
    <>
      {source !== 'private' ? (
        <Tabs
          choices={[
            { value: 'community', label: '共创题库' },
            { value: 'mine', label: '我的共创' },
          ]}
          chosen={source}
          onChoose={setSource}
        />
      ) : null}
      <Text style={styles.hint}>
        {intent === 'private'
          ? '待复核和已确认的知识卡都在这里，仅自己可见。'
          : '共创内容经过AI校准，用于自主练习，不计正式成绩、奖励或能力评估。'}
      </Text>
      <SearchField
        value={draft}
        onChangeText={setDraft}
        onClear={() => setQuery('')}
        onSubmitEditing={search}
        maxLength={200}
        placeholder="搜索标题或内容"
        accessibilityLabel="搜索导入或共创内容"
      />
      {loading ? <ActivityIndicator color={colors.brand} /> : null}
      {error ? <ErrorLine text={error} /> : null}
      {error ? <Button label="刷新" variant="secondary" onPress={library.reload} /> : null}
      {!loading && !error && items.length === 0 ? (
        <EmptyState
          icon="albums-outline"
          title={query ? '没有找到匹配内容。' : '这里还没有内容，可以先导入文件；处理中的批次可在下方查看。'}
        />
      ) : null}
      {items.map((item) => (
        <Pressable
          key={item.id}
          accessibilityRole="button"
          accessibilityLabel={`打开${titleOf(item)}`}
          onPress={() => setOpen(item)}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Card style={styles.part}>
            <Text style={styles.hint}>
              {item.status !== 'private_draft' ? '共创 · AI校准' : item.confirmedAt ? '我的知识卡' : '待本人复核'}
            </Text>
            <Text numberOfLines={3} style={styles.strong}>
              {titleOf(item)}
            </Text>
            <Text style={styles.way}>打开阅读{item.kind === 'knowledge_card' ? '与复核' : '与自测'} ›</Text>
          </Card>
        </Pressable>
      ))}
      {library.hasMore ? (
        <Button label="加载更多" variant="secondary" disabled={loading} onPress={library.loadMore} />
      ) : null}
      {batches.length > 0 ? <Batches batches={batches} onRefresh={library.reload} /> : null}
      {open ? (
        <ItemCard
          key={open.id}
          item={open}
          onClose={() => setOpen(null)}
          onChanged={() => {
            // The card has to go, because its copy of the item is out of date once the server has
            // changed it; the reload then brings the new state into the list.
            setOpen(null);
            library.reload();
          }}
        />
      ) : null}
    </>
  );
}

/**
 * Counts are appended once `accepted` is defined, and a missing `rejected` reads as 0. So accepted
 * 3 alone gives "通过 3，未通过 0", accepted 0 is still shown, and an undefined `accepted` adds nothing.
 */
function Batches({ batches, onRefresh }: { batches: readonly StudyContentImportBatch[]; onRefresh(): void }) {
  useAppTheme();
  return (
    <Card style={styles.part}>
      <Text accessibilityRole="header" style={styles.strong}>
        最近导入批次
      </Text>
      {batches.map(({ id, createdAt, status, accepted, rejected = 0 }) => (
        <Text key={id} style={styles.hint}>
          {new Date(createdAt).toLocaleString()} · {ownEntry(BATCH_STATUS, status) ?? '处理中'}
          {accepted === undefined ? '' : ` · 通过 ${accepted}，未通过 ${rejected}`}
        </Text>
      ))}
      <Text style={styles.hint}>
        平台审核排队后会继续处理，点“刷新”查看结果。未完成上传或本机处理的文件可重新导入。
      </Text>
      <Button label="刷新" size="sm" variant="ghost" onPress={onRefresh} />
    </Card>
  );
}

/**
 * `max` limits typing through the field's maxLength. The save button itself checks only that
 * neither side is blank.
 */
const FRONT = { label: '知识卡正面', max: 500 };
const BACK = { label: '知识卡背面', max: 2000 };

/**
 * `onClose` just dismisses the card; `onChanged` is called after a change has gone through, and
 * the parent must then refresh what it shows.
 */
type ItemCardProps = { item: StudyContentLibraryItem; onClose(): void; onChanged(): void };

/**
 * Ownership, status and confirmation decide the buttons. An own private draft can be edited or
 * deleted, and also confirmed while `confirmedAt` is empty. Other own content can be withdrawn,
 * and content of someone else can only be read.
 */
function ItemCard({ item, onClose, onChanged }: ItemCardProps) {
  useAppTheme();
  const { token } = useAuth();
  const dialog = useAppDialog();
  const { busy, run } = useBusyAction();
  const [error, setError] = useState<string | null>(null);
  const [editing, setEditing] = useState(false);
  // The item is read on the first render only. The parent keys this card by item id, so another
  // item starts with its own text, and closing the card drops edits that were not saved.
  const [front, setFront] = useState(String(item.content.front ?? ''));
  const [back, setBack] = useState(String(item.content.back ?? ''));
  // `isDraft` governs what may be done with the item, `isCard` only the heading of the modal.
  const isDraft = item.status === 'private_draft';
  const isCard = item.kind === 'knowledge_card';

  // The one path for confirm, edit, delete and withdraw, so they share the busy state, the
  // ownership check and the error line.
  const act = (change: (token: string, id: string) => Promise<unknown>) =>
    run(async () => {
      // Nothing is sent when signed out or for an item of another user, even if a button were
      // rendered by mistake.
      if (!token || !item.mine) return;
      setError(null);
      try {
        await change(token, item.id);
        // Reached only when the change resolved. After a failure the card stays open, with the
        // edited text and the message in it.
        onChanged();
      } catch (failure) {
        // An Error with an empty message gives '' and a thrown non-Error gives false; `||` turns
        // both into the general text.
        setError((failure instanceof Error && failure.message) || '操作未完成，请重试。');
      }
    });
  // Nothing changes until the danger button of the dialog is pressed. Wording and action both
  // follow `isDraft`, so the text that asks for a deletion cannot lead to a withdrawal.
  function ask() {
    const words = isDraft
      ? { title: '删除这张个人卡片？', message: '删除后不再出现在我的导入中。', label: '删除' }
      : { title: '撤回这条共创内容？', message: '撤回后将从共创题库移除。', label: '撤回' };
    const change = isDraft ? deleteStudyContentImportCandidate : withdrawStudyContentImportCandidate;
    dialog.showDialog({
      title: words.title,
      message: words.message,
      actions: [
        { label: '取消', cancel: true },
        { label: words.label, tone: 'danger', onPress: () => void act(change) },
      ],
    });
  }

  return (
    <>
      <ScrollableModalCard
        visible
        title={editing ? '编辑知识卡' : isCard ? '我的知识卡' : '共创自测'}
        onClose={() => {
          // Closing is ignored while a change is running, so that its error still has a card to
          // appear in.
          if (!busy) onClose();
        }}
      >
        <View style={styles.panel}>
          {editing ? (
            <>
              <TextField
                multiline
                label={FRONT.label}
                value={front}
                maxLength={FRONT.max}
                onChangeText={setFront}
                accessibilityLabel={FRONT.label}
              />
              <TextField
                multiline
                label={BACK.label}
                value={back}
                maxLength={BACK.max}
                onChangeText={setBack}
                accessibilityLabel={BACK.label}
              />
              <Button
                full
                label="保存修改"
                loading={busy}
                disabled={!front.trim() || !back.trim()}
                onPress={() => void act((own, id) => editStudyContentImportCard(own, id, { front, back }))}
              />
            </>
          ) : (
            <>
              <Reading item={item} />
              {item.mine && isDraft && !item.confirmedAt ? (
                <Button
                  full
                  label="确认加入我的知识卡"
                  loading={busy}
                  onPress={() => void act(confirmStudyContentImportCandidate)}
                />
              ) : null}
              {item.mine ? (
                <View style={styles.line}>
                  {isDraft ? (
                    <Button
                      label="编辑"
                      variant="secondary"
                      disabled={busy}
                      onPress={() => setEditing(true)}
                      style={styles.fill}
                    />
                  ) : null}
                  <Button
                    label={isDraft ? '删除' : '撤回共创'}
                    variant="ghost"
                    disabled={busy}
                    onPress={ask}
                    style={styles.fill}
                  />
                </View>
              ) : null}
            </>
          )}
          {error ? <ErrorLine text={error} /> : null}
        </View>
      </ScrollableModalCard>
      {dialog.dialog}
    </>
  );
}

/** First the question, then what stands on the other side, together with the source that would tell it. */
function Reading({ item }: { item: StudyContentLibraryItem }) {
  useAppTheme();
  // Set by the button or by picking an option, and not set back while this view stays mounted.
  const [revealed, setRevealed] = useState(false);
  // Null means no choice yet. Option 0 is a real choice, hence the comparisons with null instead
  // of a truth test.
  const [picked, setPicked] = useState<number | null>(null);
  const { accountId } = useAuth();
  const { content, sourceEvidence } = item;
  const isCard = item.kind === 'knowledge_card';
  // A knowledge card gets an empty list, which keeps the option buttons away and leaves the reveal
  // button as its only way to the other side.
  const options = isCard ? [] : optionsOf(content);
  const answer = answerOf(content);
  // With answer 1, picking 1 reads 本次选择正确 and picking 0 reads 再看看答案与解析. Revealing by the button
  // leaves `picked` null and gives the neutral 答案与解析. Without a usable answer no pick can match,
  // so a pick gets the second wording.
  const label = isCard
    ? '背面内容'
    : picked === null
      ? '答案与解析'
      : picked === answer
        ? '本次选择正确'
        : '再看看答案与解析';
  // Answer 1 puts "答案：B" and a blank line before the explanation. A null answer drops both, so the
  // text does not open with an empty gap.
  const explained = `${answer === null ? '' : `答案：${optionLabel(answer)}\n\n`}${String(content.explanation ?? '')}`;
  return (
    <>
      <AssistantMessageText userId={accountId ?? ''} content={titleOf(item)} />
      {options.length > 0 ? (
        <QuestionOptions
          role="button"
          options={options}
          selected={picked === null ? [] : [picked]}
          correct={picked === null || answer === null ? undefined : [answer]}
          onPick={(place) => {
            // A pick also reveals the answer. Nothing here locks the choice: a later pick replaces
            // this one, and label and marking follow it.
            setPicked(place);
            setRevealed(true);
          }}
        />
      ) : null}
      {revealed ? (
        <>
          <Text style={styles.strong}>{label}</Text>
          <AssistantMessageText userId={accountId ?? ''} content={isCard ? candidateCopy(item).body : explained} />
          {sourceEvidence ? <Text style={styles.hint}>来源片段：{sourceEvidence.quote || '未提供'}</Text> : null}
        </>
      ) : (
        <Button label={isCard ? '查看背面' : '查看答案与解析'} variant="secondary" onPress={() => setRevealed(true)} />
      )}
    </>
  );
}

/**
 * Text colours come from the palette passed in, so a new style should take its colour from there
 * as well and not fix one.
 */
const styles = createThemedStyles((colors) => ({
  panel: { gap: spacing.md },
  part: { gap: spacing.xs },
  line: { flexDirection: 'row', gap: spacing.sm },
  fill: { flex: 1 },
  strong: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  way: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  pressed: { opacity: 0.75 },
}));
