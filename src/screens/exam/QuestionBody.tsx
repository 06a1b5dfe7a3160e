/*
 * Draws the question at hand: the context of its group if it has one, the stem with a source chip,
 * then the options and, where needed, a submit button. It holds no state of its own. What is
 * selected, locked or revealed comes from the session bundle, and every pick goes back through the
 * bundle's handlers. A short answer gets only the upper part here, without options.
 */
import { Pressable, Text, View } from 'react-native';
import { QuestionOptions } from '@/components/QuestionOptions';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  pageText,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ExamQuestion, ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import { MIN_MULTIPLE_SELECTIONS } from '@/exam/answerSelection';
import { questionDisclosure } from '@/exam/contentSource';
import type { ExamSessionViewBundle } from './sessionBundle';

/** The question and its options, from the first look to the answer. */
export function QuestionBody({ session, question }: { session: ExamSessionViewBundle; question: ExamQuestion }) {
  useAppTheme();
  const { s, dispatch, isMultiple, isSA, isPending, fb, selectedIndexes, correctIndexes } = session;
  // Both pick handlers come from the session, and the question type decides which one the options
  // call. While a confidence rating is pending, the options stay locked and the submit button is
  // gone, so the rated answer can't change underneath.
  const { confidencePendingForCurrent, selectSingle, toggleMultiple } = session;
  const { options, group } = question;
  const isMemorizing = s.mode === 'memorize';
  // Correct options are handed on only when `fb` is set and nothing is pending; before that
  // `correct` is undefined, so the list is not told the solution. The submit button belongs to
  // daily multiple choice alone: in an exam the choice stays open until the paper is submitted, as
  // far as this lock goes.
  return (
    <>
      {group ? <GroupContext group={group} /> : null}
      <View style={styles.stem}>
        <Text accessibilityRole="header" style={styles.question}>
          {question.question}
        </Text>
        <DisclosureChip question={question} onPress={() => dispatch({ type: 'SHOW_CONSENT' })} />
      </View>
      {isMultiple ? (
        <Text style={styles.hint}>
          {`多选题：至少选择 ${MIN_MULTIPLE_SELECTIONS} 项，最多选择 ${options.length} 项`}
          {s.mode === 'exam' ? '；可在进入下一题前修改' : '；选完后点击提交答案'}
        </Text>
      ) : null}
      {isSA ? null : (
        <QuestionOptions
          options={options}
          // What stands for a memory is no choice that the user has made.
          selected={isMemorizing ? [] : selectedIndexes}
          correct={fb && !isPending ? correctIndexes : undefined}
          locked={s.submitted || fb || confidencePendingForCurrent}
          role={isMultiple ? 'checkbox' : 'radio'}
          onPick={isMultiple ? toggleMultiple : selectSingle}
        />
      )}
      {isMultiple && s.mode === 'daily' && !fb && !confidencePendingForCurrent ? (
        <SubmitMultiple chosen={selectedIndexes.length} onPress={session.submitMultipleAnswer} />
      ) : null}
    </>
  );
}

/**
 * The button doubles as a counter. Below the minimum it is disabled and says how many choices are
 * still missing.
 */
function SubmitMultiple({ chosen, onPress }: { chosen: number; onPress(): void }) {
  // With a minimum of 2, for example, one choice leaves 1 missing, and three choices give -1,
  // which counts as enough. Tests must therefore use `> 0`, not a comparison with zero.
  const missing = MIN_MULTIPLE_SELECTIONS - chosen;
  return (
    <Button
      full
      size="lg"
      label={missing > 0 ? `还需选择 ${missing} 项` : `提交答案（已选 ${chosen} 项）`}
      variant={missing > 0 ? 'ghost' : 'primary'}
      disabled={missing > 0}
      onPress={onPress}
    />
  );
}

/**
 * Tells the user that several questions belong together and which of them this is. `itemOrder`
 * counts from zero, so order 0 in a group of 3 reads 1/3.
 */
function GroupContext({ group }: { group: ExamQuestionGroupPresentation }) {
  useAppTheme();
  // Any type other than A3A4 gets the B1 heading. The text below doesn't depend on this: a shared
  // stem is shown whenever there is one, and the sentence about shared options fills in only when
  // it is null or undefined.
  const isCase = group.questionType === 'A3A4';
  return (
    <View style={styles.group}>
      <View style={styles.groupHead}>
        <Text style={styles.groupTitle}>{isCase ? 'A3/A4 病例组题' : 'B1 共用备选答案题'}</Text>
        <Text style={styles.groupPlace}>{`第 ${group.itemOrder + 1}/${group.itemCount} 题`}</Text>
      </View>
      {isCase ? <Text style={styles.groupLabel}>共同病例背景</Text> : null}
      <Text style={styles.groupText}>
        {group.sharedStem ?? `本题组的 ${group.itemCount} 个子题共用下列同一组选项；切换子题时 A～E 含义保持不变。`}
      </Text>
    </View>
  );
}

/**
 * Opens the practice notice again through `SHOW_CONSENT`, and draws nothing for a question without
 * a disclosure.
 */
function DisclosureChip({ question, onPress }: { question: ExamQuestion; onPress(): void }) {
  const { colors } = useAppTheme();
  const disclosure = questionDisclosure(question);
  if (!disclosure) return null;
  const { label, kind } = disclosure;
  // Every kind but `source` takes the brand colour, the tinted background and the sparkles icon,
  // so a new kind would look like assisted content until it gets a case here.
  const isSource = kind === 'source';
  const ink = pageText(isSource ? colors.muted : colors.brand, colors);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}，点击查看题目来源与使用提示`}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.chip, !isSource && styles.assisted, pressed && styles.pressed]}
    >
      <Icon name={isSource ? 'document-text-outline' : 'sparkles-outline'} size={iconSize.xs} color={ink} />
      <Text style={[styles.chipText, { color: ink }]}>{label}</Text>
      <Icon name="information-circle-outline" size={iconSize.xs} color={ink} />
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  stem: { gap: spacing.sm },
  question: { fontSize: font.h2, lineHeight: 30, fontWeight: font.w_regular, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  group: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.glass },
  groupHead: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: spacing.sm },
  groupTitle: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  groupPlace: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.muted },
  groupLabel: { fontSize: font.tiny, fontWeight: font.w_semibold, color: colors.muted },
  groupText: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  chip: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    alignItems: 'center',
    gap: spacing.xs,
    minHeight: 28,
    paddingHorizontal: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: colors.glass,
  },
  assisted: { backgroundColor: colors.brandTint },
  chipText: { flexShrink: 1, fontSize: font.tiny, fontWeight: font.w_medium },
  pressed: { opacity: 0.7 },
}));
