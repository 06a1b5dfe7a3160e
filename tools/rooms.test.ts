import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { expect, it } from 'vitest';

/**
 * The rooms of src/ from the ground up. A room may use those before it, never those behind it, so that
 * nothing hangs in a circle and a newcomer can read from the bottom. Folders not named here hold one
 * subject each and share the floor "subjects".
 */
const FLOORS = [
  'core',
  'contracts',
  'native',
  'api',
  'subjects',
  'session',
  'navigation',
  'components/ui',
  'components',
  'screens',
  'shell',
];

const floorOf = (file: string) => {
  const path = `${relative('src', file)}/`;
  const named = FLOORS.find((floor) => path.startsWith(`${floor}/`));
  return FLOORS.indexOf(named ?? 'subjects');
};

const filesOf = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((path) => /\.tsx?$/.test(path) && !/\.test\.tsx?$|(^|\/)test[A-Z]/.test(path))
    .map((path) => join(folder, path));

const importsOf = (file: string) =>
  [...readFileSync(file, 'utf8').matchAll(/(?:from|import)\s*\(?\s*'([^']+)'/g)].map(([, name = '']) =>
    name.startsWith('@/') ? join('src', name.slice(2)) : name.startsWith('.') ? join(dirname(file), name) : name,
  );

const isPhone = (name: string) => /^expo($|-|\/)/.test(name);
const isScreenCode = (name: string) => /^react($|-)/.test(name);

it('lets each room use only the rooms below it', () => {
  const wrong = filesOf('src').flatMap((file) =>
    importsOf(file)
      .filter((name) => {
        if (name.startsWith('src/')) return floorOf(name) > floorOf(file);
        if (isPhone(name)) return floorOf(file) !== FLOORS.indexOf('native');
        return name === 'react-native' && floorOf(file) <= FLOORS.indexOf('contracts');
      })
      .map((name) => `${file} uses ${name}`),
  );
  expect(wrong).toEqual([]);
});

it('gives the server only contracts and plain rules', () => {
  const rooms = ['core', 'contracts', 'subjects'].map((floor) => FLOORS.indexOf(floor));
  const wrong = filesOf('server').flatMap((file) =>
    importsOf(file)
      .filter((name) => isScreenCode(name) || (name.startsWith('src/') && !rooms.includes(floorOf(name))))
      .map((name) => `${file} uses ${name}`),
  );
  expect(wrong).toEqual([]);
});

/** Test files share a process and its modules: a mocked one would reach other tests, now and then. */
it('lets no test mock a module', () => {
  const mocking = ['src', 'server', 'modules', 'art']
    .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((path) => join(folder, path)))
    .filter(
      (path) => /(?<!\.alone)\.test\.tsx?$/.test(path) && /\bvi\.(?:mock|doMock)\(/.test(readFileSync(path, 'utf8')),
    );
  expect(mocking).toEqual([]);
});
