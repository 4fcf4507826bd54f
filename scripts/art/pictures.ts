import { drawBrandPictures } from './brand';
import { drawFacePictures } from './faces';
import { drawGiftPictures } from './gifts';
import type { GeneratedPicture } from './paint';
import { drawRankPictures } from './ranks';
import { drawStagePictures } from './slides';
import { drawStageLightPictures } from './stageLights';
import { drawTablePictures } from './table';
import { drawTableCardPictures } from './tableCards';
import { drawTilePictures } from './tiles';

/** Every picture in src/assets, and one in public/. */
export const drawAllPictures = (): GeneratedPicture[] => [
  ...drawTilePictures(),
  ...drawBrandPictures(),
  ...drawFacePictures(),
  ...drawTablePictures(),
  ...drawTableCardPictures(),
  ...drawGiftPictures(),
  ...drawRankPictures(),
  ...drawStagePictures(),
  ...drawStageLightPictures(),
];
