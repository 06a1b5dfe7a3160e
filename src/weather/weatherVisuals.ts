import { ownEntry } from '@/core/text';

/** How a kind of weather is drawn. The colours are the same in every theme. */
const VISUALS = {
  clear: { icon: 'sunny-outline', color: '#b97818', tint: 'rgba(230, 167, 58, 0.14)', accessibilityLabel: '晴天' },
  cloudy: {
    icon: 'partly-sunny-outline',
    color: '#6d8195',
    tint: 'rgba(109, 129, 149, 0.13)',
    accessibilityLabel: '多云',
  },
  overcast: { icon: 'cloudy-outline', color: '#667483', tint: 'rgba(102, 116, 131, 0.13)', accessibilityLabel: '阴天' },
  rain: { icon: 'rainy-outline', color: '#3979a7', tint: 'rgba(57, 121, 167, 0.13)', accessibilityLabel: '下雨' },
  storm: {
    icon: 'thunderstorm-outline',
    color: '#6657a8',
    tint: 'rgba(102, 87, 168, 0.13)',
    accessibilityLabel: '雷暴',
  },
  snow: { icon: 'snow-outline', color: '#4f8ba5', tint: 'rgba(79, 139, 165, 0.13)', accessibilityLabel: '下雪' },
  fog: { icon: 'water-outline', color: '#71808d', tint: 'rgba(113, 128, 141, 0.13)', accessibilityLabel: '雾或霾' },
  dust: { icon: 'sparkles-outline', color: '#9a713b', tint: 'rgba(154, 113, 59, 0.13)', accessibilityLabel: '沙尘' },
  unknown: {
    icon: 'cloud-outline',
    color: '#71808d',
    tint: 'rgba(113, 128, 141, 0.13)',
    accessibilityLabel: '天气状况',
  },
} as const;

/** The forecast's records use the same keys. */
export type WeatherCondition = keyof typeof VISUALS;
export type WeatherVisual = (typeof VISUALS)[WeatherCondition];

export const weatherVisual = (condition: string | null | undefined): WeatherVisual =>
  ownEntry(VISUALS, condition ?? '') ?? VISUALS.unknown;

/** A text may name several kinds of weather; the one that matters most counts. */
const WORDS: readonly (readonly [WeatherCondition, RegExp])[] = [
  ['storm', /雷|暴雨|强对流|冰雹/u],
  ['snow', /雪|冻雨/u],
  ['rain', /雨/u],
  ['dust', /[沙尘]/u],
  ['fog', /[雾霾]/u],
  ['clear', /晴/u],
  ['overcast', /阴/u],
  ['cloudy', /云/u],
];

export const weatherConditionFromText = (text: string): WeatherCondition =>
  WORDS.find(([, words]) => words.test(text))?.[0] ?? 'unknown';

export const weatherVisualFromText = (text: string): WeatherVisual => weatherVisual(weatherConditionFromText(text));

/** "上海 · 浦东 · 小雨" is the place, then how it is there. */
export function splitWeatherCardHeading(title: string): { location: string; condition: string } {
  const pieces = title
    .split(/[\u00b7\u2022]/u)
    .map((piece) => piece.trim())
    .filter(Boolean);
  if (pieces.length < 2) return { location: title.trim(), condition: '' };
  return { location: pieces.slice(0, -1).join(' · '), condition: pieces[pieces.length - 1] };
}
