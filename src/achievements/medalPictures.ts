// Written by art/build.ts.
import medalFramesCommon from '@assets/ui/achievement-medals/common-v2.webp';
import medalFramesEpic from '@assets/ui/achievement-medals/epic-v2.webp';
import medalFramesLegendary from '@assets/ui/achievement-medals/legendary-v2.webp';
import medalFramesRare from '@assets/ui/achievement-medals/rare-v2.webp';
import medalFramesUncommon from '@assets/ui/achievement-medals/uncommon-v2.webp';
import learningMedalsMedicalEnglishGraduate from '@assets/ui/learning-achievements/medical-english-graduate.webp';
import learningMedalsWordbook25 from '@assets/ui/learning-achievements/wordbook-25.webp';
import learningMedalsWordbook50 from '@assets/ui/learning-achievements/wordbook-50.webp';
import learningMedalsWordbook100 from '@assets/ui/learning-achievements/wordbook-100.webp';
import type { PackagedFile } from '@/native/packagedFile.types';

type Pictures = Readonly<Record<string, PackagedFile>>;

export const MEDAL_FRAMES: Pictures = {
  common: medalFramesCommon,
  uncommon: medalFramesUncommon,
  rare: medalFramesRare,
  epic: medalFramesEpic,
  legendary: medalFramesLegendary,
};

export const LEARNING_MEDALS: Pictures = {
  'wordbook-25': learningMedalsWordbook25,
  'wordbook-50': learningMedalsWordbook50,
  'wordbook-100': learningMedalsWordbook100,
  'medical-english-graduate': learningMedalsMedicalEnglishGraduate,
};
