const PIECE = 1_500;

/** Before a line that begins something of its own: the further lines of a table or quote bear these signs. */
const CUT = /\n(?=[^\n|>]*(?:\n|$))/u;

/** A text in pieces that can be drawn one after another, so that a long one opens at once. */
export function readingPieces(body: string): string[] {
  const pieces: string[] = [];
  let from = 0;
  while (body.length - from > PIECE) {
    const cut = CUT.exec(body.slice(from + PIECE));
    if (!cut) break;
    const end = from + PIECE + cut.index + 1;
    pieces.push(body.slice(from, end));
    from = end;
  }
  return [...pieces, body.slice(from)].filter((piece) => piece.trim());
}
