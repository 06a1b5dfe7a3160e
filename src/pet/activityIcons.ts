// Written by art/build.ts.
import jobIconsCashier from '@assets/job-icons/cashier.webp';
import jobIconsChores from '@assets/job-icons/chores.webp';
import jobIconsClerk from '@assets/job-icons/clerk.webp';
import jobIconsDelivery from '@assets/job-icons/delivery.webp';
import jobIconsDev from '@assets/job-icons/dev.webp';
import jobIconsProf from '@assets/job-icons/prof.webp';
import jobIconsResearch from '@assets/job-icons/research.webp';
import jobIconsTech from '@assets/job-icons/tech.webp';
import jobIconsWaiter from '@assets/job-icons/waiter.webp';
import toyIconsBall from '@assets/ui/toy-icons/ball.webp';
import toyIconsBlocks from '@assets/ui/toy-icons/blocks.webp';
import toyIconsConsole from '@assets/ui/toy-icons/console.webp';
import toyIconsKite from '@assets/ui/toy-icons/kite.webp';
import toyIconsMusicBox from '@assets/ui/toy-icons/music_box.webp';
import toyIconsPuzzle from '@assets/ui/toy-icons/puzzle.webp';
import type { PackagedFile } from '@/native/packagedFile.types';

/**
 * Any string is accepted as a key by this type, but one that is not in the table gives undefined
 * at run time.
 */
type Pictures = Readonly<Record<string, PackagedFile>>;

/**
 * Each key is the file name of its picture without the extension, so a lookup needs exactly that
 * spelling. A job without an entry here has no picture to show.
 */
export const JOB_ICONS: Pictures = {
  chores: jobIconsChores,
  delivery: jobIconsDelivery,
  waiter: jobIconsWaiter,
  cashier: jobIconsCashier,
  clerk: jobIconsClerk,
  tech: jobIconsTech,
  dev: jobIconsDev,
  research: jobIconsResearch,
  prof: jobIconsProf,
};

/**
 * The keys follow the file names here too: `music_box` keeps its underscore, although the imported
 * name is written `toyIconsMusicBox`.
 */
export const TOY_ICONS: Pictures = {
  ball: toyIconsBall,
  puzzle: toyIconsPuzzle,
  kite: toyIconsKite,
  blocks: toyIconsBlocks,
  music_box: toyIconsMusicBox,
  console: toyIconsConsole,
};
