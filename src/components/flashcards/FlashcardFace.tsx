/*
 * Draws the inside of a flashcard, before and after it is turned. FlashcardFace picks one of three
 * bodies: the answer once revealed, else the word with missing letters if there is a challenge,
 * else the plain question. It keeps no state: turning, typed letters and the verdict on them
 * belong to the caller. A word card's answer is built from its word data, other cards show their
 * back text.
 */
import { Text, View } from 'react-native';
import { createThemedStyles, font, Icon, radius, spacing, useAppTheme } from '@/components/ui';
import { accentWash } from '@/components/ui/themeGrounds';
import type { MemoryCard, WordCardPayload } from '@/contracts/flashcards';
import { maskedWordCells, type WordCompletionState, wordMeaningPromptDescriptor } from '@/words/wordCompletion';

/**
 * What the fill-in question needs beyond the card. The caller passes null for a card without word
 * data, and the plain question takes its place.
 */
export type WordChallenge = {
  word: WordCardPayload;
  completion: WordCompletionState;
  /**
   * The verdict of the last check, not of the letters now typed; it turns the line above the word
   * into an error message.
   */
  wrong: boolean;
  showChinesePrompt: boolean;
};

type FlashcardFaceProps = {
  card: MemoryCard;
  /**
   * Wins over a challenge: once true, the answer shows even if letters are still missing.
   */
  revealed: boolean;
  /** In place of the plain question: the word with letters to fill in. */
  challenge: WordChallenge | null;
  longPressHint?: string;
};

/**
 * The line on top and its icon change with revealed, and the invitation to tap goes away once
 * there is nothing left to turn.
 */
export function FlashcardFace({ card, revealed, challenge, longPressHint }: FlashcardFaceProps) {
  const { colors } = useAppTheme();
  return (
    <>
      <View style={styles.top}>
        <View style={[styles.badge, { backgroundColor: accentWash(colors) }]}>
          <Icon name={revealed ? 'checkmark-circle' : 'sparkles'} size={13} color={colors.brandDark} />
          <Text style={styles.badgeText}>{revealed ? '答案与记忆线索' : '先回忆，再翻面'}</Text>
        </View>
        {revealed ? null : <Text style={styles.faint}>轻点卡片看完整答案</Text>}
      </View>
      {longPressHint ? <Text style={styles.faint}>{longPressHint}</Text> : null}
      {revealed ? (
        <Answer card={card} />
      ) : challenge ? (
        <Challenge {...challenge} hint={card.hint} />
      ) : (
        <Cue card={card} />
      )}
    </>
  );
}

function Cue({ card: { front, hint } }: { card: MemoryCard }) {
  useAppTheme();
  return (
    <View style={styles.cue}>
      <Text style={styles.front}>{front}</Text>
      {hint ? <Text style={styles.hint}>提示：{hint}</Text> : null}
    </View>
  );
}

function Challenge({ word, completion, wrong, showChinesePrompt, hint }: WordChallenge & { hint?: string | null }) {
  useAppTheme();
  // Null hides the prompt block. Otherwise prompt.chinese chooses the title, so that an English
  // definition standing in for a Chinese one is named as such.
  const prompt = showChinesePrompt ? wordMeaningPromptDescriptor(word) : null;
  // One cell per piece of the word. For a screen reader the cells are joined into one label, in
  // which a missing cell that holds a space is spoken as '空格': H, a gap and a are read as "H 空格
  // a". The hint further down is left out when it equals one of the phonetics, which would
  // otherwise appear twice.
  const cells = maskedWordCells(word, completion);
  return (
    <View style={styles.cue}>
      {/* On a small phone only what stands above the word is sure to be seen. */}
      <Text accessibilityLiveRegion="polite" style={[styles.label, wrong && styles.wrong]}>
        {wrong ? '还差一点，再看看缺失的位置。' : '补全单词'}
      </Text>
      <View
        accessible
        accessibilityLabel={cells.map(({ text, missing }) => (missing && text === ' ' ? '空格' : text)).join(' ')}
        style={styles.cells}
      >
        {cells.map(({ key, text, missing, active }) => (
          <View key={key} style={[styles.cell, missing && styles.missing, active && styles.active]}>
            <Text maxFontSizeMultiplier={1.2} style={styles.letter}>
              {text}
            </Text>
          </View>
        ))}
      </View>
      {prompt ? (
        <View style={styles.prompt}>
          <Text style={styles.label}>{prompt.chinese ? '中文提示' : '英文释义（中文补录中）'}</Text>
          <Text style={styles.promptText}>{prompt.text}</Text>
        </View>
      ) : null}
      {word.phonetics.length > 0 ? <Text style={styles.faint}>{word.phonetics.join(' · ')}</Text> : null}
      {hint && !word.phonetics.includes(hint) ? <Text style={styles.hint}>提示：{hint}</Text> : null}
    </View>
  );
}

/**
 * The presence of word data decides here, not the kind of the card. At most two examples are
 * shown, and a card without word data has none. The sentence serves as React key, so the two must
 * differ.
 */
function Answer({ card: { back, word } }: { card: MemoryCard }) {
  useAppTheme();
  return (
    <View style={styles.answer}>
      {word ? <WordAnswer word={word} /> : <Text style={styles.back}>{back}</Text>}
      {word?.examples.slice(0, 2).map(({ sentence, translation }) => (
        <View key={sentence} style={styles.example}>
          <Text style={styles.sentence}>{sentence}</Text>
          {translation ? <Text style={styles.faint}>{translation}</Text> : null}
        </View>
      ))}
    </View>
  );
}

function WordAnswer({ word }: { word: WordCardPayload }) {
  useAppTheme();
  // Title and text of the optional notes. An empty list joins to '' and a missing mnemonic becomes
  // '', and a note with empty text is not drawn. A word that has nothing but the confusion 'hurt'
  // therefore shows the single block 易混辨析.
  const notes: [string, string][] = [
    ['词根词缀', word.morphology.join(' · ')],
    ['记忆钩子', word.mnemonic ?? ''],
    ['易混辨析', word.confusions.join(' · ')],
  ];
  // Meanings are keyed by part of speech and definition together, as one word may have several
  // with the same part of speech. The trim removes the leading space when the part of speech is
  // empty. An English definition gets its own line just when it differs from the main one.
  return (
    <>
      <View>
        <Text style={styles.headword}>{word.word}</Text>
        {word.phonetics.length > 0 ? <Text style={styles.faint}>{word.phonetics.join(' · ')}</Text> : null}
      </View>
      {word.meanings.map(({ partOfSpeech, definition, englishDefinition }) => (
        <View key={`${partOfSpeech} ${definition}`}>
          <Text style={styles.back}>{`${partOfSpeech} ${definition}`.trim()}</Text>
          {englishDefinition && englishDefinition !== definition ? (
            <Text style={styles.faint}>{englishDefinition}</Text>
          ) : null}
        </View>
      ))}
      {notes.map(([title, text]) =>
        text ? (
          <View key={title} style={styles.note}>
            <Text style={styles.label}>{title}</Text>
            <Text style={styles.noteText}>{text}</Text>
          </View>
        ) : null,
      )}
    </>
  );
}

/**
 * A missing cell is wider than a given letter, 25 against 19, and has an underline, so that it is
 * seen while empty. The active one adds a border on all sides.
 */
const styles = createThemedStyles((colors) => ({
  top: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 6 },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: spacing.md,
    paddingVertical: 5,
    borderRadius: radius.pill,
  },
  badgeText: { fontSize: 12, fontWeight: font.w_semibold, color: colors.brandDark },
  faint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  cue: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, paddingVertical: spacing.lg },
  front: { fontSize: 22, lineHeight: 33, fontWeight: font.w_bold, textAlign: 'center', color: colors.ink },
  hint: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.inkSoft },
  label: { fontSize: 12, fontWeight: font.w_semibold, color: colors.muted },
  cells: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 3 },
  cell: { minWidth: 19, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 6 },
  missing: { minWidth: 25, borderBottomWidth: 2, borderColor: colors.brand, backgroundColor: colors.brandTint },
  active: { borderWidth: 2 },
  letter: { fontSize: 25, lineHeight: 32, fontWeight: font.w_bold, color: colors.ink },
  prompt: {
    alignSelf: 'stretch',
    alignItems: 'center',
    gap: 3,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  promptText: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.ink },
  wrong: { color: colors.dangerText },
  answer: { gap: spacing.md, paddingTop: spacing.md },
  headword: { fontSize: 28, lineHeight: 37, fontWeight: font.w_bold, color: colors.ink },
  back: { fontSize: font.h3, lineHeight: 27, color: colors.ink },
  example: { gap: 2, paddingLeft: spacing.md, borderLeftWidth: 3, borderColor: colors.brandSoft },
  sentence: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  note: { gap: 3, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  noteText: { fontSize: font.body, lineHeight: 22, color: colors.ink },
}));
