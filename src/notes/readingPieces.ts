const PIECE = 1_500;

/** A text in pieces that can be drawn one after another. No table, quote or list item is cut: they end at a blank line. */
export function readingPieces(body: string): string[] {
  const pieces: string[] = [];
  let from = 0;
  while (body.length - from > PIECE) {
    const blank = /\n[^\S\n]*\n/u.exec(body.slice(from + PIECE));
    if (!blank) break;
    const end = from + PIECE + blank.index + 1;
    pieces.push(body.slice(from, end));
    from = end;
  }
  return [...pieces, body.slice(from)].filter((piece) => piece.trim());
}
