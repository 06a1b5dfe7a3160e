/*
 * Shows a layer in which review items are picked and then put off, archived or restored. The
 * `useReviewManagement` hook supplies the scope, state, page and selection; the component derives
 * its texts and buttons from them and sends choices back through `show`, `toggle`, `toggleAll` or
 * `confirm`. With a wrong-question filter the same layout drops the scope chips and swaps its
 * first tab. While the hook is busy, the controls for choosing, paging, acting and closing are
 * off.
 */
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  Button,
  ChipRow,
  createThemedStyles,
  DataState,
  EmptyState,
  font,
  Icon,
  iconSize,
  ModalLayer,
  radius,
  spacing,
  Tabs,
  TextLink,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import {
  REVIEW_SCOPES,
  type ReviewAction,
  type ReviewManagementItem,
  type ReviewScope,
  type ReviewState,
  type ReviewWrongBookFilter,
} from '@/contracts/reviewManagement';
import { keyOf, PAGE_SIZE, useReviewManagement } from './useReviewManagement';

/**
 * Names both the scope chips and the kind in a row, so an item's `kind` has to be one of these
 * keys. The Record type makes a scope without a label a type error.
 */
export const REVIEW_SCOPE_LABELS: Readonly<Record<ReviewScope, string>> = {
  all: '全部',
  wrong_question: '错题',
  word_card: '单词',
  memory_card: '记忆卡',
  knowledge_card: '知识卡',
};
const SCOPES = REVIEW_SCOPES.map((value) => ({ value, label: REVIEW_SCOPE_LABELS[value] }));
/**
 * Covers three states, although one layer offers two of them: 'due' and 'archived', or 'active'
 * and 'archived' for the wrong-question book.
 */
const STATES: Readonly<Record<ReviewState, string>> = { due: '已到期', active: '待巩固', archived: '已归档' };
const ACTIONS: Readonly<Record<ReviewAction, string>> = {
  defer: '本次先放下',
  archive: '归档所选',
  restore: '恢复所选',
};

type ReviewManagementModalProps = {
  initialScope: ReviewScope;
  /** Shows the wrong-question book only. */
  wrongBook?: ReviewWrongBookFilter;
  /** What is shown, below the title. */
  scopeLabel?: string;
  onClose(): void;
  onChanged(): void;
};

/** Tidies what is under review: leaves it for tomorrow, puts it away, brings it back. */
export function ReviewManagementModal({ scopeLabel, ...host }: ReviewManagementModalProps) {
  useAppTheme();
  // `host` is the props without `scopeLabel`, which is display text only; the rest, including
  // `onChanged`, goes to the hook.
  const { wrongBook, onClose } = host;
  const { top, bottom } = useSafeAreaInsets();
  // The hook receives this dialog, and its element is rendered as the last child of the layer
  // below; both must come from the same instance.
  const dialog = useAppDialog();
  const reviews = useReviewManagement({ ...host, dialog });
  const { scope, state, offset, page, total, items, count, busy, allChosen } = reviews;
  // Switches the empty text, the footer hint and the buttons: 'restore' alone for archived items,
  // otherwise 'defer' and 'archive'.
  const archived = state === 'archived';
  const states = [wrongBook ? 'active' : 'due', 'archived'] as const;
  // For a subject of 数学 this reads 当前科目：数学. A given `scopeLabel` comes before it, and the general
  // hint is used when both are undefined.
  const subject = wrongBook?.subject && `当前科目：${wrongBook.subject}`;
  // The layer has its own close request besides the button, so disabling the button is not enough.
  // The check here keeps the layer open until the change under way has ended.
  const close = () => {
    if (!busy) onClose();
  };

  // The counts wait for `page.data`, so no total is shown for a page that hasn't loaded. The
  // notice is a polite live region: a screen reader announces it without interrupting.
  const head = (
    <View style={styles.head}>
      {reviews.notice ? (
        <Text accessibilityLiveRegion="polite" style={styles.notice}>
          {reviews.notice}
        </Text>
      ) : null}
      {reviews.remindersLate ? (
        <TextLink label="内容已刷新，设备提醒尚待同步 · 点此重试" onPress={reviews.syncReminders} />
      ) : null}
      {page.data ? (
        <View style={styles.counts}>
          <Text style={[styles.hint, styles.fill]}>
            共 {total} 项 · 已选 {count} 项
          </Text>
          <TextLink
            label={allChosen ? '取消全选' : '全选当前分类'}
            disabled={busy || !reviews.mayChooseAll}
            onPress={reviews.toggleAll}
          />
        </View>
      ) : null}
    </View>
  );

  // Paging works with offsets: if PAGE_SIZE were 20, an offset of 40 in 45 items would show 3 / 3,
  // with the next button off because 40 + 20 >= 45. Rows are locked while everything is chosen;
  // the choose-all link has to clear that first. An empty list has two meanings: with `page.data`
  // null the page's own state is shown, otherwise there is nothing to list. The action buttons
  // need a loaded page and at least one chosen item.
  return (
    <ModalLayer visible onRequestClose={close} scrim={false} label={wrongBook ? '错题管理' : '复习内容管理'}>
      <View style={[styles.page, { paddingTop: top + spacing.md, paddingBottom: Math.max(bottom, spacing.md) }]}>
        <View style={styles.top}>
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={styles.title}>
              {wrongBook ? '错题管理' : '复习内容管理'}
            </Text>
            <Text style={styles.hint}>{scopeLabel ?? subject ?? '按自己的节奏，整理待复习内容'}</Text>
          </View>
          <Button label="关闭" size="sm" variant="ghost" disabled={busy} onPress={close} />
        </View>
        <View style={styles.choices}>
          {wrongBook ? null : (
            <ChipRow
              label="内容类型"
              choices={SCOPES}
              chosen={scope}
              disabled={busy}
              onChoose={(next) => reviews.show({ scope: next })}
            />
          )}
          <Tabs
            choices={states.map((value) => ({ value, label: STATES[value], available: !busy }))}
            chosen={state}
            onChoose={(next) => reviews.show({ state: next })}
          />
        </View>
        <TopList
          data={items}
          keyExtractor={keyOf}
          top={spacing.md}
          gap={spacing.sm}
          extraData={reviews}
          header={head}
          empty={
            page.data === null ? (
              <DataState page={page} />
            ) : archived ? (
              <EmptyState title="当前分类没有归档内容" hint="归档的内容会留在这里，随时可以恢复。" />
            ) : (
              <EmptyState title="当前范围暂无待处理内容" hint="可以稍后再来，也可以查看已归档内容。" />
            )
          }
          ListFooterComponent={
            total > PAGE_SIZE ? (
              <View style={styles.pager}>
                <Button
                  label="上一页"
                  size="sm"
                  variant="secondary"
                  disabled={busy || offset === 0}
                  onPress={() => reviews.show({ offset: Math.max(0, offset - PAGE_SIZE) })}
                />
                <Text style={styles.hint}>
                  {Math.floor(offset / PAGE_SIZE) + 1} / {Math.ceil(total / PAGE_SIZE)}
                </Text>
                <Button
                  label="下一页"
                  size="sm"
                  variant="secondary"
                  disabled={busy || offset + PAGE_SIZE >= total}
                  onPress={() => reviews.show({ offset: offset + PAGE_SIZE })}
                />
              </View>
            ) : null
          }
          renderItem={({ item }) => (
            <ReviewRow
              item={item}
              chosen={reviews.isChosen(item)}
              disabled={busy || allChosen}
              onPress={() => reviews.toggle(item)}
            />
          )}
        />
        <View style={styles.footer}>
          <Text style={styles.hint}>
            {archived
              ? '恢复后沿用原进度，不会增加掌握度。'
              : wrongBook
                ? '暂缓只调整到期复习；归档会移出待巩固列表，可恢复。'
                : '本次先放下：明天再来。归档：暂停排期，可恢复。'}
          </Text>
          <View style={styles.actions}>
            {(archived ? (['restore'] as const) : (['defer', 'archive'] as const)).map((action) => (
              <Button
                key={action}
                label={busy ? '正在处理…' : ACTIONS[action]}
                variant={action === 'archive' ? 'secondary' : 'primary'}
                style={styles.fill}
                disabled={busy || page.data === null || count === 0}
                onPress={() => reviews.confirm(action)}
              />
            ))}
          </View>
        </View>
      </View>
      {dialog.dialog}
    </ModalLayer>
  );
}

type ReviewRowProps = { item: ReviewManagementItem; chosen: boolean; disabled: boolean; onPress(): void };

/**
 * Keeps no selection of its own: `chosen` comes from the hook, and a press goes back to it as a
 * toggle. The checkbox role and checked state tell a screen reader what the icon and border show.
 */
function ReviewRow({ item, chosen, disabled, onPress }: ReviewRowProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      role="checkbox"
      aria-checked={chosen}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, chosen && styles.chosen, pressed && styles.pressed]}
    >
      <Icon
        name={chosen ? 'checkbox' : 'square-outline'}
        size={iconSize.lg}
        color={chosen ? colors.brand : colors.faint}
      />
      <View style={styles.fill}>
        <Text numberOfLines={2} style={styles.rowTitle}>
          {item.title}
        </Text>
        <Text numberOfLines={1} style={styles.hint}>
          {REVIEW_SCOPE_LABELS[item.kind]} · {item.source}
        </Text>
      </View>
    </Pressable>
  );
}

/**
 * On a 1024-wide screen the top, choices and footer are 720 wide with 152 left on both sides; on a
 * 390-wide phone they take the full width. `as const` keeps 'center' a literal, as the style types
 * require.
 */
const WIDTH = { width: '100%', maxWidth: 720, alignSelf: 'center', paddingHorizontal: spacing.lg } as const;

/**
 * `chosen` follows `row` in the style array, so its border colour wins. The border width stays
 * that of `row`, so choosing an item doesn't move its text. Buttons with `fill` share the action
 * row equally.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  fill: { flex: 1 },
  top: { ...WIDTH, flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  choices: { ...WIDTH, gap: spacing.md, paddingTop: spacing.md },
  head: { gap: spacing.sm },
  notice: {
    padding: spacing.md,
    borderRadius: radius.md,
    fontSize: font.small,
    lineHeight: 20,
    color: colors.inkSoft,
    backgroundColor: colors.brandTint,
  },
  counts: { flexDirection: 'row', alignItems: 'center' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand },
  pressed: { opacity: 0.75 },
  rowTitle: { fontSize: font.body, lineHeight: 22, color: colors.ink },
  pager: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.lg,
    paddingTop: spacing.lg,
  },
  footer: { ...WIDTH, gap: spacing.sm, paddingTop: spacing.sm },
  actions: { flexDirection: 'row', gap: spacing.md },
}));
