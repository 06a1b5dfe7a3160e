import { existsSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { findAssetGroup } from '../src/assetDelivery/assetGroups.ts';
import { defaultCharacterManifest } from '../src/pet/characterManifest.ts';
import { OUTFITS } from './outfits/index.ts';
import { downloadablePictures, packagedPictures } from './pictures.ts';
import { pictureTables } from './pictureTable.ts';

it('draws every outfit that the app knows, and no other', () => {
  expect(Object.keys(OUTFITS).sort()).toEqual(defaultCharacterManifest.skins.map(({ id }) => id).sort());
});

it('has a medal for every achievement that shows one of its own, and no two alike', () => {
  const medals = downloadablePictures().filter(({ file }) => file.startsWith('achievement-medals/'));
  expect(medals).toHaveLength(findAssetGroup('achievement-medals')?.files ?? 0);
  expect(new Set(medals.map(({ draw }) => draw())).size).toBe(medals.length);
});

it('keeps every packaged picture in the repository and in the tables by which the app finds it', () => {
  const files = packagedPictures().map(({ file }) => `assets/${file}`);
  expect(files.filter((file) => !existsSync(file))).toEqual([]);
  for (const [path, text] of pictureTables(files)) expect(text).toBe(readFileSync(path, 'utf8'));
});
