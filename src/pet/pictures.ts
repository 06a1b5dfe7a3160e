import defaultPetIcon from '@assets/ui/mipo-icon.webp';
import { ownEntry } from '@/core/text';
import type { PackagedFile } from '@/native/packagedFile.types';
import { defaultCharacterManifest, resolveSkin } from './characterManifest';
import { BUNDLED_SKIN_ID } from './characterManifestArt';
import { AURAS, STATE_ART, WARDROBE_PREVIEWS } from './pictureTable';

/** The pet's round face for places too small for the whole pet. */
export const DEFAULT_PET_ICON: PackagedFile = defaultPetIcon;

/** The packaged art of one state. Only the first outfit of the app's own pet has any. */
export const stateArt = (manifestId: string, skinId: string, state: string): PackagedFile | null =>
  manifestId === defaultCharacterManifest.id && skinId === BUNDLED_SKIN_ID
    ? (ownEntry(STATE_ART, state) ?? null)
    : null;

/** The packaged picture that stands for a whole outfit. */
export const wardrobePreview = (skinId: string): PackagedFile | null => ownEntry(WARDROBE_PREVIEWS, skinId) ?? null;

/** The light behind the most precious outfits. */
export const auraPicture = (skinId: string): PackagedFile | null => ownEntry(AURAS, skinId) ?? null;

/** A still, packaged picture of the pet; an unknown outfit or state still gives one. */
export function resolveBundledCharacterFaceSource(skinId: string | null | undefined, state: string): PackagedFile {
  const { id } = resolveSkin(defaultCharacterManifest, skinId);
  const own = (key: string) => stateArt(defaultCharacterManifest.id, id, key);
  return own(state) ?? own('idle') ?? wardrobePreview(id) ?? ownEntry(STATE_ART, state) ?? STATE_ART.idle;
}

export const resolveBundledWardrobePreviewSource = (skinId?: string | null): PackagedFile | null =>
  wardrobePreview(resolveSkin(defaultCharacterManifest, skinId).id);
