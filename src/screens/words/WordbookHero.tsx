/*
 * Shows the card for the current wordbook: title, progress, today's limits, any plan warning and
 * the buttons that lead on. Everything is read from the Wordbooks object, and the card keeps no
 * state. Whether a wordbook is active decides most of the content: with one there are figures and
 * a pace row, without one a hint and buttons that lead to choosing. Figures and Figure render the
 * numbers in the middle.
 */
import { Pressable, Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  font,
  ProgressBar,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { goalPlanAlert } from '@/words/goalTexts';
import { plannedWords, wordbookTitle } from '@/words/progress';
import type { Wordbooks } from './useWordbooks';

type WordbookHeroProps = {
  words: Wordbooks;
  /** Without it the page has another main action. */
  start?: { busy: boolean; onPress(): void };
  /**
   * Called from the small button at the top, from the pace row, and from the main button while no
   * wordbook is active.
   */
  onChooseGoal(): void;
};

/** The wordbook that is learned now: how far it is, what today brings, and the way into it. */
export function WordbookHero({ words, start, onChooseGoal }: WordbookHeroProps) {
  useAppTheme();
  const { active, goal, plan, loading, savingGoal } = words;
  // Stays falsy without a plan, and the warning line is then left out.
  const alert = plan && goalPlanAlert(plan);
  // Returning here keeps the card from asking the learner to choose a wordbook before it is known
  // whether one is active.
  if (loading) {
    return (
      <Card>
        <DataState page={{ data: null, error: null, reload: words.reload }} loading="正在读取词书…" />
      </Card>
    );
  }
  // Must follow the same condition as the button's onPress below: with a wordbook it starts
  // learning, without one it opens the choice.
  const startLabel = active ? '开始今日学习' : '选一本词书开始';
  // Once loading is over, an empty wordbook list is presented as a failed load with a link to
  // retry. In the pace row, || makes an empty custom label fall back to the general wording,
  // whereas the date uses ?? and falls back only when it is null or undefined.
  return (
    <Card style={styles.hero}>
      <View style={styles.head}>
        <View style={styles.fill}>
          <Text style={styles.small}>当前词书</Text>
          <Text accessibilityRole="header" style={styles.title}>
            {active ? wordbookTitle(active) : '先选一本想学的词书'}
          </Text>
        </View>
        <Button
          label={active ? '换词书' : '选词书'}
          accessibilityLabel="更换词书与目标"
          size="sm"
          variant="secondary"
          disabled={savingGoal}
          onPress={onChooseGoal}
        />
      </View>
      {active ? (
        <Figures words={words} />
      ) : (
        <Text style={styles.hint}>四级、六级、考研或医学英语，选好一本再开始。换书保留进度。</Text>
      )}
      {start ? (
        <Button
          label={startLabel}
          icon="play"
          size="lg"
          full
          loading={start.busy}
          disabled={savingGoal}
          onPress={active ? start.onPress : onChooseGoal}
        />
      ) : null}
      {words.wordbooks.length === 0 ? (
        <TextLink label="词书未加载，点此重试" onPress={() => void words.reload()} style={styles.centred} />
      ) : null}
      {alert ? (
        <Text accessibilityLiveRegion="polite" style={styles.alert}>
          {alert}
        </Text>
      ) : null}
      {active ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="调整每日新词量和目标日期"
          onPress={onChooseGoal}
          style={({ pressed }) => [styles.pace, pressed && styles.pressed]}
        >
          <Text style={[styles.hint, styles.fill]}>
            {`${goal?.customLabel || '学习节奏'} · ${goal?.targetDate ?? '不设期限'}`}
          </Text>
          <Text style={styles.link}>调整</Text>
        </Pressable>
      ) : null}
    </Card>
  );
}

/**
 * Renders nothing until there is both a wordbook and its progress. The planned count serves as the
 * maximum of the bar and as the total in the text, so the two agree: 120 of 400 fills 30% of the
 * bar. Words due are shown as 0 for a wordbook that is not enrolled, whatever its progress says.
 * The local flag adds a note that the numbers come from the device's cache.
 */
function Figures({ words: { active, progress, dailyNewWords, local } }: { words: Wordbooks }) {
  useAppTheme();
  if (!active || !progress) return null;
  const planned = plannedWords(active);
  return (
    <>
      <View style={styles.progress}>
        <ProgressBar value={progress.reviewedCount} max={planned} label="已学的词" />
        <Text style={styles.hint}>{`已学 ${progress.reviewedCount} / ${planned} 词${local ? ' · 本机缓存' : ''}`}</Text>
      </View>
      <View style={styles.figures}>
        <Figure text={['待复习 ', active.enrolled ? progress.dueReviewCount : 0, ' 词']} />
        <Figure text={['每天最多 ', dailyNewWords, ' 个新词']} />
      </View>
    </>
  );
}

/**
 * Takes the text before the number, the number and the text after it. Nesting the inner Text keeps
 * the larger number in the same line of text as the words around it.
 */
function Figure({ text: [before, count, after] }: { text: [string, number, string] }) {
  useAppTheme();
  return (
    <Text style={styles.figure}>
      {before}
      <Text style={styles.count}>{count}</Text>
      {after}
    </Text>
  );
}

/**
 * The minimum height of the pace row keeps it large enough to tap, as its small text alone would
 * make it lower.
 */
const styles = createThemedStyles((colors) => ({
  hero: { gap: spacing.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  fill: { flex: 1 },
  small: { fontSize: font.small, color: colors.muted },
  title: { fontSize: font.h2, lineHeight: 28, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  progress: { gap: spacing.xs },
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.xl, rowGap: spacing.xs },
  figure: { fontSize: font.small, color: colors.inkSoft },
  count: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.brand },
  centred: { alignSelf: 'center' },
  alert: { fontSize: font.small, lineHeight: 20, color: colors.dangerText },
  pace: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 44 },
  link: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  pressed: { opacity: 0.6 },
}));
