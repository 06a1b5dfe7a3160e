// Written by art/build.ts.
import homeIconsCoin from '@assets/ui/home-icons/coin.webp';
import homeIconsEducation from '@assets/ui/home-icons/education.webp';
import homeIconsFeed from '@assets/ui/home-icons/feed.webp';
import homeIconsPlay from '@assets/ui/home-icons/play.webp';
import homeIconsRest from '@assets/ui/home-icons/rest.webp';
import homeIconsStudy from '@assets/ui/home-icons/study.webp';
import homeIconsWardrobe from '@assets/ui/home-icons/wardrobe.webp';
import homeIconsWork from '@assets/ui/home-icons/work.webp';
import type { PackagedFile } from '@/native/packagedFile.types';

/**
 * Any string passes as a key, so a name that is not in the table compiles but gives undefined at
 * run time.
 */
type Pictures = Readonly<Record<string, PackagedFile>>;

/**
 * Keys follow the names of the icon files, not the pet's states: the icon is rest where the state
 * is sleep.
 */
export const HOME_ICONS: Pictures = {
  feed: homeIconsFeed,
  rest: homeIconsRest,
  study: homeIconsStudy,
  work: homeIconsWork,
  play: homeIconsPlay,
  coin: homeIconsCoin,
  education: homeIconsEducation,
  wardrobe: homeIconsWardrobe,
};
