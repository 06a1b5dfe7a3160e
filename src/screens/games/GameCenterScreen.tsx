/*
 * Fetches the game summary and shows the day's reward progress above a card for each game. As long
 * as there is no summary, DataState gets the page object and stands in for all of that. An
 * unlocked card leads to the game's screen with its id and name as route params, while a locked
 * one lists its conditions in two groups. The server supplies the counts and the unlock state;
 * only the wording is chosen here.
 */
import { useNavigation } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  DisclosureNote,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  ProgressBar,
  radius,
  Screen,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { GameCenterSummary, GameListEntry, GameUnlockCondition } from '@/contracts/games';
import { ownEntry } from '@/core/text';

/**
 * Below this many used rewards the bar speaks of full rewards. The number is also written out in
 * the bar's text and in rewardLine of GameResult, so a change has to reach those too.
 */
const FULL_REWARDS = 3;
/**
 * Keyed by plain string, so a category without an entry here still compiles; its tag in GameCard
 * then falls back to an empty text.
 */
const CATEGORIES: Record<string, string> = { fun: '放松', learn: '学习', review: '复习' };
const FOOTNOTE =
  '趣味练习产生的经验/金币不会计入正式模拟考成绩；错题复习不会影响你的正确率统计。仅用于学习记忆与放松。';

/** The games that there are, and what today still brings. */
export function GameCenterScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const page = useServerData({ ask: api.getGames, failed: '网络不太顺畅，稍等重试一下就好。' });
  // The page below tests the summary itself and not a loading flag, so the cards show whenever
  // there is data and each case without it goes to DataState.
  const { data: summary } = page;
  return (
    <GlassHeaderScreen title="和珀珀玩一会儿" onBack={navigation.goBack}>
      <Screen contentStyle={{ gap: spacing.md, paddingTop: HEADER_CONTENT_INSET }}>
        <Text style={styles.lead}>放松一下，也可以顺便复习知识点。</Text>
        {summary ? (
          <>
            <RewardBar summary={summary} />
            {summary.games.map((game) => (
              <GameCard
                key={game.id}
                game={game}
                onStart={() => navigation.navigate('小游戏', { gameId: game.id, gameName: game.name })}
              />
            ))}
          </>
        ) : (
          <DataState page={page} />
        )}
        <DisclosureNote align="center">{FOOTNOTE}</DisclosureNote>
      </Screen>
    </GlassHeaderScreen>
  );
}

function RewardBar({ summary: { dailyRewardsUsed: used, dailyRewardsLimit: limit } }: { summary: GameCenterSummary }) {
  useAppTheme();
  // The limit is tested first, because a used-up day passes the second test as well. With a limit
  // of 8, 2 used reads as full, 3 to 7 as halved and 8 as used up. A limit of 3 or less would skip
  // the halved stage.
  const stage = used >= limit ? '已用完（继续玩只有一点心情）' : used >= FULL_REWARDS ? '后续奖励减半' : '前 3 局全额';
  return (
    <Card tone="flat" style={{ gap: spacing.sm }}>
      <Text style={styles.rewards}>{`今日奖励进度 ${used}/${limit} · ${stage}`}</Text>
      <ProgressBar label="今日奖励进度" value={used} max={limit} />
    </Card>
  );
}

function GameCard({ game, onStart }: { game: GameListEntry; onStart(): void }) {
  useAppTheme();
  // Two rows of a left and a right text. The left text is also the React key of its row, so the
  // two must differ, which their fixed wording ensures.
  const facts = [
    [`今日玩了 ${game.playsToday} 次`, `最高分 ${game.bestScore}`],
    [`消耗 精力-${game.energyCost}/饱腹-${game.satietyCost}`, `主要奖励：${game.rewardHint}`],
  ];
  // The unlocked flag decides both the icon and the lower half. Only the unlocked half has a start
  // button, so onStart cannot be reached from a locked card.
  return (
    <Card style={{ gap: spacing.md }}>
      <View style={styles.head}>
        <Text style={styles.icon}>{game.unlocked ? game.icon : '🔒'}</Text>
        <View style={styles.texts}>
          <View style={styles.nameLine}>
            <Text accessibilityRole="header" style={styles.name}>
              {game.name}
            </Text>
            <Text style={styles.tag}>{ownEntry(CATEGORIES, game.category) ?? ''}</Text>
          </View>
          <Text style={styles.text}>{game.desc}</Text>
        </View>
      </View>
      {game.unlocked ? (
        <>
          {facts.map(([left, right]) => (
            <View key={left} style={styles.fact}>
              <Text style={styles.text}>{left}</Text>
              <Text style={styles.text}>{right}</Text>
            </View>
          ))}
          <Button full label="开始" accessibilityLabel={`开始${game.name}`} onPress={onStart} />
        </>
      ) : (
        <View style={styles.conditions}>
          <Conditions title="需要达到" conditions={game.conditions.filter(({ group }) => group === 'all')} />
          <Conditions title="以下任选一项" conditions={game.conditions.filter(({ group }) => group === 'any')} />
        </View>
      )}
    </Card>
  );
}

function Conditions({ title, conditions }: { title: string; conditions: GameUnlockCondition[] }) {
  useAppTheme();
  // GameCard renders both groups regardless, so an empty one has to vanish here or its title would
  // stand alone.
  if (conditions.length === 0) return null;
  // The tick and the colour follow met, not the numbers. The count is capped at the target, so 12
  // out of 10 reads 10 / 10. Labels serve as keys and must differ within a group.
  return (
    <>
      <Text style={styles.text}>{title}</Text>
      {conditions.map(({ label, current, target, met }) => (
        <View key={label} style={styles.fact}>
          <Text style={[styles.condition, met && styles.met]}>{`${met ? '✓' : '○'} ${label}`}</Text>
          <Text style={[styles.condition, met && styles.met]}>{`${Math.min(current, target)} / ${target}`}</Text>
        </View>
      ))}
    </>
  );
}

/**
 * The tag is a Text with rounded corners, and on iOS its background is clipped to them only
 * because overflow is hidden. The texts column has flex 1, so a long description wraps beside the
 * icon and does not run out of the card.
 */
const styles = createThemedStyles((colors) => ({
  lead: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  rewards: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  icon: { fontSize: 34 },
  texts: { flex: 1, gap: 4 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  tag: {
    paddingHorizontal: spacing.sm,
    paddingVertical: 2,
    borderRadius: radius.sm,
    overflow: 'hidden',
    fontSize: font.tiny,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
  text: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  fact: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: spacing.md },
  conditions: { gap: 6, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
  condition: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
  met: { color: colors.brand },
}));
