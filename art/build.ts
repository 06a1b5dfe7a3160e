/**
 * Draws the app's pictures. `tsx art/build.ts` draws what the server hands out, and of the packaged pictures only those
 * that are missing, so that a checkout stays as it is; `tsx art/build.ts --packaged` draws those anew as well.
 */
import { existsSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { cpus } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import sharp from 'sharp';
import { type Picture, packagedPictures } from './pictures.ts';
import { pictureTable } from './pictureTable.ts';

const root = fileURLToPath(new URL('..', import.meta.url));

async function render({ file, draw, width, height, quality = 84 }: Picture): Promise<Buffer> {
  // A drawing is about 460 wide at 72 dots an inch; drawing it larger first keeps the edges clean.
  const picture = sharp(Buffer.from(draw()), { density: 144 }).resize(width, height, { fit: 'fill' });
  return file.endsWith('.png')
    ? picture.png({ palette: true }).toBuffer()
    : picture.webp({ quality, effort: 5 }).toBuffer();
}

async function write(folder: string, picture: Picture) {
  const target = join(root, folder, picture.file);
  const bytes = await render(picture);
  await mkdir(dirname(target), { recursive: true });
  await writeFile(target, bytes);
  return bytes;
}

/** As many at a time as there are processors. */
async function eachOf<T>(items: readonly T[], work: (item: T) => Promise<unknown>) {
  const waiting = [...items];
  const worker = async () => {
    for (let item = waiting.shift(); item !== undefined; item = waiting.shift()) await work(item);
  };
  await Promise.all(Array.from({ length: cpus().length }, worker));
}

const all = process.argv.includes('--packaged');
const packaged = packagedPictures().filter(({ file }) => all || !existsSync(join(root, 'assets', file)));
await eachOf(packaged, (picture) => write('assets', picture));

if (all) {
  const files = packagedPictures().map(({ file }) => `assets/${file}`);
  await writeFile(join(root, 'src/pet/pictureTable.ts'), pictureTable(files));
}
