/*
 * Turns a question's explanation texts into a card of option analyses, narrative and callouts. The
 * main and the detailed text go through the same layout builder, which yields option cards and
 * narrative blocks; reasons from a valid structured layout are passed along. Blank and empty parts
 * are sorted out first, and only then is it decided whether to draw at all. The option components
 * take their look from one status table and the boxes from one tone table, so a change to an entry
 * there reaches each place that uses it.
 */
import { StyleSheet, Text, View } from 'react-native';
import {
  type AppThemeColors,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  pageText,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import {
  buildQuestionExplanationLayout,
  calloutText,
  type ExplanationNarrativeBlock,
  type ExplanationOptionCard,
  isStructuredQuestionExplanationLayout,
  normalizeCommonMistake,
} from '@/exam/questionExplanation';

export type QuestionExplanationProps = {
  /**
   * Blank text hides the main part altogether, even when options or structured reasons are given.
   */
  explanation?: string;
  title?: string;
  compact?: boolean;
  /** "reason_only" leaves out the options' texts, and the options without a reason. */
  optionAnalysisMode?: 'cards' | 'reason_only';
  /**
   * The answer props are zero-based positions in this list: 1 means the second option.
   */
  options?: readonly string[];
  /** One right option, or several; the list wins when both are given. */
  answer?: number;
  /**
   * An empty list has a meaning of its own: the right options are not known, so no option is
   * judged.
   */
  correctAnswers?: readonly number[];
  /**
   * Used only when selectedAnswers is left out, so a caller with a single choice must not pass an
   * empty list beside it.
   */
  selectedAnswer?: number | null;
  selectedAnswers?: readonly number[];
  detailExplanation?: string;
  commonMistake?: string;
  memoryTip?: string;
  /** As received; what is no layout is ignored. */
  explanationLayout?: unknown;
};

/**
 * A given list wins even when empty: ([], 1) gives [], while (undefined, 1) gives [1]. Without a
 * list, a null, missing, fractional or negative number gives [], so a lone -1 is not taken for a
 * position.
 */
const asList = (several: readonly number[] | undefined, one: number | null | undefined): readonly number[] =>
  several ?? (Number.isInteger(one) && (one as number) >= 0 ? [one as number] : []);

/** Why an answer is right, wherever it is revealed. Draws nothing when there is nothing to say. */
export function QuestionExplanation({
  explanation = '',
  title = '答案解析',
  compact = false,
  optionAnalysisMode = 'cards',
  options,
  answer,
  correctAnswers,
  selectedAnswer,
  selectedAnswers,
  detailExplanation = '',
  commonMistake,
  memoryTip,
  explanationLayout,
}: QuestionExplanationProps) {
  useAppTheme();
  // A value that fails the check counts as absent, which leaves the builder only the text to find
  // reasons in.
  const structured = isStructuredQuestionExplanationLayout(explanationLayout) ? explanationLayout : undefined;
  // Both texts are laid out with the same options and answers, so an option can't be judged by
  // different answers in the two parts.
  const shared = {
    options,
    correctAnswers: asList(correctAnswers, answer),
    selectedAnswers: asList(selectedAnswers, selectedAnswer),
  };
  const main = buildQuestionExplanationLayout({
    ...shared,
    explanation,
    structuredOptionReasons: structured?.optionReasons,
  });
  const detail = buildQuestionExplanationLayout({
    ...shared,
    explanation: detailExplanation,
    structuredOptionReasons: structured?.detailOptionReasons,
  });
  const asCards = optionAnalysisMode === 'cards';
  // Cards show each option the builder returns, with or without a reason. A reason row would be
  // empty without one, so those are dropped here, before the checks below rely on the length.
  const mainCards = asCards ? main.optionCards : main.optionCards.filter((card) => card.reason);
  // Filtered in both modes, so a detailed text without option reasons doesn't list the bare
  // options again.
  const detailCards = detail.optionCards.filter((card) => card.reason);
  // Needs both a text and something to draw from it. An explanation of ' ' with two options gives
  // false, and so does a text of which no card or block is left.
  const hasMain = explanation.trim() !== '' && mainCards.length + main.narrativeBlocks.length > 0;
  const hasDetail = detailExplanation.trim() !== '' && detailCards.length + detail.narrativeBlocks.length > 0;
  // A bare label such as 易错点： comes back as nothing, so it opens no empty callout.
  const mistake = normalizeCommonMistake(commonMistake);
  const tip = (memoryTip ?? '').trim();
  // Checked after the filtering, or a frame with just the title could be left on the page.
  if (!hasMain && !hasDetail && !mistake && !tip) return null;

  return (
    <View style={[styles.card, compact && styles.compact]}>
      <View style={styles.titleRow}>
        <View style={styles.titleMark} />
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      </View>
      {hasMain && mainCards.length > 0 ? (
        <View style={styles.group}>
          <Text style={styles.label}>{asCards ? '逐项辨析' : '选项判断依据'}</Text>
          {mainCards.map((card) =>
            asCards ? (
              <OptionAnalysisCard key={card.index} card={card} />
            ) : (
              <OptionReasonRow key={card.index} card={card} />
            ),
          )}
        </View>
      ) : null}
      {hasMain && visibleBlocks(main.narrativeBlocks, mainCards.length > 0).length > 0 ? (
        <View style={styles.group}>
          {mainCards.length > 0 ? <Text style={styles.label}>解析思路</Text> : null}
          <Narrative blocks={main.narrativeBlocks} hideOptionHeading={mainCards.length > 0} />
        </View>
      ) : null}
      {hasDetail ? (
        <View style={styles.group}>
          <BoxTitle icon="book-outline" title="深入理解" tone="brand" />
          {detailCards.map((card) => (
            <OptionAnalysisCard key={card.index} card={card} />
          ))}
          <Narrative blocks={detail.narrativeBlocks} hideOptionHeading={detailCards.length > 0} />
        </View>
      ) : null}
      {mistake ? <Callout icon="alert-circle-outline" title="易错提醒" text={mistake} tone="warning" /> : null}
      {tip ? <Callout icon="musical-notes-outline" title="记忆提示" text={tip} tone="violet" /> : null}
    </View>
  );
}

// ── Options ──────────────────────────────────────────────────────────────────────────────────────────────────────────

type StatusLook = { label: string; icon: IconName; ink: keyof AppThemeColors; tint: keyof AppThemeColors };

/**
 * Colours are given as keys of the theme and looked up at render, so one table serves whatever
 * colours the theme hands out.
 */
const STATUS: Record<ExplanationOptionCard['status'], StatusLook> = {
  correct: { label: '正确选项', icon: 'checkmark-circle', ink: 'successText', tint: 'successTint' },
  selected_wrong: { label: '你的选择 · 错误', icon: 'close-circle', ink: 'dangerText', tint: 'dangerTint' },
  incorrect: { label: '错误选项', icon: 'remove-circle-outline', ink: 'muted', tint: 'cardTint' },
  neutral: { label: '选项', icon: 'ellipse-outline', ink: 'info', tint: 'infoTint' },
};

function LetterBadge({ card }: { card: ExplanationOptionCard }) {
  const { colors } = useAppTheme();
  const { ink } = STATUS[card.status];
  return (
    <View style={[styles.badge, { borderColor: colors[ink] }]}>
      <Text style={[styles.badgeText, { color: pageText(colors[ink], colors) }]}>{card.label}</Text>
    </View>
  );
}

export function OptionAnalysisCard({ card }: { card: ExplanationOptionCard }) {
  const { colors } = useAppTheme();
  const { label, icon, ink, tint } = STATUS[card.status];
  // Just the right option and the user's wrong pick are filled and get a coloured border; the
  // others are told apart by icon, label and ink.
  const isOutcome = card.status === 'correct' || card.status === 'selected_wrong';
  return (
    <View style={[styles.option, isOutcome && { backgroundColor: colors[tint], borderColor: colors[ink] }]}>
      <LetterBadge card={card} />
      <View style={styles.optionBody}>
        <View style={styles.optionHead}>
          <Text numberOfLines={4} style={styles.optionText}>
            {card.optionText || `选项 ${card.label}`}
          </Text>
          <View style={styles.status}>
            <Icon name={icon} size={iconSize.xs} color={colors[ink]} />
            <Text style={[styles.statusText, { color: pageText(colors[ink], colors) }]}>{label}</Text>
          </View>
        </View>
        {card.reason ? (
          <View style={styles.reason}>
            <Text style={styles.label}>判断依据</Text>
            <Text style={styles.text}>{card.reason}</Text>
          </View>
        ) : null}
      </View>
    </View>
  );
}

export function OptionReasonRow({ card }: { card: ExplanationOptionCard }) {
  useAppTheme();
  // The card above has already dropped such options; this check keeps the exported row from
  // drawing a lone letter for another caller.
  if (!card.reason) return null;
  return (
    <View style={styles.reasonRow}>
      <LetterBadge card={card} />
      <Text style={[styles.text, styles.fill]}>{card.reason}</Text>
    </View>
  );
}

// ── Text ─────────────────────────────────────────────────────────────────────────────────────────────────────────────

type NarrativeProps = { blocks: readonly ExplanationNarrativeBlock[]; hideOptionHeading?: boolean };

/** "选项分析" heads nothing where the options have a place of their own. */
const visibleBlocks = (blocks: NarrativeProps['blocks'], hideOptionHeading: boolean) =>
  blocks.filter((block) => !(hideOptionHeading && block.kind === 'heading' && /^各?选项分析$/u.test(block.text)));

/**
 * Filters the blocks itself, although the card above also calls visibleBlocks: that call only
 * finds out whether anything would remain under the label. Hiding is off by default, so a text
 * without option cards keeps its 选项分析 heading.
 */
export function Narrative({ blocks, hideOptionHeading = false }: NarrativeProps) {
  useAppTheme();
  return visibleBlocks(blocks, hideOptionHeading).map((block, at) => {
    // The blocks of a text never change places.
    const key = `${at}`;
    // Headings are settled before the tone is looked at. The dividing line is left off the first
    // visible block, which has nothing above it to be divided from.
    if (block.kind === 'heading') {
      return (
        <Text key={key} style={[styles.heading, at > 0 && styles.ruled]}>
          {block.text}
        </Text>
      );
    }
    // The box brings its own title, so the text is taken through calloutText and not straight from
    // the block.
    if (block.tone === 'key') {
      return <Callout key={key} icon="bulb-outline" title="核心要点" text={calloutText(block)} tone="brand" />;
    }
    if (block.tone === 'warning') {
      return (
        <Callout key={key} icon="alert-circle-outline" title="易错提醒" text={calloutText(block)} tone="warning" />
      );
    }
    // A block with neither of these tones ends up as a dotted point.
    return (
      <View key={key} style={styles.point}>
        <View style={styles.dot} />
        <Text style={[styles.text, styles.fill]}>{block.text}</Text>
      </View>
    );
  });
}

/**
 * as const keeps the values as literal names, which lets them index the theme colours; as plain
 * strings they would not fit that type.
 */
const TONES = {
  brand: { ink: 'brandDark', tint: 'brandTint' },
  warning: { ink: 'warning', tint: 'warningTint' },
  violet: { ink: 'violet', tint: 'violetTint' },
} as const;

type BoxTitleProps = { icon: IconName; title: string; tone: keyof typeof TONES };

function BoxTitle({ icon, title, tone }: BoxTitleProps) {
  const { colors } = useAppTheme();
  const ink = colors[TONES[tone].ink];
  return (
    <View style={styles.boxTitle}>
      <Icon name={icon} size={iconSize.sm} color={ink} />
      <Text style={[styles.boxTitleText, { color: pageText(ink, colors) }]}>{title}</Text>
    </View>
  );
}

/**
 * The rest keeps icon, title and tone together for BoxTitle. The background is read from the same
 * tone, so box and title can't disagree.
 */
function Callout({ text, ...title }: BoxTitleProps & { text: string }) {
  const { colors } = useAppTheme();
  return (
    <View style={[styles.callout, { backgroundColor: colors[TONES[title.tone].tint] }]}>
      <BoxTitle {...title} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * compact follows card in the style array, so its gap and padding win.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.lg,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  compact: { gap: spacing.md, padding: spacing.md },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  titleMark: { width: 4, height: 16, borderRadius: 2, backgroundColor: colors.brand },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  group: { gap: spacing.sm },
  label: { fontSize: font.tiny, fontWeight: font.w_semibold, color: colors.muted },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  fill: { flex: 1 },
  option: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  badge: {
    width: 24,
    height: 24,
    borderWidth: 1.5,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.surface,
  },
  badgeText: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_bold },
  optionBody: { flex: 1, gap: spacing.sm },
  // The status stands beside a short option and below a long one.
  optionHead: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.sm, rowGap: 2 },
  optionText: {
    flexGrow: 1,
    flexShrink: 1,
    fontSize: font.body,
    lineHeight: 23,
    fontWeight: font.w_medium,
    color: colors.ink,
  },
  status: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  statusText: { fontSize: font.tiny, fontWeight: font.w_semibold },
  reason: { gap: 2, paddingTop: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
  reasonRow: { flexDirection: 'row', gap: spacing.sm },
  heading: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  ruled: {
    marginTop: spacing.xs,
    paddingTop: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
  },
  point: { flexDirection: 'row', gap: spacing.sm },
  dot: { width: 5, height: 5, marginTop: 9, borderRadius: 3, backgroundColor: colors.brandSoft },
  callout: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md },
  boxTitle: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  boxTitleText: { fontSize: font.small, fontWeight: font.w_semibold },
}));
