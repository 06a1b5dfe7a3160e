import { oneLine, ownEntry } from '@/core/text';
import { readContent } from '../content';
import type { Facts } from './facts';

type Action = { replies: string[]; without?: Record<string, string[]> };
type Content = {
  values: Record<string, { from?: number }>;
  todayParts: string[];
  quick: Record<string, Action>;
};
const content = readContent<Content>('companion-replies');

const LONGEST_PLAN = 40;

/** What can stand in a reply's braces today. */
function valuesOf(facts: Facts): Record<string, string> {
  const values: Record<string, string> = {};
  for (const [name, value] of Object.entries(facts)) {
    const from = content.values[name]?.from ?? 1;
    if (value !== null && !(typeof value === 'number' && value < from))
      values[name] = oneLine(String(value), LONGEST_PLAN);
  }
  const today = content.todayParts.flatMap((part) => fill(part, values) ?? []).join('、');
  return today ? { ...values, today } : values;
}

/** Null when a value is missing. */
function fill(text: string, values: Record<string, string>): string | null {
  const isWhole = [...text.matchAll(/\{(\w+)\}/g)].every(([, name]) => Object.hasOwn(values, name));
  return isWhole ? text.replace(/\{(\w+)\}/g, (_, name) => values[name]) : null;
}

export const todayLine = (facts: Facts) => valuesOf(facts).today ?? null;

/** What the pet says to a tap, another thing each time until all was said. Null for an action that nobody knows. */
export function quickReply(action: string, variant: number, facts: Facts): string | null {
  const known = ownEntry(content.quick, action);
  if (!known) return null;
  const values = valuesOf(facts);
  const missing = Object.entries(known.without ?? {}).flatMap(([name, replies]) => (values[name] ? [] : replies));
  const sayable = [...missing, ...known.replies].flatMap((reply) => fill(reply, values) ?? []);
  return sayable[variant % sayable.length];
}
