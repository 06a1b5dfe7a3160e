/*
 * Checks the ranking of weather words and the splitting of headings.
 */
import { expect, it } from 'vitest';
import { splitWeatherCardHeading, weatherConditionFromText, weatherVisual } from './weatherVisuals';

it('lets the weather that matters most decide', () => {
  const told = ['雷阵雨', '冻雨', '小雨转晴', '晴转多云', '阴转多云', '扬沙', '霾', ''].map(weatherConditionFromText);
  expect(told).toEqual(['storm', 'snow', 'rain', 'clear', 'overcast', 'dust', 'fog', 'unknown']);
  // An inherited property name must not pass for a kind of weather.
  expect(weatherVisual('constructor')).toBe(weatherVisual('unknown'));
});

it('splits a heading into the place and its weather', () => {
  // A heading with fewer than two non-empty pieces stays whole, even with its stray dot.
  const parts = ['上海 · 浦东•小雨', ' 上海 ', '· 上海'].map((title) => Object.values(splitWeatherCardHeading(title)));
  expect(parts).toEqual([
    ['上海 · 浦东', '小雨'],
    ['上海', ''],
    ['· 上海', ''],
  ]);
});
