/*
 * Loads the achievements, lets the user narrow them by category and rarity, and lays them out as a
 * grid with the progress and showcase cards on top. The filters live in the screen and are shared
 * by the summary card, the filter row and the sheet, so a choice made in one shows in the others.
 * A press on a cell opens the detail sheet, where the achievement can be worn, taken off or
 * shared. Wearing goes through one hook, which saves on the server first, then changes the loaded
 * data, then tells the rest of the app.
 */
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { achievementMatchesFilters, compareAchievementsForDisplay } from '@/achievements/rarity';
import { publishAchievementShowcaseUpdate } from '@/achievements/showcaseSync';
import { api } from '@/api';
import { useShareMilestone } from '@/components/shareMilestone';
import {
  Button,
  Card,
  EmptyState,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { Placeholder } from '@/components/ui/Placeholder';
import { TopList } from '@/components/ui/TopList';
import { useServerData } from '@/components/useServerData';
import type { Achievement, AchievementShowcase, AchievementsAnswer } from '@/contracts/achievements';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { AchievementCell } from './AchievementCell';
import { AchievementDetailSheet } from './AchievementDetailSheet';
import { AchievementFilterRow, AchievementFilterSheet } from './AchievementFilters';
import { ShowcaseCard, SummaryCard } from './AchievementOverview';
import { type AchievementFilters, ALL } from './achievementFilters';

/**
 * Put before an achievement's id to make the sourceId of a share. The same text is built again to
 * see whether the share in progress belongs to the open achievement, so both places must use it.
 */
const SHARED = 'achievement:';
/**
 * Stands in while no data is loaded, and fills out a showcase when the server's answer to a save
 * brings none.
 */
const BARE: AchievementShowcase = { slotCount: 1, maxSlots: 1, equippedIds: [], nextSlotCost: null };
/**
 * Used both as the message of a failed load and as the hint on the retry card.
 */
const NOT_LOADED = '刚才没读到你的成就数据，所以这里先不显示进度——你已经解锁的成就一个都没少，只是这次没取回来。';

/** The wall of medals: what has been achieved, what is near, and the one that is shown at home. */
export function AchievementsScreen() {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const { isTablet } = useResponsiveLayout();
  const dialog = useAppDialog();
  const page = useServerData({ ask: api.getAchievements, failed: NOT_LOADED });
  const { share, sharing } = useShareMilestone(dialog);
  const [filters, setFilters] = useState<AchievementFilters>({ category: ALL, rarity: ALL });
  const [filtering, setFiltering] = useState(false);
  // Holds the achievement as it was when pressed. Whether it is worn is not read from it but
  // compared by id on each render, so the open sheet follows a change.
  const [selected, setSelected] = useState<Achievement | null>(null);
  const { achievements, worn, saving, wear } = useShowcase(page, dialog.showNotice);

  const columns = isTablet ? 4 : 3;
  // sort works in place, but on the new array that filter returns, so the loaded list keeps its
  // order.
  const shown = useMemo(
    () =>
      achievements
        .filter((achievement) => achievementMatchesFilters(achievement, filters.category, filters.rarity))
        .sort(compareAchievementsForDisplay),
    [achievements, filters],
  );
  // The list takes whole rows, not cells. With 7 shown in 3 columns, 7 / 3 rounds up to 3 rows,
  // holding 3, 3 and 1. No row is ever empty, which keyExtractor relies on when it reads the first
  // cell, and nothing shown gives no rows at all, which brings up the empty state.
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(shown.length / columns) }, (_, row) =>
        shown.slice(row * columns, (row + 1) * columns),
      ),
    [shown, columns],
  );

  // Three cases, in this order: the worn one is taken off, the first one is put on at once, and
  // only replacing another asks before it acts. The worn check must come first, or pressing the
  // worn achievement would offer to replace it with itself.
  function toggle(achievement: Achievement) {
    if (worn?.id === achievement.id) return void wear(null);
    if (!worn) return void wear(achievement);
    dialog.showDialog({
      title: '更换佩戴成就？',
      message: `首页将用「${achievement.name}」替换「${worn.name}」。`,
      actions: [
        { label: '取消', cancel: true },
        { label: '更换', onPress: () => void wear(achievement) },
      ],
    });
  }

  // A failed load is checked before missing data. The other way round, a failure that left no data
  // would show the spinner and never the retry.
  function content() {
    if (page.error) return <NotLoaded onRetry={page.reload} />;
    if (!page.data) return <ActivityIndicator color={colors.brand} style={styles.centred} />;
    // The header of the list, so it scrolls with the medals and remains when the filters match
    // nothing. Choosing the rarity that is set already turns it back to ALL, while the category is
    // kept.
    const overview = (
      <View style={styles.overview}>
        <View style={isTablet ? styles.beside : styles.overview}>
          <SummaryCard
            style={isTablet ? styles.half : undefined}
            achievements={achievements}
            rarity={filters.rarity}
            onRarity={(rarity) => setFilters({ ...filters, rarity: rarity === filters.rarity ? ALL : rarity })}
          />
          <ShowcaseCard
            style={isTablet ? styles.half : undefined}
            worn={worn}
            disabled={saving}
            onTakeOff={() => void wear(null)}
          />
        </View>
        <AchievementFilterRow filters={filters} count={shown.length} onPress={() => setFiltering(true)} />
      </View>
    );
    return (
      <TopList
        data={rows}
        keyExtractor={(row) => row[0].id}
        gap={spacing.sm}
        top={HEADER_CONTENT_INSET + (isTablet ? 20 : 0)}
        header={overview}
        empty={<EmptyState icon="filter-outline" title="没有符合当前分类和稀有度的成就" />}
        extraData={worn?.id}
        renderItem={({ item: row }) => (
          <View style={styles.row}>
            {Array.from({ length: columns }, (_, column) => {
              // Undefined past the end of a short last row. An empty view takes that place, so
              // that a single medal does not stretch across the width.
              const achievement = row[column];
              return achievement ? (
                <AchievementCell
                  key={achievement.id}
                  achievement={achievement}
                  worn={worn?.id === achievement.id}
                  onOpen={setSelected}
                />
              ) : (
                // biome-ignore lint/suspicious/noArrayIndexKey: an empty place is nothing but its place
                <View key={column} style={styles.place} />
              );
            })}
          </View>
        )}
      />
    );
  }

  // For the detail sheet, sharing is reduced to three states: null when nothing is being shared,
  // 'this' when the running share is the open achievement, and 'another' otherwise.
  return (
    <GlassHeaderScreen title="成就图鉴" onBack={navigation.goBack}>
      {content()}
      <AchievementFilterSheet
        visible={filtering}
        achievements={achievements}
        count={shown.length}
        filters={filters}
        onChange={setFilters}
        onClose={() => setFiltering(false)}
      />
      <AchievementDetailSheet
        achievement={selected}
        worn={selected !== null && worn?.id === selected.id}
        saving={saving}
        sharing={sharing === null ? null : sharing === `${SHARED}${selected?.id}` ? 'this' : 'another'}
        onClose={() => setSelected(null)}
        onToggle={toggle}
        onShare={({ id, kind, name, description, unlockedAt, icon }) =>
          share({
            template: kind === 'title' ? 'title' : 'badge',
            sourceId: `${SHARED}${id}`,
            title: name,
            subtitle: description,
            achievedAt: unlockedAt ?? undefined,
            icon: icon ?? undefined,
          })
        }
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * The part of the loaded page the hook needs. adopt changes the held answer in place of a new
 * request.
 */
type Page = { data: AchievementsAnswer | null; adopt(change: (held: AchievementsAnswer) => AchievementsAnswer): void };
type Notice = { title: string; message: string; tone: 'danger' };

/** The one achievement that is worn, and how to change it. Home is told at once. */
function useShowcase({ data, adopt }: Page, showNotice: (notice: Notice) => void) {
  const { token, accountId } = useAuth();
  const { busy, run } = useBusyAction();
  // Memoised for the fallback too. A fresh empty array on each render would make the screen's own
  // memos run again every time.
  const achievements = useMemo(() => data?.achievements ?? [], [data]);
  // Ids without a loaded achievement are skipped, so the result is the first one that can be
  // shown, or undefined.
  const wornOf = ({ equippedIds }: AchievementShowcase) =>
    equippedIds.map((id) => achievements.find((achievement) => achievement.id === id)).find(Boolean);

  // Null takes off what is worn, by saving an empty list of ids.
  const wear = (achievement: Achievement | null) =>
    run(async () => {
      // Without a session nothing is sent, and no notice appears.
      if (!token || !accountId) return;
      try {
        const equippedIds = achievement ? [achievement.id] : [];
        // A function, not a promise, so that the same request can be sent a second time when the
        // first fails. If the second fails too, its error goes to the catch below.
        const save = () => api.setAchievementShowcase(token, equippedIds);
        // Said twice it is the same, and perhaps only the answer got lost.
        const { showcase = { ...BARE, equippedIds } } = await save().catch(save);
        // Reached only after a successful save. Until then the page goes on showing what was worn
        // before, so there is nothing to roll back after a failure.
        adopt((held) => ({ ...held, showcase }));
        publishAchievementShowcaseUpdate({ accountId, showcase, equippedAchievement: wornOf(showcase) });
      } catch {
        showNotice({ title: '成就佩戴失败', tone: 'danger', message: '请检查网络后再试一下。' });
      }
    });
  return { achievements, worn: wornOf(data?.showcase ?? BARE) ?? null, saving: busy, wear };
}

/**
 * Whatever onRetry returns is dropped. A new failure shows up through page.error, not here.
 */
function NotLoaded({ onRetry }: { onRetry(): unknown }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.notLoaded}>
      <Card>
        <Placeholder
          icon="cloud-offline-outline"
          iconScale={28}
          bubble={60}
          color={colors.warning}
          ground={colors.warningTint}
          title="没能加载成就"
          hint={NOT_LOADED}
          action={
            <Button label="重新加载" accessibilityLabel="重新加载成就" icon="refresh" onPress={() => void onRetry()} />
          }
        />
      </Card>
    </View>
  );
}

/**
 * Layout only, with no colours, so it can be a plain object. as const keeps values like 'row' as
 * literal types, which the style props demand.
 */
const styles = {
  centred: { flex: 1 },
  overview: { gap: spacing.md },
  beside: { flexDirection: 'row', gap: spacing.md },
  half: { flex: 1 },
  row: { flexDirection: 'row', gap: spacing.sm },
  place: { flex: 1 },
  notLoaded: { flex: 1, justifyContent: 'center', padding: spacing.lg },
} as const;
