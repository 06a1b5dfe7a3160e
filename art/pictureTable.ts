/**
 * The app finds a packaged picture through an import, which both bundlers turn into what can be shown. The list of
 * imports follows the files.
 */
const TABLES = [
  { name: 'STATE_ART', folder: 'assets/characters/zoun-default/skins/sprout', file: /^(\w+)\/face\.webp$/u },
  { name: 'WARDROBE_PREVIEWS', folder: 'assets/characters/zoun-default/wardrobe-previews', file: /^([\w-]+)\.webp$/u },
  { name: 'AURAS', folder: 'assets/ui/mipo-effects', file: /^([\w-]+)\.webp$/u },
];

const camel = (text: string) => text.toLowerCase().replace(/[-_](\w)/gu, (_, letter: string) => letter.toUpperCase());

/** `files` are the packaged pictures, from the repository's root. */
export function pictureTable(files: readonly string[]): string {
  const imports: { path: string; line: string }[] = [];
  const tables = TABLES.map(({ name, folder, file }) => {
    const rows = files.flatMap((path) => {
      const key = path.startsWith(`${folder}/`) && file.exec(path.slice(folder.length + 1))?.[1];
      if (!key) return [];
      const variable = camel(`${name}-${key}`);
      imports.push({ path, line: `import ${variable} from '@${path}';` });
      return [`  ${/^\w+$/u.test(key) ? key : `'${key}'`}: ${variable},`];
    });
    return `export const ${name}: Pictures = {\n${rows.join('\n')}\n};`;
  });
  return [
    '// Written by art/build.ts.',
    ...imports.sort((one, other) => (one.path < other.path ? -1 : 1)).map(({ line }) => line),
    "import type { PackagedFile } from '@/native/packagedFile.types';",
    '',
    'type Pictures = Readonly<Record<string, PackagedFile>>;',
    '',
    tables.join('\n\n'),
    '',
  ].join('\n');
}
