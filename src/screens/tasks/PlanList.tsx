/*
 * Shows section heads and plans as one flat list, in the order given and told apart by the kind of
 * each row. Taps go back to the owner: a plan's through onOpen, onToggle and onMore, a section
 * head's through the onToggle in its own row, so which sections are open is decided outside. With
 * no rows, the state of the plans decides what stands in their place.
 */
import type { ReactElement } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, ErrorView, font, Icon, iconSize, spacing, useAppTheme } from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import type { Task } from '@/contracts/task';
import type { KeyedLocks } from '@/core/overlap';
import type { TaskListRow, TaskListSection } from '@/tasks/planRows';
import { canManuallyCompleteTask } from '@/tasks/tapAction';
import { TaskRow } from './TaskRow';
import type { Plans } from './usePlans';

type PlanListProps = {
  plans: Plans;
  rows: readonly TaskListRow[];
  /** Above the rows, and in sight also while there are none. */
  header: ReactElement;
  empty: ReactElement;
  footer?: ReactElement;
  showDate?: boolean;
  bottom: number;
  onOpen(task: Task): void;
  /**
   * Handed to a row only if canManuallyCompleteTask allows it for that plan; other rows get
   * undefined.
   */
  onToggle(task: Task): void;
  ticking: KeyedLocks;
  onMore(task: Task): void;
};

/**
 * The prefix keeps a section title from being taken for a task id. Two sections with the same
 * title would share a key, so titles must differ within a list.
 */
const keyOf = (row: TaskListRow) => (row.kind === 'section' ? `section ${row.title}` : row.e.t.id);
const kindOf = (row: TaskListRow) => row.kind;

/** Plans in their sections. */
export function PlanList({
  plans,
  rows,
  empty,
  footer,
  showDate,
  bottom,
  onOpen,
  onToggle,
  ticking,
  onMore,
  ...list
}: PlanListProps) {
  const { page, known } = plans;
  function nothing() {
    // Before anything is known of the list, it would be wrong to call it empty.
    if (known) return empty;
    // Reached only while known is false: an error offers a retry, and without one the space stays
    // blank. Once the plans are known, an error no longer takes the place of the empty view.
    return page.error ? <ErrorView title="计划没有加载出来" hint={page.error} onRetry={page.reload} /> : null;
  }
  return (
    <TopList
      {...list}
      data={rows}
      empty={nothing()}
      top={spacing.xs}
      bottom={bottom}
      gap={spacing.sm}
      keyExtractor={keyOf}
      getItemType={kindOf}
      ListFooterComponent={footer}
      renderItem={({ item: row }) =>
        row.kind === 'section' ? (
          <SectionRow section={row} />
        ) : (
          <TaskRow
            task={row.e.t}
            cat={row.e.cat}
            overdue={row.e.overdue}
            showDate={showDate}
            onPress={onOpen}
            onToggle={canManuallyCompleteTask(row.e.t, row.e.cat) ? onToggle : undefined}
            ticking={ticking}
            onMore={onMore}
          />
        )
      }
    />
  );
}

/**
 * A collapsible head is a button with an expanded state, and the text inside it then gives up its
 * heading role. Other heads are plain headings that cannot be pressed.
 */
function SectionRow({ section }: { section: TaskListSection }) {
  const { colors } = useAppTheme();
  const { title, count, collapsible, open, onToggle } = section;
  const text = (
    <Text
      accessibilityRole={collapsible ? undefined : 'header'}
      style={[styles.title, title === '已过期' && styles.late]}
    >
      {`${title} · ${count}`}
    </Text>
  );
  if (!collapsible) return <View style={styles.section}>{text}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ expanded: open }}
      aria-expanded={open}
      onPress={onToggle}
      style={({ pressed }) => [styles.section, styles.fold, pressed && styles.pressed]}
    >
      {text}
      <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.muted} />
    </Pressable>
  );
}

/**
 * fold comes after section in the style list, so its row layout and its height of 44 win over the
 * 32 of a plain head.
 */
const styles = createThemedStyles((colors) => ({
  section: { justifyContent: 'flex-end', minHeight: 32, paddingHorizontal: spacing.sm },
  fold: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: 4, minHeight: 44 },
  title: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_semibold, color: colors.muted },
  late: { color: colors.warning },
  pressed: { opacity: 0.6 },
}));
