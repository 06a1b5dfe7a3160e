import { CHARACTER_SKIN_ANIMATIONS } from '../src/pet/characterManifest.ts';
import { drawPet } from './pet.ts';
import { POSES } from './poses.ts';
import { maintenanceScene, roundIcon } from './scenes.ts';

export type Picture = {
  /** Without the folder that it is written to. */
  file: string;
  draw(): string;
  width: number;
  height: number;
  quality?: number;
};

const face = (file: string, draw: Picture['draw'], width: number): Picture => ({
  file,
  draw,
  width,
  height: Math.round(width * 1.17),
});

const CHARACTER = 'characters/zoun-default';

/** Pictures that ship inside the app and are kept in the repository. */
export const packagedPictures = (): Picture[] => [
  ...CHARACTER_SKIN_ANIMATIONS.map((state) =>
    face(`${CHARACTER}/skins/sprout/${state}/face.webp`, () => drawPet(POSES[state]), 560),
  ),
  { file: 'ui/maintenance/mipo-maintenance-v1.webp', draw: maintenanceScene, width: 504, height: 426 },
  { file: 'ui/mipo-icon.webp', draw: roundIcon, width: 176, height: 176 },
];
