/*
 * Turns a table from an assistant reply into a card with a small preview, a full-screen view and
 * buttons to copy or export it. Cells come in as lists of styled text runs. They are flattened
 * once into a plain-string table that feeds the preview, the Markdown copy and the file export,
 * while the full-screen grid gets the original runs and so keeps their look. Both save buttons, on
 * the card and in the full-screen view, share one dialog and one busy flag. The open state lives
 * in the card, which shows the full-screen layer over itself.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { AssistantTableRow } from '@/chat/assistantBlocks';
import {
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ModalLayer,
  RoundButton,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { exportStructuredTableArtifact } from '@/export/tableArtifact';
import type { StructuredTable } from '@/export/tableExport';
import { clipboard } from '@/native/clipboard';
import type { InlineLook } from './AssistantInlineText';
import { type TableContent, TableGrid } from './TableGrid';
import { TableThumbnail } from './TableThumbnail';

type AssistantStructuredTableProps = TableContent & InlineLook & { title: string; userId: string };

/**
 * Joins the runs of a cell without a separator, so a cell made of "Hel" and "lo" becomes "Hello"
 * and anything a run carries beside its text is dropped.
 */
const plainCells = (row: AssistantTableRow) => row.map((runs) => runs.map(({ text }) => text).join(''));

/**
 * A header of A, B with one row of 1, 2 gives three lines: "| A | B |", "| --- | --- |" and "| 1 |
 * 2 |".
 */
function markdownOf({ header, rows }: StructuredTable): string {
  const line = (cells: readonly string[]) => `| ${cells.join(' | ')} |`;
  // The divider is built as one more row of cells, as long as the header, so that the same
  // function formats it. Markdown readers need it directly under the header to see a table at all.
  return [header, header.map(() => '---'), ...rows].map(line).join('\n');
}

/** What can be done with a table beside reading it. */
function useTableActions(table: StructuredTable) {
  const { showDialog, showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();

  // Catches its own failures and turns them into a notice, which is why the dialog buttons can
  // start it without waiting for the result.
  const exportAs = (format: 'image' | 'pdf') =>
    run(async () => {
      try {
        // The spread hands over title, header, rows and user id together; the format is the one
        // thing chosen here.
        await exportStructuredTableArtifact({ ...table, format });
        // The share sheet speaks for itself.
        if (format === 'pdf') return;
        // Reached by the image format alone, since the PDF path has returned by now.
        showNotice({
          title: '保存成功',
          tone: 'success',
          message: '带澄屿全幅淡水印的表格图片已保存到系统相册。',
        });
      } catch (error) {
        showNotice({
          title: '暂时无法导出',
          tone: 'danger',
          message: userFacingErrorMessage(error, '请稍后再试。'),
        });
      }
    });

  return {
    dialog,
    busy,
    // Runs outside the busy action, so copying neither sets the busy flag nor waits for an export
    // in progress.
    async copy() {
      try {
        await clipboard.setText(markdownOf(table));
        showNotice({ title: '已复制', tone: 'success', message: '表格已按 Markdown 格式复制。' });
      } catch {
        showNotice({ title: '没有复制成功', tone: 'danger', message: '请稍后再试。' });
      }
    },
    // Opens the choice of format and exports nothing by itself; work starts when one of the first
    // two entries is pressed.
    save: () =>
      showDialog({
        layout: 'list',
        title: '保存表格',
        message: '导出文件会带有覆盖整张内容的澄屿淡水印。',
        actions: [
          { label: '保存为图片', icon: 'image-outline', onPress: () => void exportAs('image') },
          { label: '导出 PDF', icon: 'document-outline', onPress: () => void exportAs('pdf') },
          { label: '取消', cancel: true },
        ],
      }),
  };
}

/** A table of a reply: its corner where the text runs, the whole of it over the screen, and ways to take it along. */
export function AssistantStructuredTable({
  title: heading,
  header,
  rows,
  userId,
  style,
  selectable,
}: AssistantStructuredTableProps) {
  const { colors } = useAppTheme();
  // An empty heading falls back as well as a missing one. The result names the export, the preview
  // and the full-screen page alike.
  const title = heading || '对比表格';
  // Keeps the same object until one of its inputs changes, so opening or closing the full view
  // does not flatten the cells again.
  const table = useMemo(
    () => ({ title, header: plainCells(header), rows: rows.map(plainCells), userId }),
    [title, header, rows, userId],
  );
  const { copy, save, busy, dialog } = useTableActions(table);
  // Set by both the expand button and a press on the preview; cleared by the close button and by
  // the layer's own close request.
  const [open, setOpen] = useState(false);

  return (
    <View style={styles.card}>
      <View style={styles.bar}>
        <Icon name="grid-outline" size={iconSize.sm} color={colors.brandDark} />
        <Text style={styles.name}>表格</Text>
        <RoundButton icon="copy-outline" color={colors.muted} label="复制表格" onPress={() => void copy()} />
        <RoundButton icon="download-outline" color={colors.muted} label="保存或导出表格" busy={busy} onPress={save} />
        <RoundButton icon="expand-outline" color={colors.muted} label="全屏查看表格" onPress={() => setOpen(true)} />
      </View>
      <TableThumbnail title={title} header={table.header} rows={table.rows} onOpen={() => setOpen(true)} />
      <ModalLayer visible={open} onRequestClose={() => setOpen(false)} animation="slide" scrim={false} label={title}>
        <WholeTable title={title} busy={busy} onSave={save} onClose={() => setOpen(false)}>
          <TableGrid header={header} rows={rows} style={style} selectable={selectable} />
        </WholeTable>
      </ModalLayer>
      {dialog}
    </View>
  );
}

type WholeTableProps = { title: string; busy: boolean; onSave(): void; onClose(): void; children: ReactNode };

/**
 * Nests a horizontal scroller inside a vertical one, so a table larger than the screen can be
 * moved both ways. The top inset pads the page itself, while the bottom inset goes into the
 * scrolled content: the grid may run to the screen's edge, yet its last row can still be scrolled
 * clear of it.
 */
function WholeTable({ title, busy, onSave, onClose, children }: WholeTableProps) {
  useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <View style={styles.header}>
        <RoundButton icon="close" label="关闭全屏表格" onPress={onClose} />
        <View style={styles.headings}>
          <Text numberOfLines={1} accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          <Text style={styles.hint}>上下滚动 · 左右拖动</Text>
        </View>
        <RoundButton icon="download-outline" label="保存全屏表格" busy={busy} onPress={onSave} />
      </View>
      <ScrollView nestedScrollEnabled style={styles.body} contentContainerStyle={styles.whole}>
        <ScrollView horizontal nestedScrollEnabled contentContainerStyle={{ paddingBottom: bottom + spacing.lg }}>
          {children}
        </ScrollView>
      </ScrollView>
    </View>
  );
}

/**
 * The heading block takes the space left between the two round buttons and may shrink to nothing,
 * which lets a long title be cut to one line instead of pushing a button out.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    alignSelf: 'stretch',
    minWidth: 200,
    maxWidth: '100%',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  bar: { flexDirection: 'row', alignItems: 'center', paddingLeft: spacing.md },
  name: { flex: 1, marginLeft: 6, fontSize: font.small, fontWeight: font.w_semibold, color: colors.ink },
  page: { flex: 1, backgroundColor: colors.bgSolid },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.sm,
    borderBottomWidth: 1,
    borderBottomColor: colors.line,
  },
  headings: { flex: 1, minWidth: 0, alignItems: 'center' },
  title: { maxWidth: '100%', fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  body: { flex: 1, backgroundColor: colors.surface },
  whole: { flexGrow: 1 },
}));
