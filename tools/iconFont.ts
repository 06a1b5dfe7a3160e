import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import subsetFont from 'subset-font';

const require = createRequire(import.meta.url);
const folder = 'assets/generated';

function sourceFiles(dir: string): string[] {
  return readdirSync(dir, { withFileTypes: true, recursive: true })
    .filter((entry) => entry.isFile() && /\.tsx?$/.test(entry.name) && !/\.test\./.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name));
}

function readOrEmpty(path: string) {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    return '';
  }
}

/**
 * Writes the icon font cut to the glyphs that the source names, since the whole font weighs more than the app.
 * Every string in the source that is an icon's name counts as used.
 */
export async function buildIconFont() {
  const all: Record<string, number> = require('@react-native-vector-icons/ionicons/glyphmaps/Ionicons.json');
  const used = new Set<string>();
  for (const file of [...sourceFiles('src'), 'App.tsx', 'Root.tsx']) {
    for (const [, name] of readOrEmpty(file).matchAll(/['"`]([a-z][a-z0-9-]*)['"`]/g)) {
      if (Object.hasOwn(all, name)) used.add(name);
    }
  }
  const glyphs = Object.fromEntries([...used].sort().map((name) => [name, all[name]]));
  const text = `${JSON.stringify(glyphs, null, 1)}\n`;
  if (readOrEmpty(join(folder, 'iconGlyphs.json')) === text) return;
  const font = readFileSync(require.resolve('@react-native-vector-icons/ionicons/fonts/Ionicons.ttf'));
  const characters = Object.values(glyphs).map((code) => String.fromCodePoint(code));
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, 'icons.ttf'), await subsetFont(font, characters.join(''), { targetFormat: 'truetype' }));
  writeFileSync(join(folder, 'iconGlyphs.json'), text);
}

/** Keeps the cut font current while the browser app is built, served or tested. */
export function iconFont() {
  return {
    name: 'icon-font',
    config: () => buildIconFont(),
    async handleHotUpdate({ file }: { file: string }) {
      if (/\/src\/.*\.tsx?$/.test(file)) await buildIconFont();
    },
  };
}
