/*
 * Lists archived and recently deleted items in a bottom sheet with two tabs, where each row can be
 * restored or removed. The chosen tab sets the state that useLifecycleList loads, and the requests
 * themselves come in as props, so the sheet does not know what kind of thing it lists. Restoring
 * and removing both run through change, which tells the parent only when act reports success.
 * Removing asks first, and the tab decides whether it means trash or purge.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  DataState,
  EmptyState,
  font,
  RoundButton,
  radius,
  spacing,
  Tabs,
  useAppTheme,
} from '@/components/ui';
import { useLifecycleList } from './useLifecycleList';

export type LifecycleRow = { id: string; title: string; eyebrow?: string };

type Question = { title: string; message: string; confirmLabel: string };
type LifecycleTab = {
  /**
   * Also the state that ask is called with, and what decides how a row is removed.
   */
  value: 'archived' | 'recently_deleted';
  label: string;
  hint: string;
  empty?: string;
  /** What is asked before a row goes on its way out. */
  remove: Question | ((row: LifecycleRow) => Question);
};

type LifecycleSheetProps = {
  visible: boolean;
  title: string;
  /** What was archived, then what was deleted. */
  tabs: readonly [LifecycleTab, LifecycleTab];
  ask(token: string, state: string): Promise<readonly LifecycleRow[]>;
  restore(token: string, id: string): Promise<unknown>;
  /** To the deleted ones, from where it can still come back. */
  trash(token: string, id: string): Promise<unknown>;
  /**
   * Called only for rows of the deleted tab; archived ones go to trash first.
   */
  purge(token: string, id: string): Promise<unknown>;
  unchanged: string;
  dialog: AppDialogApi;
  onClose(): void;
  /** Something came back or is gone. */
  onChanged(): void;
};

/** Archived and recently deleted things, each with the way back and the way out. */
export function LifecycleSheet({
  visible,
  title,
  tabs,
  ask,
  restore,
  trash,
  purge,
  unchanged,
  dialog,
  onClose,
  onChanged,
}: LifecycleSheetProps) {
  useAppTheme();
  const [chosen, setChosen] = useState(tabs[0].value);
  // Falls back to the first tab when the chosen value is not among the tabs passed in.
  const tab = tabs.find(({ value }) => value === chosen) ?? tabs[0];
  // Null while the sheet is hidden, so the list hook is given no tab to load for.
  const state = visible ? tab.value : null;
  const { page, busy, act } = useLifecycleList({ state, ask, unchanged, showNotice: dialog.showNotice });

  async function change(send: (token: string) => Promise<unknown>) {
    if (await act(send)) onChanged();
  }
  // Called for every row on each render as well, because the bin button takes its label from the
  // question. A function given as remove should therefore be cheap and free of side effects.
  const questionOf = (row: LifecycleRow) => (typeof tab.remove === 'function' ? tab.remove(row) : tab.remove);
  async function remove(row: LifecycleRow) {
    // Saying no ends it before anything is sent. destructive comes after the spread, so a question
    // cannot turn it off.
    if (!(await dialog.confirmDialog({ ...questionOf(row), destructive: true }))) return;
    // tab is the one from the render in which the button was pressed. The request therefore
    // matches the question that was confirmed, even if another tab has been chosen in the
    // meantime.
    await change((token) => (tab.value === 'archived' ? trash : purge)(token, row.id));
  }
  function close() {
    // The sheet may stay mounted while hidden, and the choice would stay with it; the reset makes
    // the next opening start at the archived tab.
    setChosen(tabs[0].value);
    onClose();
  }
  return (
    <AppBottomSheet visible={visible} title={title} maxHeight="82%" onClose={close}>
      <Tabs choices={tabs} chosen={tab.value} onChoose={setChosen} />
      <Text style={styles.hint}>{tab.hint}</Text>
      {page.data === null ? (
        <DataState page={page} failed="暂时读不到内容" />
      ) : page.data.length === 0 ? (
        <EmptyState icon="archive-outline" title={tab.empty ?? '这里还没有内容'} />
      ) : (
        page.data.map((row) => (
          <View key={row.id} style={styles.row}>
            <View style={styles.texts}>
              {row.eyebrow ? <Text style={styles.eyebrow}>{row.eyebrow}</Text> : null}
              <Text numberOfLines={3} style={styles.title}>
                {row.title}
              </Text>
            </View>
            <Button
              label="恢复"
              size="sm"
              variant="secondary"
              disabled={busy}
              accessibilityLabel={`恢复：${row.title}`}
              onPress={() => void change((token) => restore(token, row.id))}
            />
            <RoundButton
              icon="trash-outline"
              label={`${questionOf(row).confirmLabel}：${row.title}`}
              onPress={() => void remove(row)}
            />
          </View>
        ))
      )}
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  texts: { flex: 1, gap: 2 },
  eyebrow: { fontSize: 12, color: colors.muted },
  title: { fontSize: font.body, lineHeight: 22, color: colors.ink },
}));
