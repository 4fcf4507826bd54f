import { brandPictures } from './brand';
import { facePictures } from './faces';
import { giftPictures } from './gifts';
import type { GeneratedPicture } from './paint';
import { rankPictures } from './ranks';
import { stagePictures } from './slides';
import { stageLightPictures } from './stageLights';
import { tablePictures } from './table';
import { tableCardPictures } from './tableCards';
import { tilePictures } from './tiles';

/** Every picture in src/assets, and one in public/. */
export const allPictures = (): GeneratedPicture[] => [
  ...tilePictures(),
  ...brandPictures(),
  ...facePictures(),
  ...tablePictures(),
  ...tableCardPictures(),
  ...giftPictures(),
  ...rankPictures(),
  ...stagePictures(),
  ...stageLightPictures(),
];
