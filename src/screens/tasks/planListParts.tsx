/*
 * Draws what surrounds the plan list: a search field above a category selector, the sentence for a
 * list that came out empty, and the placeholder for a day without plans. Nothing here holds state:
 * search text, filter and admin flag are read from the calendar handed in, and choices go back
 * through its setters or through callbacks.
 */
import { StyleSheet, View } from 'react-native';
import { Button, EmptyState, OptionSelector, SearchField, spacing } from '@/components/ui';
import type { TaskListFilter } from '@/tasks/categories';
import type { PlanCalendar } from './usePlanCalendar';

/**
 * The keys are what `setFilter` receives. 'admin' reaches the selector only for admins, so other
 * users get five of these six.
 */
const FILTERS: readonly { key: TaskListFilter; label: string }[] = [
  { key: 'all', label: '全部' },
  { key: 'study', label: '学习' },
  { key: 'notice', label: '通知' },
  { key: 'schedule', label: '日程' },
  { key: 'admin', label: '管理提醒' },
  { key: 'done', label: '已完成' },
];

/** Finds plans among all of them. */
export function PlanSearch({ calendar }: { calendar: PlanCalendar }) {
  const { search, setSearch, filter, setFilter, isAdmin } = calendar;
  return (
    <View>
      <SearchField value={search} onChangeText={setSearch} placeholder="搜索计划…" />
      <OptionSelector
        label="计划分类"
        options={FILTERS.filter(({ key }) => isAdmin || key !== 'admin')}
        selected={filter}
        onSelect={({ key }) => setFilter(key as TaskListFilter)}
      />
    </View>
  );
}

/**
 * Search text outranks the category: with `search` 'abc' and `filter` 'done', the answer is that
 * no plan matches.
 */
export function nothingFound({ search, filter }: Pick<PlanCalendar, 'search' | 'filter'>): string {
  if (search) return '没有匹配的计划';
  return filter === 'done' ? '还没有已完成的计划' : '这个分类下暂时没有计划';
}

type EmptyDayProps = { isToday: boolean; onCreate(): void; onToday(): void; onShowAll(): void };

/**
 * Today needs no button back to today, so it shows two buttons where other days show three.
 */
export function EmptyDay({ isToday, onCreate, onToday, onShowAll }: EmptyDayProps) {
  return (
    <EmptyState
      title={isToday ? '今天暂时没有计划' : '这天还没有安排'}
      hint={isToday ? '和珀珀轻松一下，也可以提前复习一点～' : '点下面的按钮给这天加一件事吧～'}
      action={
        <View style={styles.buttons}>
          <Button label="新建计划" size="sm" onPress={onCreate} />
          {isToday ? null : <Button label="回到今天" size="sm" variant="secondary" onPress={onToday} />}
          <Button label="查看全部" size="sm" variant="secondary" onPress={onShowAll} />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: spacing.sm },
});
