import { takeUnits } from '@/core/text';

/** Tolerant readers for what a model has written. */
export const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
export const text = (value: unknown, most: number): string =>
  typeof value === 'string' ? takeUnits(value.trim(), most) : '';
