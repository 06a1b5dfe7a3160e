/*
 * A form for choosing the wordbook, an optional goal name, and a pace set either by words per day
 * or by a target date. The fields start from the stored goal and stay local until saving, when
 * submit turns them into one draft for onSubmit. The values derived on each render decide which
 * inputs appear and whether saving is allowed. While the caller reports saving, the inputs are
 * disabled and closing is ignored. The sheet does not close itself after a save; that is up to the
 * caller.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  AppDatePicker,
  Button,
  ChipRow,
  createThemedStyles,
  font,
  NavRow,
  RadioRow,
  ScrollableModalCard,
  spacing,
  TextField,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import {
  type LearningWordbook,
  WORDBOOK_GOAL_CUSTOM_LABEL_MAX,
  type WordbookGoal,
  type WordbookGoalDraft,
} from '@/contracts/words';
import { cnDayKey, isCalendarDay, shiftDayKey } from '@/core/days';
import { useFields } from '@/core/react';
import { DEFAULT_DAILY_NEW_WORDS, MAX_DAILY_NEW_WORDS, MIN_DAILY_NEW_WORDS } from '@/words/goalPlan';
import { formatGoalDate } from '@/words/goalTexts';
import { plannedWords, wordbookTitle } from '@/words/progress';

type WordbookGoalSheetProps = {
  visible: boolean;
  /** What the sheet starts from. Each opening is a sheet of its own: give it a `key`. */
  goal: WordbookGoal | null;
  saving: boolean;
  wordbooks: readonly LearningWordbook[];
  selectedWordbookId: string | null;
  /**
   * Lets the caller fix the clock; by default the current time is read on each render.
   */
  now?: number;
  onSubmit(draft: WordbookGoalDraft): void;
  onClose(): void;
};

/**
 * Also decides how the sheet opens. A stored 30 selects its chip, while a stored 25 is not in the
 * list, so the custom chip and its number field are shown.
 */
const PRESETS = [10, 20, 30, 50, 100];
const PACES = [
  { value: 'daily_words', label: '按每天背多少' },
  { value: 'target_date', label: '按什么时候背完' },
] as const;
/**
 * The integer test also rejects NaN, which stands for unusable text below.
 */
const isPace = (words: number) =>
  Number.isInteger(words) && words >= MIN_DAILY_NEW_WORDS && words <= MAX_DAILY_NEW_WORDS;

/** Where the learner chooses a wordbook and how fast to go through it. */
export function WordbookGoalSheet({
  visible,
  goal,
  saving,
  wordbooks,
  selectedWordbookId,
  now = Date.now(),
  onSubmit,
  onClose,
}: WordbookGoalSheetProps) {
  useAppTheme();
  // Day keys are compared with < further down, so their text order has to match the order of the
  // days.
  const today = cnDayKey(now);
  const stored = goal?.dailyNewWords ?? DEFAULT_DAILY_NEW_WORDS;
  // The named fields are taken out, and daily collects the rest: dailyText, ownNumber and their
  // setters. The number is kept as text so that a half-typed or empty entry stays as the learner
  // left it.
  const { wordbookId, setWordbookId, label, setLabel, pace, setPace, targetDate, setTargetDate, ...daily } = useFields({
    wordbookId: selectedWordbookId,
    label: goal?.customLabel ?? '',
    pace: goal?.pace ?? 'daily_words',
    targetDate: goal?.targetDate ?? null,
    dailyText: String(stored),
    ownNumber: !PRESETS.includes(stored),
  });
  const [choosingDate, setChoosingDate] = useState(false);

  const { dailyText, ownNumber } = daily;
  // Only plain digits are converted. Number('') would give 0, so the pattern turns an empty field
  // into NaN instead, as it does "1.5" and "-3"; "007" becomes 7.
  const words = /^\d+$/.test(dailyText) ? Number(dailyText) : Number.NaN;
  const byDate = pace === 'target_date';
  // Today itself still counts as valid; only earlier days are passed.
  const passed = targetDate !== null && targetDate < today;
  // Undefined when nothing is selected or the id is not in the list. The save button is disabled
  // then, and submit returns early.
  const wordbook = wordbooks.find(({ id }) => id === wordbookId);
  // The pace decides what is required. By date, a real calendar day that has not passed is needed
  // and an unfinished number does not matter; by words, the number must be within the limits.
  const ready = byDate ? targetDate !== null && isCalendarDay(targetDate) && !passed : isPace(words);

  // A name of only spaces is trimmed to nothing and becomes null, so the target kind falls back to
  // the wordbook's scope; any other name makes it 'custom'. With a target date the daily number is
  // sent as null, since the pace then follows from the words left, as the note in the form tells
  // the learner.
  function submit() {
    if (!wordbook) return;
    const customLabel = label.trim() || null;
    onSubmit({
      targetKind: customLabel ? 'custom' : wordbook.scope,
      customLabel,
      pace,
      dailyNewWords: byDate ? null : words,
      targetDate,
      wordbookId: wordbook.id,
    });
  }

  return (
    <ScrollableModalCard
      visible={visible}
      title="词书与目标"
      subtitle="一次专注一本，随时可换。换书保留原进度，不会重新计算今天已学的新词。"
      onClose={() => {
        // Dismissing is ignored during a save, so the sheet is still there with its entries if the
        // save does not succeed.
        if (!saving) onClose();
      }}
      footer={
        <Button
          label="保存并使用这本"
          accessibilityLabel="保存词书与目标"
          full
          loading={saving}
          disabled={!wordbook || !ready}
          onPress={submit}
        />
      }
    >
      <Block title="当前词书">
        <View role="radiogroup" aria-label="当前词书">
          {wordbooks.map((one, at) => (
            <RadioRow
              key={one.id}
              title={wordbookTitle(one)}
              subtitle={`共 ${plannedWords(one)} 词${one.enrolled ? ` · 已学 ${one.progress?.reviewedCount ?? 0} 词` : ''}`}
              selected={one.id === wordbookId}
              disabled={saving}
              last={at === wordbooks.length - 1}
              onPress={() => setWordbookId(one.id)}
            />
          ))}
        </View>
        <Text style={styles.note}>今日学习与新练习只用当前词书；历史词书仍可在遗忘曲线中复习，或换回来继续学。</Text>
        <TextField
          value={label}
          onChangeText={setLabel}
          placeholder="给目标起个名字（可不填）"
          accessibilityLabel="自定义目标名称"
          maxLength={WORDBOOK_GOAL_CUSTOM_LABEL_MAX}
          editable={!saving}
        />
      </Block>
      <Block title="节奏怎么定">
        <ChipRow label="节奏怎么定" choices={PACES} chosen={pace} disabled={saving} onChoose={setPace} />
        {byDate ? (
          <Text style={styles.note}>按这本词书的剩余量计算每日新词。换书后会重新计算。</Text>
        ) : (
          <>
            <ChipRow
              label="每日新词数量"
              flow
              choices={[
                ...PRESETS.map((count) => ({ value: String(count), label: `每天 ${count} 个` })),
                { value: 'own', label: '自定义' },
              ]}
              chosen={ownNumber ? 'own' : dailyText}
              disabled={saving}
              onChoose={(choice) => {
                // Choosing the custom chip leaves dailyText alone, so after "30" the number field
                // opens with 30. The flag is kept apart from the number, so typing 20 there does
                // not jump back to the preset chip and remove the field in mid-typing.
                daily.setOwnNumber(choice === 'own');
                if (choice !== 'own') daily.setDailyText(choice);
              }}
            />
            {ownNumber ? (
              <TextField
                label={`每天新词目标（${MIN_DAILY_NEW_WORDS}–${MAX_DAILY_NEW_WORDS}个整数）`}
                value={dailyText}
                onChangeText={daily.setDailyText}
                accessibilityLabel="自定义每日新词数量"
                error={isPace(words) ? null : `请输入${MIN_DAILY_NEW_WORDS}–${MAX_DAILY_NEW_WORDS}之间的整数。`}
                keyboardType="number-pad"
                maxLength={3}
                editable={!saving}
              />
            ) : null}
            <Text style={styles.note}>这里是每日新词目标，实际安排会优先到期复习，复习多时可能少于目标。</Text>
          </>
        )}
      </Block>
      <Block title={byDate ? '什么时候之前背完' : '考试或截止日期（可不填）'}>
        <NavRow
          icon="calendar-outline"
          title={targetDate ? formatGoalDate(targetDate, today) : '还没选日期'}
          accessibilityLabel="选择目标日期"
          last
          disabled={saving}
          onPress={() => setChoosingDate(true)}
        />
        {byDate && passed ? <Text style={styles.wrong}>这个日期已经过去，请选一个新的日期。</Text> : null}
        {targetDate ? (
          <TextLink
            label="不设日期"
            accessibilityLabel="清除日期"
            disabled={saving}
            onPress={() => {
              // The pace has to go back to words per day as well, because a pace by date cannot be
              // saved without a date.
              setTargetDate(null);
              setPace('daily_words');
            }}
          />
        ) : null}
      </Block>
      {choosingDate ? (
        <AppDatePicker
          title="选择目标日期"
          value={targetDate ?? shiftDayKey(today, 30)}
          firstDay={today}
          onConfirm={(day) => {
            // Confirming stores the day and unmounts the picker; cancelling only unmounts it, so
            // the earlier date stays. Without a date the picker is opened on a day worked out from
            // today with an offset of 30.
            setTargetDate(day);
            setChoosingDate(false);
          }}
          onCancel={() => setChoosingDate(false)}
        />
      ) : null}
    </ScrollableModalCard>
  );
}

/**
 * One titled section of the form, with its title marked as a header for screen readers.
 */
function Block({ title, children }: { title: string; children: React.ReactNode }) {
  useAppTheme();
  return (
    <View style={styles.block}>
      <Text accessibilityRole="header" style={styles.heading}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  block: { gap: spacing.sm, paddingVertical: spacing.md },
  heading: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  note: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  wrong: { fontSize: font.small, lineHeight: 20, color: colors.dangerText },
}));
