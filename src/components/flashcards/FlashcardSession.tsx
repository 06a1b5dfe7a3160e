/*
 * Runs one round of flashcards, from the first question to the closing count. useFlashcardRound
 * holds the position, the reveal and the results; FlashcardSession uses them to choose between
 * loading, empty, finished and the card in hand. Round adds what lasts across cards, namely the
 * Chinese prompt and speech, and CardInHand what belongs to one card, such as the typed letters.
 * Buttons and swipes lead to the same assess call. Notices from the hooks appear through the one
 * dialog at the top.
 */
import { useState } from 'react';
import { ActivityIndicator, Animated, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  Button,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  type IconName,
  ProgressBar,
  radius,
  shadow,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { Placeholder } from '@/components/ui/Placeholder';
import { accentWash } from '@/components/ui/themeGrounds';
import type { MemoryCard } from '@/contracts/flashcards';
import type { RecallAssessment } from '@/contracts/recall';
import {
  appendWordCompletionLetter,
  createWordCompletionState,
  isWordCompletionCorrect,
  removeWordCompletionLetter,
} from '@/words/wordCompletion';
import { CardTool, GradeButtons } from './FlashcardControls';
import { FlashcardFace } from './FlashcardFace';
import { MipoAlphabetKeyboard } from './MipoAlphabetKeyboard';
import { SpeechCompanionStatus } from './SpeechCompanionStatus';
import { useCardMotion } from './useCardMotion';
import { useCardSpeech } from './useCardSpeech';
import { useChinesePrompt } from './useChinesePrompt';
import { type AssessFlashcard, type FlashcardResults, useFlashcardRound } from './useFlashcardRound';

export type FlashcardSessionProps = {
  title: string;
  /** One round. Another one is another session: give it a `key` of its own. */
  cards: readonly MemoryCard[];
  loading: boolean;
  /** Saves a grade. A rejection means that it was not saved. */
  onAssess: AssessFlashcard;
  /**
   * Serves the header's back button as well as the buttons on the empty and the finished page.
   */
  onExit(): void;
  /**
   * Without it the finished page has no 再来一组, and 休息一下 becomes the primary button.
   */
  onRestart?(): void;
  /**
   * Setting this turns on holding a card; longPressHint is not shown without it.
   */
  onCardLongPress?(card: MemoryCard): void;
  longPressHint?: string;
  /** Below the count, such as what the round is made of. */
  queueSummary?: string;
  emptyIcon?: IconName;
  emptyTitle?: string;
  emptyBody?: string;
  /**
   * An action for an empty page, such as loading again. It takes the primary look and leaves 返回
   * the secondary one.
   */
  emptyRetry?: { label: string; onPress(): void };
};

/** A round of cards: recall, turn, say how it went. */
export function FlashcardSession(props: FlashcardSessionProps) {
  const { colors } = useAppTheme();
  const { title, cards, loading, onAssess, onExit } = props;
  const dialog = useAppDialog();
  const { showNotice } = dialog;
  // Called here, above the choice of page, so that the results are still there when the last card
  // gives way to the closing page.
  const round = useFlashcardRound({ cards, onAssess, showNotice });

  // The order matters. While loading, the list may still be empty and would look like a finished
  // day; an empty list has no current card either and would otherwise end as a round with zero
  // results.
  function content() {
    if (loading) return <ActivityIndicator size="large" color={colors.brand} style={styles.loading} />;
    if (cards.length === 0) return <NoCards {...props} />;
    if (!round.card) return <RoundEnd {...props} results={round.results} />;
    return <Round {...props} {...round} card={round.card} showNotice={showNotice} />;
  }
  return (
    <GlassHeaderScreen title={title} onBack={onExit}>
      {content()}
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type RoundProps = FlashcardSessionProps &
  ReturnType<typeof useFlashcardRound> & {
    card: MemoryCard;
    showNotice: ReturnType<typeof useAppDialog>['showNotice'];
  };

/**
 * The frame around the current card: progress, tools and speech. The prompt and speech hooks sit
 * here and not in CardInHand, because that one is mounted anew for another card and would lose
 * their state.
 */
function Round({ card, showNotice, ...props }: RoundProps) {
  useAppTheme();
  const { title, cards, position, queueSummary, revealed } = props;
  const prompt = useChinesePrompt({ showNotice });
  // Speech gets the list from the current card on: at position 3 of 10 cards, that is the last
  // seven.
  const speech = useCardSpeech({ title, upcoming: cards.slice(position), revealed, showNotice });
  // Counts the card in hand as done, so the last card shows 100%. The bar never falls below 4 to
  // stay visible: the first of 50 cards reads 2% but draws 4.
  const percent = Math.round(((position + 1) / cards.length) * 100);
  const head = (
    <>
      <View style={styles.progress}>
        <View style={styles.progressTexts}>
          <Text style={styles.small}>本组进度</Text>
          <Text style={styles.count}>
            {position + 1} / {cards.length}
          </Text>
          {queueSummary ? <Text style={styles.small}>{queueSummary}</Text> : null}
        </View>
        <Text style={styles.percent}>{percent}%</Text>
      </View>
      <ProgressBar value={Math.max(4, percent)} label="本组进度" />
      <View style={styles.tools}>
        {card.kind === 'word' ? (
          <CardTool
            icon={prompt.shown ? 'eye-outline' : 'eye-off-outline'}
            label="中文提示"
            spoken="正面显示中文提示"
            checked={prompt.shown}
            disabled={prompt.disabled}
            onPress={() => void prompt.toggle()}
          />
        ) : null}
        <CardTool
          icon="volume-high-outline"
          label="朗读"
          spoken="朗读当前卡片"
          disabled={speech.busy}
          onPress={speech.read}
        />
        <CardTool
          icon={speech.listening ? 'pause' : 'headset-outline'}
          label={speech.listening ? '暂停' : '听背'}
          spoken={speech.listening ? '暂停听背' : '连续听背十张'}
          highlighted={speech.listening}
          disabled={speech.busy}
          onPress={speech.toggleListenBack}
        />
      </View>
      <SpeechCompanionStatus {...speech.companion} />
    </>
  );
  // Another card or another set of missing letters gives a new key, such as "heart 1,3", and with
  // it a fresh CardInHand. Without the key, the letters typed for the last card and its error
  // message would carry over to the next.
  const key = `${card.id} ${card.word?.mask.missingIndexes.join() ?? ''}`;
  return <CardInHand key={key} {...props} card={card} head={head} showChinesePrompt={prompt.shown} />;
}

/**
 * head is passed in ready made, so that it scrolls with the card while its state stays in Round.
 */
type CardInHandProps = Omit<RoundProps, 'showNotice'> & { head: React.ReactNode; showChinesePrompt: boolean };

/** One card, from the question to its grade. */
function CardInHand({
  card,
  head,
  showChinesePrompt,
  revealed,
  reveal,
  assessing,
  scheduled,
  assess,
  onCardLongPress,
  longPressHint,
}: CardInHandProps) {
  const { colors } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  // Both the kind and the word data are needed for the spelling question. Without either, word and
  // completion are undefined and the card is a plain one to recall and turn.
  const word = card.kind === 'word' ? card.word : undefined;
  const [completion, setCompletion] = useState(() => word && createWordCompletionState(word));
  const [wrong, setWrong] = useState(false);
  // A grade can be given between the turn and the moment scheduled is set. After that the card is
  // still shown, with its result, but takes no further grade.
  const open = revealed && scheduled === null;
  // Shared by the buttons and the swipe, so both save in the same way.
  const grade = (assessment: RecallAssessment) => void assess(assessment);
  // The card follows a swipe just while a grade is possible, and is held while one is being saved.
  const motion = useCardMotion({ loose: open && !assessing, held: assessing, onSwipe: grade });

  function turnOver() {
    // Reached by a tap on the card, by both answer buttons and by a correct spelling. The guard
    // makes a further tap on a turned card do nothing, so none of the callers has to check. reveal
    // is handed to the motion, which ties it to the turn.
    if (!revealed && !assessing) motion.turn(reveal);
  }
  // Sets the message on each check, and typing does not clear it: after a wrong try it stays until
  // the next check. A correct word turns the card in the same way as a tap.
  function check() {
    if (!word || !completion) return;
    const correct = isWordCompletionCorrect(word, completion);
    setWrong(!correct);
    if (correct) turnOver();
  }

  function controls() {
    if (revealed) {
      // Once graded, the buttons stay mounted but are transparent, disabled and hidden from screen
      // readers, and the schedule text lies over them. Removing them would change the height of
      // this area and shift the page.
      const graded = scheduled !== null;
      return (
        <View>
          <View
            aria-hidden={graded}
            importantForAccessibility={graded ? 'no-hide-descendants' : 'auto'}
            style={graded && styles.gone}
          >
            <GradeButtons disabled={assessing || graded} hint="也可以右滑认识、上滑模糊、左滑不认识" onGrade={grade} />
          </View>
          {graded ? (
            <View accessibilityLiveRegion="polite" style={styles.scheduled}>
              <Icon name="time-outline" size={18} color={colors.brand} />
              <Text style={styles.scheduledText}>{scheduled}</Text>
            </View>
          ) : null}
        </View>
      );
    }
    // A plain card needs a single button. A word gets the keyboard, with 先看答案 as the way to turn
    // without spelling it.
    if (!word || !completion) return <Button label="想好了，看答案" size="lg" full onPress={turnOver} />;
    return (
      <>
        <MipoAlphabetKeyboard
          disabled={assessing}
          onLetter={(letter) => setCompletion(appendWordCompletionLetter(completion, letter))}
          onBackspace={() => setCompletion(removeWordCompletionLetter(completion))}
        />
        <View style={styles.answers}>
          <Button label="先看答案" variant="ghost" onPress={turnOver} />
          <Button label="检查补全" style={styles.main} onPress={check} />
        </View>
      </>
    );
  }
  // Decides the long press, its hint and its mention in the spoken label together, so that none of
  // them promises something that is not there.
  const canHold = onCardLongPress !== undefined;
  // The controls stand outside the ScrollView, so they stay in reach however long an answer is.
  // Their bottom padding is the larger of the safe area and spacing.md, which leaves a gap on
  // devices with no inset.
  return (
    <>
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        {head}
        <Animated.View {...motion.panHandlers} style={motion.style}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${revealed ? '卡片答案' : '点击翻面查看答案'}${canHold ? '，长按处理这张到期卡' : ''}`}
            delayLongPress={400}
            onPress={turnOver}
            onLongPress={canHold ? () => onCardLongPress(card) : undefined}
            style={styles.card}
          >
            <FlashcardFace
              card={card}
              revealed={revealed}
              challenge={word && completion ? { word, completion, wrong, showChinesePrompt } : null}
              longPressHint={canHold ? longPressHint : undefined}
            />
          </Pressable>
        </Animated.View>
      </ScrollView>
      <View style={[styles.controls, { paddingBottom: Math.max(bottom, spacing.md) }]}>{controls()}</View>
    </>
  );
}

/**
 * Sums up the saved grades. Nothing is stored here; each number is worked out from results on
 * render.
 */
function RoundEnd({ results, onRestart, onExit }: FlashcardSessionProps & { results: FlashcardResults }) {
  const { colors } = useAppTheme();
  const count = (assessment: RecallAssessment) => results.filter((result) => result.assessment === assessment).length;
  const experience = results.reduce((sum, { expGain }) => sum + expGain, 0);
  const waiting = results.filter(({ queuedOffline }) => queuedOffline).length;
  // Lines with nothing to tell are empty strings and are filtered out before joining, so no blank
  // line appears. One fuzzy and one remembered card, both queued offline and without experience,
  // give 记住 1 · 模糊 1 · 忘记 0 and below it 2 条自评待联网同步.
  const lines = [
    `记住 ${count('remembered')} · 模糊 ${count('fuzzy')} · 忘记 ${count('forgotten')}`,
    experience > 0 ? `本组获得 ${experience} 经验` : '',
    waiting > 0 ? `${waiting} 条自评待联网同步` : '',
  ];
  return (
    <View style={styles.centred}>
      <Placeholder
        icon="checkmark-done"
        iconScale={32}
        bubble={72}
        color={colors.brand}
        ground={accentWash(colors)}
        title="这一轮结束"
        hint={lines.filter(Boolean).join('\n')}
        action={
          <View style={styles.ends}>
            {onRestart ? <Button label="再来一组" full onPress={onRestart} /> : null}
            <Button label="休息一下" full variant={onRestart ? 'secondary' : 'primary'} onPress={onExit} />
          </View>
        }
      />
    </View>
  );
}

/**
 * The default texts speak of a day that is done. A caller whose list is empty for another reason,
 * such as a failed load, has to pass its own title, body and retry.
 */
function NoCards({
  emptyIcon = 'leaf-outline',
  emptyTitle = '今天的卡片已经复习完了',
  emptyBody = '先休息一下，卡片到期后会再回来。',
  emptyRetry,
  onExit,
}: FlashcardSessionProps) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.centred}>
      <Placeholder
        icon={emptyIcon}
        iconScale={30}
        bubble={72}
        color={colors.brand}
        ground={accentWash(colors)}
        title={emptyTitle}
        hint={emptyBody}
        action={
          <View style={styles.ends}>
            {emptyRetry ? <Button full {...emptyRetry} /> : null}
            <Button label="返回" full variant={emptyRetry ? 'secondary' : 'primary'} onPress={onExit} />
          </View>
        }
      />
    </View>
  );
}

/** Cards and buttons of a wider page would lie too far apart. */
const WIDTH = { width: '100%', maxWidth: 620, alignSelf: 'center' } as const;

/**
 * page and controls both spread WIDTH, which keeps the buttons in line with the card on a wide
 * screen.
 */
const styles = createThemedStyles((colors) => ({
  loading: { flex: 1 },
  page: {
    ...WIDTH,
    flexGrow: 1,
    gap: spacing.md,
    paddingTop: HEADER_CONTENT_INSET,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.lg,
  },
  progress: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.md },
  progressTexts: { flex: 1 },
  small: { fontSize: 12, lineHeight: 17, color: colors.muted },
  count: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  percent: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.brand },
  tools: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  card: {
    minHeight: 230,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  controls: { ...WIDTH, gap: spacing.sm, paddingTop: spacing.sm, paddingHorizontal: spacing.lg },
  answers: { flexDirection: 'row', gap: spacing.md },
  main: { flex: 1 },
  /** Leaves its room, so that the card does not move. */
  gone: { opacity: 0 },
  scheduled: {
    position: 'absolute',
    inset: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
  },
  scheduledText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  centred: { flex: 1, justifyContent: 'center', padding: spacing.xl },
  ends: { alignSelf: 'stretch', minWidth: 220, gap: spacing.sm },
}));
