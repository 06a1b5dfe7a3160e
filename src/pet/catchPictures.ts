// Written by art/build.ts.
import catchPiecesBook from '@assets/ui/catch-game/book.webp';
import catchPiecesBurr from '@assets/ui/catch-game/burr.webp';
import catchPiecesCloud from '@assets/ui/catch-game/cloud.webp';
import catchPiecesCoin from '@assets/ui/catch-game/coin.webp';
import catchFieldsLearn from '@assets/ui/catch-game/fields/learn.webp';
import catchFieldsNormal from '@assets/ui/catch-game/fields/normal.webp';
import catchPiecesHourglass from '@assets/ui/catch-game/hourglass.webp';
import catchPiecesImp from '@assets/ui/catch-game/imp.webp';
import catchPiecesMipo from '@assets/ui/catch-game/mipo.webp';
import catchPiecesStar from '@assets/ui/catch-game/star.webp';
import type { PackagedFile } from '@/native/packagedFile.types';

/**
 * The keys are plain strings, so a misspelt name passes the type check and finds nothing when the
 * code runs.
 */
type Pictures = Readonly<Record<string, PackagedFile>>;

/**
 * Pictures of the single pieces, looked up by these keys. A new piece needs both its import and an
 * entry here, and renaming a key changes what a lookup must ask for.
 */
export const CATCH_PIECES: Pictures = {
  coin: catchPiecesCoin,
  star: catchPiecesStar,
  book: catchPiecesBook,
  hourglass: catchPiecesHourglass,
  imp: catchPiecesImp,
  cloud: catchPiecesCloud,
  burr: catchPiecesBurr,
  mipo: catchPiecesMipo,
};

/**
 * Kept apart from the pieces, so a field's name cannot clash with a piece's.
 */
export const CATCH_FIELDS: Pictures = {
  normal: catchFieldsNormal,
  learn: catchFieldsLearn,
};
