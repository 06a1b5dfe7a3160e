/*
 * Shows how much review is due today and sends the learner to the place where each kind is done.
 * One request for the review insights feeds the header total, the count beside each row and the
 * rhythm card, so the three cannot disagree. The ENTRIES table drives the rows: it gives each kind
 * its words, the counter to read and the destination to open. Tapping a count or the header total
 * opens the management modal with a matching scope, and a change made there reloads the insights.
 * Rows whose destination is not built are left out.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { ReviewManagementModal } from '@/components/review/ReviewManagementModal';
import {
  AppBottomSheet,
  Button,
  Card,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  type IconName,
  NavRow,
  radius,
  Screen,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { ReviewInsights, ReviewKind, ReviewScope } from '@/contracts/reviewManagement';
import { isBuilt } from '@/navigation/notHereYet';
import { openDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { ReviewRhythmCard } from './ReviewRhythmCard';

/**
 * One row of the hub. `count` names the field of `insights.today` that holds the row's number, so
 * a new kind needs a counter there as well as an entry in the table.
 */
type Entry = {
  scope: ReviewKind;
  title: string;
  text: string;
  icon: IconName;
  count: 'wrongDue' | 'wordCardDue' | 'memoryCardDue' | 'knowledgeCardDue';
  /** What leads there needs an id of its own, so that it acts each time. */
  to(requestId: number, due: number): Destination;
};

/**
 * The cast is needed because `params` is taken as any object. The compiler therefore does not
 * check the shape against Destination, and callers must spell the keys as the learning tab expects
 * them.
 */
const toLearning = (params: object) => ({ tab: '学习', params }) as Destination;

/**
 * Rows appear in this order. `scope` doubles as the React key and as the scope handed to the
 * modal, so it must stay unique. The table is also what the total is added up from when the server
 * sends none.
 */
const ENTRIES: readonly Entry[] = [
  {
    scope: 'wrong_question',
    title: '错题复习',
    text: '只练今天到期的错题，答完自评巩固',
    icon: 'refresh-circle-outline',
    count: 'wrongDue',
    to: () => ({ route: '错题记忆复习' }),
  },
  {
    scope: 'word_card',
    title: '背单词',
    text: '只复习已学过的到期单词，不加新词',
    icon: 'language-outline',
    count: 'wordCardDue',
    // Passes the id under a name of its own, unlike the knowledge card entry below, which sends it
    // as `autoStartRequestId` or as `requestId`.
    to: (reviewOnlyRequestId) => ({ route: '刷卡学习', params: { reviewOnlyRequestId } }),
  },
  {
    scope: 'memory_card',
    title: '记忆卡',
    text: '自己生成的卡片，先浏览一遍再背',
    icon: 'albums-outline',
    count: 'memoryCardDue',
    to: () => ({ route: '记忆卡' }),
  },
  {
    scope: 'knowledge_card',
    title: '知识卡片',
    text: '原卡回忆自评后，按同一节奏回来',
    icon: 'layers-outline',
    count: 'knowledgeCardDue',
    // The count decides the way. With 3 due, the card screen opens and starts a review at once;
    // with 0 due, the learning tab opens its knowledge card tool instead. An unknown count is
    // passed in as 0, so it takes the second way too.
    to: (requestId, due) =>
      due > 0
        ? { route: '记忆卡', params: { reviewKind: 'knowledge_card', autoStartRequestId: requestId } }
        : toLearning({ openStudyToolQuick: { requestId, tool: 'knowledge-cards' } }),
  },
];

/**
 * A Destination names either a tab or a route, and the `in` test tells the two apart before the
 * name is looked up.
 */
const isOpen = (to: Destination) => isBuilt('tab' in to ? to.tab : to.route);
/**
 * For the narrow badges: 99 stays "99" and 100 becomes "99+". The header sentence and the
 * accessibility label of a row's count use the full number.
 */
const atMost99 = (count: number) => (count > 99 ? '99+' : String(count));

/**
 * The server's own total wins, even when it is 0, because `??` falls through on null or undefined
 * alone. Otherwise the four counters are added, a missing one as 0: 3, 2, none and 1 give 6.
 */
const totalDue = ({ today }: ReviewInsights) =>
  today.due ?? ENTRIES.reduce((sum, { count }) => sum + (today[count] ?? 0), 0);

/** What comes back today, of every kind, and how the intervals grow. */
export function ForgettingCurveScreen() {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  // Null keeps the modal unmounted. The header sets 'all' and a row sets its own kind. As closing
  // unmounts the modal, the next opening starts again from its `initialScope`.
  const [managed, setManaged] = useState<ReviewScope | null>(null);
  const [rules, setRules] = useState(false);
  const page = useServerData({ ask: api.getReviewInsights, failed: '统计暂时没有更新' });
  // Numbers of earlier would send the learner to what is done by now.
  const insights = page.error ? null : page.data;
  // Null means not known and 0 means nothing due, and the two must stay apart: null shows "…" and
  // the syncing text, while 0 shows that today is cleared. The `&&` keeps this, since it tests the
  // insights object and not the number.
  const total = insights && totalDue(insights);
  // Built before the markup because one value serves twice: it decides whether the row at the
  // bottom is shown, and it is what that row opens.
  const toMemorize = toLearning({ openStudyModeQuick: { requestId: Date.now(), mode: 'memorize' } });

  return (
    <GlassHeaderScreen
      title="遗忘曲线"
      onBack={navigation.goBack}
      right={
        <Button
          label="复习规则"
          accessibilityLabel="查看复习规则"
          size="sm"
          variant="secondary"
          onPress={() => setRules(true)}
        />
      }
    >
      <Screen contentStyle={styles.page}>
        <Card style={styles.hub}>
          <View style={styles.head}>
            <View style={styles.fill}>
              <Text style={styles.hint}>今天先做这些</Text>
              <Text accessibilityRole="header" accessibilityLiveRegion="polite" style={styles.title}>
                {total === null ? '正在同步今日排期' : total > 0 ? `还有 ${total} 项到期` : '今天的到期内容已清'}
              </Text>
            </View>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="管理全部到期和已归档内容"
              onPress={() => setManaged('all')}
              style={({ pressed }) => [styles.total, pressed && styles.pressed]}
            >
              <Text style={styles.totalCount}>
                {total === null ? '…' : atMost99(total)}
                <Text style={styles.hint}> 项</Text>
              </Text>
              <Text style={styles.manage}>管理内容 ›</Text>
            </Pressable>
          </View>
          {ENTRIES.map((entry) => {
            // Stays undefined while there are no insights, so that a row does not claim to be
            // cleared before the number is known.
            const count = insights?.today[entry.count];
            return (
              <ReviewEntry key={entry.scope} entry={entry} count={count} onManage={() => setManaged(entry.scope)} />
            );
          })}
          <Text style={styles.hint}>
            点击数量可管理到期内容或恢复归档。四类内容共用一套间隔；整理后数量和排期会一起更新。
          </Text>
        </Card>
        <ReviewRhythmCard insights={insights} failed={page.error !== null} onRetry={() => void page.reload()} />
        {isOpen(toMemorize) ? (
          <Card padding={0}>
            <NavRow
              icon="book-outline"
              title="想按考点成套背？去学习页选「考点背诵」"
              last
              onPress={() => openDestination(toMemorize)}
            />
          </Card>
        ) : null}
      </Screen>
      <AppBottomSheet visible={rules} title="复习规则" subtitle="在快忘的时候复习" onClose={() => setRules(false)}>
        <Text style={styles.rule}>记住了间隔拉长，忘了当天再来；每天清一次到期内容就够。</Text>
        {['1小时 → 1天 → 2天 → 4天…逐步拉长', '连对三次转入低频维持', '反复忘的会提示换种方式学'].map((point) => (
          <View key={point} style={styles.point}>
            <Icon name="checkmark-circle-outline" size={18} color={colors.brand} />
            <Text style={styles.rule}>{point}</Text>
          </View>
        ))}
      </AppBottomSheet>
      {managed ? (
        <ReviewManagementModal
          initialScope={managed}
          onClose={() => setManaged(null)}
          onChanged={() => void page.reload()}
        />
      ) : null}
    </GlassHeaderScreen>
  );
}

/**
 * `count` is undefined as long as the number is unknown; 0 is a real answer.
 */
type ReviewEntryProps = { entry: Entry; count: number | undefined; onManage(): void };

/**
 * Draws one kind as two separate touch areas side by side: the left one starts the review, the
 * right one manages what is due. Neither lies inside the other, so tapping the count does not
 * start a review.
 */
function ReviewEntry({ entry, count, onManage }: ReviewEntryProps) {
  const { colors } = useAppTheme();
  const { title, text, icon, scope, to } = entry;
  // The id 0 is a placeholder, since isOpen reads only the tab or route name. The count has to be
  // the real one, because the knowledge card entry changes its destination with it. Hooks stay
  // above this return so that they run in the same order in each render.
  if (!isOpen(to(0, count ?? 0))) return null;
  // The request id is taken at the moment of the press, so two visits carry different ids. The
  // right side has three states: an arrow for an unknown count, a button above 0, and plain text
  // at 0. With 120 due, the button reads "99+" while its accessibility label says 120.
  return (
    <View style={styles.entry}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}，${text}`}
        onPress={() => openDestination(to(Date.now(), count ?? 0))}
        style={({ pressed }) => [styles.way, pressed && styles.pressed]}
      >
        <Icon name={icon} size={24} color={colors.brand} />
        <View style={styles.fill}>
          <Text style={styles.entryTitle}>{title}</Text>
          <Text style={styles.hint}>{text}</Text>
        </View>
      </Pressable>
      {count === undefined ? (
        <Icon name="chevron-forward" size={18} color={colors.faint} />
      ) : count > 0 ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`管理${title}的 ${count} 项到期内容`}
          onPress={onManage}
          style={({ pressed }) => [styles.due, pressed && styles.pressed]}
        >
          <Text style={styles.dueText}>{atMost99(count)} 到期 ⌄</Text>
        </Pressable>
      ) : (
        <Text style={styles.hint}>{scope === 'knowledge_card' ? '去看看' : '已清'}</Text>
      )}
    </View>
  );
}

/**
 * `fill` and `way` take the width that is left over, which pushes the total and the counts to the
 * right edge.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  fill: { flex: 1 },
  pressed: { opacity: 0.7 },
  hub: { gap: spacing.sm },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  total: {
    alignItems: 'center',
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  totalCount: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.brandDark },
  manage: { fontSize: 12, fontWeight: font.w_semibold, color: colors.brandDark },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    borderTopWidth: 1,
    borderColor: colors.hairline,
  },
  way: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 64 },
  entryTitle: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  due: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.dangerTint,
  },
  dueText: { fontSize: font.small, fontWeight: font.w_bold, color: colors.dangerText },
  rule: { flex: 1, fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  point: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
}));
