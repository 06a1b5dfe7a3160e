/** Written by the first build, test or start; the type check does not wait for it. */
declare module '@assets/generated/iconGlyphs.json' {
  const glyphs: Record<string, number>;
  export default glyphs;
}
