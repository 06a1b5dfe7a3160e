import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

const DAYS = 7;

/** Lays days out in weeks: seven equal columns, whatever a cell holds. */
export function CalendarWeekRows({ children }: { children: ReactNode }) {
  const cells = Children.toArray(children);
  const weeks = Array.from({ length: Math.ceil(cells.length / DAYS) }, (_, week) => week * DAYS);
  return weeks.map((first) => (
    <View key={first} style={styles.week}>
      {Array.from({ length: DAYS }, (_, day) => (
        <View key={String(day)} style={styles.slot}>
          {cells[first + day]}
        </View>
      ))}
    </View>
  ));
}

const styles = StyleSheet.create({
  week: { flexDirection: 'row' },
  // Without a least width of nothing, a long word would widen its column.
  slot: { flex: 1, minWidth: 0 },
});
