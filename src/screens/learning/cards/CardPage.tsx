/*
 * Draws a knowledge card and the links to its related cards. The recall object from useCardRecall
 * decides how the text appears: without a round it is plain, with one the chosen masks cover it
 * until they are revealed. Once everything is revealed the card asks for a self-grade, and after
 * that it shows when the next review is due. Nothing is stored here; taps go back through the
 * recall object and the two callbacks.
 */
import { Pressable, Text, View } from 'react-native';
import { GradeButtons } from '@/components/flashcards/FlashcardControls';
import { Button, Card, createThemedStyles, font, radius, spacing, TextLink, useAppTheme } from '@/components/ui';
import type { KnowledgeCard } from '@/contracts/knowledgeCard';
import { publicKnowledgePresentation } from '@/exam/contentSource';
import { type KnowledgeCardLibraryState, relatedCards } from '@/knowledge/cardLibrary';
import { knowledgeCardBlocks } from '@/knowledge/cardText';
import { KnowledgeCardRecallText } from './KnowledgeCardRecallText';
import type { CardRecall } from './useCardRecall';

type CardPageProps = { card: KnowledgeCard; recall: CardRecall; onListen(): void };

/** One card, whole or with what is to be recalled hidden in it. */
export function CardPage({ card, recall, onListen }: CardPageProps) {
  useAppTheme();
  // Null or undefined outside a recall. Within one, the status line counts its two sets: 5 masks
  // chosen and 2 opened reads "2 / 5". Masks are matched to text by position, so the plan's blocks
  // must follow the same order as knowledgeCardBlocks. A block that the plan doesn't have gets an
  // empty mask list and is shown whole.
  const { round } = recall;
  // Both texts form the foot of the card and are drawn in every state, with or without a recall
  // round.
  const { sourceText, disclosureText } = publicKnowledgePresentation(card, true);
  return (
    <Card style={styles.card}>
      {round ? (
        <View style={styles.status}>
          <View style={styles.fill}>
            <Text style={styles.strong}>回忆遮挡中</Text>
            <Text style={styles.small}>
              已揭晓 {round.revealed.size} / {round.chosen.size} · 点遮挡处核对答案
            </Text>
          </View>
          <TextLink label="调整" accessibilityLabel="调整遮挡内容" onPress={() => void recall.choose()} />
        </View>
      ) : null}
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          {card.title}
        </Text>
        <Button
          label="听书"
          accessibilityLabel="听这张知识卡"
          icon="volume-high-outline"
          size="sm"
          variant="secondary"
          onPress={onListen}
        />
      </View>
      {knowledgeCardBlocks(card).map(({ heading, text }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a part is its place in the card
        <View key={at} style={styles.block}>
          {heading ? <Text style={styles.strong}>{heading}</Text> : null}
          {round ? (
            <KnowledgeCardRecallText
              text={text}
              masks={recall.recall?.plan.blocks.at(at)?.masks ?? []}
              selectedMaskIds={round.chosen}
              revealedMaskIds={round.revealed}
              onReveal={recall.reveal}
              style={styles.text}
            />
          ) : (
            <Text style={styles.text}>{text}</Text>
          )}
        </View>
      ))}
      {recall.isComplete ? <Assessment recall={recall} /> : null}
      <Text style={styles.source}>
        {sourceText}
        {'\n'}
        {disclosureText}
      </Text>
    </Card>
  );
}

/**
 * Drawn by CardPage when recall.isComplete holds, so a grade can't be given while masks are still
 * closed. The grade buttons are disabled while an assessment is being sent, which keeps a second
 * tap from grading twice.
 */
function Assessment({ recall: { round, assessing, assess } }: { recall: CardRecall }) {
  useAppTheme();
  // An undefined schedule means not graded yet. An empty string already counts as graded: the
  // buttons go away and the general line "已安排下次复习" stands in for the missing text. Testing for
  // truthiness here would bring the buttons back after a grade without a text.
  return (
    <View style={styles.assessment}>
      {round?.schedule === undefined ? (
        <GradeButtons
          bestFirst
          disabled={assessing}
          hint="照实自评，这张知识卡会和错题、记忆卡共用同一条遗忘曲线。"
          onGrade={(assessment) => void assess(assessment)}
        />
      ) : (
        <>
          <Text style={styles.strong}>已进入统一复习节奏</Text>
          <Text style={styles.small}>{round.schedule || '已安排下次复习'}</Text>
        </>
      )}
    </View>
  );
}

/**
 * onOpen takes a card's position, the idx that relatedCards gives, whereas cardId names the card
 * whose links are shown.
 */
type RelatedCardsProps = { cards: KnowledgeCardLibraryState; cardId: string; onOpen(idx: number): void };

/** Where the card leads to. */
export function RelatedCards({ cards, cardId, onOpen }: RelatedCardsProps) {
  useAppTheme();
  // Looked up at each render from the library state and the current id, so the links change
  // together with the card.
  const related = relatedCards(cards, cardId);
  // Returns before the heading, so a card without links leaves no empty section.
  if (related.length === 0) return null;
  return (
    <View style={styles.block}>
      <Text accessibilityRole="header" style={styles.strong}>
        🔗 相关考点
      </Text>
      <View style={styles.related}>
        {related.map(({ idx, title, relation, note }, at) => (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: two ways may lead to the same card
            key={at}
            accessibilityRole="button"
            onPress={() => onOpen(idx)}
            style={({ pressed }) => [styles.way, pressed && styles.pressed]}
          >
            <Text style={styles.strong}>
              <Text style={styles.relation}>[{relation}]</Text> {title}
            </Text>
            {note ? <Text style={styles.small}>{note}</Text> : null}
          </Pressable>
        ))}
      </View>
    </View>
  );
}

/**
 * Shared by all three components in the file: strong, small and block each serve more than one of
 * them, so a change for one is seen in the others. The text style goes to plain and masked blocks
 * alike, which keeps size and line height the same when a recall starts or ends. The relation
 * colour is a fixed value and doesn't change with the theme.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.lg, borderTopWidth: 4, borderTopColor: colors.brand },
  fill: { flex: 1 },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  title: { flex: 1, fontSize: font.h2, lineHeight: 28, fontWeight: font.w_bold, color: colors.ink },
  block: { gap: spacing.xs },
  strong: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 26, color: colors.inkSoft },
  small: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  assessment: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  source: { fontSize: font.tiny, lineHeight: 18, color: colors.muted },
  related: { gap: spacing.sm },
  way: {
    gap: 2,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  relation: { color: '#c07a2e' },
  pressed: { opacity: 0.75 },
}));
