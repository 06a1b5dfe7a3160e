/*
 * Checks how an outfit id, a pet's condition and a face's size are turned into art. The outfit
 * cases run against the manifest the app ships and one cut-down copy of it. The others call
 * functions that take plain values, so nothing is mocked and the cases share no changing state.
 */
import { describe, expect, it } from 'vitest';
import {
  defaultCharacterManifest,
  deriveAnimationKey,
  type PetAnimationInput,
  resolveRenderer,
  resolveSkin,
} from './characterManifest';
import { characterSkinRemoteAssetKey, planCharacterFaceArtwork } from './characterManifestArt';

describe('outfits', () => {
  // The match is exact and case-sensitive, so Education-High falls back to sprout. An empty string
  // is searched for like any id, and constructor must not find an inherited property.
  it.each([
    [undefined, 'sprout'],
    ['', 'sprout'],
    ['Education-High', 'sprout'],
    ['constructor', 'sprout'],
    ['education-high', 'education-high'],
  ])('%s wears %s', (asked, worn) => {
    expect(resolveSkin(defaultCharacterManifest, asked).id).toBe(worn);
  });

  it('draws nothing for a character without the state and without an idle one', () => {
    // The copy keeps sprout as its default id but no longer holds it, so the lookup ends at the
    // first outfit, which has no states at all.
    const manifest = { ...defaultCharacterManifest, skins: [{ id: 'a', name: '', description: '', animations: [] }] };
    expect(resolveRenderer(manifest, 'idle').renderer).toBe('css');
    expect(resolveRenderer(defaultCharacterManifest, 'dance').renderer).toBe('image');
  });
});

// Most rows set two conditions at once to fix which one wins. A mood without a picture of its own,
// such as sleepy, ends at idle.
it.each<[Partial<PetAnimationInput>, string]>([
  [{ isDocked: true, isResting: true }, 'edge'],
  [{ isResting: true, isStudying: true }, 'sleep'],
  [{ isWorking: true, reaction: 'happy' }, 'work'],
  [{ reaction: 'happy', mood: 'hungry' }, 'happy'],
  [{ reaction: 'sad' }, 'tired'],
  [{ mood: 'hungry' }, 'hungry'],
  [{ mood: 'sleepy' }, 'idle'],
])('%o looks %s', (pet, state) => {
  const calm = { isDocked: false, isResting: false, isStudying: false, isWorking: false, mood: 'calm' };
  expect(deriveAnimationKey({ ...calm, ...pet })).toBe(state);
});

describe('art of a face', () => {
  it('has keys for known states of outfits that do not ship with the app', () => {
    expect(characterSkinRemoteAssetKey(' Education-High ', 'idle')).toBe(
      'character-skins-alternate/education-high/idle',
    );
    // Outfit ids are trimmed and lowercased before use, but states must match exactly.
    expect(characterSkinRemoteAssetKey('education-high', 'Idle')).toBeNull();
    expect(characterSkinRemoteAssetKey('SPROUT', 'idle')).toBeNull();
  });

  // The sizes 79 and 80 sit on either side of the limit, which itself counts as large enough.
  // Sprout gets no key at any size.
  it.each([
    ['education-high', 79, false, null, 'wardrobe_preview'],
    ['education-high', 80, false, 'character-skins-alternate/education-high/idle', 'wardrobe_preview'],
    ['education-high', 200, true, null, 'wardrobe_preview'],
    ['sprout', 200, false, null, 'state'],
  ])('%s at %d, preview preferred: %s', (skinId, renderSizeDp, preferBundledPreview, remoteAssetKey, bundledKind) => {
    const plan = planCharacterFaceArtwork({ skinId, animation: 'idle', renderSizeDp, preferBundledPreview });
    expect(plan).toEqual({ remoteAssetKey, bundledKind });
  });
});
