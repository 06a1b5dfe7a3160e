/*
 * Shows a paper as a sheet of numbered cells, with a footer to go on or hand in. The session
 * bundle owns the state: a tapped cell dispatches `GOTO` and closes the sheet, and handing in
 * closes it before calling `submitExam`. In a segmented paper each question's section is compared
 * with `maxSection`, which decides whether its cell is locked, open or still ahead. The totals
 * come from `answeredCount`, whereas a cell asks `isCompleteSelection` itself, so both must mean
 * the same by an answered question.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  font,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useGrowingCount } from '@/components/useGrowingCount';
import type { ExamQuestionGroupPresentation } from '@/contracts/examQuestion';
import { useStableCallback } from '@/core/react';
import { ownEntry } from '@/core/text';
import { isCompleteSelection } from '@/exam/answerSelection';
import { sectionIndexOf } from '@/exam/sections';
import type { ExamSessionViewBundle } from './sessionBundle';

type SheetProps = { session: ExamSessionViewBundle; dialog: AppDialogApi };

/** Every question of a mock exam at a glance, and the way to hand it in. */
export function AnswerSheet({ session, dialog }: SheetProps) {
  useAppTheme();
  const { s, cardOpen, setCardOpen, answeredCount, flaggedCount, isSegmented } = session;
  const total = s.questions.length;
  return (
    <AppBottomSheet
      visible={cardOpen}
      title="答题卡"
      subtitle={`已答 ${answeredCount}/${total} · 标疑 ${flaggedCount}`}
      maxHeight="80%"
      onClose={() => setCardOpen(false)}
      footer={<Footer session={session} dialog={dialog} />}
    >
      <Text style={styles.legend}>
        {`🟩 已答  ⬜ 未答  🚩 标疑  🔵 当前${isSegmented ? '  🔒 已锁(不可回看)' : ''}`}
      </Text>
      {isSegmented ? (
        <Text style={styles.rule}>
          本卷按题型分段：答题卡只能在当前题型内跳转；进入下一题型后，上一题型不能再回看或修改（🔒），未到的题型（·未到）需按顺序作答到达。
        </Text>
      ) : null}
      <Grid session={session} />
    </AppBottomSheet>
  );
}

/** As many as fill the sheet; the rest of a long paper comes right after. */
const AT_ONCE = 60;

/**
 * Where a question's section stands relative to the furthest one reached; only `current` can be
 * tapped.
 */
type Place = 'passed' | 'current' | 'ahead';

function Grid({ session }: { session: ExamSessionViewBundle }) {
  useAppTheme();
  const { s, dispatch, setCardOpen, isSegmented, examSecStarts } = session;
  const { questions, answers, flagged, currentIdx, maxSection, catalog } = s;
  // Limits how many cells are drawn at first. The slice below follows this count, while sections
  // are computed from the full list, so an index means the same in both.
  const count = useGrowingCount(questions.length, AT_ONCE);
  const sections = sectionIndexOf(questions);
  // The stable identity matters: a new function on each render would defeat the `memo` around
  // `Cell`. For the same reason the cell passes its index back, rather than getting a closure of
  // its own.
  const goTo = useStableCallback((idx: number) => {
    dispatch({ type: 'GOTO', idx });
    setCardOpen(false);
  });
  // Without segments every question is open. Otherwise, with sections 0, 0, 1, 1, 2 and
  // `maxSection` 1, the places are passed, passed, current, current, ahead.
  const placeOf = (at: number): Place => {
    if (!isSegmented || sections[at] === maxSection) return 'current';
    return sections[at] < maxSection ? 'passed' : 'ahead';
  };
  return (
    <View style={styles.grid}>
      {questions.slice(0, count).flatMap((question, at) => {
        const { id, questionType, group } = question;
        const place = placeOf(at);
        // Up to three siblings per question: a section heading where a section starts, a group row
        // before the first item of a group, and the cell. Their keys share the question id, so the
        // suffixes are needed to keep them apart. Headings and group rows take the full width and
        // so break the wrapping row of cells.
        return [
          isSegmented && examSecStarts.includes(at) ? (
            <Text key={`${id} section`} accessibilityRole="header" style={styles.section}>
              {`${ownEntry(catalog?.qtLabels ?? {}, questionType) ?? questionType ?? ''}${SECTION_NOTES[place]}`}
            </Text>
          ) : null,
          group?.itemOrder === 0 ? <GroupRow key={`${id} group`} group={group} /> : null,
          <Cell
            key={id}
            index={at}
            place={place}
            isAnswered={isCompleteSelection(question, answers[id])}
            isCurrent={at === currentIdx}
            isFlagged={flagged[id] === true}
            onPress={goTo}
          />,
        ];
      })}
    </View>
  );
}

/**
 * Appended to the section heading; the leading spaces separate the note from the label.
 */
const SECTION_NOTES: Record<Place, string> = { passed: ' 🔒已锁', current: '', ahead: ' ·未到' };

function GroupRow({ group }: { group: ExamQuestionGroupPresentation }) {
  useAppTheme();
  // Anything other than `B1` gets the case group name, so a new kind of group would need its own
  // branch. A `B1` group of 4 reads "B1 共用选项组 · 4 题".
  const name = group.questionType === 'B1' ? 'B1 共用选项组' : 'A3/A4 病例组';
  return <Text style={styles.groupRow}>{`${name} · ${group.itemCount} 题`}</Text>;
}

type CellProps = {
  index: number;
  place: Place;
  isAnswered: boolean;
  isCurrent: boolean;
  isFlagged: boolean;
  onPress(index: number): void;
};

/**
 * Memoised because a long paper has many cells and a change usually touches few. Its props are
 * plain values plus the stable `onPress`, which lets the shallow comparison succeed.
 */
const Cell = memo(function Cell({ index, place, isAnswered, isCurrent, isFlagged, onPress }: CellProps) {
  useAppTheme();
  const isOpen = place === 'current';
  // There is room for one badge, and the lock wins over the flag. A flagged question in a passed
  // section shows 🔒, but its spoken label still says 标疑.
  const badge = place === 'passed' ? '🔒' : isFlagged ? '🚩' : '';
  // Spoken state, as colours and badges say nothing to a screen reader. A current, answered,
  // unflagged question gives "当前，已答".
  const state = [isCurrent && '当前', isAnswered ? '已答' : '未答', isFlagged && '标疑'].filter(Boolean).join('，');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`第 ${index + 1} 题，${state}`}
      accessibilityState={{ disabled: !isOpen, selected: isCurrent }}
      disabled={!isOpen}
      onPress={() => onPress(index)}
      style={({ pressed }) => [
        styles.cell,
        isOpen && isAnswered && styles.answered,
        isOpen && isCurrent && styles.current,
        !isOpen && styles.shut,
        pressed && styles.pressed,
      ]}
    >
      <Text
        style={[
          styles.number,
          isOpen && isCurrent && styles.currentNumber,
          isOpen && isAnswered && styles.answeredNumber,
          !isOpen && styles.shutNumber,
        ]}
      >
        {index + 1}
      </Text>
      {badge ? <Text style={styles.badge}>{badge}</Text> : null}
    </Pressable>
  );
});

function Footer({ session, dialog }: SheetProps) {
  useAppTheme();
  const { s, answeredCount, setCardOpen, submitExam } = session;
  const total = s.questions.length;
  // Questions not yet answered: 50 in total with 47 answered leaves 3, which turns the button to
  // its warning look and makes `ask` confirm first.
  const open = total - answeredCount;

  function handIn() {
    // The sheet goes first, so it doesn't lie over whatever the session shows after handing in.
    setCardOpen(false);
    submitExam();
  }

  // Three outcomes by count: nothing answered is refused with a notice, some left open needs a
  // confirmation, and a full paper goes in at once. The zero case must be tested first, or an
  // untouched paper would reach the confirmation and could be handed in.
  function ask() {
    if (answeredCount === 0) {
      dialog.showNotice({
        title: '还没开始作答',
        tone: 'warning',
        message: '至少作答一题才能交卷哦～先答几道题吧。',
      });
    } else if (open > 0) {
      dialog.showDialog({
        title: '确认交卷',
        tone: 'warning',
        message: `还有 ${open} 题未作答，确定现在交卷吗？`,
        actions: [
          { label: '再检查一下', cancel: true },
          { label: '确定交卷', onPress: handIn },
        ],
      });
    } else {
      handIn();
    }
  }

  // The hand-in button disappears once the paper is submitted and is disabled while loading, which
  // keeps a second tap from submitting again.
  return (
    <View style={styles.footer}>
      <Button size="lg" variant="ghost" label="继续答题" onPress={() => setCardOpen(false)} style={styles.half} />
      {s.submitted ? null : (
        <Button
          size="lg"
          variant={open > 0 ? 'secondary' : 'primary'}
          label={s.loading ? '交卷中…' : `交卷（${answeredCount}/${total}）`}
          disabled={s.loading}
          onPress={ask}
          style={[styles.half, open > 0 && styles.incomplete]}
        />
      )}
    </View>
  );
}

/**
 * Order decides when states meet: a cell both answered and current keeps the brand fill and takes
 * the thicker info border, while its number ends up in `onBrand`, since `answeredNumber` is
 * applied after `currentNumber`.
 */
const styles = createThemedStyles((colors) => ({
  legend: { fontSize: font.small, lineHeight: 21, color: colors.muted },
  rule: { marginTop: spacing.sm, fontSize: font.small, lineHeight: 20, color: colors.muted },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm, paddingTop: spacing.md },
  section: {
    width: '100%',
    marginTop: spacing.sm,
    fontSize: font.body,
    fontWeight: font.w_semibold,
    color: colors.ink,
  },
  groupRow: { width: '100%', fontSize: font.small, color: colors.muted },
  cell: {
    width: 44,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.sm,
    backgroundColor: colors.surface,
  },
  answered: { borderColor: colors.brand, backgroundColor: colors.brand },
  current: { borderWidth: 2, borderColor: colors.info },
  shut: { opacity: 0.7, backgroundColor: colors.cardTint },
  number: { fontSize: font.body, fontWeight: font.w_medium, fontVariant: ['tabular-nums'], color: colors.inkSoft },
  currentNumber: { color: colors.info },
  answeredNumber: { color: colors.onBrand },
  shutNumber: { color: colors.faint },
  badge: { position: 'absolute', top: -6, right: -4, fontSize: font.tiny },
  footer: { flexDirection: 'row', gap: spacing.sm },
  half: { flex: 1 },
  incomplete: { backgroundColor: colors.warningTint },
  pressed: { opacity: 0.7 },
}));
