import { drawBrandPictures } from './brand';
import { drawFacePictures } from './faces';
import { drawGiftPictures } from './gifts';
import type { GeneratedPicture } from './paint';
import { drawRankPictures } from './ranks';
import { drawCarouselSlidePictures } from './slides';
import { drawStageLightPictures } from './stageLights';
import { drawTablePictures } from './table';
import { drawTableListPictures } from './tableCards';
import { drawTilePictures } from './tiles';

/** Every picture in src/assets, and one in public/. */
export const drawAllPictures = (): GeneratedPicture[] => [
  ...drawTilePictures(),
  ...drawBrandPictures(),
  ...drawFacePictures(),
  ...drawTablePictures(),
  ...drawTableListPictures(),
  ...drawGiftPictures(),
  ...drawRankPictures(),
  ...drawCarouselSlidePictures(),
  ...drawStageLightPictures(),
];
