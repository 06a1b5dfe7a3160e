/** What a colour must reach against its ground to be read without effort. */
const READABLE = 4.5;

type Channels = [number, number, number];

export function parseHex(text: string): Channels | null {
  if (!/^#[0-9a-f]{6}$/i.test(text)) return null;
  const value = Number.parseInt(text.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

/** `a` moved toward `b` by `t`; what is no colour leaves `a` as it is. */
export function mixHex(a: string, b: string, t: number): string {
  const from = parseHex(a);
  const to = parseHex(b);
  if (!from || !to) return a;
  const share = Math.min(1, Math.max(0, t));
  const channels = from.map((channel, i) => Math.round(channel * (1 - share) + to[i] * share));
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

export function hexRgba(hex: string, alpha: number): string {
  const channels = parseHex(hex);
  return channels ? `rgba(${channels.join(',')},${alpha})` : hex;
}

/** Relative luminance as WCAG 2 defines it. */
export function relativeLuminance(hex: string): number {
  const channels = parseHex(hex);
  if (!channels) return Number.NaN;
  const [r, g, b] = channels.map((channel) => {
    const c = channel / 255;
    return c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

export function contrastRatio(a: string, b: string): number {
  const [first, second] = [relativeLuminance(a), relativeLuminance(b)];
  return (Math.max(first, second) + 0.05) / (Math.min(first, second) + 0.05);
}

export function isReadable(color: string, ground: string, ratio = READABLE): boolean {
  return contrastRatio(color, ground) >= ratio;
}

/** The colour itself when it can be read on the ground, else the first step toward the anchor that can. */
export function ensureHexContrast(color: string, ground: string, anchor: string, ratio = READABLE): string {
  if (isReadable(color, ground, ratio)) return color;
  for (let step = 1; step <= 20; step += 1) {
    const candidate = mixHex(color, anchor, step / 20);
    if (isReadable(candidate, ground, ratio)) return candidate;
  }
  return contrastRatio('#000000', ground) >= contrastRatio('#ffffff', ground) ? '#000000' : '#ffffff';
}
