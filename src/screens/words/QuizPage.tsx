/*
 * Draws one quiz question with its progress, optional passage, options and a footer that stays put
 * below the scrolling part. It keeps no answers: selection, marking and locking arrive as props
 * and pass through to QuestionOptions. What it does manage is the scroll position, held in refs.
 * Each layout of the question block records where the question stands and, if the position has
 * changed, moves the page to the question or to the top; an answer note scrolls back to the
 * question once it is laid out. QuizNotice is the plain screen for when there is no question to
 * show.
 */
import { useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { QuestionOptions, type QuestionOptionsProps } from '@/components/QuestionOptions';
import {
  Button,
  createThemedStyles,
  EmptyState,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  type IconName,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { LearningQuestionKind } from '@/contracts/words';

/**
 * Includes the props of QuestionOptions apart from mark and role. Whatever QuizPage does not take
 * out by name is forwarded to the options, so a new prop of the page must be destructured or it
 * ends up there too.
 */
type QuizPageProps = Omit<QuestionOptionsProps, 'mark' | 'role'> & {
  title: string;
  onBack(): void;
  /**
   * Zero-based. Position 2 of 8 reads "3 / 8" and sets the progress bar to 3. It is also the key
   * of the question block, so it must change with each question.
   */
  position: number;
  total: number;
  /** Stands above the count. */
  section?: string;
  /** In place of "3 / 8". */
  count?: string;
  /** Stands beside the count. */
  badge?: React.ReactNode;
  /** Stands above the question for as long as it is needed. */
  notice?: React.ReactNode;
  /**
   * Only chooses the heading of the passage: 'reading' gets the reading one, and any other value,
   * or none, gets the cloze one.
   */
  kind?: LearningQuestionKind;
  /** What several questions are about. */
  passage?: string;
  /** Heads a question that is a single word. */
  eyebrow?: string;
  prompt: string;
  /** Why the answer is right, once that may be known. */
  note?: AnswerNoteProps | null;
  /** What follows the options. */
  children?: React.ReactNode;
  /** Stays in reach at the bottom. */
  footer: React.ReactNode;
  /**
   * Rendered after the footer and outside the scroll view, so it does not move with the page.
   */
  dialog?: React.ReactNode;
};

/** One question of a quiz, with four options and whatever belongs to it. */
export function QuizPage({
  title,
  onBack,
  position,
  total,
  section,
  count = `${position + 1} / ${total}`,
  badge,
  notice,
  kind,
  passage,
  eyebrow,
  prompt,
  note,
  children,
  footer,
  dialog,
  ...options
}: QuizPageProps) {
  useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const page = useRef<ScrollView>(null);
  // Top of the question block within the scroll content, 0 until the first layout. A ref, because
  // storing it must not cause another render.
  const questionTop = useRef(0);
  // Position and passage as of the last measurement. It starts with the current props, so the
  // first layout finds no change and does not scroll.
  const shown = useRef({ position, passage });

  // The content starts below the header by this inset, so it is subtracted to keep the question
  // clear of the header. With a question at 400 and an inset of 100, the page scrolls to 300.
  const showQuestion = (animated: boolean) =>
    page.current?.scrollTo({ y: questionTop.current - HEADER_CONTENT_INSET, animated });

  /** Whoever has read a passage goes on from question to question; another one is read from its beginning. */
  function questionMeasured(top: number) {
    // The old values must be read before they are overwritten two lines down, or no change of
    // question would be noticed.
    const before = shown.current;
    questionTop.current = top;
    shown.current = { position, passage };
    // The same question can be laid out again, for instance when a notice appears above it. Then
    // only the stored top is updated, and the reader is not moved.
    if (before.position === position) return;
    // Going from question 3 to 4 of one passage jumps to the question; a new passage starts at the
    // top. The undefined check matters because two questions without a passage would otherwise
    // count as sharing one.
    if (passage !== undefined && before.passage === passage) showQuestion(false);
    else page.current?.scrollTo({ y: 0, animated: false });
  }

  // The key on the question block mounts a new view per position, so onLayout runs for the next
  // question even if it has the same size and place. The wrapper of the note uses onLayout because
  // the note can only be scrolled for once it has been laid out. Below, the footer takes the
  // larger of the safe-area inset and the normal spacing, so it also has room on devices without
  // an inset.
  return (
    <GlassHeaderScreen title={title} onBack={onBack}>
      <ScrollView ref={page} showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        <View style={styles.head}>
          <View style={styles.fill}>
            {section ? <Text style={styles.eyebrow}>{section}</Text> : null}
            <Text style={styles.count}>{count}</Text>
          </View>
          {badge}
        </View>
        <ProgressBar value={position + 1} max={total} label="答题进度" />
        {notice}
        {passage ? (
          <View style={styles.card}>
            <Text style={styles.eyebrow}>{kind === 'reading' ? '阅读材料' : '完形材料'}</Text>
            <Text selectable style={styles.passage}>
              {passage}
            </Text>
          </View>
        ) : null}
        <View
          key={position}
          style={eyebrow ? styles.card : styles.question}
          onLayout={({ nativeEvent }) => questionMeasured(nativeEvent.layout.y)}
        >
          {eyebrow ? <Text style={styles.eyebrow}>{eyebrow}</Text> : null}
          <Text accessibilityRole="header" style={[styles.prompt, eyebrow && styles.word]}>
            {prompt}
          </Text>
        </View>
        <QuestionOptions {...options} />
        {note ? (
          <View onLayout={() => showQuestion(true)}>
            <AnswerNote {...note} />
          </View>
        ) : null}
        {children}
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: Math.max(bottom, spacing.md) }]}>{footer}</View>
      {dialog}
    </GlassHeaderScreen>
  );
}

/**
 * An empty explanation or evidence is treated like a missing one, and its line is left out.
 */
type AnswerNoteProps = { title: string; explanation: string; evidence?: string };

/**
 * The polite live region has a screen reader announce the note when it appears, without
 * interrupting what is being read.
 */
function AnswerNote({ title, explanation, evidence }: AnswerNoteProps) {
  useAppTheme();
  return (
    <View accessibilityLiveRegion="polite" style={styles.card}>
      <Text style={styles.noteTitle}>{title}</Text>
      {explanation ? <Text style={styles.text}>{explanation}</Text> : null}
      {evidence ? <Text style={styles.evidence}>{`原文依据：${evidence}`}</Text> : null}
    </View>
  );
}

/**
 * onExit serves both the back button of the header and the action button, so the two leave the
 * same way.
 */
type QuizNoticeProps = {
  title: string;
  icon: IconName;
  heading: string;
  text: string;
  action: string;
  onExit(): void;
};

/** The end of a quiz, or what there is to say where it has no questions. */
export function QuizNotice({ title, icon, heading, text, action, onExit }: QuizNoticeProps) {
  useAppTheme();
  return (
    <GlassHeaderScreen title={title} onBack={onExit}>
      <View style={styles.centred}>
        <EmptyState
          icon={icon}
          title={heading}
          hint={text}
          action={<Button label={action} size="lg" onPress={onExit} style={styles.exit} />}
        />
      </View>
    </GlassHeaderScreen>
  );
}

/** Long lines of English are hard to read. */
const WIDTH = { width: '100%', maxWidth: 680, alignSelf: 'center' } as const;

/**
 * page and footer share WIDTH because the footer lies outside the scroll content; without it the
 * button would not line up with the text column on screens wider than 680.
 */
const styles = createThemedStyles((colors) => ({
  page: {
    ...WIDTH,
    gap: spacing.md,
    paddingTop: HEADER_CONTENT_INSET,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.xl,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 40 },
  fill: { flex: 1 },
  count: { fontSize: font.h3, fontWeight: font.w_bold, fontVariant: ['tabular-nums'], color: colors.ink },
  card: {
    gap: spacing.sm,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  eyebrow: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  passage: { fontSize: font.body, lineHeight: 25, color: colors.inkSoft },
  question: { gap: spacing.xs, paddingVertical: spacing.sm },
  prompt: { fontSize: font.h3, lineHeight: 27, fontWeight: font.w_semibold, color: colors.ink },
  word: { fontSize: font.h1, lineHeight: 34, fontWeight: font.w_bold },
  noteTitle: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  evidence: { fontSize: font.small, lineHeight: 21, color: colors.muted },
  footer: { ...WIDTH, paddingTop: spacing.sm, paddingHorizontal: spacing.lg },
  centred: { flex: 1, justifyContent: 'center' },
  exit: { minWidth: 200 },
}));
