import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { defaultCharacterManifest } from '../src/pet/characterManifest.ts';
import { OUTFITS } from './outfits/index.ts';
import { packagedPictures } from './pictures.ts';

it('draws every outfit that the app knows, and no other', () => {
  expect(Object.keys(OUTFITS).sort()).toEqual(defaultCharacterManifest.skins.map(({ id }) => id).sort());
});

it('keeps every packaged picture in the repository', () => {
  expect(packagedPictures().filter(({ file }) => !existsSync(`assets/${file}`))).toEqual([]);
});
