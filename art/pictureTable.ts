type Table = { name: string; folder: string; file: RegExp };

const pictures = (name: string, folder: string): Table => ({ name, folder, file: /^([\w-]+)\.webp$/u });

/**
 * The app finds packaged pictures through imports, which both bundlers turn into what can be shown. The lists of
 * imports follow the files. What one screen alone needs stands in a file of its own, so that the first load goes
 * without it.
 */
const MODULES: Readonly<Record<string, readonly Table[]>> = {
  'src/pet/pictureTable.ts': [
    { name: 'STATE_ART', folder: 'assets/characters/zoun-default/skins/sprout', file: /^(\w+)\/face\.webp$/u },
    pictures('WARDROBE_PREVIEWS', 'assets/characters/zoun-default/wardrobe-previews'),
    pictures('AURAS', 'assets/ui/mipo-effects'),
  ],
  'src/pet/homeIcons.ts': [pictures('HOME_ICONS', 'assets/ui/home-icons')],
  'src/pet/activityIcons.ts': [pictures('JOB_ICONS', 'assets/job-icons'), pictures('TOY_ICONS', 'assets/ui/toy-icons')],
  'src/achievements/medalPictures.ts': [
    { name: 'MEDAL_FRAMES', folder: 'assets/ui/achievement-medals', file: /^(\w+)-v2\.webp$/u },
    pictures('LEARNING_MEDALS', 'assets/ui/learning-achievements'),
  ],
  'src/pet/catchPictures.ts': [
    pictures('CATCH_PIECES', 'assets/ui/catch-game'),
    pictures('CATCH_FIELDS', 'assets/ui/catch-game/fields'),
  ],
};

const camel = (text: string) => text.toLowerCase().replace(/[-_](\w)/gu, (_, letter: string) => letter.toUpperCase());

function moduleText(tables: readonly Table[], files: readonly string[]): string {
  const imports: { path: string; line: string }[] = [];
  const lists = tables.map(({ name, folder, file }) => {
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
    ...imports
      .sort((one, other) => one.path.localeCompare(other.path, 'en', { numeric: true }))
      .map(({ line }) => line),
    "import type { PackagedFile } from '@/native/packagedFile.types';",
    '',
    'type Pictures = Readonly<Record<string, PackagedFile>>;',
    '',
    lists.join('\n\n'),
    '',
  ].join('\n');
}

/** The text of each module. `files` are the packaged pictures, from the repository's root. */
export const pictureTables = (files: readonly string[]): [path: string, text: string][] =>
  Object.entries(MODULES).map(([path, tables]) => [path, moduleText(tables, files)]);
