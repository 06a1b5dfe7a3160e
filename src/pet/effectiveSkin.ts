const DEFAULT_SKIN = 'sprout';
let effective = DEFAULT_SKIN;

/** Notes the outfit that the pet wears, for places that draw it without a pet record of their own. */
export function reportEffectiveMipoSkinId(skinId: string | null | undefined): string {
  effective = skinId?.trim().toLowerCase() || DEFAULT_SKIN;
  return effective;
}

export const currentEffectiveMipoSkinId = () => effective;
