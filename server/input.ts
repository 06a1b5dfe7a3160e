import { isRecord, type JsonRecord } from '@/core/text';
import { badRequest } from './errors';

/** Pictures travel inside JSON. */
export const LARGEST_BODY = 24 * 1024 * 1024;

type TextRules = {
  min?: number;
  max?: number;
  trim?: boolean;
  pattern?: RegExp;
  /** What its writer calls it: where the app's field sets no limit, the refusal of a long text names it. */
  name?: string;
};

/** Readers for what callers send. Each gives a value of the right kind or refuses the request. */
export function text(
  body: JsonRecord,
  key: string,
  { min = 1, max = 2_000, trim = true, pattern, name }: TextRules = {},
) {
  const value = body[key];
  if (typeof value !== 'string') throw badRequest();
  const result = trim ? value.trim() : value;
  if (name && result.length > max) throw badRequest(`${name}最多 ${max} 个字，请精简后重试。`, 'text_too_long');
  if (result.length < min || result.length > max || (pattern && !pattern.test(result))) throw badRequest();
  return result;
}

export function optional<T>(body: JsonRecord, key: string, read: () => T): T | undefined {
  return body[key] === undefined || body[key] === null ? undefined : read();
}

export function flag(body: JsonRecord, key: string): boolean {
  const value = body[key];
  if (typeof value !== 'boolean') throw badRequest();
  return value;
}

export function integer(body: JsonRecord, key: string, min: number, max: number): number {
  const value = body[key];
  if (typeof value !== 'number' || !Number.isSafeInteger(value) || value < min || value > max) throw badRequest();
  return value;
}

export const LATEST = Date.UTC(2100, 0, 1);

/** A moment in milliseconds, within this century. */
export const time = (body: JsonRecord, key: string) => integer(body, key, 0, LATEST);

export function choice<const T extends string>(body: JsonRecord, key: string, choices: readonly T[]): T {
  const value = body[key];
  if (!choices.includes(value as T)) throw badRequest();
  return value as T;
}

const PICTURE = /^data:image\/(jpeg|png|webp);base64,[A-Za-z0-9+/]+={0,2}$/;

/** A small picture inside the JSON; null goes back to the drawn one. */
export const avatar = (body: JsonRecord): string | null =>
  body.avatarUrl === null ? null : text(body, 'avatarUrl', { max: 400_000, pattern: PICTURE });

export function record(value: unknown): JsonRecord {
  if (!isRecord(value)) throw badRequest();
  return value;
}
