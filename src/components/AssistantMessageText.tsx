/*
 * Parses the text of a reply into blocks and draws each in the look of its kind. Tables go to
 * `AssistantStructuredTable`, named after the heading right before them; the other blocks go to
 * `Block`, which picks a layout by type and fills it with the inline runs. The caller's text style
 * and the selectable flag travel down together as `look`, and each layout decides whether its own
 * style goes over or under the caller's.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import {
  type AssistantCalloutTone,
  type AssistantMessageBlock,
  parseAssistantMessageBlocks,
} from '@/chat/assistantBlocks';
import type { AssistantInlineRun } from '@/chat/assistantInlines';
import {
  type AppThemeColors,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { type InlineLook, InlineText } from './AssistantInlineText';
import { AssistantStructuredTable } from './AssistantStructuredTable';

type AssistantMessageTextProps = {
  content: string;
  /** The look of the body text in its place. */
  style?: StyleProp<TextStyle>;
  userId: string;
  selectable?: boolean;
};

/** A reply of the pet, a note or anything else that is written like one, with its headings, lists, boxes and tables. */
export const AssistantMessageText = memo(function AssistantMessageText({
  content,
  style,
  userId,
  selectable = false,
}: AssistantMessageTextProps) {
  // The colours come through `styles`, so the result is not used. Like the memo below, the call
  // has to stay above the early return, because hooks must run in the same order on every render.
  useAppTheme();
  // Only new content is parsed again; a change of style or of the selectable flag reuses the
  // blocks.
  const blocks = useMemo(() => parseAssistantMessageBlocks(content), [content]);
  // Keeps the height of a line.
  if (blocks.length === 0) return <Text selectable={selectable} style={style} />;
  // The gap goes under each block but the last, so the text ends without spare room: of three
  // blocks, the first two get the margin.
  return (
    <View style={styles.text}>
      {blocks.map((block, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a block is known by its place alone
        <View key={at} style={at < blocks.length - 1 && styles.block}>
          {block.type === 'table' ? (
            <AssistantStructuredTable
              // A list draws one text after another in the same place, and what is open or on its way belongs to one.
              key={content}
              title={titleBefore(blocks[at - 1])}
              header={block.header}
              rows={block.rows}
              userId={userId}
              style={style}
              selectable={selectable}
            />
          ) : (
            <Block block={block} look={{ style, selectable }} />
          )}
        </View>
      ))}
    </View>
  );
});
AssistantMessageText.displayName = 'AssistantMessageText';

const textOf = (runs: readonly AssistantInlineRun[]) => runs.map(({ text }) => text).join('');
/**
 * Only a heading directly before the table counts; with a paragraph between them the general name
 * is used. For a table that opens the text, the index is -1 and the block is undefined, which ends
 * in the general name too.
 */
const titleBefore = (block: AssistantMessageBlock | undefined) =>
  block?.type === 'heading' ? textOf(block.inlines) : '对比表格';

type WrittenBlock = Exclude<AssistantMessageBlock, { type: 'table' }>;

function Block({ block, look }: { block: WrittenBlock; look: InlineLook }) {
  useAppTheme();
  // The overlay comes last, so a heading or quote keeps its own size and colour whatever the
  // caller's style says. For a block without inlines the result is `false`, which React draws as
  // nothing.
  const runs = (overlay?: StyleProp<TextStyle>) =>
    'inlines' in block && <InlineText runs={block.inlines} {...look} style={[look.style, overlay]} />;
  // There is no default case: a kind of block that is added to the parser draws nothing until it
  // gets a case here.
  switch (block.type) {
    case 'paragraph':
      return runs();
    case 'heading':
      return runs(styles.heading);
    case 'quote':
      return <View style={styles.quote}>{runs(styles.quoteText)}</View>;
    case 'disclosure':
      return <View style={styles.disclosure}>{runs(styles.disclosureText)}</View>;
    case 'bullet':
      // The marker takes the caller's style first, so that it matches the text in size, and then
      // its own colour and fixed width, which line up the texts of a list.
      return <Marked marker={<Text style={[look.style, styles.bullet]}>{block.marker}</Text>}>{runs()}</Marked>;
    case 'numbered':
      // The badge shows the bare number, so the marker `12.` becomes `12`.
      return (
        <Marked
          style={styles.spaced}
          marker={
            <View style={styles.badge}>
              <Text style={styles.number}>{block.marker.replace('.', '')}</Text>
            </View>
          }
        >
          {runs()}
        </Marked>
      );
    case 'checklist':
      return (
        <Marked style={[styles.spaced, styles.task]} marker={<CheckBox checked={block.checked} />}>
          {runs()}
        </Marked>
      );
    case 'divider':
      // Mere decoration, and therefore kept from screen readers: `aria-hidden` does so in general
      // and the other property on Android.
      return <View aria-hidden importantForAccessibility="no" style={styles.divider} />;
    case 'callout':
      return <Callout block={block} look={look} />;
  }
}

type MarkedProps = { marker: ReactNode; style?: StyleProp<object>; children: ReactNode };

/**
 * The marker keeps its own width and the content takes what is left. `rest` has a `minWidth` of 0,
 * so a long text can shrink and wrap instead of pushing past the row.
 */
function Marked({ marker, style, children }: MarkedProps) {
  useAppTheme();
  return (
    <View style={[styles.row, style]}>
      {marker}
      <View style={styles.rest}>{children}</View>
    </View>
  );
}

function CheckBox({ checked }: { checked: boolean }) {
  const { colors } = useAppTheme();
  // The box has a fixed size with or without the tick, so open and finished tasks line up.
  return (
    <View style={[styles.box, checked && styles.checked]}>
      {checked ? <Icon name="checkmark" size={13} color={colors.onBrand} label="已完成" /> : null}
    </View>
  );
}

/**
 * The record type demands an entry for each tone. `color` is a key and not a colour, since the
 * actual value is known only once the theme is read during a render.
 */
const TONES: Record<AssistantCalloutTone, { icon: IconName; color: keyof AppThemeColors }> = {
  note: { icon: 'information-circle-outline', color: 'info' },
  tip: { icon: 'bulb-outline', color: 'brand' },
  warning: { icon: 'warning-outline', color: 'warning' },
  important: { icon: 'bookmark-outline', color: 'violet' },
  caution: { icon: 'alert-circle-outline', color: 'danger' },
};

function Callout({ block, look }: { block: Extract<AssistantMessageBlock, { type: 'callout' }>; look: InlineLook }) {
  const { colors } = useAppTheme();
  const { icon, color } = TONES[block.tone];
  // The title is made into a run of its own, so that it wraps together with the heading as one
  // text. The dot is added only if a heading follows: `实用提示` with `口诀` reads `实用提示 · 口诀`, and
  // without it just `实用提示`.
  const title = { text: block.headingInlines.length > 0 ? `${block.title} · ` : block.title, strong: true };
  // Unlike in `Block`, the caller's style comes last in the body here and wins over `calloutText`.
  // The title row does not take it at all. A callout without body text draws only its head.
  return (
    <View style={[styles.callout, styles[block.tone]]}>
      <View style={styles.calloutHead}>
        <Icon name={icon} size={17} color={colors[color]} />
        <View style={styles.rest}>
          <InlineText
            runs={[title, ...block.headingInlines]}
            selectable={look.selectable}
            style={styles.calloutTitle}
          />
        </View>
      </View>
      {block.inlines.length > 0 ? (
        <InlineText runs={block.inlines} selectable={look.selectable} style={[styles.calloutText, look.style]} />
      ) : null}
    </View>
  );
}

/**
 * The keys `note`, `tip`, `warning`, `important` and `caution` have to match the tones by name,
 * because `Callout` looks its box up by `block.tone`. The badge is a circle only while its radius
 * is half its side, 12 of 24.
 */
const styles = createThemedStyles((colors) => ({
  text: { flexShrink: 1 },
  block: { marginBottom: spacing.sm },
  heading: { marginTop: spacing.md, color: colors.ink, fontSize: font.h2, lineHeight: 26, fontWeight: font.w_bold },
  quote: { paddingLeft: spacing.md, borderLeftWidth: 3, borderLeftColor: colors.line },
  quoteText: { color: colors.muted, fontSize: font.body, lineHeight: 23 },
  disclosure: {
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: 10,
    borderLeftWidth: 2,
    borderLeftColor: colors.info,
    backgroundColor: colors.cardTint,
  },
  disclosureText: { color: colors.muted, fontSize: font.tiny, lineHeight: 17 },
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  spaced: { gap: 9 },
  rest: { flex: 1, minWidth: 0 },
  bullet: { width: 18, color: colors.brandDark, fontWeight: font.w_bold },
  badge: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.brandSoft,
    borderRadius: 12,
    backgroundColor: colors.brandTint,
  },
  number: { color: colors.brandDark, fontSize: font.tiny, fontWeight: font.w_bold },
  task: {
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: 10,
    backgroundColor: colors.cardTint,
  },
  box: {
    width: 19,
    height: 19,
    marginTop: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.brandSoft,
    borderRadius: 6,
    backgroundColor: colors.surface,
  },
  checked: { borderColor: colors.brand, backgroundColor: colors.brand },
  divider: { height: StyleSheet.hairlineWidth, marginVertical: spacing.md, backgroundColor: colors.line },
  callout: { paddingHorizontal: spacing.md, paddingVertical: 10, borderRadius: 12, borderLeftWidth: 3, gap: 5 },
  note: { borderLeftColor: colors.info, backgroundColor: colors.infoTint },
  tip: { borderLeftColor: colors.brand, backgroundColor: colors.brandTint },
  warning: { borderLeftColor: colors.warning, backgroundColor: colors.warningTint },
  important: { borderLeftColor: colors.violet, backgroundColor: colors.violetTint },
  caution: { borderLeftColor: colors.danger, backgroundColor: colors.dangerTint },
  calloutHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  calloutTitle: { color: colors.ink, fontSize: font.small, fontWeight: font.w_bold },
  calloutText: { color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
}));
