import type {
  EducationLevel,
  EducationOutfitRef,
  EducationStudyPolicy,
  GraduationReward,
  PetCatalog,
  PetCatalogSkin,
  PetProfile,
} from '@/contracts/pet';
import { ownEntry } from '@/core/text';
import { studyPolicy } from './catalogPolicy';
import { isWardrobeSkinOwned } from './wardrobe';

export type StageColor = { ink: string; tint: string };

/** Each stage of education has its colours: ink for text and bars, tint for the ground. */
export const EDUCATION_COLORS: Readonly<Record<EducationLevel, StageColor>> = {
  kindergarten: { ink: '#397044', tint: '#EDF5E8' },
  preschool: { ink: '#87651C', tint: '#FBF4DD' },
  elementary: { ink: '#246F75', tint: '#E7F4F3' },
  middle: { ink: '#345D91', tint: '#ECF2FC' },
  high: { ink: '#915716', tint: '#FCF0DF' },
  college: { ink: '#66518E', tint: '#F1ECF8' },
  master: { ink: '#8B496B', tint: '#FAEDF3' },
  doctor: { ink: '#675328', tint: '#F4F0E3' },
};

function rewardTexts({ foods, toys }: PetCatalog, reward: GraduationReward | undefined): string[] {
  if (!reward) return [];
  const { coins, exp, maxStaminaBonus, foods: foodIds = [], toys: toyIds = [] } = reward;
  const name = (things: { id: string; name: string }[], id: string) => things.find((thing) => thing.id === id)?.name;
  return [
    coins > 0 ? `${coins} 金币` : '',
    exp > 0 ? `${exp} 经验` : '',
    maxStaminaBonus > 0 ? `精力上限 +${maxStaminaBonus}` : '',
    ...foodIds.map((id) => name(foods, id) ?? '食物奖励'),
    ...toyIds.map((id) => name(toys, id) ?? '玩具奖励'),
  ].filter(Boolean);
}

export type EducationOutfitView = {
  stageColor?: StageColor;
  policy: EducationStudyPolicy;
  /** Lessons of this stage. */
  required: number;
  completed: number;
  percent: number;
  /** What the end of this stage brings; at the highest level its own outfit. */
  outfit: EducationOutfitRef;
  /** The same outfit in the wardrobe, when it is there. */
  skin?: PetCatalogSkin;
  rewards: string[];
  owned: boolean;
  /** There is a stage above this one. */
  promoted: boolean;
};

/** Where the pet stands on the way to its next school outfit; null at a level that the catalog does not know. */
export function educationOutfitView(catalog: PetCatalog, pet: PetProfile): EducationOutfitView | null {
  const policy = studyPolicy(catalog, pet.education);
  if (!policy) return null;
  const required = Math.max(1, policy.requiredSessions);
  const completed = Math.min(required, Math.max(0, pet.studyProgress));
  const outfit = policy.promotedOutfit ?? policy.outfit;
  const skin = catalog.skins.find(
    ({ id, educationLevel }) => id === outfit.skinId && educationLevel === outfit.educationLevel,
  );
  return {
    stageColor: ownEntry(EDUCATION_COLORS, pet.education),
    policy,
    required,
    completed,
    percent: Math.round((completed / required) * 100),
    outfit,
    skin,
    rewards: rewardTexts(catalog, policy.graduationReward),
    owned: skin !== undefined && isWardrobeSkinOwned(skin, pet.ownedSkins),
    promoted: Boolean(policy.promotedOutfit),
  };
}

export function isEducationPromotion(catalog: PetCatalog, from: string, to: string): boolean {
  const order: readonly string[] = catalog.policy?.educationOrder ?? [];
  return order.includes(from) && order.indexOf(to) > order.indexOf(from);
}
