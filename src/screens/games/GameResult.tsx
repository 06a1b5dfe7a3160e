/*
 * Turns a settlement into the closing card of a round: news, a grid of figures, a line on today's
 * remaining rewards, a remark from the pet and two buttons. The helper functions depend on the
 * settlement alone and choose only wording; the amounts arrive ready and are not recomputed.
 * Playing again and leaving are up to the callbacks.
 */
import { Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import type { GameSettlement } from '@/contracts/games';
import { ownEntry } from '@/core/text';

type GameResultProps = { gameName: string; settlement: GameSettlement; onAgain(): void; onExit(): void };

/**
 * A negative number brings its own minus, so only the plus is added, and zero gets one too: 5
 * gives +5, 0 gives +0, -2 gives -2.
 */
const signed = (value: number) => `${value >= 0 ? '+' : ''}${value}`;
/**
 * A learning state without an entry here gets ✨ in newsOf.
 */
const STATE_MARKS: Record<string, string> = { super: '🌟', scholar: '🔥' };

function newsOf(settlement: GameSettlement): string[] {
  const { isNewBest, bestScore, leveledUp, newLevel, learningState, learningStateLabel, lucky } = settlement;
  // Needs both a state and a label, since the text quotes the label. The warmup state counts as no
  // news.
  const learned = learningStateLabel && learningState && learningState !== 'warmup';
  // Each slot holds a text or '', and the filter drops the empty ones, so the order is fixed and a
  // plain round gives an empty list.
  return [
    isNewBest ? `🏆 新纪录！最高分 ${bestScore}` : '',
    leveledUp ? `⬆️ 珀珀升到了 Lv.${newLevel}！` : '',
    learned ? `${ownEntry(STATE_MARKS, learningState) ?? '✨'} 本局达到「${learningStateLabel}」，奖励更高啦！` : '',
    lucky ? '🍀 触发了珀珀幸运时间，多得了一点金币～' : '',
  ].filter(Boolean);
}

function rewardLine({ rewardLevel, rewardsRemaining }: GameSettlement): string {
  if (rewardLevel === 'full') return `今日还剩 ${rewardsRemaining} 次全额/半额奖励。`;
  // Whatever is neither full nor half reads as used up, so a further level would need a case of
  // its own.
  const state =
    rewardLevel === 'half' ? '今日奖励已减半（前 3 局全额）。' : '今日奖励次数已用完，继续玩只有一点点心情啦。';
  // Half with 2 left gives both sentences; with 0 left the second is dropped.
  return rewardsRemaining > 0 ? `${state} 今日还剩 ${rewardsRemaining} 次奖励。` : state;
}

function petLine({ score, isNewBest }: GameSettlement): string {
  // A new best outranks the score: 20 points with a record still get the highest praise. Otherwise
  // 80 and above get it, 30 to 79 the middle remark, and less than 30 the consoling one.
  if (score >= 80 || isNewBest) return '哇，这局好厉害！🎉';
  return score >= 30 ? '不错不错，珀珀也玩开心了～' : '没关系，再来一次就会更熟啦。';
}

/** What a round has brought, in the server's numbers. */
export function GameResult({ gameName, settlement, onAgain, onExit }: GameResultProps) {
  useAppTheme();
  const { score, correct, coins, exp, spirit, affection, energy, hunger } = settlement;
  // Coloured only above zero, so +0 stays plain.
  const gain = (label: string, value: number) => ({ label, text: signed(value), look: value > 0 ? styles.gain : null });
  // Costs are expected as negative numbers: -5 is shown as it comes, in the danger colour, and 0
  // stays plain.
  const cost = (label: string, value: number) => ({ label, text: `${value}`, look: value < 0 ? styles.cost : null });
  const cells = [
    { label: '本局得分', text: `${score}`, look: null },
    { label: '答对/命中', text: `${correct}`, look: null },
    gain('金币', coins),
    gain('经验', exp),
    gain('心情', spirit),
    gain('默契度', affection),
    cost('精力', energy),
    cost('饱腹', hunger),
  ];
  // Each cell is one accessible element that reads its label before its value, although the value
  // stands on top.
  return (
    <Card style={{ gap: spacing.md }}>
      <Text accessibilityRole="header" style={styles.title}>{`${gameName} · 结算`}</Text>
      {newsOf(settlement).map((text) => (
        <Text key={text} style={styles.news}>
          {text}
        </Text>
      ))}
      <View style={styles.grid}>
        {cells.map(({ label, text, look }) => (
          <View key={label} accessible accessibilityLabel={`${label} ${text}`} style={styles.cell}>
            <Text style={[styles.value, look]}>{text}</Text>
            <Text style={styles.label}>{label}</Text>
          </View>
        ))}
      </View>
      <Text style={styles.line}>{rewardLine(settlement)}</Text>
      <Text style={styles.pet}>{`🌱 ${petLine(settlement)}`}</Text>
      <View style={styles.actions}>
        <Button label="返回" variant="ghost" style={styles.action} onPress={onExit} />
        <Button label="再来一局" style={styles.action} onPress={onAgain} />
      </View>
    </Card>
  );
}

/**
 * Cells of 25% put four in a row and fill it completely. That is why the grid sets only a rowGap:
 * a column gap would push the fourth cell onto the next line.
 */
const styles = createThemedStyles((colors) => ({
  title: { fontSize: font.h2, fontWeight: font.w_bold, textAlign: 'center', color: colors.ink },
  news: {
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
    fontWeight: font.w_semibold,
    color: colors.brandDark,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.lg, paddingVertical: spacing.sm },
  cell: { width: '25%', alignItems: 'center', gap: 2 },
  value: { fontSize: font.h2, fontWeight: font.w_bold, fontVariant: ['tabular-nums'], color: colors.ink },
  gain: { color: colors.brand },
  cost: { color: colors.dangerText },
  label: { fontSize: font.small, color: colors.muted },
  line: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
  pet: {
    padding: spacing.md,
    borderRadius: radius.md,
    textAlign: 'center',
    fontSize: font.body,
    color: colors.inkSoft,
    backgroundColor: colors.cardTint,
  },
  actions: { flexDirection: 'row', gap: spacing.md },
  action: { flex: 1 },
}));
