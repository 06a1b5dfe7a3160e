// Written by art/build.ts.
import stateArtEdge from '@assets/characters/zoun-default/skins/sprout/edge/face.webp';
import stateArtHappy from '@assets/characters/zoun-default/skins/sprout/happy/face.webp';
import stateArtHungry from '@assets/characters/zoun-default/skins/sprout/hungry/face.webp';
import stateArtIdle from '@assets/characters/zoun-default/skins/sprout/idle/face.webp';
import stateArtPlay from '@assets/characters/zoun-default/skins/sprout/play/face.webp';
import stateArtSleep from '@assets/characters/zoun-default/skins/sprout/sleep/face.webp';
import stateArtStudy from '@assets/characters/zoun-default/skins/sprout/study/face.webp';
import stateArtThinking from '@assets/characters/zoun-default/skins/sprout/thinking/face.webp';
import stateArtTired from '@assets/characters/zoun-default/skins/sprout/tired/face.webp';
import stateArtWork from '@assets/characters/zoun-default/skins/sprout/work/face.webp';
import wardrobePreviewsAutumnRunner from '@assets/characters/zoun-default/wardrobe-previews/autumn-runner.webp';
import wardrobePreviewsAzureStudy from '@assets/characters/zoun-default/wardrobe-previews/azure-study.webp';
import wardrobePreviewsBambooScribe from '@assets/characters/zoun-default/wardrobe-previews/bamboo-scribe.webp';
import wardrobePreviewsBlossomWhisper from '@assets/characters/zoun-default/wardrobe-previews/blossom-whisper.webp';
import wardrobePreviewsCloudResearcher from '@assets/characters/zoun-default/wardrobe-previews/cloud-researcher.webp';
import wardrobePreviewsDawnCompanion from '@assets/characters/zoun-default/wardrobe-previews/dawn-companion.webp';
import wardrobePreviewsDawnScholar from '@assets/characters/zoun-default/wardrobe-previews/dawn-scholar.webp';
import wardrobePreviewsEducationCollege from '@assets/characters/zoun-default/wardrobe-previews/education-college.webp';
import wardrobePreviewsEducationDoctor from '@assets/characters/zoun-default/wardrobe-previews/education-doctor.webp';
import wardrobePreviewsEducationElementary from '@assets/characters/zoun-default/wardrobe-previews/education-elementary.webp';
import wardrobePreviewsEducationHigh from '@assets/characters/zoun-default/wardrobe-previews/education-high.webp';
import wardrobePreviewsEducationKindergarten from '@assets/characters/zoun-default/wardrobe-previews/education-kindergarten.webp';
import wardrobePreviewsEducationMaster from '@assets/characters/zoun-default/wardrobe-previews/education-master.webp';
import wardrobePreviewsEducationMiddle from '@assets/characters/zoun-default/wardrobe-previews/education-middle.webp';
import wardrobePreviewsEducationPreschool from '@assets/characters/zoun-default/wardrobe-previews/education-preschool.webp';
import wardrobePreviewsEverlightCourt from '@assets/characters/zoun-default/wardrobe-previews/everlight-court.webp';
import wardrobePreviewsGildedLedger from '@assets/characters/zoun-default/wardrobe-previews/gilded-ledger.webp';
import wardrobePreviewsGuardian from '@assets/characters/zoun-default/wardrobe-previews/guardian.webp';
import wardrobePreviewsHealerLantern from '@assets/characters/zoun-default/wardrobe-previews/healer-lantern.webp';
import wardrobePreviewsHomecomingStarlight from '@assets/characters/zoun-default/wardrobe-previews/homecoming-starlight.webp';
import wardrobePreviewsKnowledgeStarCrown from '@assets/characters/zoun-default/wardrobe-previews/knowledge-star-crown.webp';
import wardrobePreviewsMedicalEnglishGraduate from '@assets/characters/zoun-default/wardrobe-previews/medical-english-graduate.webp';
import wardrobePreviewsNightFocus from '@assets/characters/zoun-default/wardrobe-previews/night-focus.webp';
import wardrobePreviewsPeachCafe from '@assets/characters/zoun-default/wardrobe-previews/peach-cafe.webp';
import wardrobePreviewsSnowReader from '@assets/characters/zoun-default/wardrobe-previews/snow-reader.webp';
import wardrobePreviewsSprout from '@assets/characters/zoun-default/wardrobe-previews/sprout.webp';
import wardrobePreviewsStarlitDialogue from '@assets/characters/zoun-default/wardrobe-previews/starlit-dialogue.webp';
import wardrobePreviewsTimeScribe from '@assets/characters/zoun-default/wardrobe-previews/time-scribe.webp';
import wardrobePreviewsTogetherWyde from '@assets/characters/zoun-default/wardrobe-previews/together-wyde.webp';
import wardrobePreviewsVerdantLexicon from '@assets/characters/zoun-default/wardrobe-previews/verdant-lexicon.webp';
import wardrobePreviewsWydeScholar from '@assets/characters/zoun-default/wardrobe-previews/wyde-scholar.webp';
import aurasEverlightCourt from '@assets/ui/mipo-effects/everlight-court.webp';
import aurasGildedLedger from '@assets/ui/mipo-effects/gilded-ledger.webp';
import aurasHealerLantern from '@assets/ui/mipo-effects/healer-lantern.webp';
import aurasHomecomingStarlight from '@assets/ui/mipo-effects/homecoming-starlight.webp';
import aurasKnowledgeStarCrown from '@assets/ui/mipo-effects/knowledge-star-crown.webp';
import aurasMedicalEnglishGraduate from '@assets/ui/mipo-effects/medical-english-graduate.webp';
import aurasStarlitDialogue from '@assets/ui/mipo-effects/starlit-dialogue.webp';
import aurasTogetherWyde from '@assets/ui/mipo-effects/together-wyde.webp';
import aurasVerdantLexicon from '@assets/ui/mipo-effects/verdant-lexicon.webp';
import type { PackagedFile } from '@/native/packagedFile.types';

/**
 * The string key says nothing about which pictures exist: a lookup with an unknown name compiles
 * and gives undefined at run time. The tables are plain objects, so indexing them directly with a
 * name such as constructor would reach what they inherit. Code that looks up a name from outside
 * should go through ownEntry, as pictures.ts does, and handle a missing picture. Readonly binds
 * only the type checker, since nothing is frozen here. A row changed by hand lasts only until
 * art/build.ts writes the file again.
 */
type Pictures = Readonly<Record<string, PackagedFile>>;

/**
 * These pictures show the sprout outfit only, one for each state in the character manifest.
 * stateArt hands them out just for that outfit of the default manifest, and an unknown state such
 * as dance then falls back to idle. The idle row must stay: resolveBundledCharacterFaceSource
 * reads it directly as its last resort and promises a picture, yet the string-keyed type would not
 * report its loss. A state added to the manifest without a row here shows the idle picture for
 * sprout.
 */
export const STATE_ART: Pictures = {
  idle: stateArtIdle,
  happy: stateArtHappy,
  thinking: stateArtThinking,
  sleep: stateArtSleep,
  edge: stateArtEdge,
  hungry: stateArtHungry,
  tired: stateArtTired,
  study: stateArtStudy,
  work: stateArtWork,
  play: stateArtPlay,
};

/**
 * Holds one picture for every outfit of the default manifest, under exactly the same id. For
 * outfits other than sprout it also serves as the packaged face in every state, so education-high
 * looks the same asleep and at work until other art is used. An outfit added to the manifest
 * without a row here would show the art of sprout as its face, while
 * resolveBundledWardrobePreviewSource would return null. Ids unknown to the manifest do not reach
 * that gap, because resolveSkin first turns them into sprout.
 */
export const WARDROBE_PREVIEWS: Pictures = {
  sprout: wardrobePreviewsSprout,
  'education-kindergarten': wardrobePreviewsEducationKindergarten,
  'education-preschool': wardrobePreviewsEducationPreschool,
  'education-elementary': wardrobePreviewsEducationElementary,
  'education-middle': wardrobePreviewsEducationMiddle,
  'education-high': wardrobePreviewsEducationHigh,
  'education-college': wardrobePreviewsEducationCollege,
  'education-master': wardrobePreviewsEducationMaster,
  'education-doctor': wardrobePreviewsEducationDoctor,
  'dawn-scholar': wardrobePreviewsDawnScholar,
  'wyde-scholar': wardrobePreviewsWydeScholar,
  'night-focus': wardrobePreviewsNightFocus,
  guardian: wardrobePreviewsGuardian,
  'bamboo-scribe': wardrobePreviewsBambooScribe,
  'cloud-researcher': wardrobePreviewsCloudResearcher,
  'peach-cafe': wardrobePreviewsPeachCafe,
  'autumn-runner': wardrobePreviewsAutumnRunner,
  'snow-reader': wardrobePreviewsSnowReader,
  'healer-lantern': wardrobePreviewsHealerLantern,
  'homecoming-starlight': wardrobePreviewsHomecomingStarlight,
  'dawn-companion': wardrobePreviewsDawnCompanion,
  'everlight-court': wardrobePreviewsEverlightCourt,
  'time-scribe': wardrobePreviewsTimeScribe,
  'gilded-ledger': wardrobePreviewsGildedLedger,
  'azure-study': wardrobePreviewsAzureStudy,
  'knowledge-star-crown': wardrobePreviewsKnowledgeStarCrown,
  'verdant-lexicon': wardrobePreviewsVerdantLexicon,
  'medical-english-graduate': wardrobePreviewsMedicalEnglishGraduate,
  'blossom-whisper': wardrobePreviewsBlossomWhisper,
  'starlit-dialogue': wardrobePreviewsStarlitDialogue,
  'together-wyde': wardrobePreviewsTogetherWyde,
};

/**
 * Only some outfits have a light, so a missing row is a normal case and auraPicture answers it
 * with null. The rows are the outfits that the manifest describes as legendary, plus
 * healer-lantern; the epic ones, such as dawn-companion, have none. auraPicture looks up the id as
 * given, without resolveSkin, so an unknown or differently cased id gets no light instead of that
 * of a default outfit. Each id here also has a wardrobe preview above.
 */
export const AURAS: Pictures = {
  'healer-lantern': aurasHealerLantern,
  'homecoming-starlight': aurasHomecomingStarlight,
  'together-wyde': aurasTogetherWyde,
  'everlight-court': aurasEverlightCourt,
  'gilded-ledger': aurasGildedLedger,
  'knowledge-star-crown': aurasKnowledgeStarCrown,
  'verdant-lexicon': aurasVerdantLexicon,
  'medical-english-graduate': aurasMedicalEnglishGraduate,
  'starlit-dialogue': aurasStarlitDialogue,
};
