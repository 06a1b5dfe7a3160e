import { StyleSheet, View } from 'react-native';
import type { AssistantTableRow } from '@/chat/assistantBlocks';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { type InlineLook, InlineText } from './AssistantInlineText';

/**
 * Each row is measured by its own length, so columns line up only if the rows have as many cells
 * as the header.
 */
export type TableContent = { header: AssistantTableRow; rows: readonly AssistantTableRow[] };

/** The first column names the row; the others hold sentences. A wide table is scrolled sideways. */
const widthOf = (column: number, columns: number) =>
  column === 0 ? (columns >= 3 ? 118 : 136) : columns === 4 ? 176 : 196;

/** A whole table in its own size. */
export function TableGrid({ header, rows, style, selectable }: TableContent & InlineLook) {
  useAppTheme();
  return (
    <View role="table" style={styles.grid}>
      {[header, ...rows].map((row, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is known by its place alone
        <View key={line} role="row" style={[styles.row, line === 0 ? styles.head : line % 2 === 0 && styles.even]}>
          {row.map((runs, column) => (
            <View
              // biome-ignore lint/suspicious/noArrayIndexKey: a cell is known by its place alone
              key={column}
              role={line === 0 ? 'columnheader' : 'cell'}
              style={[styles.cell, { width: widthOf(column, row.length) }, column > 0 && styles.next]}
            >
              <InlineText
                runs={runs.map(({ text, strong }) => ({ text, strong }))}
                selectable={selectable}
                style={[style, line === 0 ? styles.title : styles.text]}
              />
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  grid: { alignSelf: 'flex-start', backgroundColor: colors.surface },
  row: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
  head: { borderTopWidth: 0, backgroundColor: colors.brandTint },
  even: { backgroundColor: colors.cardTint },
  cell: { flexShrink: 0, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  next: { borderLeftWidth: StyleSheet.hairlineWidth, borderLeftColor: colors.line },
  title: { color: colors.ink, fontSize: font.small, lineHeight: 19, fontWeight: font.w_bold },
  text: { color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
}));
