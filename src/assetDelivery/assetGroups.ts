/**
 * Holds the table of the app's art, group by group, with its size and the way it reaches the
 * device, and answers questions about it. Two builders, one for each tier, fill in the defaults,
 * and an entry overrides some of them with its particulars. The lookup by id, the choice by route
 * and the sums read this table without changing it. The counts and sizes are written in by hand;
 * nothing here measures a file. Tier and movedOut are separate facts: a group can be on demand and
 * not yet moved out.
 */
export type AssetGroup = {
  /** Also the first part of the asset keys of its files. */
  readonly groupId: string;
  /** Where the art lies in the app's asset tree, with remarks on what is in use. Nothing decides on it. */
  readonly dir: string;
  readonly displayName: string;
  readonly files: number;
  /**
   * The sum over the files of the group, not the size of one.
   */
  readonly bytes: number;
  /** How soon a user meets the art. */
  readonly reachability: 'first_paint' | 'root_tab' | 'second_level' | 'deep' | 'rare';
  /** Part of the install package, or downloaded when it is needed. */
  readonly tier: 'bundled' | 'on_demand';
  /** The art has already left the install package. */
  readonly movedOut: boolean;
  /** What stands in the art's place until it arrives. */
  readonly placeholder: 'stand_in' | 'skeleton' | 'tint' | 'none';
  /** Width over height. */
  readonly aspectRatio: number;
  /** Fill and edge of the empty place when the theme gives none. */
  readonly tint: readonly [fill: string, edge: string];
  /** The route whose opening fetches the group ahead of need. */
  readonly prefetchOnRoute: string | null;
  /**
   * Follows the tier: true on demand, false for bundled art. An entry cannot set it otherwise.
   */
  readonly evictable: boolean;
};

/**
 * What an entry may override. The tier and evictable are missing on purpose of the type: an entry
 * that sets them does not compile, so they cannot contradict the builder.
 */
type Particulars = Partial<Pick<AssetGroup, 'dir' | 'movedOut' | 'placeholder' | 'aspectRatio' | 'prefetchOnRoute'>>;

/**
 * Takes the tier first and returns the builder for it, so the entries of the table need not repeat
 * it. The pair in brackets is the number of files, then their bytes.
 */
const groupsOf =
  (tier: AssetGroup['tier']) =>
  (
    groupId: string,
    displayName: string,
    [files, bytes]: readonly [files: number, bytes: number],
    reachability: AssetGroup['reachability'],
    tint: AssetGroup['tint'],
    particulars: Particulars = {},
  ): AssetGroup => {
    const onDemand = tier === 'on_demand';
    // The particulars are spread last and so win over the defaults: footprint-recap-inner sets
    // movedOut to false and its placeholder to a tint but stays on demand. Without a dir the group
    // id serves, as for receipt-scenes. The freeze holds for the group itself; the pair in tint is
    // guarded by its readonly type alone.
    return Object.freeze({
      groupId,
      dir: groupId,
      displayName,
      files,
      bytes,
      reachability,
      tier,
      movedOut: onDemand,
      placeholder: onDemand ? 'stand_in' : 'none',
      aspectRatio: 1,
      tint,
      prefetchOnRoute: null,
      evictable: onDemand,
      ...particulars,
    });
  };

const onDemand = groupsOf('on_demand');
/**
 * Its groups start as not moved out, not evictable and without a placeholder, since their art
 * comes with the install package.
 */
const bundled = groupsOf('bundled');

/**
 * Fill first, then edge, as in tint. The const assertion keeps each of these a pair; as a plain
 * array of strings it would not fit the type.
 */
const GREY = ['#f2f4f8', '#e6ebf2'] as const;
const MIST = ['#eef6ff', '#e4f0e8'] as const;
const MEADOW = ['#e5edff', '#dff5ea'] as const;
const VIOLET = ['#eee8ff', '#dff5ea'] as const;
const GOLD = ['#fff6e0', '#ffeccc'] as const;
const SHORE = ['#dff1f6', '#e8f4ee'] as const;

/** Every group of art that the app draws. */
export const ASSET_GROUPS: readonly AssetGroup[] = Object.freeze([
  onDemand('companion-profile-covers', '小伙伴主页背景', [28, 4838028], 'second_level', MEADOW, { aspectRatio: 1.8 }),
  bundled('companion-profile-cover-previews', '小伙伴背景预览', [28, 58434], 'second_level', MEADOW, {
    aspectRatio: 1.8,
  }),
  onDemand('character-skins-alternate', '珀珀皮肤立绘（非默认）', [300, 9211610], 'root_tab', MIST, {
    dir: 'characters/zoun-default/skins/*, the outfits other than the default sprout',
    prefetchOnRoute: '珀珀衣柜',
  }),
  onDemand('personality-tarot', '性格探索·塔罗牌面', [22, 4653568], 'deep', ['#e7e1fa', '#dbeff2'], {
    dir: 'personality/tarot（22 张牌面，不含牌背）',
    aspectRatio: 0.72,
    prefetchOnRoute: '人格探索',
  }),
  bundled('app-icons', '应用图标与启动图', [6, 1083589], 'first_paint', GREY, {
    dir: 'icon.png / android-icon-*.png / splash-icon.png / favicon.png',
  }),
  onDemand('personality-mbti', '性格探索·MBTI 结果图', [16, 2325272], 'deep', VIOLET, {
    dir: 'personality/mbti',
    prefetchOnRoute: '人格探索',
  }),
  onDemand('release-portraits', '版本更新弹窗立绘', [26, 3438600], 'rare', MIST, {
    dir: 'ui/release-mipo（默认 sprout 之外的 26 张）',
  }),
  onDemand('personality-zodiac', '性格探索·星座结果图', [12, 1723704], 'deep', ['#e5edff', '#f6e8ff'], {
    dir: 'personality/zodiac',
    prefetchOnRoute: '人格探索',
  }),
  onDemand('footprint-stickers', '足迹贴纸·珀珀心情第一辑', [20, 789736], 'second_level', ['#fdf1e7', '#f7e9f2'], {
    dir: 'footprint-stickers/mipo-moods-vol1',
    placeholder: 'skeleton',
    prefetchOnRoute: '足迹',
  }),
  onDemand('footprint-skin-backgrounds', '足迹·珀珀装扮专属场景', [35, 3917042], 'root_tab', ['#d8ede4', '#b8d7d3'], {
    placeholder: 'tint',
    aspectRatio: 2,
  }),
  onDemand('receipt-scenes', '生活小票·日常场景贴纸', [18, 286418], 'second_level', ['#f6f0e4', '#e7efe6'], {
    placeholder: 'skeleton',
  }),
  onDemand('companion-backgrounds', '珀珀背景（限定）', [5, 690766], 'second_level', ['#e8eef8', '#dfeaf2'], {
    dir: 'themes/limited（5 张已接线，laurel-library-v1 是死素材）',
    placeholder: 'tint',
    aspectRatio: 0.75,
    prefetchOnRoute: '宠物',
  }),
  onDemand('achievement-medals', '成就专属图', [121, 8215800], 'second_level', GOLD, {
    dir: 'ui/achievement-medals（18 枚传说章 + 103 张普通至史诗专属图；5 张稀有度底图另见 achievement-medal-frames）',
  }),
  bundled('achievement-medal-frames', '成就稀有度底图', [5, 1257788], 'first_paint', GOLD, {
    dir: 'ui/achievement-medals/{common,uncommon,rare,epic,legendary}-v2.webp',
  }),
  bundled('character-skin-default', '珀珀默认皮肤立绘', [10, 428888], 'first_paint', MIST, {
    dir: 'characters/zoun-default/skins/sprout',
  }),
  onDemand('footprint-recap-portals', '足迹时光回看·海岸与海层', [4, 320892], 'second_level', SHORE, {
    aspectRatio: 1.6,
    prefetchOnRoute: '足迹',
  }),
  bundled('personality-tarot-back', '性格探索·牌背', [1, 312618], 'deep', ['#e7e1fa', '#dbeff2'], {
    dir: 'personality/tarot/card-back.webp',
    aspectRatio: 0.72,
  }),
  onDemand('footprint-recap-inner', '足迹时光回看·信件与宝藏', [10, 280792], 'deep', SHORE, {
    dir: 'footprint-recap/{letters(4), treasures(6)}',
    movedOut: false,
    placeholder: 'tint',
    aspectRatio: 1.2,
    prefetchOnRoute: '足迹时光回看',
  }),
  bundled('personality-covers', '性格探索入口封面', [3, 247906], 'second_level', VIOLET, { dir: 'personality/covers' }),
  bundled('wardrobe-previews', '衣柜缩略图', [31, 524158], 'second_level', MIST, {
    dir: 'characters/zoun-default/wardrobe-previews',
  }),
  bundled('achievement-frames', '成就展示框', [1, 163422], 'first_paint', GOLD, {
    dir: 'ui/achievement-frames/homecoming-witness-showcase.webp',
  }),
  bundled('job-icons', '打工岗位图标', [9, 139372], 'second_level', GREY, {
    dir: 'job-icons（9 张已接线，5 张 v1/v2 重复未接线）',
  }),
  onDemand('learning-achievements', '学习成就图', [4, 93236], 'deep', GOLD, {
    dir: 'ui/learning-achievements',
    movedOut: false,
    placeholder: 'tint',
  }),
  bundled('home-icons', '首页与小屋动作图标', [8, 85166], 'root_tab', GREY, {
    dir: 'ui/home-icons（8 张已接线，10 张旧版未接线）',
  }),
  onDemand('identity-badge', '澜汐守护者徽章', [1, 65804], 'rare', ['#e2f0f7', '#eaf6ef'], {
    dir: 'identity/wyde-guardian-badge.webp',
    movedOut: false,
    placeholder: 'tint',
  }),
  bundled('toy-icons', '玩具图标', [6, 65086], 'second_level', GREY, { dir: 'ui/toy-icons' }),
  bundled('release-portrait-default', '珀珀标准像', [1, 54398], 'rare', MIST, { dir: 'ui/release-mipo/sprout.webp' }),
  bundled('maintenance', '服务不可用兜底图', [1, 46406], 'first_paint', GREY, {
    dir: 'ui/maintenance/mipo-maintenance-v1.webp',
  }),
  bundled('mipo-house-icon', '珀珀小屋入口图标', [1, 16854], 'root_tab', GREY, { dir: 'ui/mipo-house-icon.webp' }),
]);

/**
 * Built once when the module loads. Ids must be unique: of two equal ones only the later could be
 * found here, while both would still count in the sums.
 */
const groupsById = new Map(ASSET_GROUPS.map((group) => [group.groupId, group]));

/**
 * An unknown id gives null, not undefined, so callers can test for one value.
 */
export const findAssetGroup = (groupId: string): AssetGroup | null => groupsById.get(groupId) ?? null;

/**
 * Gives a new array in the order of the table, with groups that have not moved out yet among them.
 */
export const onDemandAssetGroups = () => ASSET_GROUPS.filter(({ tier }) => tier === 'on_demand');

/**
 * The route is the Chinese name used in the table, compared as a whole after trimming. "人格探索"
 * gives the tarot, MBTI and zodiac groups; "足迹" gives the stickers and the recap portals but not
 * the inner recap art, whose route is "足迹时光回看".
 */
export function assetGroupsPrefetchedOnRoute(route: string): AssetGroup[] {
  const name = route.trim();
  // A blank route gives an empty list. Groups without a route hold null, which equals no name.
  return onDemandAssetGroups().filter(({ prefetchOnRoute }) => name !== '' && prefetchOnRoute === name);
}

/**
 * Adds up the list it is given, or the whole table without one; an empty list gives zeros.
 */
export function summarizeAssetInventory(groups: readonly AssetGroup[] = ASSET_GROUPS) {
  // Without a condition each group counts.
  const total = (part: 'bytes' | 'files', belongs: (group: AssetGroup) => boolean = () => true) =>
    groups.filter(belongs).reduce((sum, group) => sum + group[part], 0);
  // Asks for the tier and not for movedOut, so art that is due to leave the package but still lies
  // in it counts as on demand.
  const isOnDemand = (group: AssetGroup) => group.tier !== 'bundled';
  const hasMovedOut = (group: AssetGroup) => group.movedOut;
  const onDemandBytes = total('bytes', isOnDemand);
  const movedOutBytes = total('bytes', hasMovedOut);
  // In the table three on-demand groups have not moved out: 280,792 + 93,236 + 65,804 bytes, so
  // pendingMoveBytes is 439,832. The subtraction holds only while no bundled group is marked as
  // moved out, since such a group would lower the result. installerSavingBytes takes the whole
  // on-demand sum, these three included.
  return Object.freeze({
    totalBytes: total('bytes'),
    bundledBytes: total('bytes') - onDemandBytes,
    onDemandBytes,
    onDemandFiles: total('files', isOnDemand),
    movedOutBytes,
    movedOutFiles: total('files', hasMovedOut),
    pendingMoveBytes: onDemandBytes - movedOutBytes,
    installerSavingBytes: onDemandBytes,
  });
}
