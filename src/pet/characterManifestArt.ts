import { CHARACTER_SKIN_ANIMATIONS } from './characterManifest';

/** The group of downloadable art that the outfits belong to. */
export const CHARACTER_SKIN_GROUP_ID = 'character-skins-alternate';

/** The one outfit whose art for every state ships with the app, so that it never has a key. */
export const BUNDLED_SKIN_ID = 'sprout';

/** Below this size a face is too small for downloaded art to show. */
export const CHARACTER_REMOTE_MIN_RENDER_DP = 80;

/** What the keys of all downloadable art of an outfit begin with. */
export function characterSkinRemoteKeyPrefix(skinId?: string | null): string | null {
  const id = skinId?.trim().toLowerCase();
  return id && id !== BUNDLED_SKIN_ID ? `${CHARACTER_SKIN_GROUP_ID}/${id}/` : null;
}

export function characterSkinRemoteAssetKey(skinId: string | null | undefined, state: string): string | null {
  const prefix = characterSkinRemoteKeyPrefix(skinId);
  return prefix && (CHARACTER_SKIN_ANIMATIONS as readonly string[]).includes(state) ? prefix + state : null;
}

export type CharacterFaceArtworkPlan = {
  readonly remoteAssetKey: string | null;
  /** The packaged art that stands in until the download is there, or for good. */
  readonly bundledKind: 'state' | 'wardrobe_preview';
};

export function planCharacterFaceArtwork(face: {
  skinId: string;
  animation: string;
  renderSizeDp: number;
  preferBundledPreview: boolean;
}): CharacterFaceArtworkPlan {
  const key = characterSkinRemoteAssetKey(face.skinId, face.animation);
  if (!key) return Object.freeze({ remoteAssetKey: null, bundledKind: 'state' });
  const packaged = face.preferBundledPreview || face.renderSizeDp < CHARACTER_REMOTE_MIN_RENDER_DP;
  return Object.freeze({ remoteAssetKey: packaged ? null : key, bundledKind: 'wardrobe_preview' });
}
