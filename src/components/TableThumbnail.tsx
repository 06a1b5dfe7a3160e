/*
 * Draws a cropped, still picture of a table that works as one button for the full view. The header
 * is put in front of the first rows, and that single list runs through the same cell markup, with
 * the index telling header from body. A pale strip with the invitation and the table's real row
 * and column counts lies over the bottom of the fixed-height box.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, useAppTheme } from '@/components/ui';

/** What fits beside and below each other where a table is only shown in passing. */
const SHOWN = 3;

type TableThumbnailProps = {
  /**
   * Only spoken, as part of the accessibility label; nothing on the screen shows it.
   */
  title: string;
  header: readonly string[];
  rows: readonly (readonly string[])[];
  onOpen(): void;
};

/** The upper left corner of a table, which opens the whole of it. */
export function TableThumbnail({ title, header, rows, onOpen }: TableThumbnailProps) {
  const { colors } = useAppTheme();
  // Rows are counted without the header: a table of 3 rows and 3 columns isn't cut, while a fourth
  // row or column adds the remark about partial content. Text shortened by the line limits doesn't
  // count.
  const cut = header.length > SHOWN || rows.length > SHOWN;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`打开${title}全屏视图，共${rows.length}行${header.length}列`}
      onPress={onOpen}
      style={({ pressed }) => [styles.preview, pressed && styles.pressed]}
    >
      {[header, ...rows.slice(0, SHOWN)].map((row, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is known by its place alone
        <View key={line} style={[styles.row, line === 0 ? styles.head : line % 2 === 0 && styles.even]}>
          {row.slice(0, SHOWN).map((text, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is known by its place alone
            <View key={column} style={[styles.cell, column > 0 && styles.next]}>
              <Text numberOfLines={line === 0 ? 1 : 2} style={line === 0 ? styles.title : styles.text}>
                {text}
              </Text>
            </View>
          ))}
        </View>
      ))}
      <View style={styles.veil} />
      <View style={styles.open}>
        <View style={styles.openLine}>
          <Icon name="expand-outline" size={iconSize.sm} color={colors.brandDark} />
          <Text style={styles.openText}>点击全屏查看</Text>
        </View>
        <Text style={styles.size}>{`${rows.length} 行 · ${header.length} 列${cut ? ' · 仅显示部分内容' : ''}`}</Text>
      </View>
    </Pressable>
  );
}

/**
 * Shared by the veil and the words on it, so that the words lie wholly on the veil. Of the
 * preview's 174 this leaves 100 clear: the header and first row at 42 each, and a little of the
 * second.
 */
const VEIL = 74;

const styles = createThemedStyles((colors) => ({
  preview: { height: 174, overflow: 'hidden' },
  pressed: { opacity: 0.84 },
  row: {
    flexDirection: 'row',
    minHeight: 42,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
  },
  head: { backgroundColor: colors.brandTint },
  even: { backgroundColor: colors.cardTint },
  cell: { flex: 1, minWidth: 0, justifyContent: 'center', paddingHorizontal: 6, paddingVertical: 4 },
  next: { borderLeftWidth: StyleSheet.hairlineWidth, borderLeftColor: colors.line },
  title: { fontSize: 11, lineHeight: 15, fontWeight: font.w_bold, textAlign: 'center', color: colors.ink },
  text: { fontSize: 10, lineHeight: 14, color: colors.inkSoft },
  veil: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    height: VEIL,
    opacity: 0.92,
    backgroundColor: colors.surface,
  },
  open: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    height: VEIL,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
  },
  openLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  openText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.brandDark },
  size: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
}));
