/*
 * Lists a pet's outfits as a two-column grid and opens the tapped one in a preview. The outfits
 * pass through a category filter and then a sort; the header's count uses the result at once, the
 * cards a deferred copy of it. A tap stores an outfit id, which is looked up in the full list for
 * the preview, and the equip, share and navigation callbacks go straight there. Row positions are
 * calculated, not measured, so card height, row gap and styles have to agree.
 */
import { type ReactElement, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { FlatList, type LayoutChangeEvent, Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import {
  Chip,
  createThemedStyles,
  font,
  Icon,
  PickerModal,
  radius,
  SettingsDisclosure,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { PetCatalogSkin } from '@/contracts/pet';
import { isWardrobeSkinOwned, wardrobeSkinState } from '@/pet/wardrobe';
import { timed, WARDROBE_TIMINGS, type WardrobeDiagnostics } from '@/pet/wardrobeDiagnostics';
import {
  hasCompleteSkinRarity,
  inWardrobeCategory,
  sortSkinsByOwnershipAndRarity,
  sortSkinsByRarity,
  type WardrobeCategoryKey,
  type WardrobeSortMode,
  wardrobeCategories,
} from '@/pet/wardrobeOrder';
import { SkinCard } from './SkinCard';
import { SkinPreviewModal } from './SkinPreviewModal';
import { makeSkinRowLayout, SKIN_ROW_GAP, skinCardHeight } from './skinGrid';

/** Wide enough to keep the whole wardrobe once it is drawn: with less, a slow phone scrolls through empty rows. */
const WINDOW_SCREENS = 11;
const NONE: readonly string[] = [];
const NO_DATES: Readonly<Record<string, string>> = {};

/** Which outfits are listed, and in which order. A page that shows the list in turn with others holds it. */
export function useWardrobeArrangement(initialCategory: WardrobeCategoryKey = 'all') {
  const [category, setCategory] = useState(initialCategory);
  // A new initial category replaces what the user has picked, for instance when it turns from
  // 'all' to 'education'. The same value again changes nothing, so the pick survives ordinary
  // renders.
  useEffect(() => setCategory(initialCategory), [initialCategory]);
  // Null means that no order has been picked yet; the list then uses its own first order.
  const [sortMode, setSortMode] = useState<WardrobeSortMode | null>(null);
  return { category, setCategory, sortMode, setSortMode };
}

type SkinWardrobeListProps = {
  /** One entry per outfit, in the catalog's order. */
  skins: readonly PetCatalogSkin[];
  ownedSkinIds: readonly string[];
  trialSkinIds?: readonly string[];
  equippedSkinId: string;
  /** Nothing may change now. */
  busy?: boolean;
  shareBusySkinId?: string | null;
  unlockDates?: Readonly<Record<string, string>>;
  onEquip(skinId: string): void;
  /** Without it no outfit can be shared. */
  onShare?(skin: PetCatalogSkin): void;
  onOpenAchievements(): void;
  onOpenStudy(): void;
  headerNotice?: ReactElement | null;
  initialCategory?: WardrobeCategoryKey;
  initialPreviewSkinId?: string;
  contentContainerStyle?: StyleProp<ViewStyle>;
  diagnostics?: WardrobeDiagnostics | null;
  arrangement?: ReturnType<typeof useWardrobeArrangement>;
};

/** All outfits of the pet. Every one can be looked at in its states; worn are those that are owned or open to try on. */
export function SkinWardrobeList({
  skins,
  ownedSkinIds,
  trialSkinIds = NONE,
  equippedSkinId,
  busy = false,
  shareBusySkinId = null,
  unlockDates = NO_DATES,
  headerNotice,
  initialCategory,
  initialPreviewSkinId,
  contentContainerStyle,
  diagnostics,
  arrangement,
  ...actions
}: SkinWardrobeListProps) {
  const started = diagnostics?.now();
  useAppTheme();
  const { fontScale } = useResponsiveLayout();
  const [headerHeight, setHeaderHeight] = useState(0);
  // Decided once on mount, from the skins given then: by rarity if that data is complete,
  // otherwise owned first. A later change of `skins` doesn't switch this default under the user.
  const [firstSortMode] = useState<WardrobeSortMode>(() => (hasCompleteSkinRarity(skins) ? 'rarity' : 'owned'));
  // Called even when `arrangement` is given, since hooks must run in the same order on each
  // render; its state is then ignored.
  const ownArrangement = useWardrobeArrangement(initialCategory);
  const { category: chosenCategory, setCategory, setSortMode, ...chosen } = arrangement ?? ownArrangement;
  const sortMode = chosen.sortMode ?? firstSortMode;
  const [previewId, setPreviewId] = useState<string | null>(null);
  // This only opens. A closed preview stays closed while the id is the same, and an id that
  // becomes undefined leaves an open preview alone.
  useEffect(() => {
    if (initialPreviewSkinId) setPreviewId(initialPreviewSkinId);
  }, [initialPreviewSkinId]);

  const categories = useMemo(() => wardrobeCategories(skins), [skins]);
  // A chosen category that these skins don't have falls back to the first one.
  // `wardrobeCategories` must return at least one entry, because `category.key` is read right
  // below.
  const category = categories.find(({ key }) => key === chosenCategory) ?? categories[0];
  // Filters first, so only the chosen category is sorted; 'default' keeps the filter's order. The
  // timing sits inside the memo and is taken for real recalculations, not for renders that reuse
  // the result.
  const visible = useMemo(
    () =>
      timed(diagnostics, WARDROBE_TIMINGS.sort, () => {
        const chosen = inWardrobeCategory(skins, category.key);
        if (sortMode === 'rarity') return sortSkinsByRarity(chosen);
        const isOwned = (skin: PetCatalogSkin) => isWardrobeSkinOwned(skin, ownedSkinIds);
        return sortMode === 'owned' ? sortSkinsByOwnershipAndRarity(chosen, isOwned, equippedSkinId) : chosen;
      }),
    [skins, category.key, sortMode, ownedSkinIds, equippedSkinId, diagnostics],
  );

  // Another order draws every card anew; the chip that asks for it answers first.
  const listed = useDeferredValue(visible);

  const pet = { ownedSkinIds, trialSkinIds, equippedSkinId };
  // Searched in `skins`, not in `visible`, so switching category doesn't empty an open preview.
  // Keeping just the id gives the preview the current record after `skins` changes.
  const preview = skins.find(({ id }) => id === previewId);
  const cardHeight = skinCardHeight(fontScale);
  // At font scale 1 a card is 138 + 100 = 238 high and the stride 238 + 12 = 250. With a header of
  // 200, the row at index 3 starts at 200 + 3 × 250 = 950. With two columns, FlatList's layout
  // index counts rows, not outfits.
  const rowStride = cardHeight + SKIN_ROW_GAP;
  const rowLayout = makeSkinRowLayout(rowStride, headerHeight);
  const measureHeader = ({ nativeEvent }: LayoutChangeEvent) => {
    const { height } = nativeEvent.layout;
    // Differences under half a point are dropped: 200 to 200.3 keeps 200, 200 to 200.6 is taken.
    // Returning the old value keeps tiny layout changes from moving all row offsets.
    setHeaderHeight((before) => (height >= 0 && Math.abs(height - before) >= 0.5 ? height : before));
  };

  const list = (
    <>
      <FlatList
        data={listed}
        numColumns={2}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <SkinCard
            skin={item}
            {...wardrobeSkinState(item, pet)}
            selected={item.id === previewId}
            height={cardHeight}
            onPress={setPreviewId}
            diagnostics={diagnostics}
          />
        )}
        getItemLayout={(_, index) => rowLayout(index)}
        initialNumToRender={2}
        maxToRenderPerBatch={1}
        windowSize={WINDOW_SCREENS}
        removeClippedSubviews
        showsVerticalScrollIndicator={false}
        onLayout={({ nativeEvent: { layout } }) =>
          diagnostics?.viewport(layout.width, layout.height, rowStride, WINDOW_SCREENS)
        }
        columnWrapperStyle={styles.row}
        contentContainerStyle={contentContainerStyle}
        ListHeaderComponent={
          <View onLayout={measureHeader} style={styles.header}>
            {headerNotice}
            <SettingsDisclosure title="装扮说明" summary="所有装扮均可预览，解锁后可穿戴。">
              <Text style={styles.policy}>
                普通装扮通过学习与成长解锁；累计解锁装扮永久保留。不出售、不抽奖，也不消耗金币。
              </Text>
            </SettingsDisclosure>
            <SourceButton
              categories={categories}
              selected={category.key}
              visibleCount={visible.length}
              onSelect={setCategory}
            />
            <SortRow mode={sortMode} withRarity={hasCompleteSkinRarity(skins)} onSelect={setSortMode} />
          </View>
        }
        ListFooterComponent={
          <Text style={styles.footer}>升学历、成就达成后，返回衣柜会自动刷新。已达到的各级学历套装会永久补齐。</Text>
        }
      />
      <SkinPreviewModal
        previewSkin={preview}
        previewPermanentOwned={preview !== undefined && isWardrobeSkinOwned(preview, ownedSkinIds)}
        equippedSkinId={equippedSkinId}
        busy={busy}
        shareBusySkinId={shareBusySkinId}
        unlockDates={unlockDates}
        onClose={() => setPreviewId(null)}
        {...actions}
      />
    </>
  );
  // Covers the hooks, a sort if one ran, and the building of the elements. The cards render after
  // this function returns and are not included.
  if (diagnostics && started !== undefined) diagnostics.record(WARDROBE_TIMINGS.list, diagnostics.now() - started);
  return list;
}

type SourceButtonProps = {
  categories: ReturnType<typeof wardrobeCategories>;
  selected: WardrobeCategoryKey;
  visibleCount: number;
  onSelect(key: WardrobeCategoryKey): void;
};

/**
 * Shows the current category with its number of outfits and opens a picker for another. The
 * picker's option keys are the category keys themselves, which makes the cast in `onSelect` hold.
 */
function SourceButton({ categories, selected, visibleCount, onSelect }: SourceButtonProps) {
  const { colors } = useAppTheme();
  const [open, setOpen] = useState(false);
  const label = categories.find(({ key }) => key === selected)?.label ?? '全部';
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="选择装扮来源"
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.source, pressed && styles.pressed]}
      >
        <Text style={styles.sourceText}>{`来源：${label} · ${visibleCount} 套`}</Text>
        <Icon name="chevron-down" size={18} color={colors.muted} />
      </Pressable>
      <PickerModal
        visible={open}
        title="装扮来源"
        variant="list"
        options={categories.map(({ key, label: name, count }) => ({ key, label: `${name} · ${count} 套` }))}
        selected={selected}
        onSelect={(key) => onSelect(key as WardrobeCategoryKey)}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

type SortRowProps = { mode: WardrobeSortMode; withRarity: boolean; onSelect(mode: WardrobeSortMode): void };

/**
 * `mode` is the order in effect, including the list's default, so a chip can be marked before the
 * user has pressed one. The rarity chip is left out when rarity data is incomplete.
 */
function SortRow({ mode, withRarity, onSelect }: SortRowProps) {
  useAppTheme();
  const chip = (key: WardrobeSortMode, label: string, spoken?: string) => (
    <Chip label={label} accessibilityLabel={spoken} selected={mode === key} onPress={() => onSelect(key)} />
  );
  return (
    <View role="group" accessibilityLabel="衣柜排序" style={styles.sort}>
      {chip('owned', '已解锁优先')}
      {withRarity ? chip('rarity', '稀有度', '按稀有度从高到低排序') : null}
      {chip('default', '默认顺序')}
    </View>
  );
}

/**
 * `row.marginBottom` is the same constant that goes into the row stride; a difference of 2 would
 * put the row at index 10 off by 20. The header's bottom space is padding, which its measured
 * height includes; a margin would be missing from the offsets.
 */
const styles = createThemedStyles((colors) => ({
  header: { gap: spacing.sm, paddingBottom: spacing.md },
  policy: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  source: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 48,
    paddingHorizontal: 16,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  sourceText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  pressed: { opacity: 0.7 },
  sort: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  row: { justifyContent: 'space-between', marginBottom: SKIN_ROW_GAP },
  footer: { paddingTop: spacing.sm, fontSize: font.tiny, lineHeight: 18, textAlign: 'center', color: colors.muted },
}));
