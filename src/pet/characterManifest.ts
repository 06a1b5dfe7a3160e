/*
 * Holds the catalogue of outfits and answers which picture a pet should show. The manifest is put
 * together once, when the module loads, by helpers that give each outfit an entry for every known
 * state. At run time deriveAnimationKey turns the pet's condition into a state, and resolveSkin,
 * resolveAnimation and resolveRenderer narrow a manifest down to an outfit, its entry and the way
 * to draw it. Each step has a fallback, so unknown ids and states still lead to an answer.
 */
import type { EducationLevel } from '@/contracts/pet';

/**
 * The single source of the states: the key type, the list below and the entries of every outfit
 * derive from it. A key added here therefore appears in all outfits at once, and also becomes
 * valid in the keys for downloadable art.
 */
const STATE_LABELS = {
  idle: '待机',
  happy: '开心',
  thinking: '思考',
  sleep: '休息',
  edge: '贴边',
  hungry: '饿了',
  tired: '疲惫',
  study: '自习',
  work: '打工',
  play: '玩耍',
};

/** What the pet is doing in a picture. */
export type PetAnimationKey = keyof typeof STATE_LABELS;

/**
 * Keeps the order in which the labels are written. The cast is needed because Object.keys is typed
 * as plain strings.
 */
export const CHARACTER_SKIN_ANIMATIONS = Object.freeze(Object.keys(STATE_LABELS) as PetAnimationKey[]);

/** "image" is one still picture, "png-sequence" numbered frames, "css" no art at all. */
export type CharacterRenderer = 'image' | 'png-sequence' | 'css';

export type CharacterSkinAnimation = {
  readonly key: PetAnimationKey;
  readonly label: string;
  readonly renderer: CharacterRenderer;
  /** The folder of the state's art; the key serves without one. */
  readonly path?: string;
  readonly fallbackClassName?: string;
};

/** One outfit. */
export type CharacterSkin = {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly preview?: string;
  /** Always with an `idle` state, which stands in for any other that is missing. */
  readonly animations: readonly CharacterSkinAnimation[];
};

export type CharacterManifest = {
  readonly id: string;
  readonly name: string;
  readonly version: string;
  readonly author: string;
  /**
   * Should name one of the skins; if it does not, resolveSkin falls back to the first of them.
   */
  readonly defaultSkinId: string;
  /**
   * Must not be empty, since the last fallback of resolveSkin is the first entry. If two outfits
   * share an id, the earlier one is found.
   */
  readonly skins: readonly CharacterSkin[];
};

/** The outfit that comes with each stage of education, lowest first. */
export type EducationOutfitReward = {
  readonly educationLevel: EducationLevel;
  readonly skinId: string;
  readonly name: string;
};

/**
 * The manifest below builds one outfit from each row, so a new row also becomes an outfit that can
 * be worn. The freeze covers the list, not the rows in it.
 */
export const EDUCATION_OUTFIT_REWARDS: readonly EducationOutfitReward[] = Object.freeze([
  { educationLevel: 'kindergarten', skinId: 'education-kindergarten', name: '奶黄初芽' },
  { educationLevel: 'preschool', skinId: 'education-preschool', name: '薄荷绘梦' },
  { educationLevel: 'elementary', skinId: 'education-elementary', name: '晴空探知' },
  { educationLevel: 'middle', skinId: 'education-middle', name: '青竹实验' },
  { educationLevel: 'high', skinId: 'education-high', name: '曜橙逐光' },
  { educationLevel: 'college', skinId: 'education-college', name: '星蓝启航' },
  { educationLevel: 'master', skinId: 'education-master', name: '紫穹求索' },
  { educationLevel: 'doctor', skinId: 'education-doctor', name: '金穹博识' },
]);

type Labels = Partial<Record<PetAnimationKey, string>>;

/**
 * Builds one entry for each state. A label given by the outfit replaces the common one: sprout
 * passes 累了 for tired and keeps 待机 for idle. The particulars are spread last, so they can override
 * the image renderer or any other field set before them.
 */
const states = (labels: Labels, particulars: (key: PetAnimationKey) => Partial<CharacterSkinAnimation>) =>
  CHARACTER_SKIN_ANIMATIONS.map((key) => ({
    key,
    label: labels[key] ?? STATE_LABELS[key],
    renderer: 'image' as const,
    ...particulars(key),
  }));

/** An outfit with a still picture, in a folder of its own, for each state. */
export const staticImageSkin = (id: string, name: string, description: string): CharacterSkin => ({
  id,
  name,
  description,
  preview: 'idle/face.png',
  animations: states({}, (key) => ({ path: key })),
});

/**
 * Unlike staticImageSkin it sets no path, so the key of the state serves as the folder. Only the
 * labels can differ from the common ones.
 */
const writtenOutSkin = (id: string, name: string, description: string, labels: Labels = {}): CharacterSkin => ({
  id,
  name,
  description,
  preview: 'idle/face.png',
  animations: states(labels, () => ({})),
});

const SCHOLAR_LABELS: Labels = { edge: '探头', study: '学习' };

/**
 * The freezes cover the manifest and its list of skins; the single outfits are held immutable by
 * their readonly types alone. Ids must match the keys of the packaged previews and auras exactly,
 * or those pictures are not found.
 */
export const defaultCharacterManifest: CharacterManifest = Object.freeze({
  id: 'zoun-default',
  name: '珀珀',
  version: '0.3.0',
  author: '澄屿',
  defaultSkinId: 'sprout',
  skins: Object.freeze([
    ...EDUCATION_OUTFIT_REWARDS.map(({ skinId, name }) =>
      staticImageSkin(skinId, name, '升学获得的永久装扮，每种状态都有独立立绘。'),
    ),
    staticImageSkin(
      'healer-lantern',
      '杏林执灯',
      '2026 中国医师节限定纪念装：月白长衣、杏叶纹与一盏不灭的小灯，十种状态各有独立立绘。',
    ),
    staticImageSkin(
      'homecoming-starlight',
      '归澜星澜',
      '连续登录七天解锁的传说限定礼装，十种动作共享归澜星澜流光主题。',
    ),
    staticImageSkin('dawn-companion', '晨曦同行', '连续登录七天解锁的薄荷晨曦史诗装。'),
    staticImageSkin('everlight-court', '长明星庭', '累计登录十五天解锁的星庭鎏金传说装。'),
    staticImageSkin('time-scribe', '拾光账房', '连续记账七天解锁的暖茶青金史诗装。'),
    staticImageSkin('gilded-ledger', '流金万象', '累计记账十四天解锁的鎏金琉璃传说装。'),
    staticImageSkin('azure-study', '青霄研习', '连续答题七天解锁的青霄云页史诗装。'),
    staticImageSkin('knowledge-star-crown', '知阶星冠', '累计答题十四天解锁的星冠知识传说装。'),
    staticImageSkin('verdant-lexicon', '星语词伴', '累计掌握三千个单词解锁的湖蓝薰衣草传说装。'),
    staticImageSkin('medical-english-graduate', '医语漫游', '完成医学英语词书解锁的薄荷蜜桃传说装。'),
    staticImageSkin('blossom-whisper', '花信絮语', '连续聊天七天解锁的花信铃语史诗装。'),
    staticImageSkin('starlit-dialogue', '星语长夜', '累计聊天十四天解锁的极光星语传说装。'),
    staticImageSkin('together-wyde', '初澜共赴', '初澜感谢礼赠送的传说永久限定装。'),
    {
      id: 'sprout',
      name: '初始形态',
      description: '珀珀最初的样子，头顶一片小芽。',
      animations: states({ tired: '累了' }, () => ({ fallbackClassName: 'pet-avatar' })),
    },
    writtenOutSkin('dawn-scholar', '晨光学伴', '完成第一道练习题后解锁的晨光纪念装。', SCHOLAR_LABELS),
    writtenOutSkin('wyde-scholar', '澄屿百题', '累计答题一百道后解锁的知识澜纪念装。', SCHOLAR_LABELS),
    writtenOutSkin('night-focus', '星夜专注', '完成二十局专注后解锁的星夜纪念装。', SCHOLAR_LABELS),
    writtenOutSkin('guardian', '守澜同行', '达到好搭子默契称号后解锁的同行纪念装。', SCHOLAR_LABELS),
    writtenOutSkin('bamboo-scribe', '青竹研习', '累计七个学习日后解锁的青竹短衫，陪你把日常积累写成一卷。'),
    writtenOutSkin('cloud-researcher', '云端研习', '完成第一次专注后解锁的轻云研究装，适合带着问题出发。'),
    writtenOutSkin('peach-cafe', '桃气小憩', '第一次摸摸珀珀后解锁的暖桃围裙，把认真学习也过得有烟火气。'),
    writtenOutSkin('autumn-runner', '秋日行动', '累计完成一千道题后解锁的行动装，把每一步练习都算作里程。'),
    writtenOutSkin('snow-reader', '雪夜藏书', '模拟考取得满分后解锁的雪夜针织披风，纪念一次完整而扎实的发挥。'),
  ]),
});

/** The outfit with exactly this id, else the default one. */
export function resolveSkin(manifest: CharacterManifest, skinId?: string | null): CharacterSkin {
  const find = (id: string) => manifest.skins.find((skin) => skin.id === id);
  // A missing id goes straight to the default, while an empty or unknown one is searched for first
  // and then falls back. The first outfit serves a manifest whose default id matches nothing.
  return find(skinId ?? manifest.defaultSkinId) ?? find(manifest.defaultSkinId) ?? manifest.skins[0];
}

/**
 * Takes the state as any string, so dance is accepted and gets the idle entry. The result is
 * undefined only when the outfit has neither the state nor an idle one.
 */
export function resolveAnimation(
  manifest: CharacterManifest,
  state: string,
  skinId?: string | null,
): CharacterSkinAnimation | undefined {
  const { animations } = resolveSkin(manifest, skinId);
  return animations.find(({ key }) => key === state) ?? animations.find(({ key }) => key === 'idle');
}

export function resolveRenderer(
  manifest: CharacterManifest,
  state: string,
  skinId?: string | null,
): { renderer: CharacterRenderer; path?: string } {
  const animation = resolveAnimation(manifest, state, skinId);
  // With no entry at all the answer is css, which tells the caller to draw without art. A missing
  // path is passed on as undefined.
  return { renderer: animation?.renderer ?? 'css', path: animation?.path };
}

/**
 * Several flags may be true together; the order of tests in deriveAnimationKey decides. Reaction
 * and mood are open strings, and values it does not know have no effect.
 */
export type PetAnimationInput = {
  isDocked: boolean;
  isResting: boolean;
  isStudying: boolean;
  isWorking: boolean;
  reaction?: string | null;
  mood: string;
};

/** What the pet does outranks how it reacts, which outranks its mood. */
export function deriveAnimationKey(pet: PetAnimationInput): PetAnimationKey {
  // The order of these lines is the ranking. A docked pet that is also resting gives edge, because
  // the first match returns. The states thinking and play never come from here.
  if (pet.isDocked) return 'edge';
  if (pet.isResting) return 'sleep';
  if (pet.isStudying) return 'study';
  if (pet.isWorking) return 'work';
  if (pet.reaction === 'happy') return 'happy';
  // There is no sad picture, so a sad reaction borrows the tired one.
  if (pet.reaction === 'sad') return 'tired';
  // These three moods are spelled like states and can be returned as they are. Any other mood,
  // such as sleepy, falls through to idle.
  if (pet.mood === 'hungry' || pet.mood === 'tired' || pet.mood === 'happy') return pet.mood;
  return 'idle';
}
