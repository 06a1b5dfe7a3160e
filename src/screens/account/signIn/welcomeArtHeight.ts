/** As tall as the drawing is wide, but never so tall that large text or a low window loses the fields below. */
export function welcomeArtHeight({ width, height, fontScale }: { width: number; height: number; fontScale: number }) {
  const drawn = (350 * Math.min(width - 40, 520)) / 560;
  return Math.min(260, drawn, height * (fontScale > 1.3 ? 0.23 : 0.29));
}
