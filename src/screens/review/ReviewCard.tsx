/*
 * Shows one due question and takes it through three stages: unanswered, revealed, and graded. The
 * stage is read from `response` in the shared review object, and taps go back through `answer`,
 * `assess` or `setStatus`, so the card holds no answer of its own. `Revealed` compares the pick
 * with the key, `Grading` appears between revealing and grading, and `Pager` allows a step forward
 * only once a grade is in.
 */
import { useEffect, useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  Button,
  createThemedStyles,
  DisclosureNote,
  font,
  HEADER_CONTENT_INSET,
  Icon,
  ProgressBar,
  radius,
  shadow,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { pageText } from '@/components/ui/themeGrounds';
import type { MemoryReviewItem } from '@/contracts/memoryReview';
import type { RecallAssessment } from '@/contracts/recall';
import { optionLabel } from '@/exam/optionLabels';
import { ASSESSMENT_LABELS } from '@/memoryCards/memoryCardsUi';
import { REVIEW_RESOLUTION_LABELS } from '@/memoryReview/batch';
import type { MemoryReview } from './useMemoryReview';

/**
 * `item` is the question to draw, while `review` carries the learner's response to it. Both must
 * belong to the same question.
 */
type ReviewCardProps = {
  review: MemoryReview;
  item: MemoryReviewItem;
  onOpenGuide(): void;
  onOpenActions(): void;
  onArchive(): void;
};

/**
 * Put before the option's letter once there is an outcome, as in "✓ B."; without an outcome the
 * letter stands alone.
 */
const MARKS = { right: '✓ ', wrong: '✕ ' };

/** One wrong question: answered again, looked up, graded. */
export function ReviewCard({ review, item, onOpenGuide, onOpenActions, onArchive }: ReviewCardProps) {
  const { colors } = useAppTheme();
  const { batch, stats, response, scheduleText, busy, answer } = review;
  // `revealed` without `resolution` means that the answer is visible but not graded. A
  // `resolution` locks the options for good, so that looking back cannot change the answer.
  const { revealed, resolution, selectedAnswer } = response;
  const { items, index } = batch;
  // Null when the question has no usable answer index. 0 is valid and means the first option, so
  // later tests compare with null and do not rely on truthiness.
  const right = typeof item.answer === 'number' && item.answer >= 0 ? item.answer : null;
  // The ScrollView stays mounted from one question to the next, so its old position would carry
  // over if it were not reset.
  const scroller = useRef<ScrollView>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another question is read from its top
  useEffect(() => scroller.current?.scrollTo({ y: 0, animated: false }), [item.id]);

  // Picking an option also reveals the answer in the same step, and a question without options has
  // a button that reveals it with no pick. `correct` is handed over only after that, so the
  // options cannot give the answer away. The Pager stands outside the ScrollView and stays in view
  // while a long explanation is scrolled.
  return (
    <>
      <ScrollView ref={scroller} showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        <View style={styles.progress}>
          <Text style={styles.small}>
            本轮 {index + 1} / {items.length}
          </Text>
          <View style={styles.fill}>
            <ProgressBar value={index + 1} max={items.length} label="本轮进度" />
          </View>
          <Text style={styles.small}>待复习 {stats?.todayDue ?? items.length}</Text>
        </View>
        {scheduleText ? (
          <View accessibilityLiveRegion="polite" style={styles.banner}>
            <Icon name="calendar-outline" size={17} color={colors.brand} />
            <Text style={[styles.small, styles.fill]}>{scheduleText}</Text>
          </View>
        ) : null}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="了解艾宾浩斯遗忘曲线复习原理"
          onPress={onOpenGuide}
          style={({ pressed }) => [styles.curve, pressed && styles.pressed]}
        >
          <Text numberOfLines={2} style={[styles.small, styles.fill]}>
            艾宾浩斯遗忘曲线 · 自适应复习：作答后选择掌握程度，系统自动调整下次出现时间。
          </Text>
          <Text style={styles.link}>了解原理</Text>
        </Pressable>
        <View style={styles.subject}>
          <Text style={styles.strong}>{item.subject}</Text>
          {item.wrongCount ? <Text style={styles.missed}>错过 {item.wrongCount} 次</Text> : null}
        </View>
        <Pressable
          accessibilityLabel="长按处理这道到期错题：归档、放弃本轮或删除"
          delayLongPress={400}
          onLongPress={onOpenActions}
          style={styles.card}
        >
          <View style={styles.cardTop}>
            <Text style={[styles.small, styles.fill]}>
              {revealed ? '对照答案，把易错点再过一遍。' : '像正式做题一样先选答案，再看解析。'}
            </Text>
            <TextLink
              label="归档 / 放弃 / 删除"
              accessibilityLabel="归档、放弃本轮或删除这道错题"
              onPress={onOpenActions}
            />
          </View>
          <Text style={styles.question}>{item.question}</Text>
          {item.options.length > 0 ? (
            <QuestionOptions
              role="button"
              options={item.options}
              selected={selectedAnswer === null ? [] : [selectedAnswer]}
              correct={revealed && right !== null ? [right] : undefined}
              locked={revealed || resolution !== undefined}
              mark={(label, outcome) => `${outcome ? MARKS[outcome] : ''}${label}.`}
              onPick={(picked) => answer({ selectedAnswer: picked, revealed: true })}
            />
          ) : (
            <Button
              label={revealed ? '这道题暂无可选项' : '查看答案 / 解析'}
              full
              variant="secondary"
              disabled={revealed || resolution !== undefined}
              onPress={() => answer({ revealed: true })}
            />
          )}
          {revealed ? <Revealed item={item} right={right} picked={selectedAnswer} /> : null}
        </Pressable>
        {revealed && !resolution ? <Grading review={review} disabled={busy} onArchive={onArchive} /> : null}
        {resolution ? (
          <View style={styles.resolved}>
            <Icon name="checkmark-circle" size={20} color={colors.success} />
            <View style={styles.fill}>
              <Text style={styles.strong}>本次自评：{REVIEW_RESOLUTION_LABELS[resolution]}</Text>
              {response.scheduleText ? <Text style={styles.small}>{response.scheduleText}</Text> : null}
            </View>
          </View>
        ) : null}
      </ScrollView>
      <Pager review={review} />
    </>
  );
}

/**
 * `picked` is null when the answer was looked up without choosing, and `right` is null when there
 * is no usable answer.
 */
type RevealedProps = { item: MemoryReviewItem; right: number | null; picked: number | null };

/**
 * Shows whether the pick was right, then the explanation. The explanation appears in any case; the
 * verdict needs both a pick and a known answer.
 */
function Revealed({ item, right, picked }: RevealedProps) {
  const { colors } = useAppTheme();
  // Two nulls would compare as equal, so this may be used only behind the null tests below. With
  // `right` 1 and `picked` 2 it is false, and the text names both options by their letters.
  const hit = picked === right;
  return (
    <>
      {right !== null && picked !== null ? (
        <View style={styles.result}>
          <Icon
            name={hit ? 'checkmark-circle' : 'close-circle'}
            size={18}
            color={hit ? colors.success : colors.danger}
          />
          <Text style={[styles.strong, styles.fill, hit ? styles.hit : styles.missed]}>
            {hit ? '答对了，记忆正在变稳。' : `这次选了 ${optionLabel(picked)}，正确答案是 ${optionLabel(right)}。`}
          </Text>
        </View>
      ) : null}
      <QuestionExplanation
        compact
        explanation={item.explanation}
        options={item.options}
        answer={right ?? undefined}
        selectedAnswer={picked}
        detailExplanation={item.detailExplanation}
        commonMistake={item.commonMistake}
        memoryTip={item.mnemonic}
        explanationLayout={item.explanationLayout}
      />
      <DisclosureNote>解析与口诀含 AI 辅助内容</DisclosureNote>
    </>
  );
}

/**
 * Pairs each grade with the name of a theme colour, in the order of the buttons. `satisfies`
 * checks the grades against RecallAssessment, while `as const` keeps the colour names literal, so
 * that `colors[tone]` can be looked up by type.
 */
const GRADES = [
  ['remembered', 'brand'],
  ['fuzzy', 'gold'],
  ['forgotten', 'danger'],
] as const satisfies readonly (readonly [RecallAssessment, string])[];

/**
 * Offers the ways out of a revealed question. Three grades and the mastered link settle it, "再看一遍"
 * puts it back to unanswered, and the last link goes through the parent, which explains before it
 * archives. `disabled` blocks them all while a request is running, so that one question is not
 * graded twice.
 */
function Grading({ review, disabled, onArchive }: { review: MemoryReview; disabled: boolean; onArchive(): void }) {
  const { colors } = useAppTheme();
  const choices = [
    ...GRADES.map(([assessment, tone]) => ({
      label: ASSESSMENT_LABELS[assessment],
      tone,
      onPress: () => review.assess(assessment),
    })),
    {
      label: '再看一遍',
      tone: 'muted' as const,
      // Clears the pick and hides the answer without recording a grade. This panel then
      // disappears, because it is shown only while the answer is revealed.
      onPress: () => review.answer({ selectedAnswer: null, revealed: false }),
    },
  ];
  // The border takes the tone as it is, while the label passes it through `pageText` together with
  // the theme's colours.
  return (
    <View style={styles.grading}>
      <Text accessibilityRole="header" style={styles.heading}>
        你掌握得怎么样？
      </Text>
      <Text style={styles.small}>自评会决定这道题下次什么时候回来，不是普通的“下一题”。</Text>
      <View style={styles.grid}>
        {choices.map(({ label, tone, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityState={{ disabled }}
            disabled={disabled}
            onPress={onPress}
            style={({ pressed }) => [
              styles.grade,
              { borderColor: colors[tone] },
              (pressed || disabled) && styles.pressed,
            ]}
          >
            <Text style={[styles.gradeText, { color: pageText(colors[tone], colors) }]}>{label}</Text>
          </Pressable>
        ))}
      </View>
      <View style={styles.grid}>
        <TextLink
          label="彻底掌握了，别再考我"
          disabled={disabled}
          style={styles.aside}
          onPress={() => review.setStatus('mastered')}
        />
        <TextLink label="不再复习这道题" disabled={disabled} style={styles.aside} onPress={onArchive} />
      </View>
      <DisclosureNote>“移出复习”只影响你的个人队列，不会删除公共题库里的题目。</DisclosureNote>
    </View>
  );
}

/** Back over what is graded, and forward again; never past a question that still waits. */
function Pager({ review: { batch, response, summary, turnTo, showSummary } }: { review: MemoryReview }) {
  useAppTheme();
  // The larger of inset and spacing is used below, so a device with an inset of 0 still keeps a
  // gap under the buttons.
  const { bottom } = useSafeAreaInsets();
  const { items, index } = batch;
  const { revealed, resolution } = response;
  // With 5 items this is index 4; the forward button then leads to the summary and no longer to a
  // next question.
  const isLast = index === items.length - 1;
  // Needs a grade and somewhere to go. At index 2 of 5 the grade is enough; at index 4 the summary
  // must exist too, so the button stays disabled until it does.
  const mayGoOn = resolution !== undefined && (!isLast || summary !== null);
  // Going back is blocked on the first question and while a revealed one is ungraded, so that a
  // seen answer is not left without a grade. An unanswered question may be left backwards, as
  // nothing has been shown yet. The hint in the middle names the same three stages.
  return (
    <View style={[styles.pager, { paddingBottom: Math.max(bottom, spacing.md) }]}>
      <Button
        label="上一题"
        size="sm"
        variant="ghost"
        icon="chevron-back"
        disabled={index === 0 || (revealed && !resolution)}
        onPress={() => turnTo(index - 1)}
      />
      <Text style={[styles.small, styles.pagerHint]}>
        {resolution ? '可只读回看，不会重复调度' : revealed ? '请先完成自评' : '作答后才能继续'}
      </Text>
      <Button
        label={isLast ? '本轮小结' : '下一题'}
        size="sm"
        variant="secondary"
        disabled={!mayGoOn}
        onPress={() => (isLast ? showSummary(true) : turnTo(index + 1))}
      />
    </View>
  );
}

/** Lines of a wider page would be too long to read. */
const WIDTH = { width: '100%', maxWidth: 720, alignSelf: 'center' } as const;

/**
 * `page` and `pager` share WIDTH and the same side padding, so the buttons line up with the card
 * on a wide window. In `grid`, a basis of 45% lets two grades fit in a row and not three, so the
 * four choices form two rows, and `flexGrow` fills what is left. `hit` changes the colour alone,
 * while `missed` also sets the small font size, which overrides `strong` in the verdict line.
 */
const styles = createThemedStyles((colors) => ({
  page: {
    ...WIDTH,
    gap: spacing.md,
    paddingTop: HEADER_CONTENT_INSET,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.xl,
  },
  fill: { flex: 1 },
  pressed: { opacity: 0.6 },
  progress: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  small: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  curve: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  link: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  subject: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  missed: { fontSize: font.small, color: colors.dangerText },
  hit: { color: colors.successText },
  card: {
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  cardTop: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  question: { fontSize: font.h3, lineHeight: 28, fontWeight: font.w_semibold, color: colors.ink },
  result: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  grading: { gap: spacing.sm },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  grade: {
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.sm,
    borderWidth: 1.5,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  gradeText: { fontSize: font.small, fontWeight: font.w_bold, textAlign: 'center' },
  aside: { flex: 1 },
  resolved: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.successTint,
  },
  pager: {
    ...WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.sm,
    paddingTop: spacing.sm,
    paddingHorizontal: spacing.lg,
  },
  pagerHint: { flex: 1, textAlign: 'center', fontSize: 12 },
}));
