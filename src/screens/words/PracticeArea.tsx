/*
 * Lets the learner start a practice round from the current wordbook: tiles for quizzes about word
 * cards, then rows for AI-generated English questions. Without a wordbook there is only an empty
 * state whose button goes back to the caller. Tiles and rows are built from lists of kinds, with
 * titles, icons and counts looked up by kind, and each press calls a start method of the quizzes
 * object handed in. Its preparing value blocks both groups together, so no second quiz can be
 * started from here while one is being prepared.
 */
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  EmptyState,
  font,
  Icon,
  type IconName,
  iconSize,
  NavRow,
  RowGroup,
  radius,
  SectionHeader,
  spacing,
  useAppTheme,
} from '@/components/ui';
import {
  LEARNING_QUESTION_COUNTS,
  LEARNING_QUESTION_KINDS,
  type LearningQuestionKind,
  type LearningWordbook,
  WORDBOOK_SCOPE_LABELS,
} from '@/contracts/words';
import { QUESTION_KIND_LABELS } from '@/words/questionKinds';
import { WORD_QUIZ_KINDS, type WordQuizKind } from '@/words/wordQuiz';
import { EnglishTopicPicker } from './EnglishTopicPicker';
import { type Quizzes, WORD_QUIZ_TITLES } from './useQuizzes';

/**
 * The Record type demands an entry for each WordQuizKind, so a new kind does not type-check until
 * it has one. Entries are spread into QuizTile, so their keys must match that component's prop
 * names.
 */
const WORD_QUIZZES: Readonly<Record<WordQuizKind, { detail: string; icon: IconName }>> = {
  word_to_meaning: { detail: '单词 → 释义', icon: 'text-outline' },
  meaning_to_word: { detail: '释义 → 单词', icon: 'swap-horizontal-outline' },
  sentence_cloze: { detail: '在语境里回忆', icon: 'create-outline' },
  audio_to_word: { detail: '听读音再选择', icon: 'volume-high-outline' },
};
const KIND_ICONS: Readonly<Record<LearningQuestionKind, IconName>> = {
  single_choice: 'checkmark-circle-outline',
  cloze: 'ellipsis-horizontal-circle-outline',
  reading: 'reader-outline',
};

type PracticeAreaProps = { wordbook: LearningWordbook | null; quizzes: Quizzes; onChooseWordbook(): void };

/** Quizzes about the learner's own words, and sets of English questions. */
export function PracticeArea({ wordbook, quizzes, onChooseWordbook }: PracticeAreaProps) {
  useAppTheme();
  // preparing is null when idle and otherwise the kind being prepared. With 'cloze', all tiles and
  // rows are disabled but only the cloze row shows its loading state. The topic is held by
  // quizzes, which is why startLearningQuiz is passed nothing but the kind.
  const { preparing, topic, setTopic } = quizzes;
  // Has to come before the scope is read, as everything below depends on a wordbook.
  if (!wordbook) {
    return (
      <EmptyState
        icon="book-outline"
        title="选定当前词书后，即可开始专项练习。"
        action={<Button label="选词书" onPress={onChooseWordbook} />}
      />
    );
  }
  const scopeLabel = WORDBOOK_SCOPE_LABELS[wordbook.scope];
  return (
    <>
      <SectionHeader title="词卡小测" subtitle="离线练习 · 无需 AI" />
      <View style={styles.tiles}>
        {WORD_QUIZ_KINDS.map((kind) => (
          <QuizTile
            key={kind}
            title={WORD_QUIZ_TITLES[kind]}
            {...WORD_QUIZZES[kind]}
            disabled={preparing !== null}
            busy={preparing === kind}
            onPress={() => void quizzes.startWordQuiz(kind)}
          />
        ))}
      </View>
      <SectionHeader title="AI 英语刷题" subtitle="单选、完形、阅读 · 生成后进入独立学习题库" />
      <EnglishTopicPicker
        scope={wordbook.scope}
        scopeLabel={scopeLabel}
        value={topic}
        onChange={setTopic}
        disabled={preparing !== null}
      />
      <RowGroup>
        {LEARNING_QUESTION_KINDS.map((kind, at) => (
          <NavRow
            key={kind}
            icon={KIND_ICONS[kind]}
            title={QUESTION_KIND_LABELS[kind]}
            subtitle={`每组 ${LEARNING_QUESTION_COUNTS[kind]} 题 · ${scopeLabel}`}
            last={at === LEARNING_QUESTION_KINDS.length - 1}
            disabled={preparing !== null}
            loading={preparing === kind}
            onPress={() => void quizzes.startLearningQuiz(kind)}
          />
        ))}
      </RowGroup>
      <Text style={styles.footnote}>AI 题目可能有误，请结合教材和考试大纲核对；题目会经过格式、安全和重复校验。</Text>
    </>
  );
}

type QuizTileProps = {
  title: string;
  detail: string;
  icon: IconName;
  /**
   * Separate from busy, because the tile being prepared has both set while the other tiles are
   * only disabled.
   */
  disabled: boolean;
  busy: boolean;
  onPress(): void;
};

/**
 * A tile fades when pressed, or when disabled without being busy. While one quiz is prepared, its
 * own tile keeps full opacity and swaps the icon for a spinner, and the others drop to 0.55.
 */
function QuizTile({ title, detail, icon, disabled, busy, onPress }: QuizTileProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${title}，${detail}`}
      accessibilityState={{ disabled, busy }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, (pressed || (disabled && !busy)) && styles.faded]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={colors.brand} />
      ) : (
        <Icon name={icon} size={iconSize.lg} color={colors.brand} />
      )}
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.detail}>{detail}</Text>
    </Pressable>
  );
}

/**
 * Two tiles share a row: two bases of 40% leave room for the gap, while a third would need 120%
 * and wraps. flexGrow then stretches the tiles over the space left.
 */
const styles = createThemedStyles((colors) => ({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.md },
  tile: {
    flexGrow: 1,
    flexBasis: '40%',
    gap: spacing.xs,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  faded: { opacity: 0.55 },
  title: { marginTop: spacing.xs, fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  detail: { fontSize: font.small, color: colors.muted },
  footnote: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
}));
