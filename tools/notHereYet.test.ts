/*
 * Compares, as plain text, the titles that screens pass to `notHereYet` with those listed for the
 * navigation.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const titlesIn = (path: string, pattern: RegExp) =>
  [...readFileSync(path, 'utf8').matchAll(pattern)].map(([, title]) => title);

it('names the very pages that are not built yet', () => {
  const placeholders = readdirSync('src/screens', { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.tsx'))
    .flatMap((path) => titlesIn(join('src/screens', path), /notHereYet\('([^']+)'\)/g));
  const listed = titlesIn('src/navigation/notHereYet.ts', /^ {2}'([^']+)',$/gm);
  // Sorting makes the order irrelevant, but a title used twice must also be listed twice.
  expect(listed.sort()).toEqual(placeholders.sort());
});
