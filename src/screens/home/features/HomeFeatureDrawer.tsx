/*
 * Shows the feature centre as a panel that drops from the top of the screen. The outer component
 * owns the animation and the lifetime of the content; the inner one owns the query, the chosen
 * section and the editing mode. Pins and recent use come in through the hub as ids, are looked up
 * among the features given, and are drawn as tiles or chips. Presses go back through the
 * callbacks, so nothing is stored here. A search takes precedence over the section, and closing
 * from inside runs the leaving animation before the parent hears of it.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { Animated, ScrollView, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  Card,
  Chip,
  ChipRow,
  createThemedStyles,
  EmptyState,
  font,
  Icon,
  ModalLayer,
  RoundButton,
  radius,
  SearchField,
  shadow,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { useBusyAction, useStableCallback } from '@/core/react';
import { type HomeFeatureHubState, MAX_PINNED_HOME_FEATURES } from '@/features/hub';
import {
  FEATURE_CATEGORY_LABELS,
  type FeatureCategory,
  type FeatureRegistryEntry,
  literalSearchFeatures,
} from '@/features/registry';
import { useNativeDriver } from '@/native/animation';
import { FeatureTile } from './FeatureTile';

export type HomeFeatureDrawerProps = {
  visible: boolean;
  /**
   * Holds ids, not features; an id without an entry in the features below is left out of what is
   * shown.
   */
  hub: HomeFeatureHubState;
  features: readonly FeatureRegistryEntry[];
  onClose(): void;
  onOpenFeature(feature: FeatureRegistryEntry): void;
  /**
   * Gets each tile press while editing. What happens once the limit is reached is for the receiver
   * to decide, as the drawer only displays that limit.
   */
  onTogglePinned(id: string): void;
  onRefresh(): Promise<unknown>;
};

/**
 * The three fixed views share one type with the category keys, so a single state value drives the
 * chips, the heading and the lists.
 */
type Section = 'start' | 'all' | 'pinned' | FeatureCategory;
const WIDEST = 760;
const TALLEST = 820;
const LEAVE_MS = 190;
/**
 * Fourteen days in milliseconds, 1,209,600,000.
 */
const NEW_MS = 14 * 86_400_000;

/**
 * The date counts from midnight at UTC+8 whatever zone the device is in. A feature is still new at
 * exactly 14 days and no longer a millisecond later; one without a date is never new, and neither
 * is one whose date cannot be parsed, since a comparison with NaN is false.
 */
const isRecentlyIntroduced = ({ introducedAt }: FeatureRegistryEntry, now: number) =>
  introducedAt !== undefined && now - Date.parse(`${introducedAt}T00:00:00+08:00`) <= NEW_MS;

/**
 * The ids have to equal those of the registry entries. One that is not among the features is
 * skipped, and a step left with none is not shown.
 */
const FIRST_STEPS = [
  { title: '学习', text: '练习、看解析，再回访错题', ids: ['learning-home', 'wrong-book', 'wrong-review'] },
  { title: '记账', text: '记录收支，再查看预算与统计', ids: ['bookkeeping'] },
  {
    title: '珀珀陪伴',
    text: '聊聊今天，留下足迹，回看来信',
    ids: ['chat', 'footprints', 'footprint-ocean-mailbox'],
  },
];

/** Everything that the app can do: by section, by search, and what the account keeps at hand. */
export function HomeFeatureDrawer({ visible, onClose, ...props }: HomeFeatureDrawerProps) {
  useAppTheme();
  const { width, height } = useWindowDimensions();
  // A window 800 high gives a panel of 736; one 1000 high would give 920 and is held at 820.
  const panelHeight = Math.min(TALLEST, 0.92 * height);
  const place = useRef(new Animated.Value(0)).current;
  // Serves as the key of the content. It grows with each render while hidden and stands still
  // while visible, so every opening mounts the content afresh, with an empty query, the start
  // section and editing off, yet nothing is reset during use.
  const count = useRef(0);
  if (!visible) count.current++;

  // Puts the panel just above the top edge and lets it spring down to 0. The height is a
  // dependency, so a change of window height that alters it while open plays the entrance again
  // from the new offset.
  useEffect(() => {
    if (!visible) return;
    place.setValue(-panelHeight);
    Animated.spring(place, { toValue: 0, damping: 22, stiffness: 210, mass: 0.85, useNativeDriver }).start();
  }, [visible, panelHeight, place]);
  // The parent is told only when the timing animation ends. The layer has no animation of its own,
  // so hiding it at once would cut the slide short. The back request and the close button both
  // come through here.
  const leave = useStableCallback(() => {
    Animated.timing(place, { toValue: -panelHeight, duration: LEAVE_MS, useNativeDriver }).start(onClose);
  });

  return (
    <ModalLayer
      visible={visible}
      onRequestClose={leave}
      animation="none"
      label="功能中心"
      backdropLabel="关闭功能中心"
      style={styles.place}
    >
      <Animated.View
        style={[
          styles.panel,
          { width: Math.min(width, WIDEST), height: panelHeight, transform: [{ translateY: place }] },
        ]}
      >
        <FeatureCentre key={count.current} {...props} onClose={leave} />
      </Animated.View>
    </ModalLayer>
  );
}

/**
 * The column count comes from the room for tiles of about 140, scaled up with the font. With an
 * inner width of 358 and normal text, 358 / 140 gives 2 columns; at a font scale of 1.3 a tile
 * needs 182 and 1 column is left. The count stays between 1 and 4, and text smaller than normal
 * does not add columns.
 */
function useGrid() {
  const { width, fontScale } = useWindowDimensions();
  const inner = Math.min(width, WIDEST) - 2 * spacing.lg;
  const columns = Math.min(4, Math.max(1, Math.floor(inner / (140 * Math.max(1, fontScale)))));
  // Takes the gaps off before dividing and rounds down, so a full row never exceeds the inner
  // width and wraps too early. It relies on the body's side padding and the grid's gap being the
  // same spacing values as here.
  return { columns, tile: Math.floor((inner - spacing.sm * (columns - 1)) / columns) };
}

function FeatureCentre({
  hub,
  features,
  onClose,
  onOpenFeature,
  onTogglePinned,
  onRefresh,
}: Omit<HomeFeatureDrawerProps, 'visible'>) {
  const { colors } = useAppTheme();
  const { busy, run } = useBusyAction();
  const { top } = useSafeAreaInsets();
  const { columns, tile } = useGrid();
  const [query, setQuery] = useState('');
  const [section, setSection] = useState<Section>('start');
  const [editing, setEditing] = useState(false);
  const list = useRef<ScrollView>(null);
  // Spaces alone do not count as a search, so the section stays in view.
  const searching = query.trim() !== '';
  const found = useMemo(() => (searching ? literalSearchFeatures(query, features) : []), [searching, query, features]);
  // Keeps the order of the ids, not that of the features, and drops unknown ids, because flatMap
  // flattens the empty array away.
  const offered = (ids: readonly string[]) => ids.flatMap((id) => features.find((feature) => feature.id === id) ?? []);
  const pinned = offered(hub.pinnedIds);
  // Unknown ids go before the cut, so a feature that is gone does not use up one of the 3 or 4
  // places.
  const recent = offered(hub.recent.map(({ id }) => id)).slice(0, columns > 2 ? 4 : 3);
  // Sections follow the key order of the label table. A feature hidden from browsing is missing
  // here and from the counts, but it is still passed to the search and can be looked up by id for
  // pins and recent use. Empty categories get neither chip nor heading.
  const categories = (Object.keys(FEATURE_CATEGORY_LABELS) as FeatureCategory[])
    .map((key) => ({
      key,
      label: FEATURE_CATEGORY_LABELS[key],
      features: features.filter(({ category, browseHidden }) => category === key && !browseHidden),
    }))
    .filter(({ features: those }) => those.length > 0);
  // The label goes on the chip, the longer title above the list.
  const sections = [
    { key: 'start' as Section, label: '推荐', title: '常用入口' },
    { key: 'all' as Section, label: '全部', title: '全部功能' },
    { key: 'pinned' as Section, label: '常用', title: '我的常用' },
    ...categories.map(({ key, label }) => ({ key: key as Section, label, title: label })),
  ];

  const toTop = () => list.current?.scrollTo({ y: 0, animated: false });
  // Clearing the query matters: while it has text, the results would hide the section just chosen.
  function choose(next: Section) {
    setSection(next);
    setQuery('');
    toTop();
  }
  // Editing starts in the full list and leaves a typed query alone, so its results can be pinned
  // right away. Finishing goes through choose, which clears the query and shows the resulting
  // pins.
  function toggleEditing() {
    if (editing) choose('pinned');
    else {
      setSection('all');
      toTop();
    }
    setEditing(!editing);
  }
  // Every list of tiles is drawn by this one function, so the editing mode changes what a press
  // does in search results, pins and categories alike.
  const grid = (those: readonly FeatureRegistryEntry[]) => (
    <View style={styles.grid}>
      {those.map((feature) => (
        <FeatureTile
          key={feature.id}
          feature={feature}
          width={tile}
          pinned={hub.pinnedIds.includes(feature.id)}
          managing={editing}
          isNew={isRecentlyIntroduced(feature, Date.now())}
          onPress={editing ? ({ id }) => onTogglePinned(id) : onOpenFeature}
        />
      ))}
    </View>
  );
  // Empty for the start and pinned sections, every category for the full list, and a single one
  // when its own chip is chosen.
  const shownCategories = categories.filter(({ key }) => section === 'all' || section === key);

  return (
    <>
      <View style={[styles.head, { paddingTop: Math.max(top, spacing.lg) }]}>
        <View style={styles.titles}>
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={styles.title}>
              功能中心
            </Text>
            <Text style={styles.text}>按类别浏览，或搜索直达</Text>
          </View>
          <RoundButton icon="refresh" label="刷新功能中心数据" busy={busy} onPress={() => void run(onRefresh)} />
          <RoundButton icon="close" label="关闭" onPress={onClose} />
        </View>
        <SearchField
          value={query}
          onChangeText={setQuery}
          placeholder="搜索澄屿功能和工具"
          accessibilityLabel="搜索功能"
        />
        <ChipRow
          flow
          label="功能分类"
          choices={sections.map(({ key, label }) => ({ value: key, label }))}
          chosen={searching ? 'all' : section}
          onChoose={choose}
        />
      </View>
      <ScrollView
        ref={list}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.body}
      >
        {!searching && section === 'start' && !editing ? (
          <>
            <Text accessibilityRole="header" style={styles.heading}>
              先做一件事
            </Text>
            {FIRST_STEPS.map((step) => ({ ...step, features: offered(step.ids) }))
              .filter((step) => step.features.length > 0)
              .map((step) => (
                <View key={step.title} style={styles.block}>
                  <Text style={styles.text}>
                    <Text accessibilityRole="header" style={styles.group}>
                      {step.title}
                    </Text>
                    {` · ${step.text}`}
                  </Text>
                  {grid(step.features)}
                </View>
              ))}
          </>
        ) : null}
        <View style={styles.titles}>
          <Text accessibilityRole="header" style={[styles.heading, styles.fill]}>
            {searching ? '搜索全部功能' : sections.find(({ key }) => key === section)?.title}
          </Text>
          <TextLink label={editing ? '完成' : '编辑常用'} onPress={toggleEditing} />
        </View>
        {editing ? (
          <Text style={styles.text}>
            {`点功能卡片添加或移除常用，也可以先切换类别或搜索。已选 ${pinned.length}/${MAX_PINNED_HOME_FEATURES}，保存在本机。`}
          </Text>
        ) : null}
        {searching ? (
          found.length > 0 ? (
            <>
              <Text accessibilityLiveRegion="polite" style={styles.text}>{`搜索结果 · ${found.length} 个`}</Text>
              {grid(found)}
            </>
          ) : (
            <EmptyState icon="search-outline" title="没有找到这个功能" hint="可以试试“笔记”“计划”“刷题”或“天气”。" />
          )
        ) : (
          <>
            {(section === 'start' || section === 'all') && !editing && recent.length > 0 ? (
              <View style={styles.block}>
                <Text style={styles.text}>最近使用</Text>
                <View style={styles.grid}>
                  {recent.map((feature) => (
                    <Chip
                      key={feature.id}
                      label={feature.name}
                      accessibilityLabel={`最近使用：${feature.name}`}
                      onPress={() => onOpenFeature(feature)}
                    />
                  ))}
                </View>
              </View>
            ) : null}
            {section === 'start' ? grid(pinned) : null}
            {section === 'pinned' ? (
              pinned.length > 0 ? (
                <>
                  {editing ? null : (
                    <Text style={styles.text}>
                      {`${pinned.length}/${MAX_PINNED_HOME_FEATURES} · 常用功能只保存在本机`}
                    </Text>
                  )}
                  {grid(pinned)}
                </>
              ) : (
                <EmptyState
                  icon="bookmark-outline"
                  title="还没有固定常用功能"
                  hint={`点“编辑常用”，从类别或搜索中选择最多 ${MAX_PINNED_HOME_FEATURES} 个。`}
                />
              )
            ) : null}
            {shownCategories.map((category) => (
              <View key={category.key} style={styles.block}>
                <Text accessibilityRole="header" style={styles.group}>
                  {`${category.label} · ${category.features.length} 个`}
                </Text>
                {grid(category.features)}
              </View>
            ))}
            <Card tone="flat" style={styles.titles}>
              <Icon name="compass-outline" size={20} color={colors.brand} />
              <Text style={[styles.text, styles.fill]}>
                搜索会查找全部类别。点「编辑常用」后，可把常用的功能留在本机。
              </Text>
            </Card>
          </>
        )}
      </ScrollView>
    </>
  );
}

/**
 * The layer aligns the panel to the top edge, which is why moving it up by its own height takes it
 * fully out of sight.
 */
const styles = createThemedStyles((colors) => ({
  place: { justifyContent: 'flex-start', alignItems: 'center' },
  panel: {
    borderBottomLeftRadius: radius.xl,
    borderBottomRightRadius: radius.xl,
    overflow: 'hidden',
    backgroundColor: colors.bgSolid,
    ...shadow.float,
  },
  head: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingBottom: spacing.md },
  titles: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  fill: { flex: 1 },
  title: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  group: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  body: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingBottom: spacing.xxl },
  block: { gap: spacing.sm },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
}));
