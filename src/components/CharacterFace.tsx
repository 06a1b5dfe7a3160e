/*
 * Draws the character in a given outfit and mood, choosing among a still preview, a downloaded
 * picture and the packaged ones. The outfit is resolved first, and the resolved id then drives the
 * picture lookup, the effects and the light behind the figure. Looping wrappers supply the
 * movement, with a motionless loop for shop previews. When no packaged picture can be found, or
 * the renderer asks for it, a face built from plain views takes over.
 */
import { memo, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useRemoteAssetUri } from '@/assetDelivery/remoteAssets';
import { AppImage } from '@/native/AppImage';
import { defaultCharacterManifest, resolveRenderer, resolveSkin } from '@/pet/characterManifest';
import { planCharacterFaceArtwork } from '@/pet/characterManifestArt';
import { auraPicture, stateArt, wardrobePreview } from '@/pet/pictures';
import { EducationOutfitEffects } from './face/EducationOutfitEffects';
import { LoopView } from './face/LoopView';
import type { Loop } from './face/loop';
import { faceMotion } from './face/motions';

type CharacterFaceProps = {
  manifest?: typeof defaultCharacterManifest;
  /** How the pet feels or what it does; any text falls back to "idle". */
  animation?: string;
  skinId?: string | null;
  /** The width; the face is a little taller. */
  size?: number;
  animated?: boolean;
  /** Shows an outfit as in a shop window: still, and without a download. */
  optimizedWardrobePreview?: boolean;
};

/**
 * Height divided by width: a face 120 wide is 140.4 high. Callers that reserve room for a face can
 * use it too.
 */
export const FACE_RATIO = 1.17;
/**
 * The least width at which the aura picture is used; smaller faces get at most a ring.
 */
const AURA_FROM = 56;

/**
 * Membership decides the ring style alone. An outfit in neither set gets no ring.
 */
const LEGENDARY = new Set([
  'healer-lantern',
  'homecoming-starlight',
  'together-wyde',
  'everlight-court',
  'gilded-ledger',
  'knowledge-star-crown',
  'verdant-lexicon',
  'medical-english-graduate',
  'starlit-dialogue',
]);
const EPIC = new Set(['dawn-companion', 'time-scribe', 'azure-study', 'blossom-whisper']);

/**
 * Builds one full turn that ends as it began: the first and last poses share opacity and scale,
 * and 360 degrees looks like 0, so the loop repeats without a jump. A scale of 1 means no change
 * of size. Any other value swells from 0.96 to that peak and back, as the aura does with 1.035.
 */
const round = (from: number, to: number, scale = 1): Loop => ({
  poses: [
    { opacity: from, turn: 0, scale: scale === 1 ? 1 : 0.96 },
    { opacity: to, turn: 180, scale },
    { opacity: from, turn: 360, scale: scale === 1 ? 1 : 0.96 },
  ],
  ms: 6000,
  pauseMs: 1800,
  pace: 'turn',
});
const AURA = round(0.58, 0.96, 1.035);
const HALO = round(0.18, 0.38);
/**
 * Two empty poses with no duration, for a picture that must not move.
 */
const STILL: Loop = { poses: [{}, {}], ms: 0, pace: 'breathe' };

/** 珀珀, wherever it is drawn: in its outfit, in its mood, and alive. */
export const CharacterFace = memo(function CharacterFace({
  manifest = defaultCharacterManifest,
  animation = 'idle',
  skinId,
  size = 120,
  animated = true,
  optimizedWardrobePreview = false,
}: CharacterFaceProps) {
  const skin = resolveSkin(manifest, skinId).id;
  // Remembers the outfit whose preview failed, not just that one did, so switching to another
  // outfit tries that one's preview.
  const [failedPreview, setFailedPreview] = useState<string | null>(null);
  const box = { width: size, height: FACE_RATIO * size };
  const art = (state: string, outfit = skin) => stateArt(manifest.id, outfit, state);
  // Compared by identity: previews belong to the default manifest object itself, and an equal copy
  // would not get them.
  const preview = manifest === defaultCharacterManifest ? wardrobePreview(skin) : null;

  // The still view applies to the idle state only; any other animation goes down the normal path
  // even when a preview was asked for.
  const inWindow = optimizedWardrobePreview && animation === 'idle';
  const previewFails = failedPreview === skin;
  // Takes the preview, or the idle picture if the preview is absent or has failed. With neither,
  // it is null and the face is drawn as a normal, possibly moving one.
  const still = inWindow ? ((previewFails ? null : preview) ?? art('idle')) : null;
  const plan = planCharacterFaceArtwork({
    skinId: skin,
    animation,
    renderSizeDp: size,
    preferBundledPreview: still !== null,
  });
  // Called before the early return below, because hooks must run in the same order on every
  // render.
  const downloaded = useRemoteAssetUri(plan.remoteAssetKey);
  // Stays within the chosen outfit: a mood without a picture is shown as idle before any other
  // outfit is considered.
  const own = art(animation) ?? art('idle');
  // The order is wardrobe preview if planned, then this outfit, then the default outfit in the
  // same mood, and last the default outfit idle. Wearing the right clothes thus counts for more
  // than showing the right mood.
  const packaged =
    (plan.bundledKind === 'wardrobe_preview' ? preview : null) ??
    own ??
    art(animation, manifest.defaultSkinId) ??
    art('idle', manifest.defaultSkinId);
  const { renderer } = resolveRenderer(manifest, animation, skin);

  // A packaged picture is required even when a downloaded one exists, since it is what shows while
  // the download has no address yet.
  if (renderer === 'css' || !packaged) return <PlaceholderFace size={size} />;
  return (
    <View pointerEvents="none" style={[styles.face, box]}>
      <EducationOutfitEffects skinId={skin} size={size} animated={animated} />
      {animated ? <Accent skinId={skin} size={size} /> : null}
      <LoopView loop={still ? STILL : faceMotion(animation, size)} active={animated && !still}>
        <AppImage
          source={still ?? downloaded ?? packaged}
          contentFit="contain"
          style={box}
          onError={still ? () => setFailedPreview(skin) : undefined}
        />
      </LoopView>
    </View>
  );
});

/** The light around the rarer outfits: a picture where there is room, else a ring. */
function Accent({ skinId, size }: { skinId: string; size: number }) {
  // Below the threshold the aura is not even looked up, and the code falls through to the ring.
  const aura = size >= AURA_FROM ? auraPicture(skinId) : null;
  if (aura) {
    // Slightly wider than the face so that the light shows around it: 134.4 for a face of 120.
    const side = 1.12 * size;
    return (
      <LoopView loop={AURA} active style={styles.behind}>
        <AppImage source={aura} contentFit="contain" style={{ width: side, height: side }} />
      </LoopView>
    );
  }
  // Legendary is tested first and would win if an id stood in both sets.
  const ring = (LEGENDARY.has(skinId) && styles.legendary) || (EPIC.has(skinId) && styles.epic);
  if (!ring) return null;
  return (
    <LoopView loop={HALO} active style={styles.behind}>
      <View style={[styles.ring, ring, { width: 0.9 * size, height: 0.9 * size }]} />
    </LoopView>
  );
}

/** A drawn face for a character whose pictures the app does not have. */
function PlaceholderFace({ size }: { size: number }) {
  // Every measure is a share of the width, rounded to whole units. At 120 the eye is 11 wide (10.8
  // rounded) and 15 high, and the mouth is 23 wide.
  const part = (share: number) => Math.round(share * size);
  const eye = part(0.09);
  const mouth = part(0.19);
  // Shared by both eyes, which differ only in being placed the same distance from the left or the
  // right edge. That keeps the face symmetrical at any size.
  const eyeStyle: ViewStyle = { top: part(0.36), width: eye, height: Math.round(1.35 * eye), borderRadius: eye };
  const inset = part(0.06);
  return (
    <View
      style={[
        styles.placeholder,
        { width: size, height: Math.round(FACE_RATIO * size), borderRadius: part(0.48), shadowRadius: part(0.15) },
      ]}
    >
      <View
        style={[styles.outline, { top: inset, right: inset, bottom: inset, left: inset, borderRadius: part(0.4) }]}
      />
      <View style={[styles.eye, eyeStyle, { left: part(0.28) }]} />
      <View style={[styles.eye, eyeStyle, { right: part(0.28) }]} />
      <View
        style={[
          styles.mouth,
          {
            top: part(0.6),
            width: mouth,
            height: Math.round(0.5 * mouth),
            borderBottomLeftRadius: mouth,
            borderBottomRightRadius: mouth,
          },
        ]}
      />
    </View>
  );
}

/**
 * The light is positioned absolutely without offsets, so it takes no room in the layout and is
 * centred by the face's own alignment. The mouth is a box with a bottom border alone, and its
 * rounded lower corners bend that line into a smile.
 */
const styles = StyleSheet.create({
  face: { alignItems: 'center', justifyContent: 'center' },
  behind: { position: 'absolute' },
  ring: { borderRadius: 999 },
  legendary: {
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: 'rgba(118,231,225,0.7)',
    shadowColor: '#72E5DE',
    shadowOpacity: 0.75,
    shadowRadius: 9,
  },
  epic: {
    borderWidth: 1.5,
    borderColor: 'rgba(151,124,214,0.58)',
    shadowColor: '#A993E3',
    shadowOpacity: 0.45,
    shadowRadius: 6,
  },
  placeholder: {
    alignItems: 'center',
    backgroundColor: '#f0d878',
    shadowColor: '#1a2d27',
    shadowOffset: { width: 0, height: 8 },
    shadowOpacity: 0.2,
    elevation: 10,
  },
  outline: { position: 'absolute', borderWidth: 1, borderColor: 'rgba(255,255,255,0.5)' },
  eye: { position: 'absolute', backgroundColor: '#263c38' },
  mouth: { position: 'absolute', borderBottomWidth: 2.5, borderColor: '#263c38' },
});
