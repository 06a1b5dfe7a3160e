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
import type { PackagedFile } from '@/native/packagedFile.types';

type Pictures = Readonly<Record<string, PackagedFile>>;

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

export const WARDROBE_PREVIEWS: Pictures = {};

export const AURAS: Pictures = {};
