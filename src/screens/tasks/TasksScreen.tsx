/*
 * Puts together the plans tab: a calendar view by day, a list of all plans, and the sheets and
 * dialogs that open over them. Plans feed the calendar, and both feed the actions together with
 * the dialog, so the hooks must run in that order. Rows and menu entries call into the actions,
 * whose state in turn decides whether the create, edit, notice and study windows show. The screen
 * itself holds just the view, the open overlay, the menu's task and the chosen quick cards.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  AppActionSheet,
  createThemedStyles,
  EmptyState,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { Task } from '@/contracts/task';
import { resolveDockGeometry } from '@/navigation/dockGeometry';
import { openDestination } from '@/navigation/pendingNavigation';
import { deriveCategory, learningActionForTask } from '@/tasks/categories';
import { PLAN_QUICK_CARDS_KEY, peekLocalPref, setLocalPref } from '@/tasks/localPrefs';
import { type PlanQuickCardKey, rememberedQuickCards, togglePlanQuickCard } from '@/tasks/quickCards';
import { pendingReminderChoiceTasks } from '@/tasks/reminderChoice';
import { taskTitle } from '@/tasks/taskText';
import { PlanCreateSheet } from './PlanCreateSheet';
import { PlanDayHead } from './PlanDayHead';
import { PlanEditSheet } from './PlanEditSheet';
import { PlanList } from './PlanList';
import { EmptyDay, nothingFound, PlanSearch } from './planListParts';
import { type PlanMenuEntry, planMenu } from './planMenu';
import { QuickCardSheet, ReminderChoiceSheet, YearMonthSheet } from './planSheets';
import { StudyTaskDialog } from './StudyTaskDialog';
import { TaskNotice } from './TaskNotice';
import { usePlanActions } from './usePlanActions';
import { usePlanCalendar } from './usePlanCalendar';
import { usePlanRequests } from './usePlanRequests';
import { usePlans } from './usePlans';

/** What lies over the tab, one at a time. */
type Overlay = 'month' | 'quickCards' | 'reminders' | null;

/** A student's plans, by day on a calendar or all in one list. */
export function TasksScreen() {
  useAppTheme();
  const plans = usePlans();
  const [view, setView] = useState<'calendar' | 'list'>('calendar');
  // Gets the plans and whether the list is showing, and supplies the rows for both views.
  const calendar = usePlanCalendar(plans.tasks, view === 'list');
  const dialog = useAppDialog();
  const actions = usePlanActions(plans, calendar, dialog);
  // The create sheet is keyed by create.opening, so a new value there builds the sheet afresh and
  // drops what it held inside. The form text lives in create and is not lost by that.
  const { create, openCreate } = actions;
  // One value for three sheets, so two of them cannot be open together. The menu and the windows
  // run by the actions have their own state.
  const [overlay, setOverlay] = useState<Overlay>(null);
  // The task itself is kept, not a flag: it gives the menu its title and entries, and null closes
  // it.
  const [menu, setMenu] = useState<Task | null>(null);
  // The function form reads the stored choice on the first draw only.
  const [quickCards, setQuickCards] = useState(() => rememberedQuickCards(peekLocalPref));
  // Its length goes to the day head and the tasks themselves to the reminder sheet, so count and
  // sheet agree.
  const undecided = pendingReminderChoiceTasks(plans.tasks);
  const bottom = useRoomForDock();
  // The bar gets extra padding on wide windows to line up with centred content. At a width of 1000
  // and a content limit of 720 that is 140 on each side; at 390 the difference is negative and
  // Math.max turns it into 0.
  const { gutter, width, contentMaxWidth } = useResponsiveLayout();
  usePlanRequests(plans, actions);

  // Without a kind no params are passed at all, rather than an object with an undefined field.
  const openAgenda = (createKind?: string) =>
    openDestination({ route: '珀珀日程', params: createKind ? { createKind } : undefined });

  // State and storage are given the same result, so the next start begins with what is on screen
  // now.
  function toggleQuickCard(key: PlanQuickCardKey) {
    const chosen = togglePlanQuickCard(quickCards, key);
    setQuickCards(chosen);
    setLocalPref(PLAN_QUICK_CARDS_KEY, JSON.stringify(chosen));
  }

  // Runs the chosen menu entry. The task comes in as an argument, so clearing the menu first does
  // not lose it, and the menu is already closing when the action opens something.
  function choose(task: Task, key: PlanMenuEntry['key']) {
    setMenu(null);
    // May yield nothing, in which case the learn entry does nothing.
    const learningAction = learningActionForTask(task);
    // The Record type demands a handler for each menu key, so a new entry in the menu will not
    // compile until it is handled here. Three entries open the same edit sheet and differ just in
    // the options they pass.
    const act: Record<PlanMenuEntry['key'], () => unknown> = {
      tree: () => openDestination({ route: '知识树', params: { weakReview: true } }),
      review: () => openDestination({ route: '错题记忆复习' }),
      cards: () => openDestination({ route: '记忆卡' }),
      learn: () => learningAction && actions.openLearningAction(learningAction),
      schedule: () => actions.startEdit(task, { purpose: 'soft_plan', choose: true }),
      toggle: () => actions.handleToggle(task),
      notice: () => actions.openNotice(task),
      open: () => actions.openRow(task),
      star: () => actions.toggleImportant(task),
      calendar: () => actions.openExternalReminderManager(),
      deliver: () => actions.startEdit(task, { choose: true }),
      edit: () => actions.startEdit(task),
      delete: () => actions.handleDelete(task),
    };
    // Some handlers may return a promise. It is dropped here, so a failure has to be dealt with
    // inside the action.
    void act[key]();
  }

  const { openRow: onOpen, toggleRow: onToggle, ticking } = actions;
  // Shared by both lists. Their keys differ, so switching views mounts a new list instead of
  // reusing the old one with its scroll position. Each list then adds its own rows, header and
  // empty state.
  const rows = { plans, bottom, onOpen, onToggle, ticking, onMore: setMenu };
  const isCalendar = view === 'calendar';
  return (
    <View style={styles.page}>
      <View style={[styles.bar, { paddingHorizontal: gutter + Math.max(0, (width - contentMaxWidth) / 2) }]}>
        <Text accessibilityRole="header" numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.title}>
          {isCalendar ? '计划日历' : '全部计划'}
        </Text>
        <BarButton
          label="提醒设置"
          icon="notifications-outline"
          onPress={() => openDestination({ route: '提醒设置' })}
        />
        <BarButton
          label={isCalendar ? '全部计划' : '回到日历'}
          icon={isCalendar ? 'list-outline' : 'calendar-outline'}
          onPress={() => setView(isCalendar ? 'list' : 'calendar')}
        />
        <BarButton main label="新建计划、倒数日或纪念日" icon="add" onPress={() => openCreate('plan', true)} />
      </View>
      {isCalendar ? (
        <PlanList
          {...rows}
          key="calendar"
          rows={calendar.dayRows}
          header={
            <PlanDayHead
              calendar={calendar}
              known={plans.known}
              undecided={undecided.length}
              quickCards={quickCards}
              onDecide={() => setOverlay('reminders')}
              onPickMonth={() => setOverlay('month')}
              onPickQuickCards={() => setOverlay('quickCards')}
              onCreate={openCreate}
              onAgenda={openAgenda}
            />
          }
          empty={
            <EmptyDay
              isToday={calendar.daySummary.isToday}
              onCreate={() => openCreate()}
              onToday={calendar.goToday}
              onShowAll={() => setView('list')}
            />
          }
        />
      ) : (
        <PlanList
          {...rows}
          key="list"
          showDate
          rows={calendar.allRows}
          header={<PlanSearch calendar={calendar} />}
          empty={<EmptyState title={nothingFound(calendar)} />}
          footer={
            calendar.filter === 'done' && calendar.allRows.length > 0 ? (
              <Text style={styles.note}>已完成的计划会在7天后自动清理</Text>
            ) : undefined
          }
        />
      )}

      <AppActionSheet
        visible={menu !== null}
        title={menu ? taskTitle(menu, deriveCategory(menu)) : ''}
        actions={menu ? planMenu(menu) : []}
        cancelLabel="取消"
        onClose={() => setMenu(null)}
        onSelect={(key) => menu && choose(menu, key as PlanMenuEntry['key'])}
      />
      <PlanCreateSheet
        key={create.opening}
        visible={create.open}
        form={create.form}
        dueError={create.dueError}
        kindPickerVisible={create.kindPickerVisible}
        onChange={(change) => {
          // Compared with undefined, so emptying the field also clears the error, while a change
          // to another field leaves it standing.
          if (change.dueInput !== undefined) create.setDueError('');
          // Merges into the latest form, so two changes made before a redraw both survive.
          create.setForm((form) => ({ ...form, ...change }));
        }}
        onSave={actions.handleAdd}
        onCloseStarted={() => create.setClosing(true)}
        onClose={() => actions.setCreateOpen(false)}
      />
      <PlanEditSheet edit={actions.edit} onChange={actions.setEdit} onSave={actions.handleSaveEdit} />
      <TaskNotice
        notice={actions.notice}
        onClose={actions.closeNotice}
        onAcknowledge={actions.acknowledgeNotice}
        onOpenLink={actions.openTaskLink}
      />
      <StudyTaskDialog
        study={actions.study}
        showNotice={dialog.showNotice}
        go={openDestination}
        onClose={actions.closeStudy}
      />
      <YearMonthSheet
        visible={overlay === 'month'}
        cursor={calendar.cursor}
        shown={calendar.headerYM}
        onYear={calendar.setCursor}
        onChoose={(year, month) => {
          // Choosing a month moves the calendar and closes the sheet. Choosing a year just moves
          // the cursor and leaves the sheet open for the month.
          calendar.jumpToMonth(year, month);
          setOverlay(null);
        }}
        onClose={() => setOverlay(null)}
      />
      <QuickCardSheet
        visible={overlay === 'quickCards'}
        chosen={quickCards}
        onToggle={toggleQuickCard}
        onClose={() => setOverlay(null)}
      />
      <ReminderChoiceSheet
        visible={overlay === 'reminders'}
        pending={undecided}
        onChoose={(task) => {
          // Closes this sheet as the edit sheet opens, so the two are not stacked. The options
          // match those of the menu's deliver entry.
          setOverlay(null);
          actions.startEdit(task, { choose: true });
        }}
        onClose={() => setOverlay(null)}
      />
      {dialog.dialog}
    </View>
  );
}

/** The dock floats above the page. */
function useRoomForDock() {
  const { isTablet } = useResponsiveLayout();
  const { bottom: bottomInset } = useSafeAreaInsets();
  // The extra spacing keeps the last row from touching the dock. The lists receive the sum as
  // their bottom value.
  return resolveDockGeometry({ isTablet, bottomInset }).reservedBottom + spacing.lg;
}

/**
 * The button shows an icon alone, so the label is what a screen reader has to go by. The main one
 * is filled with the brand colour and has a larger icon.
 */
function BarButton({ label, icon, main, onPress }: { label: string; icon: IconName; main?: boolean; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={2}
      onPress={onPress}
      style={({ pressed }) => [styles.button, main && styles.main, pressed && styles.pressed]}
    >
      <Icon name={icon} size={main ? iconSize.xl : iconSize.lg} color={main ? colors.onBrand : colors.inkSoft} />
    </Pressable>
  );
}

/**
 * Bar buttons are 40 wide and high; the hitSlop of 2 on each side brings the touch area to 44.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  bar: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 56, paddingVertical: spacing.sm },
  title: { flex: 1, fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
  },
  main: { backgroundColor: colors.brand },
  pressed: { opacity: 0.6 },
  note: { paddingTop: spacing.lg, fontSize: font.small, textAlign: 'center', color: colors.muted },
}));
