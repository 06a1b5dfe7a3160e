import type { CareRules, PetProfile } from '@/contracts/pet';
import { FALLBACK_CARE_RULES } from './careRules';

/** One line on how the pet is: first what it does, then what it needs most. */
export function petFlavor(
  pet: PetProfile,
  { tiredSpiritAtOrBelow }: Pick<CareRules, 'tiredSpiritAtOrBelow'> = FALLBACK_CARE_RULES,
): string {
  const name = pet.petName.trim() || '珀珀';
  if (pet.isStudying) return `${name}坐在小桌前认真看书 📖`;
  if (pet.isWorking) return `${name}出门打工啦，等会儿回来 💼`;
  if (pet.isResting) return `${name}在小窝里休息… 💤`;
  if (pet.satiety <= 30) return `${name}摸了摸肚子，好像有点饿 🍚`;
  if (pet.stamina <= 25) return `${name}有点累，想休息一下 😴`;
  if (pet.spirit <= tiredSpiritAtOrBelow) return `${name}有点提不起精神，陪它玩一会儿吧 🌱`;
  return pet.spirit >= 70 ? `${name}看起来心情很好 🌱` : `${name}正安静地陪着你 🌱`;
}
